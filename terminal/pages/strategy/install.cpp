#include "pages/strategy/install.h"

#include "data/strategy/StrategyListMgr.h"
#include "data/strategy/StrategySseMgr.h"
#include "data/strategy/TradeStrategyListMgr.h"
#include "frame/PageServices.h"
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

static void installStrategyData()
{
    auto& services = pageServices();

    services.requestStrategies = []
    {
        StrategySseMgr::getInstance()->followUser();
        StrategyListMgr::getInstance()->requestStrategyList();
        TradeStrategyListMgr::getInstance()->requestStrategyList();
    };
    services.addPushListener = [] (std::function<void (juce::String)> listener)
    {
        return StrategySseMgr::getInstance()->addListener ([listener = std::move (listener)] (const std::string& notice)
        {
            listener (juce::String::fromUTF8 (notice.c_str()));
        });
    };
    services.removePushListener = [] (int id) { StrategySseMgr::getInstance()->removeListener (id); };

    services.releases["StrategyListMgr"] = &StrategyListMgr::releaseInstance;
    services.releases["TradeStrategyListMgr"] = &TradeStrategyListMgr::releaseInstance;
    services.releases["StrategySseMgr"] = &StrategySseMgr::releaseInstance;
}

void installStrategyPages()
{
    installStrategyData();

    addCell<StrategyObject> ("CeLueBiaoDi");
    addCell<StragetyModel> ("CeLueMoXing");
    addCell<IndateCell> ("YouXiaoQi");
    addCell<GridStrategyOperation> ("CeLueCaoZuo");
    addCell<TradeNameComponent> ("JiaoYiMingCheng");
    addCell<TradeStrategyOperation> ("JiaoYiCaoZuo");
}
