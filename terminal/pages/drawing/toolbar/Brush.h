#pragma once

// The free-hand pen: its canvas over the whole chart, and the small panel that chooses its width and colour. What is drawn
// goes with the canvas; the pen's style is remembered.

#include <juce_gui_basics/juce_gui_basics.h>

#include "data/drawing/LineOptionMgr.h"

class Brush final : public juce::Component
{
public:
    Brush();

    juce::uint32 getPenColour() const                           { return style.Color; }
    float getPenThickness() const                               { return style.Thick; }
    void setPenColour (juce::uint32);                           // of all that is drawn, as is the thickness
    void setPenThickness (float);
    int strokeCount() const                                     { return int (strokes.size()); }

    void mouseDown (const juce::MouseEvent&) override;
    void mouseDrag (const juce::MouseEvent&) override;
    void mouseUp (const juce::MouseEvent&) override;
    void paint (juce::Graphics&) override;
    void lookAndFeelChanged() override;

private:
    LineOption style;
    struct Stroke { juce::Path path; bool hasLine = false; };
    std::vector<Stroke> strokes;

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (Brush)
};

// Draws a dot of its own size.
class CLineWidthButton final : public juce::Button
{
public:
    explicit CLineWidthButton (int width) : Button ({}), lineWidth (width) {}
    int getLineWidth() const                                    { return lineWidth; }
    void paintButton (juce::Graphics&, bool over, bool down) override;

private:
    const int lineWidth;
};

// Shows the items of a box, whose texts are colours, as patches of them.
struct CLineColourLookAndFeel final : juce::LookAndFeel_V3
{
    CLineColourLookAndFeel();
    void drawPopupMenuBackground (juce::Graphics&, int, int) override {}
    void drawPopupMenuItem (juce::Graphics&, const juce::Rectangle<int>&, bool isSeparator, bool, bool, bool, bool, const juce::String& text,
                            const juce::String&, const juce::Drawable*, const juce::Colour*) override;
    void drawComboBox (juce::Graphics&, int width, int height, bool, int buttonX, int buttonY, int buttonW, int buttonH, juce::ComboBox&) override;
};

class CSetBrush final : public juce::Component
{
public:
    explicit CSetBrush (Brush&);
    ~CSetBrush() override;
    void paint (juce::Graphics&) override;

private:
    std::vector<std::unique_ptr<CLineWidthButton>> widths;
    juce::ComboBox colour;
    CLineColourLookAndFeel colourLook;

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (CSetBrush)
};
