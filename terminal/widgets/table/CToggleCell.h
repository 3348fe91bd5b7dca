/*
 * Joins a toggle, the look that paints it and a row key in one cell.
 */
#pragma once

// A selector or a check box in a table cell.

#include "widgets/table/BaseCellComponent.h"

class CToggleCell : public BaseCellComponent
{
public:
    // The order counts: the value reaches TableLookAndFeel as a number, 0 for the disc and 1 for
    // the box.
    enum Style { roundSelector, checkBox };

    explicit CToggleCell (Style);
    ~CToggleCell() override;

    // Takes effect at the next resized().
    void setPlacement (int justification)                           { placement = justification; }
    void setToggleState (bool);                                     // tells nobody
    bool getToggleState() const                                     { return toggle.getToggleState(); }
    void setRowKey (const std::string& key)                         { rowKey = key; }
    const std::string& getRowKey() const                            { return rowKey; }

    void setCellData (std::shared_ptr<CCellBase>, int row, int columnIndex, bool repaintNow) override;
    void resized() override;

private:
    int placement = juce::Justification::centred;
    // Declared before the toggle, so it is destroyed after it.
    std::unique_ptr<juce::LookAndFeel> look;
    juce::ToggleButton toggle;
    std::string rowKey;
};
