#pragma once

// Owner of both themes: which one the user chose, in force for the whole run, written back at the end. Message thread.

#include <juce_gui_basics/juce_gui_basics.h>

#include "settings/SingleInstance.h"
#include "widgets/looks/Fonts.h"

class CLookAndFeelMgr final : public SingleInstance<CLookAndFeelMgr>
{
public:
    CLookAndFeelMgr();                  // makes the chosen theme the default look: call getInstance before the first window
    ~CLookAndFeelMgr();

    int getStyleIndex() const                           { return styleIndex; }      // 0 dark, 1 light
    juce::String getStyleName() const                   { return styleIndex == 0 ? "black" : "white"; }
    juce::String getCurrentImageFolder() const;         // no separator at its end
    juce::LookAndFeel& getDarkLook() const              { return *looks[0]; }       // of pages that are dark in every theme
    juce::Colour mapFormulaColour (int rgb) const;      // 0xRRGGBB of the dark theme

private:
    void applyStyle (int index);

    juce::OwnedArray<juce::LookAndFeel> looks;
    juce::NamedValueSet formulaColours;
    int styleIndex = 0;

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (CLookAndFeelMgr)
};
