#include "pages/strategy/install.h"

#include "pages/strategy/IndateCell.h"
#include "pages/strategy/OperationCells.h"
#include "pages/strategy/StragetyModel.h"
#include "pages/strategy/StrategyObject.h"
#include "pages/strategy/TradeNameComponent.h"

template <typename Cell>
static void addCell (const char* columnKey)
{
    addCellType (columnKey, [] { return std::make_unique<Cell>(); });
}

void installStrategyPages()
{
    addCell<StrategyObject> ("CeLueBiaoDi");
    addCell<StragetyModel> ("CeLueMoXing");
    addCell<IndateCell> ("YouXiaoQi");
    addCell<GridStrategyOperation> ("CeLueCaoZuo");
    addCell<TradeNameComponent> ("JiaoYiMingCheng");
    addCell<TradeStrategyOperation> ("JiaoYiCaoZuo");
}
