#pragma once

// Small things around the fields of the formula editor. Message thread.

#include <juce_gui_basics/juce_gui_basics.h>

inline juce::String toText (const std::string& utf8)             { return juce::String::fromUTF8 (utf8.c_str()); }

// The result of the last test, until the text changes.
class CTestFormulaLabel final : public juce::Component
{
public:
    void setMessage (const juce::String& fault);                 // empty: the test was passed
    void clear()                                                 { message.clear(); repaint(); }
    const juce::String& getMessage() const                       { return message; }
    void paint (juce::Graphics&) override;

private:
    juce::String message;
    juce::Colour colour;
};

// How many characters may still be typed.
class CInputTipLabel final : public juce::Component
{
public:
    void setRemaining (int count)                                { remaining = count; repaint(); }
    void paint (juce::Graphics&) override;

private:
    int remaining = 0;
};

// A red balloon below the field that it comments on.
class CInputTipBox final : public juce::Component
{
public:
    static constexpr int arrow = 7;

    CInputTipBox()                                               { setInterceptsMouseClicks (false, false); }
    void setText (const juce::String& newText)                   { text = newText; repaint(); }
    const juce::String& getText() const                          { return text; }
    void paint (juce::Graphics&) override;

private:
    juce::String text;
};

// Names of formulas: 16 characters, and one more so that the field can say that it is too long. No punctuation.
class CGroupInputFilter final : public juce::TextEditor::InputFilter
{
public:
    static constexpr int longest = 16;

    juce::String filterNewText (juce::TextEditor&, const juce::String& input) override;
};
