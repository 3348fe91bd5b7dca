/*
 * Adds the number of items and the page size, as two labels, to the left of the page buttons.
 * setTotal turns items into pages and hands them to the base class, which calls back into the
 * overrides here for the look of the arrows and the layout.
 */
#include "widgets/table/CPageNumberBarEx.h"

#include "widgets/buttons/CHvButton.h"
#include "widgets/looks/Fonts.h"
#include "widgets/looks/Palette.h"

static constexpr int totalWidth = 60, perPageWidth = 65;

CPageNumberBarEx::CPageNumberBarEx()
{
    for (auto* label : { &totalLabel, &perPageLabel })
    {
        label->setColour (juce::Label::textColourId, juce::Colour (0xffabaeb0));
        label->setFont (juce::Font (15.0f, juce::Font::bold));
        label->setBorderSize (juce::BorderSize<int> (0));
        addAndMakeVisible (*label);
    }
}

void CPageNumberBarEx::setTotal (int items, int itemsPerPage, int wantedPage)
{
    // Input that makes no sense leaves everything as it was, and the page size below is never a
    // zero divisor.
    if (items < 0 || itemsPerPage < 1)
        return;
    // Rounds up: at 20 a page, 100 items give 119 / 20 = 5 pages and 101 give 120 / 20 = 6.
    const auto pages = (items + itemsPerPage - 1) / itemsPerPage;
    totalLabel.setText (juce::String::fromUTF8 ("共") + juce::String (items) + juce::String::fromUTF8 ("条"),
                        juce::dontSendNotification);
    // setPageCount ignores 0 pages, so the old buttons have to be cleared explicitly.
    if (items == 0)
    {
        clearPages();
        return;
    }
    perPageLabel.setText (juce::String (itemsPerPage) + juce::String::fromUTF8 ("条/页"), juce::dontSendNotification);
    // A page out of range goes back to the first, where the base class alone would take the last.
    // The labels are set before this, as it may call the listener.
    setPageCount (pages, wantedPage < 1 || wantedPage > pages ? 1 : wantedPage);
}

std::unique_ptr<CHvButton> CPageNumberBarEx::createNavButton (const juce::String& text)
{
    // The base colours come first and are then overridden, in the dark style only.
    auto button = CPageNumberBar::createNavButton (text);
    if (style != dark)
        return button;
    button->setFont (makeYaHeiFont (16.0f, juce::Font::bold));
    for (const auto id : { colours::buttonBackground, colours::buttonBackgroundOver, colours::buttonBackgroundOn })
        button->setColour (id, juce::Colour (0xff242424));
    button->setColour (colours::buttonText, juce::Colour (0xffabaeb0));
    for (const auto id : { colours::buttonTextOver, colours::buttonTextOn })
        button->setColour (id, juce::Colour (palette::blue));
    for (const auto id : { colours::buttonOutline, colours::buttonOutlineOver })
        button->setColour (id, juce::Colours::transparentBlack);
    return button;
}

void CPageNumberBarEx::rebuildNavigation()
{
    CPageNumberBar::rebuildNavigation();
    // With few pages the base class has just removed the editor.
    if (jumpEditor == nullptr)
        return;
    for (const auto id : { juce::TextEditor::outlineColourId, juce::TextEditor::focusedOutlineColourId })
        jumpEditor->setColour (id, juce::Colour (0xff363636));
    jumpEditor->setColour (juce::TextEditor::backgroundColourId, juce::Colours::transparentBlack);
}

void CPageNumberBarEx::resized()
{
    const auto y = (getHeight() - 20) / 2;
    // With 5 pages in a width of 600 the total is 125 + 170 = 295, so the labels start at 152 and
    // the buttons at 277.
    const auto left = layOut (totalWidth + perPageWidth, 16);
    totalLabel.setBounds (left, y, totalWidth, 20);
    perPageLabel.setBounds (totalLabel.getRight(), y, perPageWidth, 20);
}
