#pragma once

// The two input fields of the login window, white in every theme.

#include "widgets/looks/LookAndFeel_S2.h"

// Account box: a list of remembered accounts under an editable text.
class LoginLookAndFeel : public LookAndFeel_S2
{
public:
    float cornerSize = 0.0f;
    std::function<void()> onTyped;          // at once; the box itself tells of a new text only later

    void drawComboBox (juce::Graphics&, int width, int height, bool down, int x, int y, int w, int h, juce::ComboBox&) override;
    juce::Label* createComboBoxTextBox (juce::ComboBox&) override;
    void positionComboBoxText (juce::ComboBox&, juce::Label&) override;
    void drawPopupMenuBackground (juce::Graphics&, int width, int height) override;
    void drawPopupMenuItem (juce::Graphics&, const juce::Rectangle<int>& area, bool separator, bool active, bool highlighted, bool ticked,
                            bool hasSubMenu, const juce::String& text, const juce::String& shortcut, const juce::Drawable* icon,
                            const juce::Colour* textColour) override;
    void drawProgressBar (juce::Graphics&, juce::ProgressBar&, int width, int height, double progress, const juce::String& text) override;
    void drawTextEditorOutline (juce::Graphics& g, int, int, juce::TextEditor& editor) override   { drawHintWhileTyping (g, editor); }
};

class PasswordLookAndFeel : public LookAndFeel_S2
{
public:
    float cornerSize = 0.0f;

    void drawTextEditorOutline (juce::Graphics&, int width, int height, juce::TextEditor&) override;
};

// The same with round corners, on the terminal's lock screen.
class CPasswordLookAndFeel : public PasswordLookAndFeel
{
public:
    CPasswordLookAndFeel()                  { cornerSize = 3.0f; }
};
