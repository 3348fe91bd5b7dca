/*
 * Keeps one formula parameter editable as text and by arrows, and passes on only usable values.
 * Typing reaches textChanged directly; steps and resets write the text through setValue and then
 * call textChanged as well, so one place decides what the listener hears. The text itself is the
 * stored value: getValue reads it anew, and there is no second copy to keep in line. Messages run
 * modally, so code that goes on after one must first see whether the component still exists.
 */
#include "pages/kchart/dialogs/combinButton.h"

#include <charconv>
#include <cstdio>

#include "widgets/dialogs/CQNCommonDialog.h"
#include "widgets/dialogs/MessageComponents.h"
#include "widgets/inputs/NumberText.h"
#include "widgets/looks/Fonts.h"

juce::String shortNumber (float value)
{
    // %g gives six significant digits, which hides the rounding of a float: 0.1f is 0.100000001 as
    // a double but prints as "0.1", and 5 prints without decimals.
    char text[32];
    std::snprintf (text, sizeof text, "%g", double (value));
    return text;
}

void ArrowStep::paintButton (juce::Graphics& g, bool over, bool pressed)
{
    const bool lit = over || pressed;
    g.fillAll (juce::Colour (lit ? 0xFF2289E7 : 0xFFD5D5D5));
    g.setColour (juce::Colour (lit ? 0xFFFFFFFF : 0xFFA0A0A0));
    g.strokePath (arrow, juce::PathStrokeType (1.0f));
}

void ArrowStep::resized()
{
    auto r = getLocalBounds().toFloat();
    r = direction == up ? r.withTrimmedBottom (1) : r.withTrimmedTop (1);
    // Margins are 24 percent, but at least 4 across and 3 down. An up arrow of 22 by 14 loses a
    // pixel below, then 5.28 at each side and 3.12 above and below, leaving 11.44 by 6.76 for the
    // stroke.
    r = r.reduced (juce::jmax (4.0f, 0.24f * r.getWidth()), juce::jmax (3.0f, 0.24f * r.getHeight()));
    const float from = direction == up ? r.getBottom() : r.getY(), tip = direction == up ? r.getY() : r.getBottom();
    arrow.clear();
    arrow.startNewSubPath (r.getX(), from);
    arrow.lineTo (r.getCentreX(), tip);
    arrow.lineTo (r.getRight(), from);
}

//======================================================================================================================
combinButton::combinButton (const FormulaParam& p) : parameter (p)
{
    editor.setName (juce::String::fromUTF8 (p.name.c_str()));
    editor.setColour (juce::TextEditor::outlineColourId, juce::Colour (0xFFE1E1E1));
    editor.setColour (juce::TextEditor::focusedOutlineColourId, juce::Colour (0xFFA0A0A0));
    editor.setColour (juce::TextEditor::textColourId, juce::Colour (0xFF333333));
    editor.setColour (juce::TextEditor::backgroundColourId, juce::Colours::white);
    editor.setColour (juce::CaretComponent::caretColourId, juce::Colour (0xFF333333));
    editor.setFont (makeYaHeiFont (18.0f));
    // Set without a notification, so that building the field does not count as an edit.
    editor.setText (shortNumber (p.getValue()), false);
    editor.onTextChange = [this] { textChanged(); };
    editor.onStep = [this] (int up) { step (float (up)); };
    addAndMakeVisible (editor);
    more.onClick = [this] { step (1); };
    less.onClick = [this] { step (-1); };
    addAndMakeVisible (more);
    addAndMakeVisible (less);
}

void combinButton::setValue (float value)
{
    replaceTyped (editor, shortNumber (value));
    textChanged();
}

void combinButton::resetToDefault()                  { setValue (juce::jmin (parameter.defaultValue, parameter.maximum)); }

void combinButton::step (float by)
{
    // Only the limit in the direction of the step is tested, so a value below the minimum can
    // still be stepped up. With a minimum of 5, an empty field reads as 0 and one step shows 1,
    // which textChanged does not report yet.
    const float value = getValue() + by;
    if (by > 0 && value > parameter.maximum)
        prompt (juce::String (L"超出了允许输入的最大值") + shortNumber (parameter.maximum) + juce::String (L",请重新输入"));
    else if (by < 0 && value < parameter.minimum)
        prompt (juce::String (L"超出了允许输入的最小值") + shortNumber (parameter.minimum) + juce::String (L",请重新输入"));
    else
        setValue (value);
}

// All of it; "1." is on its way to one.
static bool isNumber (const juce::String& text)
{
    const auto* begin = text.toRawUTF8();
    const auto* end = begin + text.getNumBytesAsUTF8();
    float value = 0;
    // from_chars stops at the first character it cannot use, so "1.5x" fails the end test. It also
    // reads "inf" and "nan", which is why the value must be finite.
    return std::from_chars (begin, end, value).ptr == end && std::isfinite (value);
}

void combinButton::textChanged()
{
    const auto text = plainDigits (editor.getText());
    replaceTyped (editor, text);
    // prompt runs a modal loop, in which the owner may delete this component; no member may be
    // touched afterwards unless self still holds.
    const SafePointer<combinButton> self (this);
    if (text.isNotEmpty() && ! isNumber (text))
    {
        prompt (L"非法输入，请重新输入数字");
        // Emptied silently: the listener is not told and keeps the last value it was given.
        if (self != nullptr)
            editor.setText ({}, false);
        return;
    }

    const float value = getValue();
    if (value > parameter.maximum)
    {
        prompt (juce::String (L"超出了允许输入的最大值") + shortNumber (parameter.maximum) + juce::String (L",请重新输入"));
        // Comes back into textChanged through setValue. resetToDefault caps the default at the
        // maximum, so this cannot prompt again: with a maximum of 100, a default of 120 becomes
        // 100.
        if (self != nullptr)
            resetToDefault();
    }
    else if (text.isNotEmpty() && value >= parameter.minimum && listener != nullptr)        // below it, he may still be typing
        listener->valueChanged (*this, value);
}

void combinButton::prompt (const juce::String& text)
{
    // Declared before the dialog that points to it, so it lives until the modal run is over.
    PromptComp content (text);
    content.setSize (400, 240);
    CQNCommonDialog (L"提示", &content).runModal();
}

void combinButton::paint (juce::Graphics& g)         { g.fillAll (juce::Colours::white); }

void combinButton::resized()
{
    auto area = getLocalBounds();
    editor.setBounds (area.removeFromLeft (int (0.78 * getWidth())));
    // Up gets the top 15 pixels less one as a gap, down whatever height is left.
    more.setBounds (area.removeFromTop (15).withTrimmedBottom (1));
    less.setBounds (area);
}
