// The page of the user's own stocks with 20 groups of 200: another group is opened, then sorted, until its first rows stand
// painted with their prices.

#include <algorithm>
#include <filesystem>

#include "Goals.h"
#include "data/account/CUserMgr.h"
#include "data/mystock/my_stock_interface_mgr.h"
#include "frame/window/MarketAnswers.h"
#include "harness/ServiceGroups.h"
#include "harness/SignIn.h"
#include "mdlink/instruments.h"
#include "pages/mystock/MyStockComponent.h"
#include "settings/Constants.h"
#include "settings/CustomMgr.h"
#include "widgets/looks/CImageMgr.h"
#include "widgets/looks/CLookAndFeelMgr.h"

namespace {

// The checks in List look at the first 30 of a group's 200 rows, so a timing can end before the
// rows further down have their prices.
constexpr int groupCount = 20, stockCount = 200, width = 1600, height = 900, rowsOnScreen = 30;

// The default group comes first and stays empty, then group1 to group19 with 200 codes apiece.
// That makes the 20 groups main waits for, though just 19 of them are timed.
void makeGroups()
{
    v1::stBlock market;
    v1::QNdata_GetBlockInfo ("qn_1_sec_8", market);
    const std::vector<std::string> codes (market.stocks.begin(), market.stocks.end());
    MyStockGroups groups { { .name = defaultGroupName() } };
    for (int g = 1; g < groupCount; ++g)
    {
        groups.push_back ({ .name = "group" + juce::String (g) });
        // The index runs from 200 (g = 1, i = 0) to 3999 (g = 19, i = 199) and wraps at the size
        // of the block, so a block with fewer than 3800 stocks repeats codes between groups. The
        // block must not be empty, as its size is the divisor.
        for (int i = 0; i < stockCount; ++i)
            groups.back().codes.push_back (codes[size_t (g * stockCount + i) % codes.size()]);
    }
    test::setServiceGroups (test::textOf (groups));
}

struct List
{
    List()
    {
        panel.setPageProperties (juce::JSON::parse (R"({"sortTitleId":0})"));
        panel.setSize (width, height);
        panel.setVisible (true);
    }

    bool isFilled() const
    {
        auto& quotes = *panel.getQuotationData();
        for (int row = 0; row < rowsOnScreen; ++row)
            if (quotes.dynaOf (quotes.getCodeAt (row)) == nullptr)
                return false;
        return true;
    }

    // Reads the prices without a null test, so it may be called only once isFilled has returned
    // true; main keeps that order with &&. Equal neighbours pass: 3, 2, 2 counts as sorted, 2, 3
    // does not.
    bool isSorted() const
    {
        auto& quotes = *panel.getQuotationData();
        for (int row = 1; row < rowsOnScreen; ++row)
            if (quotes.dynaOf (quotes.getCodeAt (row - 1))->changeRatio < quotes.dynaOf (quotes.getCodeAt (row))->changeRatio)
                return false;
        return true;
    }

    // Milliseconds from the user's click to the picture.
    template <class Act, class Done> double measure (Act act, Done isDone)
    {
        const auto start = juce::Time::getMillisecondCounterHiRes();
        act();
        // The condition is tested before the message loop runs, so an act that is done at once
        // costs no extra pass. After 5000 ms the wait ends without an error, and the long time
        // goes into the result.
        while (! isDone() && juce::Time::getMillisecondCounterHiRes() - start < 5000)
            juce::MessageManager::getInstance()->runDispatchLoopUntil (1);
        // The painting belongs to the measured time. The picture is a member that lives as long as
        // the list, so creating it does not.
        juce::Graphics g (picture);
        panel.paintEntireComponent (g, true);
        return juce::Time::getMillisecondCounterHiRes() - start;
    }

    MyStockComponent panel { "MyStockList", {} };
    juce::Image picture { juce::Image::ARGB, width, height, true };
};

// Takes a copy because nth_element reorders what it is given. With the 19 values of a run it picks
// index 9; an even count would give the upper of the two middle values, and an empty vector is not
// allowed.
double median (std::vector<double> all)
{
    std::nth_element (all.begin(), all.begin() + std::ptrdiff_t (all.size() / 2), all.end());
    return all[all.size() / 2];
}

}

int main()
{
    std::filesystem::current_path (PROGRAM_FOLDER);
    test::BuiltInMarket market ("2024-01-05 10:30:00", 5200);
    juce::ScopedJuceInitialiser_GUI gui;
    CLookAndFeelMgr::getInstance();
    answerMarketFacts();

    makeGroups();
    test::signIn ("10001", "bench");
    my_stock_interface_mgr::getInstance()->load();
    // Loading finishes through the message loop, so it has to be run here. There is no time limit:
    // with fewer than 20 groups this would wait forever.
    while (my_stock_interface_mgr::getInstance()->getGroups().size() < groupCount)
        juce::MessageManager::getInstance()->runDispatchLoopUntil (5);

    std::vector<double> opened, sorted;
    {
        // The block ends the list's life before the managers are released below.
        List list;
        for (int g = 1; g < groupCount; ++g)
        {
            opened.push_back (list.measure ([&] { list.panel.showGroup ("group" + juce::String (g)); }, [&] { return list.isFilled(); }));
            sorted.push_back (list.measure ([&] { list.panel.sortBy (QuoteField::changeRatio, true); },
                                            [&] { return list.isFilled() && list.isSorted(); }));
            // Clears the sort field, so that the sorting of this round is not carried into the
            // opening timed in the next.
            list.panel.getQuotationData()->sortField = QuoteField::none;
        }
    }
    goalAtMost ("mystock.open", median (opened), "ms from another group to its first rows", 50);
    goalAtMost ("mystock.sort", median (sorted), "ms to the new order of 200 stocks", 50);

    my_stock_interface_mgr::releaseInstance();
    CustomMgr::releaseInstance();
    CUserMgr::releaseInstance();
    CLookAndFeelMgr::deleteInstance();
    CImageMgr::deleteInstance();
}
