#pragma once

// A text of many lines to read, without a frame of its own. Message thread.

#include <juce_gui_basics/juce_gui_basics.h>

#include "widgets/looks/Fonts.h"

class LongText : public juce::TextEditor
{
public:
    LongText (juce::Colour colour, juce::Colour scrollBar)
    {
        setMultiLine (true, true);
        setReadOnly (true);
        setCaretVisible (false);
        setScrollBarThickness (13);
        for (const auto id : { backgroundColourId, outlineColourId, focusedOutlineColourId, shadowColourId })
            setColour (id, juce::Colours::transparentBlack);
        setColour (textColourId, colour);
        setFont (makeYaHeiFont (20.0f));
        for (auto* child : getChildren())
            if (auto* view = dynamic_cast<juce::Viewport*> (child))
                view->getVerticalScrollBar().setColour (juce::ScrollBar::thumbColourId, scrollBar);
    }
};
