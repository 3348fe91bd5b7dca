/*
 * Styles and places the three text buttons of the title row on a black, framed strip. The
 * constructor gives them the same look and then fixes the size of the strip, which makes resized()
 * place them. Clicks are left to the owner, who reaches the buttons directly as public members.
 */
#include "pages/minute/M_Title_Button.h"

#include "widgets/looks/Fonts.h"
#include "widgets/looks/Palette.h"

static const juce::Colour frame (0xff282828);        // as the row of tabs beside it, dark in both themes

M_Title_Button::M_Title_Button()
{
    for (auto* button : { &myStock, &overlay, &auction })
    {
        button->setFont (makeYaHeiFont (16.0f));
        button->setWantsKeyboardFocus (false);
        // With transparent backgrounds the black of paint() shows through, so the text colour
        // alone tells hover and on from the normal state.
        for (const int id : { colours::buttonBackground, colours::buttonBackgroundOver, colours::buttonBackgroundOn })
            button->setColour (id, juce::Colours::transparentWhite);
        button->setColour (colours::buttonText, juce::Colour (0xffabaeb0));
        for (const int id : { colours::buttonTextOver, colours::buttonTextOn })
            button->setColour (id, juce::Colour (palette::blue));
        for (const int id : { colours::buttonOutline, colours::buttonOutlineOver })
            button->setColour (id, frame);
        addAndMakeVisible (button);
    }
    setSize (width, height);
}

// Minus while the stock is in the list, plus while it is not.
void M_Title_Button::setInMyStocks (bool isIn)       { myStock.setButtonText (isIn ? juce::String (L"-自选") : juce::String (L"+自选")); }

void M_Title_Button::paint (juce::Graphics& g)
{
    g.fillAll (juce::Colours::black);
    g.setColour (frame);
    g.drawRect (getLocalBounds());
}

void M_Title_Button::resized()
{
    // The buttons take 56 + 45 + 45 = 146 of the 147 pixels, which leaves one at the left for the
    // frame of the strip.
    auto area = getLocalBounds();
    myStock.setBounds (area.removeFromRight (56));
    overlay.setBounds (area.removeFromRight (45));
    auction.setBounds (area.removeFromRight (45));
}
