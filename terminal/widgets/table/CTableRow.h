#pragma once

// One row on the screen: paints its text cells itself and holds components only for the others. Owned by the list box,
// which shows one row of the table after the other in it.

#include <memory>
#include <vector>

#include <juce_gui_basics/juce_gui_basics.h>

class CTableListBox;

class CTableRow : public juce::Component,
                  public juce::TooltipClient
{
public:
    explicit CTableRow (CTableListBox& list) : owner (list) {}

    void update (int row, bool selected);
    juce::Component* findCell (int columnId) const;                 // null: a text cell

    void paint (juce::Graphics&) override;
    void resized() override;
    void mouseDown (const juce::MouseEvent&) override;
    void mouseDrag (const juce::MouseEvent&) override;
    void mouseUp (const juce::MouseEvent&) override;
    void mouseDoubleClick (const juce::MouseEvent&) override;
    juce::String getTooltip() override;

private:
    void keepPicture (bool);
    void click (const juce::MouseEvent&, bool released);            // the right button only selects: its menu opens at the release
    void tell (int clicked, const juce::MouseEvent&);

    struct Cell { int columnId; std::unique_ptr<juce::Component> component; };

    CTableListBox& owner;
    std::vector<Cell> cells;
    int row = -1;
    bool selected = false;
    bool dragging = false;
    bool selectOnRelease = false;                                   // a click on a selected row may begin a drag
};
