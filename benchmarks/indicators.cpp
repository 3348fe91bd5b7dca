// The chips beside a chart of 2,000 bars, while the cross-hair moves over it; and the shipped indicators over 3,000 visible bars.

#include <algorithm>
#include <chrono>
#include <cmath>
#include <cstdio>

#include "Goals.h"
#include "data/formula/CFormulaMgr.h"
#include "harness/BuiltInMarket.h"
#include "pages/kchart/chips/CChipGraph.h"
#include "pages/kchart/indicator/CFormulaBlock.h"
#include "sys/Zone.h"
#include "widgets/looks/CImageMgr.h"
#include "widgets/looks/CLookAndFeelMgr.h"

namespace {

// A series made by formula, without chance or a market, so that runs can be compared. Three sine
// waves of different length keep the close between 12.25 and 27.75, and each bar opens where the
// one before it closed.
class Bars : public CK_Data
{
public:
    Bars (int count, int shown)
    {
        std::vector<v1::HisQuote> made;
        double close = 20;
        for (int i = 0; i < count; ++i)
        {
            v1::HisQuote bar;
            bar.time = 1'450'000'000 + 86'400LL * i;
            bar.open = close;
            bar.close = close = 20 + 6 * std::sin (i * 0.01) + 1.5 * std::sin (i * 0.37) + std::sin (i * 1.9) / 4;
            bar.high = std::max (bar.open, bar.close) + 0.4;
            bar.low = std::min (bar.open, bar.close) - 0.4;
            // The product is divided last, in whole numbers. The remainder runs from 0 to 10,
            // which gives 5 to 8 million: bar 1 has 7 % 11 = 7 and thus 7,100,000.
            bar.volume = 5'000'000 + 3'000'000LL * (i * 7 % 11) / 10;
            bar.amount = (bar.high + bar.low) / 2 * double (bar.volume);
            made.push_back (bar);
        }
        bars = KBars (made);
        code = "SH600000";
        instrument.code = "SH600000";
        instrument.type = v1::objStock;
        instrument.decimals = 2;
        // The window lies at the newest end: with 2,000 bars and 600 shown it goes from 1400 to
        // 1999.
        first = count - shown;
        last = count - 1;
        setVisibleCount (shown);
        calcMaxMin();
    }
};

// Time by the clock for one call, on a clock that is never set back.
double milliseconds (const std::function<void()>& work)
{
    const auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double, std::milli> (std::chrono::steady_clock::now() - start).count();
}

}

int main()
{
    const juce::ScopedJuceInitialiser_GUI messageThread;
    const test::BuiltInMarket market;
    CLookAndFeelMgr::getInstance();
    CFormulaMgr::getInstance()->loadAll();
    int result = 0;
    {
        constexpr int moves = 100;
        Bars series (2000, 600);
        auto* calculator = CChipCalc::getInstance();
        calculator->setSource (&series);
        CChipGraph panel ("chip", {});
        panel.handleMessage (CallsMessage (R"({"FunctionNo": 230, "Size": 600})"));
        panel.setSize (300, 820);
        panel.handleCommandMessage (CChipGraph::readChips);
        juce::Image picture (juce::Image::RGB, 300, 820, true, juce::SoftwareImageType());
        double calculated = 0, shown = 0, worst = 0;
        for (int i = 0; i < moves; ++i)
        {
            // The offset goes from 0 to 594 and so stays within the 600 visible bars.
            series.setMarkOffset (i * 6);
            // The calculator comes first, as a cross-hair that has moved asks for new chips before
            // the panel follows it.
            const double one = milliseconds ([&] { calculator->update(); panel.onCursor (i * 5, 20); });
            const double paint = milliseconds ([&] { juce::Graphics g (picture); panel.paintEntireComponent (g, true); });
            calculated += one;
            shown += paint;
            worst = std::max (worst, one + paint);
        }
        // The exit code tells whether chips were worked out at all: without a positive average
        // cost the program ends with 1, however quick it was.
        result = calculator->getChips().averageCost() > 0 ? 0 : 1;
        std::printf ("chips: worked out in %.3f ms, painted in %.3f ms a move, at worst %.3f together\n", calculated / moves, shown / moves, worst);

        Bars wide (5000, 3000);
        juce::Image pane (juce::Image::RGB, 1600, 180, true, juce::SoftwareImageType());
        for (const char* name : { "MA", "VOL", "MACD", "KDJ" })
        {
            CFormulaBlock block;
            block.setFormula (&wide, name, nullptr);
            block.setSize (1600, 180);
            // Here the quickest of twenty rounds counts, not the mean as for the chips, which
            // leaves out rounds that something else on the machine held up. Any real time is below
            // the 1e9 they start from.
            double run = 1e9, paint = 1e9;
            for (int i = 0; i < 20; ++i)
            {
                run = std::min (run, milliseconds ([&] { block.recalculate(); }));
                paint = std::min (paint, milliseconds ([&] { juce::Graphics g (pane); block.paintEntireComponent (g, true); }));
            }
            std::printf ("%-5s over 3,000 of 5,000 bars: run in %.2f ms, painted in %.2f ms\n", name, run, paint);
        }
        // The calculator is shared and outlives this block, while the series ends with it. It has
        // to let go of the pointer before that.
        calculator->dropSource (&series);
        goalAtMost ("indicators.chips", (calculated + shown) / moves, "ms a move", 1);
    }
    CLookAndFeelMgr::deleteInstance();
    CImageMgr::deleteInstance();
    return result;
}
