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
            {
                view->getVerticalScrollBar().setColour (juce::ScrollBar::thumbColourId, scrollBar);
                viewport = view;
            }
    }

    // The framework leaves these out in a text that is only read.
    bool keyPressed (const juce::KeyPress& key) override
    {
        const bool isUp = key.isKeyCode (juce::KeyPress::pageUpKey);
        if (! isUp && ! key.isKeyCode (juce::KeyPress::pageDownKey))
            return juce::TextEditor::keyPressed (key);
        const int page = viewport->getViewHeight() - int (getFont().getHeight());
        viewport->setViewPosition (0, viewport->getViewPositionY() + (isUp ? -page : page));
        return true;
    }

private:
    juce::Viewport* viewport = nullptr;
};
