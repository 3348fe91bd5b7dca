/*
 * Pairs a text field with two arrow buttons around a single formula parameter. The arrows and the
 * field's own step callback end in the same private step function, and accepted values leave
 * through the one listener. The text holds the current value, so what getValue returns can lie
 * outside the limits while somebody types; the listener is the place to take values from.
 */
#pragma once

// The value of one parameter of a formula: typed, or stepped by the two arrows, within its limits. Owned by the row that shows
// it; message thread.

#include "data/formula/CFormula.h"
#include "widgets/inputs/MarkedField.h"

class ArrowStep : public juce::Button
{
public:
    enum Direction { up, down };
    // Without keyboard focus, a click on an arrow leaves the caret in the text field.
    ArrowStep (const juce::String& name, Direction d) : juce::Button (name), direction (d) { setWantsKeyboardFocus (false); }
    void paintButton (juce::Graphics&, bool over, bool pressed) override;
    void resized() override;

private:
    const Direction direction;
    juce::Path arrow;
};

struct upButton   : ArrowStep { explicit upButton (const juce::String& name)   : ArrowStep (name, up) {} };
struct downButton : ArrowStep { explicit downButton (const juce::String& name) : ArrowStep (name, down) {} };

class combinButton : public juce::Component
{
public:
    struct Listener
    {
        virtual ~Listener() = default;
        virtual void valueChanged (combinButton&, float value) = 0;    // within the limits
    };

    explicit combinButton (const FormulaParam&);

    // Not owned and may be null; whoever sets it must outlive this component or clear it.
    Listener* listener = nullptr;
    // Empty text reads as 0.
    float getValue() const                                      { return editor.getText().getFloatValue(); }
    const FormulaParam& getParameter() const                    { return parameter; }
    void resetToDefault();

    void paint (juce::Graphics&) override;
    void resized() override;

private:
    void textChanged();
    void step (float by);
    void setValue (float);
    void prompt (const juce::String&);

    // A copy, so the limits and the default stay as they were when the row was built.
    const FormulaParam parameter;
    MarkedField editor;
    upButton more { "up" };
    downButton less { "down" };
};

juce::String shortNumber (float);                               // "5", "0.1"
