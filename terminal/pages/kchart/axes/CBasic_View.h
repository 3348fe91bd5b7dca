#pragma once

// Base of what is drawn in a pane over one series: candles, lines of a formula. No component: its pane gives it a
// rectangle and has it paint. Message thread.

#include "pages/kchart/axes/ChartScale.h"
#include "widgets/looks/Colours.h"

class CBasic_View
{
public:
    virtual ~CBasic_View() = default;

    virtual void paint (juce::Graphics&)                        {}
    virtual void setBounds (juce::Rectangle<int> area)          { bounds = area; invalidate(); }
    virtual bool selectAt (juce::Point<int>)                    { return false; }        // and keeps whether it was hit
    virtual int hitTest (int /*x*/, int /*y*/, bool /*clamp*/)  { return -1; }           // slot; clamp: whatever the height
    virtual void invalidate()                                   {}                       // series, window or range have changed

    void setScaleMode (int mode)                                { scale.setMode (mode); invalidate(); }
    void setTopMargin (int pixels)                              { topMargin = pixels; invalidate(); }
    const ChartScale& getScale() const                          { return scale; }
    bool isSelected() const                                     { return selected; }
    void setSelected (bool is)                                  { selected = is; }

    int colourOverride = -1;                                    // colour id of everything; -1: its own colours

protected:
    static juce::Colour colour (int id)                         { return juce::LookAndFeel::getDefaultLookAndFeel().findColour (id); }

    // Pane, bars and range. Whoever has an axis of its own takes the range from there afterwards.
    void fitTo (const CGraphBasicData& series)
    {
        scale.setPane (bounds, topMargin);
        scale.follow (series);
    }

    juce::Rectangle<int> bounds;
    ChartScale scale;
    int topMargin = ChartScale::roomyTop;
    bool selected = false;
};
