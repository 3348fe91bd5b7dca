// A minute chart with five whole days in three panes, as others embed it, painted into a picture only where it asked for it, as a
// window does; then a new price in its last minute.

#include <algorithm>
#include <cstring>
#include <filesystem>

#include "Goals.h"
#include "Painted.h"
#include "data/minute/MinuteTime.h"
#include "harness/BuiltInMarket.h"
#include "pages/minute/MinuteView.h"
#include "sys/Zone.h"
#include "widgets/looks/CLookAndFeelMgr.h"

namespace {

constexpr int width = 1600, height = 900;

void run (int milliseconds)                          { juce::MessageManager::getInstance()->runDispatchLoopUntil (milliseconds); }

struct Chart
{
    Chart()
    {
        panel.setSize (width, height);
        panel.setVisible (true);
        panel.setCode ("SH600000");
        panel.setDays (Min_Data::mostDays);
        while (panel.getMinutes().getDays().size() < size_t (Min_Data::mostDays))
            run (5);
        painted.after ([] {});
    }

    MinuteView panel { "bench", {}, { "VOL", "CJE", "MACD" } };
    Painted painted { panel, width, height };
};

// As the market sends it, up to the message loop: what the chart itself then does is measured.
void push (const v1::HisQuote& minute)
{
    veltra::MinChart record;
    record.head.code = "SH600000";
    record.head.date = std::int32_t (midnightOf (minute.time));
    record.head.status = 4;
    record.minutes = { minute };
    mdlink::market::push<mdlink::FetchMinData> ("SH600000", record);
    mdlink::market::settle();
}

}

int main (int argc, char** argv)
{
    std::filesystem::current_path (PROGRAM_FOLDER);
    test::BuiltInMarket market ("2024-01-05 14:50:00");
    juce::ScopedJuceInitialiser_GUI gui;
    CLookAndFeelMgr::getInstance();

    Chart chart;
    const double frame = chart.painted.median (60, [&] (int) { chart.painted.repaintAll(); });
    auto minute = chart.panel.getMinutes().getDays().back()->minutes.back();
    const double last = minute.price;
    std::vector<double> prices;
    for (int i = 0; i < 80; ++i)
    {
        minute.price = last * (1 + (i % 5) * 0.0005);
        minute.volume += 100;
        push (minute);
        prices.push_back (chart.painted.after ([] { run (1); }));
    }
    std::nth_element (prices.begin(), prices.begin() + 40, prices.end());

    const double cross = chart.painted.median (60, [&] (int i)
    {
        chart.panel.keyPressed (juce::KeyPress (i % 20 < 10 ? juce::KeyPress::leftKey : juce::KeyPress::rightKey));
        run (1);
    });
    if (argc > 1)                                    // what was painted, for a person to look at
        chart.painted.save (argv[1]);
    std::printf ("five days in four panes at %d x %d; the cross-hair moves in %.2f ms\n", width, height, cross);
    goalAtMost ("minute.frame", frame, "ms", 3);
    goalAtMost ("minute.price", prices[40], "ms", 1);
}
