#pragma once

// One-character signs that a formula sets at bars, stacked up from the bottom of the pane. Of several at one bar only the lowest
// shows, under a small roof; under the mouse the whole column unfolds. Owned by the formula block; message thread.

#include <map>
#include <vector>

#include <juce_gui_basics/juce_gui_basics.h>

struct ChartSymbol
{
    juce::String text;
    juce::Colour colour;
    juce::Rectangle<float> bounds;

    void paint (juce::Graphics&) const;
};

class CSymbolComponent : public juce::Component
{
public:
    CSymbolComponent()                                          { setInterceptsMouseClicks (false, false); }
    void setSymbols (std::vector<ChartSymbol>);                 // from the lowest up
    void paint (juce::Graphics&) override;

private:
    std::vector<ChartSymbol> symbols;
};

class CUniverseSymbol : public juce::Component
{
public:
    CUniverseSymbol();

    void setSymbols (int size, const std::map<float, int>& bars);      // middle of the bar → bits of its signs
    void hideStrip()                                            { strip.setVisible (false); }
    const std::map<float, std::vector<ChartSymbol>>& getColumns() const { return columns; }     // by their left edge

    void mouseMove (const juce::MouseEvent&) override;          // handed on by the pane
    void mouseExit (const juce::MouseEvent& event) override     { mouseMove (event); }
    void paint (juce::Graphics&) override;
    void resized() override                                     { layoutSymbols(); }

private:
    void layoutSymbols();

    std::map<float, std::vector<ChartSymbol>> columns;
    float size = 26;
    CSymbolComponent strip;
    float stripColumn = 0;                                      // that it was opened for
    juce::ComponentAnimator animator;
};
