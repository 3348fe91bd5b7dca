#pragma once

// The push and toggle button of the whole program: horizontal text, or one character a line. Its colours are the
// button… ids of widgets/looks/Colours.h, set on the button itself or taken from the look. Message thread.

#include <functional>
#include <memory>

#include "pictures/Pictures.h"
#include "widgets/buttons/CButtonBury.h"
#include "widgets/looks/Colours.h"

class CHvButton : public CBuryTextButton,
                  public juce::Value::Listener
{
public:
    enum TextMode { horizontal, vertical };

    explicit CHvButton (const juce::String& text = {}, int textMode = horizontal);
    CHvButton (const juce::String& usageEvent, const juce::String& text, int textMode);     // every click is reported

    std::function<void (bool isOn)> onToggleChanged;            // whoever changed it; comes from the message loop

    void setFont (const juce::Font& f)                          { font = f; }
    juce::Font getFont() const                                  { return font; }
    void setCornerSize (float);
    void setBorderThickness (float t)                           { outlineThickness = t; }
    void setJustification (juce::Justification j)               { justification = j; }
    void setPadding (int padding)                               { sidePadding = padding; }
    int getPreferredHeight() const;                             // of its place in a stack

    int leftIndent = 0;                                         // above 0: the text starts here, left-aligned
    float cornerWidth = 0.0f, cornerHeight = 0.0f;              // elliptical corners, where the corner size is 0
    juce::String subText;                                       // a second text, at the right

    void paintButton (juce::Graphics&, bool over, bool down) override;
    void valueChanged (juce::Value&) override;

    virtual void drawButtonText (juce::Graphics&, juce::Button&, bool over, bool down);
    virtual void fillEllipticalBackground (juce::Graphics&, juce::Button&, juce::Colour, bool over, bool down, float cornerW, float cornerH);
    virtual void fillRoundedBackground (juce::Graphics&, juce::Button&, juce::Colour, bool over, bool down, int corner);
    virtual void setIcon (const juce::String&, pictures::Id)    {}
    virtual int getIdealWidth()                                 { return getWidth(); }

protected:
    juce::Colour colourOr (int id, int fallback) const;         // where neither the button nor its look has the first
    juce::Colour backgroundColour (bool over) const;
    juce::Colour textColour (bool over) const;                  // of an enabled button
    void drawVerticalText (juce::Graphics&, int x) const;

    juce::Font font;
    int topPadding = 10, sidePadding = 5;
    int cellSize = 16;                                          // vertical: of one character; horizontal: preferred height
    int columnWidth = 26;
    float cornerSize = 0.0f, outlineThickness = 1.0f;
    const int textMode;
    juce::Justification justification = juce::Justification::centred;

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (CHvButton)
};

std::shared_ptr<CHvButton> makeHvButton (const juce::String& text = {});

// White text on blue, rounded. The caller owns it, not the parent.
CHvButton* addBlueHvButton (juce::Component* parent, const juce::String& text, const juce::Font&, bool visible);
