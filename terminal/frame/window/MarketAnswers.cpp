#include "frame/window/MarketAnswers.h"

#include "data/formula/BarTimes.h"
#include "data/mystock/my_stock_interface_mgr.h"
#include "data/quotes/CQuotationTitleMgr.h"
#include "data/quotes/Global_QuoteDataMgr.h"
#include "data/quotes/TradeCalendar_Mgr.h"
#include "frame/Messages.h"
#include "widgets/MarketFacts.h"

namespace {

struct TimeWatch final : Global_QuoteDataMgr::Listener
{
    explicit TimeWatch (MarketFacts::MarketTime f) : tell (std::move (f))
    {
        Global_QuoteDataMgr::getInstance()->addListener (this);
        look();
    }
    ~TimeWatch() override { Global_QuoteDataMgr::getInstance()->removeListener (this); }
    void onIndexQuote (const std::string&) override          { look(); }

    void look()
    {
        const auto time = Global_QuoteDataMgr::getInstance()->getMarketTime();
        const auto before = std::exchange (last, time);
        if (time != before)
            tell (time, before != 0 && bar_times::dayOf (time) != bar_times::dayOf (before));
    }

    const MarketFacts::MarketTime tell;
    std::int64_t last = 0;
};

}

void answerMarketFacts()
{
    marketFacts.headerColumns = [] (const juce::String& caption)
    {
        std::vector<QuoteColumn> found;
        CQuotationTitleMgr::getInstance()->findColumns (caption, found);
        std::vector<MarketFacts::HeaderColumn> columns;
        for (auto& c : found)
            columns.push_back ({ c.key, c.caption, c.tooltip, c.justification, c.headerButton });
        return columns;
    };

    marketFacts.latestTradeDay = [] { return juce::int64 (TradeCalendar_Mgr::getInstance()->getLatestTradeDay()); };
    marketFacts.tradeDays = [] (juce::int64 from, juce::int64 to)
    {
        const auto days = TradeCalendar_Mgr::getInstance()->getTradeDays (from, to);
        return std::vector<juce::int64> (days.begin(), days.end());
    };
    marketFacts.watchMarketTime = [] (MarketFacts::MarketTime tell) -> std::shared_ptr<void>
    { return std::make_shared<TimeWatch> (std::move (tell)); };

    marketFacts.isMyStock = [] (const juce::String& code)
    { return my_stock_interface_mgr::getInstance()->isMyStock (code); };
    marketFacts.watchMyStocks = [] (MarketFacts::MyStockResult tell)
    { return my_stock_interface_mgr::getInstance()->addListener (std::move (tell)); };
    marketFacts.forgetMyStocks = [] (int id) { my_stock_interface_mgr::getInstance()->removeListener (id); };
    marketFacts.openStock = [] (const juce::String& sender, const juce::String& code, const juce::StringArray& list)
    {
        PageParams params;
        params.code = code;
        params.stockList = list;
        openStockDetail (sender, params);
    };
}
