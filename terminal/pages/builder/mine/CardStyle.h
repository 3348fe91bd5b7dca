#pragma once

// The cards of a strategy's page look alike, and dark in every theme. Message thread.

#include "data/strategy/StrategyFigures.h"
#include "widgets/buttons/CHvButton.h"
#include "widgets/looks/Fonts.h"
#include "widgets/looks/Labels.h"
#include "widgets/looks/Palette.h"

namespace mine {

inline const juce::Colour ground (0xff121417), text (0xfff0f0f0), caption (0xffabaeb0), faint (0xff777777), accent (palette::blue);

inline void setUpTitle (juce::Label& label, const juce::String& title)
{
    setUpLabel (label, title, makeYaHeiFont (25.0f, juce::Font::bold), text);
}

inline void setUpLink (CHvButton& button, float fontHeight)     // grey text, blue under the mouse
{
    button.setFont (makeYaHeiFont (fontHeight));
    button.setJustification (juce::Justification::centredRight);
    button.setPadding (0);
    button.setMouseCursor (juce::MouseCursor::PointingHandCursor);
    button.setColour (colours::buttonText, caption);
    button.setColour (colours::buttonTextOver, accent);
    for (const auto id : { colours::buttonBackground, colours::buttonBackgroundOver })
        button.setColour (id, juce::Colours::transparentBlack);
}

}
