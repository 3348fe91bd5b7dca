#include "pages/minute/SecondBlock.h"

#include "widgets/curve/KeptPicture.h"
#include "widgets/curve/PixelFill.h"
#include "widgets/looks/Colours.h"

static constexpr int paneTitleHeight = 20;

SecondBlock::SecondBlock (const Min_Data& data, const XCoordinate& x, const juce::String& name)
    : timeAxis (x), formula (data, false), view (data, formula, x, valueAxis), title (data, formula)
{
    formula.setFormula (name);
    addAndMakeVisible (valueAxis);
    addAndMakeVisible (view);
    addAndMakeVisible (title);
    setInterceptsMouseClicks (false, false);
    setOpaque (true);
    setCachedComponentImage (new KeptPicture (*this));
}

void SecondBlock::setFormula (const juce::String& name)
{
    if (! formula.setFormula (name))
        return;
    dataChanged (0);
    updateTitle();
}

void SecondBlock::dataChanged (std::int64_t since)
{
    formula.compute();
    const bool moved = valueAxis.update();
    view.repaintSince (moved ? 0 : since);
    placeTitle();
    if (! crossMode)
        updateTitle();
}

void SecondBlock::setCrossMode (bool on)
{
    crossMode = on;
    updateTitle();
}

void SecondBlock::updateTitle()                      { title.update (crossMode ? timeAxis.getCursorMoment() : -1); }

void SecondBlock::paint (juce::Graphics& g)          { PixelFill (g).all (findColour (colours::panel)); }

void SecondBlock::paintOverChildren (juce::Graphics& g)
{
    PixelFill (g).frame (view.getBounds(), findColour (colours::minuteFrame));
}

void SecondBlock::resized()
{
    auto area = getLocalBounds();
    valueAxis.setBounds (area.removeFromLeft (BasicXCoordinate::margin));
    view.setBounds (area.withTrimmedRight (BasicXCoordinate::margin));
    valueAxis.update();
    placeTitle();
}

void SecondBlock::placeTitle()                       // right of the auction, whose bars hang from the top
{
    title.setBounds (view.getBounds().withTrimmedLeft (timeAxis.getAuctionAreaWidth()).withHeight (paneTitleHeight));
}
