/*
 * Shows a cell's text as a toggle and passes its clicks to onCellClicked with the row and column
 * the cell has at that moment. Filling the cell sets the toggle without a notification, so it
 * doesn't count as a click.
 */
#include "widgets/table/CToggleCell.h"

#include "widgets/table/TableLookAndFeel.h"

CToggleCell::CToggleCell (Style style)
    : look (std::make_unique<TableLookAndFeel> (style))
{
    toggle.setLookAndFeel (look.get());
    toggle.setWantsKeyboardFocus (false);
    toggle.onClick = [this]
    {
        if (onCellClicked != nullptr)
            onCellClicked (row, column);
    };
    addAndMakeVisible (toggle);
}

CToggleCell::~CToggleCell()
{
    toggle.setLookAndFeel (nullptr);
}

void CToggleCell::setToggleState (bool state)
{
    toggle.setToggleState (state, juce::dontSendNotification);
}

void CToggleCell::setCellData (std::shared_ptr<CCellBase> data, int newRow, int columnIndex, bool repaintNow)
{
    BaseCellComponent::setCellData (std::move (data), newRow, columnIndex, repaintNow);
    // Text that doesn't start with a number reads as 0, so "0", "abc" and an empty text switch the
    // toggle off; without data the last state stays.
    if (cellData != nullptr)
        setToggleState (cellData->text.getIntValue() != 0);
}

void CToggleCell::resized()
{
    const auto size = juce::jmin (13, getWidth());
    // In a cell 40 wide x is 25 at the right and 13 in the centre.
    const auto x = placement == juce::Justification::centredRight ? getWidth() - size - 2 : (getWidth() - size) / 2;
    toggle.setBounds (x, (getHeight() - size) / 2, size, size);
}
