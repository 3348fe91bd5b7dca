/*
 * Fills a table with notices and lays a loading, empty or failure display over the same area.
 * setRows is the way out of the loading state: it drops whichever display is up, copies the
 * notices and puts up the empty state if there are none; showFailure goes through it too. The
 * table asks refreshComponentForCell for its cells, and their mouse events come back to cellMouse,
 * which drives the row highlight and the tip.
 */
#include "pages/message/RiskListView.h"

#include "widgets/looks/Fonts.h"

RiskListView::RiskListView()
{
    table.setLookAndFeel (&headLookAndFeel);
    setUpMessageTable (table, 14);
    const int flags = juce::TableHeaderComponent::visible | juce::TableHeaderComponent::resizable | juce::TableHeaderComponent::appearsOnColumnMenu;
    struct Entry { const wchar_t* name; Column id; int width, widest; };
    // Least and greatest width are equal in the first three columns, so dragging cannot change
    // them; detail may grow from 450 to 10000.
    for (const auto& one : { Entry { L"序号", number, 50, 50 }, Entry { L"日期", date, 150, 150 }, Entry { L"类别", kind, 70, 70 }, Entry { L"消息详情", detail, 450, 10000 } })
        table.getHeader().addColumn (one.name, one.id, one.width, one.width, one.widest, flags);
    addAndMakeVisible (table);
    tip.setColour (int (0xa1000002), juce::Colours::white);
    tip.setColour (int (0xa1000000), juce::Colour (0xff474747));
    tip.setColour (int (0xa1000001), juce::Colours::black);
}

RiskListView::~RiskListView()
{
    // Model and look are detached while the members are still whole, so the table uses neither
    // during its own destruction.
    table.setModel (nullptr);
    table.setLookAndFeel (nullptr);
}

void RiskListView::setRows (const std::vector<MessageNotice>& notices)
{
    loading.reset();
    emptyState.reset();
    tip.setVisible (false);
    hoverRow = -1;
    rows = notices;
    table.updateContent();
    table.repaint();
    table.setVisible (! rows.empty());
    // Even with rows present the layout must run, since it sets the width of the detail column.
    if (! rows.empty())
        return resized();
    showInstead (std::make_unique<emptyData_Component>());
    emptyState->setText (L"暂无数据");
}

void RiskListView::showFailure()
{
    // Clears the old rows and the loading display; the empty state this puts up is replaced by the
    // next call.
    setRows ({});
    showInstead (std::make_unique<Network_Error>());
}

void RiskListView::showInstead (std::unique_ptr<emptyData_Component> state)
{
    emptyState = std::move (state);
    addAndMakeVisible (*emptyState);
    resized();
}

void RiskListView::showLoading()
{
    // The rows stay in the table underneath until setRows or showFailure ends the loading.
    emptyState.reset();
    loading = std::make_unique<Loading_Component> (1);
    addAndMakeVisible (*loading);
    loading->startLoading();
    resized();
}

void RiskListView::resized()
{
    table.setBounds (getLocalBounds());
    // The 300 covers the fixed columns (50 + 150 + 70 = 270) and 30 spare: a width of 850 gives
    // detail 550. Before there is a width, 550 stands in.
    table.getHeader().setColumnWidth (detail, getWidth() > 0 ? getWidth() - 300 : 550);
    table.updateContent();
    for (auto* state : std::initializer_list<juce::Component*> { emptyState.get(), loading.get() })
        if (state != nullptr)
            state->setBounds (getLocalBounds());
}

void RiskListView::paintRowBackground (juce::Graphics& g, int row, int width, int height, bool)
{
    if (row == hoverRow)
    {
        g.setColour (juce::Colour (0xfff6f7f9));
        g.fillRect (0, 0, width, height - 1);
    }
    drawMessageRow (g, table.getHeader(), width, height);
}

juce::Component* RiskListView::refreshComponentForCell (int row, int column, bool, juce::Component* existing)
{
    // Owns the old cell from here on: returning null for a row past the end deletes it, and so
    // does the reset below when it is of another type.
    std::unique_ptr<juce::Component> held (existing);
    if (! juce::isPositiveAndBelow (row, getNumRows()))
        return nullptr;
    auto* cell = dynamic_cast<CRecordCell*> (existing);
    if (cell == nullptr)
        held.reset (cell = new CRecordCell);

    const auto& notice = rows[size_t (row)];
    const auto centred = juce::Justification::centred;
    cell->setFont (makeYaHeiFont (18.0f));
    switch (column)
    {
        case number: cell->setText (centred, 0, juce::String (row + 1), 0); break;
        case date:   cell->setText (centred, 0, notice.noticeTime, 0); break;
        case kind:   cell->setText (centred, 0, notice.kindName, 2); break;
        default:     cell->setText (juce::Justification::centredLeft, 8, notice.content, 8); break;
    }
    // Set anew at each refresh because the table reuses cells for other rows, and an old callback
    // would report the wrong one.
    cell->onMouse = [this, cell, row, column] (auto&, CRecordCell::EMouseEvent event) { cellMouse (*cell, row, column, event); };
    cell->repaint();
    return held.release();
}

// A text that does not fit its cell is shown whole beside it.
void RiskListView::cellMouse (juce::Component& cell, int row, int column, CRecordCell::EMouseEvent event)
{
    if (event != CRecordCell::entered && event != CRecordCell::left)
        return;
    const int width = table.getHeader().getColumnWidth (detail);
    // Measured with the font that refreshComponentForCell sets; the two must stay equal. In a
    // column of 450 a text wider than 440 counts as cut. The row is checked again because the list
    // may have become shorter since the cell was filled.
    const bool isCut = event == CRecordCell::entered && column == detail && juce::isPositiveAndBelow (row, getNumRows())
                    && textWidth (makeYaHeiFont (18.0f), rows[size_t (row)].content) > width - 10;
    if (isCut)
        tip.showTip (&cell, rows[size_t (row)].content, TipComponentExx::belowOrAbove, width - 60, -1, 100000);
    else
        tip.setVisible (false);
    // Going from row 3 to row 4 brings two events: left clears the highlight and repaints row 3,
    // entered sets it and repaints row 4.
    hoverRow = event == CRecordCell::entered ? row : -1;
    table.repaintRow (row);
}
