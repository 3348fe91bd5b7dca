/*
 * Keeps two typed numbers as text and reports after each edit whether both are above zero. An edit
 * is corrected in its box first, then stored, then reported, so a handler can read the new pair
 * with getRange(). setRange() goes the other way and stays silent.
 */
#include "pages/builder/choice/RangeComponent.h"

#include "pages/builder/BuilderStyle.h"
#include "widgets/inputs/NumberText.h"

RangeComponent::RangeComponent()
{
    for (auto* box : { &minimumBox, &maximumBox })
    {
        // Ground, outlines and shadow take the dialog's colour, so that only the frame drawn in
        // paint() is seen, around both boxes.
        for (int id : { juce::TextEditor::backgroundColourId, juce::TextEditor::outlineColourId, juce::TextEditor::focusedOutlineColourId, juce::TextEditor::shadowColourId })
            box->setColour (id, builder::dialog);
        box->setColour (juce::TextEditor::highlightColourId, juce::Colour (0xff169dff));
        box->setColour (juce::TextEditor::highlightedTextColourId, juce::Colour (0xffcccccc));
        box->setColour (juce::TextEditor::textColourId, builder::dialogText);
        box->setColour (juce::CaretComponent::caretColourId, builder::dialogText);
        box->setJustification (juce::Justification::centred);
        box->setIndents (4, 0);
        box->setFont (makeYaHeiFont (18.0f));
        takeNumbers (*box, 9);
        box->addListener (this);
        addAndMakeVisible (box);
    }
    builder::setLabel (separator, "~", builder::dialogText, 20.0f);
    separator.setJustificationType (juce::Justification::centred);
    addAndMakeVisible (separator);
}

void RangeComponent::setPlaceholders (const juce::String& forMinimum, const juce::String& forMaximum)
{
    const juce::Colour grey (0xff999999);
    minimumBox.setTextToShowWhenEmpty (forMinimum, grey);
    maximumBox.setTextToShowWhenEmpty (forMaximum, grey);
}

// The order of the two is not compared: 10 to 5 is valid here.
bool RangeComponent::isValid() const
{
    return minimum.getDoubleValue() > 0 && maximum.getDoubleValue() > 0;
}

void RangeComponent::setRange (const Values& values)
{
    // An owner may hand back {"5", ""} while the maximum is still missing. Without this return
    // that pair, not being valid, would empty the box being typed in.
    if (values == getRange())                                   // what is being typed comes back here
        return;
    std::tie (minimum, maximum) = values;
    // False keeps the boxes from notifying the listener. An invalid pair empties both boxes, yet
    // getRange() still returns it as given.
    minimumBox.setText (isValid() ? minimum : juce::String(), false);
    maximumBox.setText (isValid() ? maximum : juce::String(), false);
}

void RangeComponent::textEditorTextChanged (juce::TextEditor& box)
{
    replaceTyped (box, cleanNumber (box.getText(), decimals));
    (&box == &minimumBox ? minimum : maximum) = numberIn (box);
    if (const auto changed = onValidityChanged)
        changed (isValid());
}

void RangeComponent::resized()
{
    // The 32 are 1 at each edge for the frame and 5 + 20 + 5 around the "~". At a width of 200
    // each box gets 84: 1 to 85 and 115 to 199.
    const int width = (getWidth() - 32) / 2, height = getHeight() - 2;
    minimumBox.setBounds (1, 1, width, height);
    separator.setBounds (minimumBox.getRight() + 5, 1, 20, height);
    maximumBox.setBounds (separator.getRight() + 5, 1, width, height);
}

void RangeComponent::paint (juce::Graphics& g)
{
    g.fillAll (builder::dialog);
    g.setColour (juce::Colour (0xff999999));
    g.drawRect (getLocalBounds());
}
