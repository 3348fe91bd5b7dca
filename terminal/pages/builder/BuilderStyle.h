#pragma once

// What the builder's pages and dialogs look like. Pages are black and dialogs white in every theme.

#include <juce_gui_basics/juce_gui_basics.h>

#include "widgets/looks/Fonts.h"
#include "widgets/looks/Palette.h"

namespace builder {

inline const juce::Colour accent (palette::blue), accentOver (0xff3fa2ff);
inline const juce::Colour page (0xff000000), line (0xff282828), outline (0xff363636), pageText (0xfff0f0f0), pageSubText (0xffabaeb0);
inline const juce::Colour dialog (0xffffffff), dialogField (0xfff6f7f9), dialogText (0xff333333), dialogSubText (0xff555555);

inline void setDialogScrollBar (juce::Viewport& view)
{
    view.setWantsKeyboardFocus (false);                         // what it shows has them
    view.setScrollBarsShown (true, false);
    view.setScrollBarThickness (10);
    view.getVerticalScrollBar().setColour (juce::ScrollBar::thumbColourId, juce::Colour (0xffd8dfe6));
    view.getVerticalScrollBar().setColour (juce::ScrollBar::trackColourId, juce::Colour (0xffadbac7));
}

inline void setLabel (juce::Label& label, const juce::String& text, juce::Colour colour, float height, int style = juce::Font::plain)
{
    label.setFont (makeYaHeiFont (height, style));
    label.setColour (juce::Label::textColourId, colour);
    label.setBorderSize ({});
    label.setText (text, juce::dontSendNotification);
}

// Boxes side by side; one that would pass the right edge starts a new row.
struct Rows
{
    Rows (int leftEdge, int rightEdge, int boxHeight, int top = 0) : left (leftEdge), right (rightEdge), height (boxHeight), at (leftEdge, top) {}

    juce::Rectangle<int> next (int width)
    {
        if (at.x > left && at.x + width > right)
            at = { left, at.y + height + gap };
        const juce::Rectangle<int> box (at.x, at.y, width, height);
        at.x += width + gap;
        return box;
    }

    static constexpr int gap = 10;
    const int left, right, height;
    juce::Point<int> at;
};

}
