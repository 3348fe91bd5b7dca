// The table view with a whole market in it: scrolled from top to bottom, sorted, and with changing prices. Painted into
// a picture, only where it asked for it, as a window does.

#include <algorithm>
#include <ctime>
#include <filesystem>
#include <numeric>

#include <malloc.h>

#include "Goals.h"
#include "Painted.h"
#include "sys/Zone.h"
#include "widgets/looks/CLookAndFeelMgr.h"
#include "widgets/looks/Colours.h"
#include "widgets/table/CTableController.h"

namespace {

// A row is 25 pixels high, as the scrolling below assumes, so about 40 fit into the height. The
// columns take 50 + 19 * 90 = 1,760 pixels, which fits the width.
constexpr int rowCount = 5200, columnCount = 20, width = 1920, height = 1000;

// Plays the source of the data: when the table reports other visible rows, their records are made
// at once, on the same thread. So the time of a scrolled frame includes filling the rows.
struct Market : CTableView::Listener
{
    Market()
    {
        controller.setSize (width, height);
        controller.setVisible (true);                       // else nothing asks to be painted
        std::vector<TableColumnInfo> columns;
        const int visibleAndSortable = juce::TableHeaderComponent::visible | juce::TableHeaderComponent::sortable;
        for (int i = 0; i < columnCount; ++i)
            columns.push_back ({ "column" + juce::String (i), i == 2 ? juce::String (L"名称") : juce::String (L"涨幅%"),
                                 i == 0 ? 50 : 90, 30, -1, juce::Justification::centredRight, visibleAndSortable,
                                 i == 4 });
        controller.resetColumns (columns);
        controller.setRowCount (rowCount);
        order.resize (rowCount);
        // At first row n shows stock n. This must be filled before any call of setRow, which looks
        // its stock up here.
        std::iota (order.begin(), order.end(), 0);
        controller.updateContent();
        fill (0, 45);
    }

    // `end` is one past the last row. The model is told the range after its rows have been handed
    // over.
    void fill (int first, int end)
    {
        for (int row = first; row < end; ++row)
            setRow (row, 0);
        controller.model->keepRows (first, end);
    }

    // Makes a whole new record, though `cents` alters only the text of column 4. For stock 10 that
    // column has 70 + 524 = 594 and shows 5.94, or 6.94 with 100 cents more. The colour comes from
    // the value without the cents, so it stays.
    void setRow (int row, int cents)
    {
        // The latest start is 39, well inside the 50 characters, so a name always has four.
        static const juce::String characters (L"平安银行万科国农科技世纪星源深振业全新好神州高铁中绿电美丽生态深粮控股方大集团皇庭国际飞亚达富奥股份");
        const auto stock = order[(size_t) row];
        auto record = std::make_shared<stRowCellInfo>();
        record->index = row;
        // The key belongs to the stock and not to the row, so it moves along when the order
        // changes.
        record->key = std::to_string (600000 + stock);
        for (int column = 0; column < columnCount; ++column)
        {
            auto cell = std::make_shared<CCellBase>();
            const auto value = stock * 7 % 10000 + column * 131;
            cell->text = column == 0   ? juce::String (row + 1)
                         : column == 1 ? juce::String (record->key)
                         : column == 2 ? characters.substring (stock % 40, stock % 40 + 4)
                                       : juce::String ((value + (column == 4 ? cents : 0)) / 100.0, 2);
            cell->textColour = juce::Colour (column < 3 ? 0xfff0f0f0 : value % 2 == 0 ? 0xffff2d4b : 0xff01d56a);
            record->cells.push_back (std::move (cell));
        }
        controller.updateRow (std::move (record));
    }

    void tableVisibleRowsChanged (CTableView*, int first, int end) override { fill (first, end); }

    CTableController controller { this, 0xff };
    // Declared after the controller, which it refers to, so it is made later and destroyed
    // earlier.
    Painted painted { controller, width, height };
    std::vector<int> order;
};

// Sorts its own copy. The index is rounded down: of 200 values, 0.95 takes index 189. There must
// be at least one value.
double percentile (std::vector<double> values, double part)
{
    std::sort (values.begin(), values.end());
    return values[size_t (part * double (values.size() - 1))];
}

}

int main (int argc, char** argv)
{
    std::filesystem::current_path (PROGRAM_FOLDER);
    juce::ScopedJuceInitialiser_GUI gui;
    CLookAndFeelMgr::getInstance();
    Market market;
    auto& view = *market.controller.view->getListBox().getViewport();
    const auto run = [] { juce::MessageManager::getInstance()->runDispatchLoopUntil (20); };
    run();
    // A first full painting, whose time is dropped.
    market.painted.after ([&] { market.controller.repaint(); });

    std::vector<double> scrolled;
    // Zero means that the heap has not been read yet. The reading is taken at row 2,604, the first
    // step past the middle.
    size_t early = 0;
    for (int row = 0; row < rowCount - 40; row += 7)
    {
        scrolled.push_back (market.painted.after ([&]
        {
            view.setViewPosition (0, row * 25);
            market.controller.repaint();                    // as in a window, where every row has moved
        }));
        if (row >= rowCount / 2 && early == 0)              // by then the heap has settled
            early = mallinfo2().uordblks;
    }
    // Converted before subtracting, as the counters are unsigned and the heap may have shrunk.
    const auto grown = double (mallinfo2().uordblks) - double (early);

    std::vector<double> changed;
    view.setViewPosition (0, 0);
    market.painted.after ([&] { market.controller.repaint(); });
    for (int second = 1; second <= 200; ++second)
        changed.push_back (market.painted.after ([&]
        {
            // Fifty changes fall on 38 rows: the last twelve meet rows 0 to 11 again, with one
            // cent more.
            for (int i = 0; i < 50; ++i)
                market.setRow (i % 38, second * 100 + i / 38);
        }));

    const auto sorted = market.painted.after ([&]
    {
        // Row 0 now shows stock 5,199, so every visible row gets other contents.
        std::reverse (market.order.begin(), market.order.end());
        market.fill (0, 40);
    });
    if (argc > 1)                                           // what was painted, for a person to look at
        market.painted.save (argv[1]);

    // A thousand changes are 20 batches of 50. Milliseconds times 20, divided by the 1,000 of a
    // second and times 100, is the share in percent: 0.8 ms gives 1.6.
    std::printf ("scrolling: %.2f ms a frame, slowest %.2f; sorted anew: %.2f ms; 1,000 changed cells a second: %.1f "
                 "%% of a core\n",
                 percentile (scrolled, 0.5), percentile (scrolled, 1.0), sorted,
                 percentile (changed, 0.5) * 20.0 / 10.0);
    goalAtMost ("table.scroll", percentile (scrolled, 0.95), "ms", 5);
    goalAtMost ("table.50-cells", percentile (changed, 0.95), "ms", 2);
    goalAtMost ("table.memory", grown / 1024.0, "KB", 64);
}
