// Whatever is done to a minute chart in whatever order: what it shows is what its minutes say.

#include <random>

#include <gtest/gtest.h>

#include "data/minute/MinuteTime.h"
#include "data/quotes/Numbers.h"
#include "harness/BuiltInMarket.h"
#include "harness/Find.h"
#include "harness/Theme.h"
#include "harness/Window.h"
#include "pages/minute/MinuteView.h"
#include "settings/CustomMgr.h"
#include "widgets/curve/KeptPicture.h"

namespace {

using juce::KeyPress;

struct RandomSteps
{
    RandomSteps()
    {
        CustomMgr::releaseInstance();
        chart = std::make_unique<MinuteView> ("MinuteView", juce::String());
        chart->setPageProperties (juce::JSON::parse ("{}"));
        chart->setCachedComponentImage (new KeptPicture (*chart));
        window.addAndMakeVisible (*chart);
        chart->setSize (900, 600);
        chart->setCode (stocks[0]);
        test::show (window, 1000, 700);
        test::waitFor ([] { return juce::Desktop::getInstance().getMainMouseSource().getComponentUnderMouse() != nullptr; });   // the display's own mouse has been told
    }
    ~RandomSteps()                                   { chart.reset(); CustomMgr::releaseInstance(); }

    int below (int n)                                { return int (random() % unsigned (n)); }
    const Min_Data& minutes() const                  { return chart->getMinutes(); }
    template <class T> T& part()                     { return *test::find<T> (*chart); }

    // Elsewhere the chart does not know of it yet, and the display's own mouse is at another place: something that comes under
    // this one, or goes from it, makes it move.
    bool isMouseOverPanes()                          { return part<CrossStar>().getBounds().contains (mouse.toInt()); }

    juce::String step()                              // says what it did
    {
        switch (below (13))
        {
            case 0: case 1: case 2:
                mouse = { float (below (chart->getWidth())), float (below (chart->getHeight())) };
                test::moveMouse (*chart, mouse);
                chosenByKey = false;
                return "mouse";
            case 3: case 4:
                chosenByKey = isMouseOverPanes();
                chart->keyPressed (KeyPress (below (3) ? KeyPress::leftKey : KeyPress::rightKey));
                return "key";
            case 5:
                if (! chart->getLocalBounds().contains (mouse.toInt()))
                    return "no double-click";
                chosenByKey = false;
                test::click (*chart, mouse);
                test::click (*chart, mouse);
                return "double-click";
            case 6:  chart->setDays (below (3) ? 1 : 1 + below (5)); return "days " + juce::String (minutes().getDayCount());
            case 7:  chart->setCode (stocks[below (3) ? 0 : below (4)]); return "stock " + chart->getCurrentCode();
            case 8:
                chosenByKey &= isMouseOverPanes();
                chart->setSize (300 + below (700), 300 + below (400));
                return "size";
            case 9:
                if (auto& price = chart->getPriceBlock(); price.getOverlayCount() > 0)
                    price.removeOverlay (0);
                else
                    price.addOverlay ("SZ000002");
                return "overlay";
            default: return takePrice();
        }
    }

    juce::String takePrice()
    {
        if (minutes().getDays().empty() || minutes().getDays().back()->minutes.empty())
            return "no price";
        auto minute = minutes().getDays().back()->minutes.back();
        minute.price *= 0.95 + below (100) / 1000.0;
        veltra::MinChart record;
        record.head.code = minutes().getCode();
        record.head.date = std::int32_t (midnightOf (minute.time));
        record.minutes = { minute };
        mdlink::market::push<mdlink::FetchMinData> (record.head.code, record);
        mdlink::market::settle();
        return "price " + juce::String (minute.price);
    }

    double priceAt (std::int64_t moment) const       // of the last minute that has begun; -1: the latest
    {
        double price = 0;
        for (const auto* day : minutes().getDays())
            for (const auto& record : day->minutes)
                if (price == 0 || moment < 0 || record.time <= moment)
                    price = record.price;
        return price;
    }

    void compare()
    {
        if (priceAt (-1) == 0)
            return;
        auto& timeAxis = part<XCoordinate>();
        const auto& star = part<CrossStar>();
        const bool isCross = star.isVisible();
        const auto at = isCross ? star.getPosition() + star.getPoint() : mouse.toInt();
        const auto& timeLabel = *test::find<juce::Label> (timeAxis);
        const auto moment = timeAxis.getCursorMoment();
        EXPECT_EQ (isCross && ! timeLabel.isVisible(), false);
        if (timeLabel.isVisible())
        {
            const int key = dayKeyOf (moment), clock = clockOf (moment);
            EXPECT_TRUE (moment == timeAxis.xToTime (at.x, false) || at.x == juce::roundToInt (timeAxis.timeToX (moment)))
                << "of five days many minutes share a pixel";
            EXPECT_EQ (timeLabel.getText(), juce::String::formatted ("%02d-%02d %02d:%02d", key / 100 % 100, key % 100, clock / 100, clock % 100));
        }

        auto& price = chart->getPriceBlock();
        const auto& axis = *test::find<MainPercentY> (price);
        const auto& change = *test::find<juce::Label> (const_cast<MainPercentY&> (axis));
        const double underCross = axis.valueAt (at.y - price.getY()), ofMinute = priceAt (moment) / minutes().getPreClose() - 1;
        const auto text = [] (double ratio) { return formatDecimals (ratio * 100, 2) + "%"; };
        if (change.isVisible() && ! (isCross && change.getText() == text (ofMinute)))
        {
            EXPECT_EQ (change.getText(), text (underCross));
        }
        if (isCross && chosenByKey)
        {
            EXPECT_EQ (change.getText(), text (ofMinute)) << "not that of a row of pixels";
            const double pixel = std::abs (axis.valueAt (1) - axis.valueAt (0));
            EXPECT_NEAR (underCross, ofMinute, pixel * 0.51);
        }

        const auto& told = part<M_Title_Legend>().getItems();
        ASSERT_GE (told.size(), 2u);
        EXPECT_EQ (told.back().text, formatDecimals (priceAt (isCross ? moment : -1), 2));
    }

    static constexpr const char* stocks[] { "SH600000", "SZ000001", "SH000001", "SH688001" };
    std::mt19937 random { 7 };
    test::Theme theme { 0 };
    test::BuiltInMarket market;
    juce::Component window;
    std::unique_ptr<MinuteView> chart;
    juce::Point<float> mouse;
    bool chosenByKey = false;
};

}

TEST (MinuteChartSteps, leaveNothingThatTheMinutesDoNotSay)
{
    RandomSteps steps;
    juce::StringArray done;
    for (int i = 0; i < 2000 && ! testing::Test::HasFailure(); ++i)
    {
        done.add (steps.step());
        test::runLoop (i % 8 == 0 ? 10 : 1);
        steps.compare();
    }
    if (testing::Test::HasFailure())
        std::cout << "after " << done.size() << " steps: " << done.joinIntoString (", ", juce::jmax (0, done.size() - 20)) << std::endl;
}
