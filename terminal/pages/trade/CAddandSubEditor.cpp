#include "pages/trade/CAddandSubEditor.h"

#include "pages/trade/TradeStyle.h"
#include "widgets/dialogs/QNBubble.h"

bool CAddandSubEditor::Box::keyPressed (const juce::KeyPress& key)
{
    if (juce::CharacterFunctions::isLetter (key.getTextCharacter())) return false;      // the form's
    const bool isUsed = FormField::keyPressed (key);
    onChanged();
    return isUsed;
}

void CAddandSubEditor::Box::focusLost (FocusChangeType cause)
{
    FormField::focusLost (cause);
    onChanged();
}

CAddandSubEditor::CAddandSubEditor (juce::Colour colour) : border (colour)
{
    using Editor = juce::TextEditor;
    trade::setUpEditor (box, 18.0f);
    trade::setColours (box, { { Editor::backgroundColourId, trade::ground }, { Editor::textColourId, juce::Colours::white },
                              { Editor::outlineColourId, juce::Colours::transparentBlack }, { Editor::focusedOutlineColourId, trade::text } });
    box.setJustification (juce::Justification::centred);
    takeNumbers (box, 7);
    box.addListener (this);
    box.onChanged = [this] { box.hasKeyboardFocus (false) ? textEditorTextChanged (box) : settle(); };
    box.onEntered = [this]
    {
        settle();
        if (onEntered) onEntered();
    };
    box.onStep = [this] (int up) { up > 0 ? stepUp() : stepDown(); };
    addAndMakeVisible (box);

    for (auto* button : { &minusButton, &plusButton })
    {
        button->setFont (makeYaHeiFont (26.0f));
        button->setWantsKeyboardFocus (false);
        button->setRepeatSpeed (400, 60);
        for (int id : { int (colours::buttonBackground), int (colours::buttonBackgroundOn), int (colours::buttonBackgroundDisabled) })
            button->setColour (id, trade::ground);
        button->setColour (colours::buttonBackgroundOver, juce::Colour (0xff292929));
        addAndMakeVisible (button);
    }
    plusButton.onClick = [this] { stepUp(); };
    minusButton.onClick = [this] { stepDown(); };
}

void CAddandSubEditor::setRange (double newMinimum, double newFloor, double newMaximum, double newStep, bool single)
{
    minimum = newMinimum;
    floor = newFloor;
    maximum = newMaximum;
    step = newStep;
    singleStep = single;
}

// The framework tells of a new text only later: whoever reads the form at once must find it settled.
void CAddandSubEditor::show (const juce::String& text)
{
    replaceTyped (box, text);
    if (std::exchange (told, getText()) != getText() && onChange) onChange();
}

void CAddandSubEditor::setValue (double value)
{
    show (value <= 0 ? juce::String ("0") : decimals == 0 ? juce::String (juce::int64 (value)) : juce::String (value, decimals, false));
    if (box.hasKeyboardFocus (false)) box.selectAll();          // typed at that moment, a number takes its place, not one beside it
}

void CAddandSubEditor::setEnabledState (bool on)
{
    if (on == isOn()) return;
    for (juce::Component* part : std::initializer_list<juce::Component*> { &box, &minusButton, &plusButton }) part->setEnabled (on);
    box.setColour (juce::TextEditor::backgroundColourId, on ? trade::ground : trade::outline);
    box.setText (told = on ? L"" : L"市价委托", false);
    box.repaint();
}

void CAddandSubEditor::setEmptyText (const juce::String& text)
{
    box.setTextToShowWhenEmpty (text, juce::Colour (0xffcccccc));
}

//==============================================================================
void CAddandSubEditor::stepUp()
{
    const double value = juce::String (getValue(), 2).getDoubleValue();
    if (maximum == 0) return setValue (0);
    if (singleStep)
    {
        if (value < maximum) setValue (juce::jmin (maximum, value < minimum ? minimum : value + step));
        return;
    }
    if (value == floor && step == 100)     setValue (juce::jmin (minimum, maximum));
    else if (value < maximum - step)       setValue (step == 100 ? std::floor (value / 100) * 100 + 100 : value + step);
    else                                   setValue (maximum);
}

void CAddandSubEditor::stepDown()
{
    const double value = juce::String (getValue(), 2).getDoubleValue();
    if (maximum == 0 || value > maximum)   setValue (maximum);
    else if (singleStep)                   setValue (value <= minimum ? 0 : value - step);
    else if (value <= minimum)             setValue (floor);
    else                                   setValue (step == 100 ? std::floor ((value - 1) / 100) * 100 : value - step);
}

//==============================================================================
// A fraction of what should be whole stays, to be refused: he may have meant a price.
juce::String CAddandSubEditor::getCleanText() const
{
    return cleanNumber (box.getText(), decimals > 0 ? decimals : box.getTotalNumChars());
}

void CAddandSubEditor::settle()
{
    textEditorTextChanged (box);
    if (isOn()) show (getCleanText());
}

void CAddandSubEditor::textEditorTextChanged (juce::TextEditor&)
{
    const auto text = box.getText();
    if (text == told) return;
    const auto clean = text.containsOnly ("0123456789") ? text : getCleanText();       // a code may begin with zeros
    if (decimals > 0 && clean != text && text.fromFirstOccurrenceOf (".", false, false).length() > decimals) QNBubble::showTipOver (this, L"支持输入两位小数");
    show (clean);
    if (onTyped) onTyped();
}

void CAddandSubEditor::resized()
{
    auto area = getLocalBounds().reduced (1);
    minusButton.setBounds (area.removeFromLeft (32));
    area.removeFromLeft (1);
    plusButton.setBounds (area.removeFromRight (32));
    area.removeFromRight (1);
    box.setBounds (area);
}

void CAddandSubEditor::paint (juce::Graphics& g)
{
    g.fillAll (trade::ground);
    g.setColour (border);
    g.drawRect (getLocalBounds());
    g.fillRect (minusButton.getRight(), 0, 1, getHeight());
    g.fillRect (plusButton.getX() - 1, 0, 1, getHeight());
}
