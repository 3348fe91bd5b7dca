/*
 * Gives the trading pages' labels, text fields and buttons one look, and turns numbers and foreign
 * text into what a cell can show. The set-up functions change only the widget they are given; the
 * text functions keep no state.
 */
#include "pages/trade/TradeStyle.h"

#include "data/quotes/Numbers.h"

namespace trade {

void setUpLabel (juce::Label& label, const juce::String& content, juce::Colour colour, float fontHeight)
{
    label.setText (content, juce::dontSendNotification);
    label.setFont (makeYaHeiFont (fontHeight));
    label.setBorderSize ({});
    // At full scale a long text is cut short rather than squeezed.
    label.setMinimumHorizontalScale (1.0f);
    label.setColour (juce::Label::textColourId, colour);
    // Clicks go through to what lies beneath the label.
    label.setInterceptsMouseClicks (false, false);
}

void setUpEditor (juce::TextEditor& editor, float fontHeight)
{
    using Editor = juce::TextEditor;
    setColours (editor, { { Editor::backgroundColourId, juce::Colours::black }, { Editor::outlineColourId, outline },
                          { Editor::focusedOutlineColourId, text }, { Editor::textColourId, text },
                          { Editor::highlightColourId, blue }, { Editor::highlightedTextColourId, juce::Colour (0xffcccccc) },
                          { Editor::shadowColourId, juce::Colours::transparentBlack }, { juce::CaretComponent::caretColourId, text } });
    editor.setFont (makeYaHeiFont (fontHeight));
    editor.setPopupMenuEnabled (false);
}

void setUpBlueButton (CHvButton& button, float fontHeight)
{
    button.setFont (makeYaHeiFont (fontHeight));
    setColours (button, { { colours::buttonBackground, blue }, { colours::buttonText, juce::Colours::white } });
}

juce::String fixed (double value, int decimals)  { return hasValue (value) ? formatDecimals (value, decimals) : juce::String ("--"); }

juce::String wholeNumber (double value)
{
    // The range is checked before the cast, which is undefined for a double that int64 cannot
    // hold. 12.9 gives "12", -1 gives "--".
    return hasValue (value) && value >= 0 && value < 1e15 ? juce::String (juce::int64 (value)) : juce::String ("--");
}

juce::String shortened (const juce::String& text, int most)
{
    // One character more than allowed shows whether anything is cut: with most = 3, "abcde"
    // becomes "abcd", then "abc…".
    const auto start = text.substring (0, most + 1);
    return start.length() <= most ? start : start.substring (0, most) + L"…";
}

}
