/*
 * Shows one legend entry, drawing a square in the series' colour beside its name, or putting a
 * toggle button where the square would be. A click flips the button's state, swaps its picture and
 * then reports the new state, first to the button's callback and through it to the label's. Both
 * callbacks are looked up at the time of the click, so an owner may set them after construction.
 */
#include "widgets/curve/CBlockLabel.h"

#include "widgets/looks/CImageMgr.h"
#include "widgets/looks/Fonts.h"
#include "widgets/looks/Palette.h"

CBlockImgBtn::CBlockImgBtn (std::vector<juce::Image> pictures)
    : images (std::move (pictures))
{
    onClick = [this]
    {
        state = ! state;
        showState();
        // The copy keeps the handler alive while it runs, even if it assigns a new onToggle.
        if (const auto tell = onToggle)
            tell (state);
    };
    showState();
}

void CBlockImgBtn::showState()
{
    if (images.size() < 2)
        return;
    const auto& image = images[state ? 1 : 0];
    const juce::Colour none (0x00ffffff);
    setImages (false, true, true, image, 1.0f, none, image, 1.0f, none, image, 1.0f, none);
}

CBlockLabel::CBlockLabel (const juce::String& n, juce::Colour c, bool withButton)
    : name (n), colour (c)
{
    if (! withButton)
        return;
    std::vector<juce::Image> images;
    CImageMgr::getInstance()->getImages (colour == juce::Colour (0xfff04848)   ? pictures::blockRed
                                         : colour == juce::Colour (palette::blue) ? pictures::blockBlue
                                                                               : pictures::blockOrange,
                                         images);
    button = std::make_shared<CBlockImgBtn> (std::move (images));
    button->onToggle = [this] (bool on)
    {
        if (const auto tell = onToggle)
            tell (on);
    };
    addAndMakeVisible (*button);
}

int CBlockLabel::getTextWidth() const
{
    return textWidth (makeYaHeiFont (18.0f), name) + 3;
}

void CBlockLabel::paint (juce::Graphics& g)
{
    if (button == nullptr)
    {
        g.setColour (colour);
        g.fillRect (0, (getHeight() - 14) / 2 + 1, 14, 14);
    }
    // The name starts at 21, right of the square or button, so an item no wider than that shows no
    // text.
    if (getWidth() <= 21)
        return;
    g.setColour (juce::Colour (0xffabaeb0));
    g.setFont (makeYaHeiFont (18.0f));
    g.drawText (name, getLocalBounds().withTrimmedLeft (21), juce::Justification::centredLeft, true);
}

void CBlockLabel::resized()
{
    if (button != nullptr)
        button->setBounds (0, (getHeight() - 16) / 2 + 1, 16, 16);
}
