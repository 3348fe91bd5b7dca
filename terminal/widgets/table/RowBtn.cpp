/*
 * Centres a button of 44 by 20 in a cell and reports its clicks through onCellClicked, with the
 * row and column read at the click.
 */
#include "widgets/table/RowBtn.h"

#include "widgets/buttons/CHvButton.h"
#include "widgets/looks/Fonts.h"

RowBtn::RowBtn()
    : button (std::make_unique<CHvButton> (juce::String::fromUTF8 ("解套"), CHvButton::horizontal))
{
    // The same colour for both states, so the background doesn't change under the mouse.
    for (const auto id : { colours::buttonBackground, colours::buttonBackgroundOver })
        button->setColour (id, juce::Colour (0xfff3e3d0));
    for (const auto id : { colours::buttonText, colours::buttonTextOver })
        button->setColour (id, juce::Colour (0xff875028));
    button->setFont (makeYaHeiFont (16.0f));
    button->setCornerSize (12.0f);
    button->setWantsKeyboardFocus (false);                          // the keys stay with the table
    button->onClick = [this]
    {
        if (onCellClicked != nullptr)
            onCellClicked (row, column);
    };
    addAndMakeVisible (*button);
}

// Defined here, where CHvButton is complete, as unique_ptr needs that to delete it.
RowBtn::~RowBtn() = default;

void RowBtn::resized()
{
    button->setBounds ((getWidth() - 44) / 2, (getHeight() - 20) / 2, 44, 20);
}
