#pragma once

// What both date bars have in common: the dark strip with its icon, and the box that opens below it. Message thread.

#include <memory>

#include <juce_gui_basics/juce_gui_basics.h>

class CFixDockCallOutBox;

struct DateField
{
    DateField();                                                    // with the icon of the picture list

    void paint (juce::Graphics&, const juce::Component& bar, const juce::String& text) const;

    // Puts the content into a box at the bar's lower edge and inside the bar's window. The box owns the content.
    static CFixDockCallOutBox* open (juce::Component& bar, std::unique_ptr<juce::Component> content, int position);

    juce::Image icon;
    juce::Font font;
    juce::Colour background { 0xff000000 };
    juce::Colour textColour { 0xffffffff };
    float cornerSize = 0.0f;
    bool hover = false;
};
