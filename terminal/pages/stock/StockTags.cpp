#include "pages/stock/StockTags.h"

#include "widgets/looks/Fonts.h"
#include "widgets/looks/Palette.h"

static constexpr int gap = 5, inset = 8, labelHeight = 19;

void StockLogo::setTags (const juce::StringArray& texts)
{
    tags = texts;
    contentWidth = 0;
    for (const auto& tag : tags)
        contentWidth += textWidth (makeYaHeiFont (16.0f), tag) + inset + gap;
    repaint();
}

void StockLogo::paint (juce::Graphics& g)
{
    const auto font = makeYaHeiFont (16.0f);
    g.setFont (font);
    int x = 0;
    for (const auto& tag : tags)
    {
        const juce::Rectangle<int> label (x, 0, textWidth (font, tag) + inset, labelHeight);
        g.setColour (juce::Colour (palette::blue));
        g.fillRect (label);
        g.setColour (juce::Colours::white);
        g.drawText (tag, label, juce::Justification::centred, false);
        x = label.getRight() + gap;
    }
}

StockTicker::StockTicker()
{
    hold (logo);
    setInterceptsMouseClicks (false, false);
}

void StockTicker::setTags (const juce::StringArray& tags)
{
    logo.setTags (tags);
    moves = tags.size() > 3;
    resized();
}

void StockTicker::resized()
{
    if (moves)
        return setContentWidth (logo.getContentWidth());
    setMoving (false);
    logo.setBounds (getLocalBounds().removeFromRight (logo.getContentWidth()));
}
