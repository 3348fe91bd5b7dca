/*
 * Centres a button of fixed size in a cell and hands its clicks to onCellClicked with the row and
 * column read at the click.
 */
#include "widgets/table/DeleteBtn.h"

#include "widgets/buttons/SubHvButton.h"
#include "widgets/looks/CImageMgr.h"
#include "widgets/looks/Palette.h"

DeleteBtn::DeleteBtn()
    : button (std::make_shared<SubHvButton> (juce::String::fromUTF8 ("删除"), SubHvButton::plain))
{
    std::vector<juce::Image> images;
    // With fewer than three pictures the button keeps its text alone.
    if (CImageMgr::getInstance()->getImages (pictures::clear, images) && images.size() > 2)
        button->setImages (images[0], images[1], SubHvButton::imageLeft);
    // Transparent in both states, so the row shows through and the text colour marks the mouse.
    for (const auto id : { colours::buttonBackground, colours::buttonBackgroundOver })
        button->setColour (id, juce::Colours::transparentBlack);
    button->setColour (colours::buttonTextOver, juce::Colour (palette::blue));
    button->setColour (colours::buttonText, juce::Colour (0xffabaeb0));
    button->setFont (juce::Font (18.0f));
    button->setWantsKeyboardFocus (false);                          // the keys stay with the table
    button->onClick = [this]
    {
        if (onCellClicked != nullptr)
            onCellClicked (row, column);
    };
    addAndMakeVisible (*button);
}

DeleteBtn::~DeleteBtn() = default;

void DeleteBtn::resized()
{
    // A cell 100 wide puts the button at x 20, one 50 wide at -5 with both sides cut off.
    button->setBounds ((getWidth() - 60) / 2, (getHeight() - 20) / 2, 60, 20);
}
