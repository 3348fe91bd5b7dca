/*
 * Shows a model as two labels side by side, or as a single character when there is none.
 * setCellData takes kind and name from the cell's data and hands them to setModel, which chooses
 * between the labels and the text drawn by paint.
 */
#include "pages/strategy/StragetyModel.h"

#include "pages/strategy/CellItems.h"
#include "widgets/looks/Colours.h"
#include "widgets/looks/Fonts.h"

// This is the Chinese numeral one, not a dash; data must carry the same character to match.
static const juce::String noModel (L"一");

StragetyModel::StragetyModel()
{
    setInterceptsMouseClicks (false, false);
    tagLabel.setFont (makeYaHeiFont (17.0f));
    textLabel.setFont (makeYaHeiFont (18.0f));
    textLabel.setColour (juce::Label::backgroundColourId, juce::Colour (0x1f999999));
    textLabel.setColour (juce::Label::textColourId, juce::Colour (0xffcccccc));
    tagLabel.setBorderSize ({ 0, 2, 0, 2 });
    // Both stay hidden until setModel has something to show.
    addChildComponent (tagLabel);
    addChildComponent (textLabel);
}

void StragetyModel::setModel (int kind, const juce::String& text)
{
    modelText = text;
    // Any other kind gets a transparent colour and an empty tag.
    const auto colour = kind == 0 ? juce::Colour (0xfff04848) : kind == 1 ? juce::Colour (0xff22a875) : juce::Colour();
    tagLabel.setText (kind == 0 ? L"买" : kind == 1 ? L"卖" : L"", juce::dontSendNotification);
    tagLabel.setColour (juce::Label::backgroundColourId, colour.withMultipliedAlpha (0.2f));
    tagLabel.setColour (juce::Label::textColourId, colour);
    textLabel.setText (text, juce::dontSendNotification);
    // The labels hide under exactly the condition on which paint draws the text itself.
    tagLabel.setVisible (text != noModel);
    textLabel.setVisible (text != noModel);
    resized();
    repaint();
}

void StragetyModel::setCellData (std::shared_ptr<CCellBase> data, int newRow, int columnIndex, bool repaintNow)
{
    BaseCellComponent::setCellData (std::move (data), newRow, columnIndex, repaintNow);
    if (const auto texts = itemTexts (cellData, 2); ! texts.isEmpty())
        setModel (texts[0].getIntValue(), texts[1]);
}

void StragetyModel::paint (juce::Graphics& g)
{
    if (modelText != noModel)
        return;
    g.setColour (findColour (colours::quoteName));
    g.setFont (makeYaHeiFont (18.0f));
    g.drawText (modelText, getLocalBounds().withTrimmedLeft (10), juce::Justification::centredLeft, true);
}

void StragetyModel::resized()
{
    const auto y = (getHeight() - 20) / 2;
    tagLabel.setBounds (6, y, 22, 20);
    // In a cell 200 wide this runs from 28 to 178; jmax keeps a narrow cell from giving a negative
    // width.
    textLabel.setBounds (tagLabel.getRight(), y, juce::jmax (0, getWidth() - 50), 20);
}
