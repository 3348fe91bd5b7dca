#include "pages/strategy/install.h"

#include "data/strategy/StrategyListMgr.h"
#include "data/strategy/StrategySseMgr.h"
#include "data/strategy/TradeStrategyListMgr.h"
#include "frame/PageServices.h"
#include "pages/strategy/CTradeStrategyDetail.h"
#include "pages/strategy/IndateCell.h"
#include "pages/strategy/OperationCells.h"
#include "pages/strategy/StragetyModel.h"
#include "pages/strategy/StrategyObject.h"
#include "pages/strategy/StrategyTradeHome.h"
#include "pages/strategy/TradeActions.h"
#include "pages/strategy/TradeLogs_Component.h"
#include "pages/strategy/TradeNameComponent.h"
#include "pages/strategy/TradeStrategy_Intro.h"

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

static void installPanels()
{
    auto& panels = pageServices().panels;
    panels["TradeStrategyHome"] = [] (auto& r) { return std::make_unique<StrategyTradeHome> (r.name, r.title, r.pageState); };
    panels["TradeStrategyIntro"] = [] (auto& r) { return std::make_unique<TradeStrategy_Intro> (r.name, r.title); };
    panels["TradeLogs"] = [] (auto& r) { return std::make_unique<TradeLogs_Component> (r.name, r.title); };
    panels["TradeStrategyDetail"] = [] (auto& r) { return std::make_unique<CTradeStrategyDetail> (r.name, r.title); };
    tellTradeOutcomes();
}

void installStrategyPages()
{
    installStrategyData();
    installPanels();

    addCell<StrategyObject> ("CeLueBiaoDi");
    addCell<StragetyModel> ("CeLueMoXing");
    addCell<IndateCell> ("YouXiaoQi");
    addCell<GridStrategyOperation> ("CeLueCaoZuo");
    addCell<TradeNameComponent> ("JiaoYiMingCheng");
    addCell<TradeStrategyOperation> ("JiaoYiCaoZuo");
}
