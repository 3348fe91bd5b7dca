// A minute chart with five whole days in three panes, as others embed it, painted into a picture only where it asked for it, as a
// window does; then a new price in its last minute.

#include <algorithm>
#include <cstring>
#include <ctime>
#include <filesystem>

#include "Goals.h"
#include "data/minute/MinuteTime.h"
#include "harness/BuiltInMarket.h"
#include "pages/minute/MinuteView.h"
#include "sys/Zone.h"
#include "widgets/looks/CLookAndFeelMgr.h"

namespace {

constexpr int width = 1600, height = 900;

double processorMilliseconds()
{
    timespec t {};
    clock_gettime (CLOCK_PROCESS_CPUTIME_ID, &t);
    return 1e3 * double (t.tv_sec) + 1e-6 * double (t.tv_nsec);
}

void run (int milliseconds)                          { juce::MessageManager::getInstance()->runDispatchLoopUntil (milliseconds); }

// Collects what the chart wants painted.
struct Dirty : juce::CachedComponentImage
{
    explicit Dirty (juce::Component& c) : component (c) {}
    void paint (juce::Graphics&) override {}
    bool invalidateAll() override                               { areas = component.getLocalBounds(); return true; }
    bool invalidate (const juce::Rectangle<int>& area) override { areas.add (area); return true; }
    void releaseResources() override {}

    juce::Component& component;
    juce::RectangleList<int> areas;
};

struct Chart
{
    Chart()
    {
        panel.setSize (width, height);
        panel.setVisible (true);
        panel.setCachedComponentImage (dirty);
        panel.setCode ("SH600000");
        panel.setDays (Min_Data::mostDays);
        while (panel.getMinutes().getDays().size() < size_t (Min_Data::mostDays))
            run (5);
        paintAfter ([] {});
    }

    template <class Change> double paintAfter (Change change)
    {
        const auto start = processorMilliseconds();
        change();
        if (! dirty->areas.isEmpty())
        {
            juce::LowLevelGraphicsSoftwareRenderer renderer (picture, {}, dirty->areas);
            juce::Graphics g (renderer);
            dirty->areas.clear();
            panel.paintEntireComponent (g, true);
        }
        return processorMilliseconds() - start;
    }

    template <class Change> double median (int times, Change change)
    {
        std::vector<double> all;
        for (int i = 0; i < times; ++i)
            all.push_back (paintAfter ([&] { change (i); }));
        std::nth_element (all.begin(), all.begin() + times / 2, all.end());
        return all[size_t (times / 2)];
    }

    MinuteView panel { "bench", {}, { "VOL", "CJE", "MACD" } };
    Dirty* dirty = new Dirty (panel);                // the panel deletes it
    juce::Image picture { juce::Image::ARGB, width, height, true };
};

void repaintAll (juce::Component& c)
{
    c.repaint();
    for (auto* child : c.getChildren())
        repaintAll (*child);
}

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
    const double frame = chart.median (60, [&] (int) { repaintAll (chart.panel); });
    auto minute = chart.panel.getMinutes().getDays().back()->minutes.back();
    const double last = minute.price;
    std::vector<double> prices;
    for (int i = 0; i < 80; ++i)
    {
        minute.price = last * (1 + (i % 5) * 0.0005);
        minute.volume += 100;
        push (minute);
        prices.push_back (chart.paintAfter ([] { run (1); }));
    }
    std::nth_element (prices.begin(), prices.begin() + 40, prices.end());

    const double cross = chart.median (60, [&] (int i)
    {
        chart.panel.keyPressed (juce::KeyPress (i % 20 < 10 ? juce::KeyPress::leftKey : juce::KeyPress::rightKey));
        run (1);
    });
    if (argc > 1)                                    // what was painted, for a person to look at
    {
        const juce::File file { juce::String (argv[1]) };
        file.deleteFile();
        juce::PNGImageFormat().writeImageToStream (chart.picture, *file.createOutputStream());
    }
    std::printf ("five days in four panes at %d x %d; the cross-hair moves in %.2f ms\n", width, height, cross);
    goalAtMost ("minute.frame", frame, "ms", 3);
    goalAtMost ("minute.price", prices[40], "ms", 1);
}
