#include "pages/drawing/settings/CSet_Line.h"

#include "data/drawing/LineOptionMgr.h"
#include "pages/drawing/settings/CLinePropty_Component.h"
#include "pages/drawing/shapes/Tool.h"
#include "widgets/dialogs/CQNCommonDialog.h"
#include "widgets/looks/Fonts.h"

static const juce::Colour fieldInk (0xff333333), paper (0xfffafafa);

static bool isNote (const Line_Data& line)
{
    const auto* tool = findTool (line.Id);
    return tool != nullptr && tool->isNote();
}

void CSet_Line::addRow (std::vector<Row>& rows, const Line_Data& line, bool isSelected)
{
    const auto row = std::find_if (rows.begin(), rows.end(), [&] (auto& other) { return other.line.Id == line.Id; });

    if (row != rows.end())
        row->isSelected = row->isSelected || isSelected;
    else if (! isNote (line) || isSelected)
        rows.push_back ({ line, isSelected });
}

CSet_Line::CSet_Line (std::vector<Row> r, std::function<void (const Line_Data&)> f) : rows (std::move (r)), styleChanged (std::move (f))
{
    for (int id : { int (juce::ComboBox::textColourId), int (juce::ComboBox::outlineColourId), int (juce::ComboBox::buttonColourId),
                    int (juce::ComboBox::arrowColourId), int (juce::PopupMenu::textColourId) })
        look.setColour (id, fieldInk);
    look.setColour (juce::ComboBox::backgroundColourId, paper);
    look.setColour (juce::PopupMenu::backgroundColourId, paper);
    look.setColour (juce::PopupMenu::highlightedBackgroundColourId, juce::Colour (0xffc2c2c2));
    look.setColour (juce::PopupMenu::highlightedTextColourId, juce::Colours::white);
    look.setColour (juce::ScrollBar::thumbColourId, juce::Colour (0xffcacaca));
    look.setColour (juce::ScrollBar::trackColourId, juce::Colour (0xff9c9fa9));
    look.setColour (juce::ScrollBar::backgroundColourId, juce::Colours::white);
    setLookAndFeel (&look);

    for (auto* button : { &ok, &cancel })
    {
        styleDialogButton (*button, button == &cancel);
        addAndMakeVisible (button);
    }
    ok.onClick = [this] { accept(); };
    ok.setExplicitFocusOrder (2);                               // behind the text of a note
    cancel.onClick = [this] { endDialog (*this, accepted + 1); };

    list.setModel (this);
    list.setRowHeight (34);
    list.setColour (juce::ListBox::backgroundColourId, juce::Colour (0xffcccccc));
    list.getViewport()->setScrollBarsShown (true, false, true, false);
    list.getViewport()->setScrollBarThickness (11);
    addAndMakeVisible (list);
    setSize (420, 310);

    const auto selected = std::find_if (rows.begin(), rows.end(), [] (auto& row) { return row.isSelected; });
    list.updateContent();
    list.selectRow (selected != rows.end() ? int (selected - rows.begin()) : 0);
}

CSet_Line::~CSet_Line()
{
    editor.reset();
    setLookAndFeel (nullptr);
}

void CSet_Line::accept()
{
    for (const auto& row : rows)
        LineOptionMgr::getInstance()->setOption ({ row.line.Id, row.line });
    endDialog (*this, accepted);
}

void CSet_Line::selectedRowsChanged (int row)
{
    if (! juce::isPositiveAndBelow (row, rows.size()))
        return;

    auto& line = rows[size_t (row)].line;
    const auto changed = [this, &line] { styleChanged (line); };

    if (isNote (line))
        editor = std::make_unique<Set_TextDialog> (line, changed);
    else
        editor = std::make_unique<CLinePropty_Component> (line, changed);

    addAndMakeVisible (*editor);
    resized();
}

void CSet_Line::paintListBoxItem (int row, juce::Graphics& g, int width, int height, bool isSelected)
{
    if (! juce::isPositiveAndBelow (row, rows.size()))
        return;
    if (isSelected)
        g.fillAll (paper);
    g.setColour (fieldInk);
    g.setFont (makeYaHeiFont (18.0f));
    g.drawText (rows[size_t (row)].line.name, 0, 0, width, height, juce::Justification::centred);
}

void CSet_Line::paint (juce::Graphics& g)                       { g.fillAll (paper); }

void CSet_Line::resized()
{
    auto area = getLocalBounds();
    list.setBounds (area.removeFromLeft (100));
    const auto buttons = area.removeFromBottom (40);
    ok.setBounds (buttons.getRight() - 160, buttons.getY(), 70, 30);
    cancel.setBounds (buttons.getRight() - 80, buttons.getY(), 70, 30);
    if (editor != nullptr)
        editor->setBounds (area);
}
