#include "pages/strategy/TradeNameComponent.h"

#include "pages/strategy/CellItems.h"
#include "widgets/looks/Colours.h"
#include "widgets/looks/Fonts.h"

TradeNameComponent::TradeNameComponent()
{
    setInterceptsMouseClicks (false, false);
    nameLabel.setFont (makeYaHeiFont (18.0f));
    nameLabel.setJustificationType (juce::Justification::centredLeft);
    nameLabel.setMinimumHorizontalScale (1.0f);
    addAndMakeVisible (nameLabel);
}

void TradeNameComponent::setCellData (std::shared_ptr<CCellBase> data, int newRow, int columnIndex, bool repaintNow)
{
    BaseCellComponent::setCellData (std::move (data), newRow, columnIndex, repaintNow);
    if (const auto texts = itemTexts (cellData, 2); ! texts.isEmpty())
    {
        nameLabel.setText (texts[0], juce::dontSendNotification);
        kind = texts[1].getIntValue();
    }
    nameLabel.setColour (juce::Label::textColourId, findColour (colours::quoteText));
    resized();
    repaint();
}

void TradeNameComponent::resized()
{
    const auto width = textWidth (nameLabel.getFont(), nameLabel.getText()) + 12;
    nameLabel.setBounds (getLocalBounds().removeFromLeft (width).reduced (1));          // no wider than the cell
}

void TradeNameComponent::paint (juce::Graphics& g)
{
    static constexpr const wchar_t* kinds[] { L"", L"因子", L"AI", L"代码" };
    const juce::String text (juce::isPositiveAndBelow (kind, (int) std::size (kinds)) ? kinds[kind] : L"");
    const auto font = makeYaHeiFont (12.0f);
    auto area = getLocalBounds().toFloat().reduced (8.0f, 0.0f);
    area.removeFromLeft ((float) nameLabel.getRight() + 3.0f);
    const auto width = (float) textWidth (font, text) + 10.0f;
    if (area.getWidth() + 8.0f < width)                             // a long name needs the whole cell
        return;
    const auto box = area.withWidth (width).reduced (0.0f, 4.0f);
    g.setColour (juce::Colour (0xff292929));
    g.fillRoundedRectangle (box, 3.0f);
    g.setColour (juce::Colour (0xffabaeb0));
    g.setFont (font);
    g.drawText (text, box, juce::Justification::centred, true);
}
