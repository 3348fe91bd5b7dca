#pragma once

// The dialog "画线设置": a row for each kind of line on the chart, and its editor. Every change shows on the chart at once;
// the caller takes them back unless the dialog ends with `accepted`.

#include <juce_gui_basics/juce_gui_basics.h>

#include "data/drawing/Line_Data.h"
#include "pages/drawing/toolbar/DeleteLineComponent.h"
#include "widgets/looks/LookAndFeel_S1.h"

class CSet_Line final : public juce::Component, private juce::ListBoxModel
{
public:
    static constexpr int accepted = 1;

    struct Row { Line_Data line; bool isSelected = false; };
    static void addRow (std::vector<Row>&, const Line_Data&, bool isSelected);     // a text note only when it is selected

    CSet_Line (std::vector<Row>, std::function<void (const Line_Data&)> styleChanged);
    ~CSet_Line() override;

    void paint (juce::Graphics&) override;
    void resized() override;

private:
    int getNumRows() override                                   { return int (rows.size()); }
    void paintListBoxItem (int row, juce::Graphics&, int width, int height, bool isSelected) override;
    void selectedRowsChanged (int row) override;
    void returnKeyPressed (int) override                        { accept(); }
    juce::MouseCursor getMouseCursorForRow (int) override       { return juce::MouseCursor::PointingHandCursor; }
    void accept();

    std::vector<Row> rows;
    const std::function<void (const Line_Data&)> styleChanged;
    LookAndFeel_S1 look;
    juce::ListBox list;
    std::unique_ptr<juce::Component> editor;
    CHvButton ok { juce::String (L"确 定") }, cancel { juce::String (L"取 消") };

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (CSet_Line)
};
