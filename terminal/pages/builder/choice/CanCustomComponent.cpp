#include "pages/builder/choice/CanCustomComponent.h"

#include "pages/builder/BuilderStyle.h"

CanCustomComponent::CanCustomComponent (const st_xgFactor& shown, juce::Colour ground) : option (shown), background (ground)
{
    builder::setLabel (caption, L"自定义：", builder::dialogSubText, 20.0f);
    builder::setLabel (unit, option.canCustomUnit, builder::dialogSubText, 18.0f);
    range.setPlaceholders (L"最低数值", L"最高数值");
    range.setDecimalPlaces (option.canCustomPointLength);
    range.onValidityChanged = [this] (bool valid)
    {
        if (const auto changed = onChanged)
            changed (valid);
    };
    addAndMakeVisible (caption);
    addAndMakeVisible (range);
    addAndMakeVisible (unit);
}

st_xgFactor CanCustomComponent::getCondition() const
{
    auto chosen = option;
    std::tie (chosen.minInputValue, chosen.maxInputValue) = range.getRange();
    return chosen;
}

void CanCustomComponent::resized()
{
    caption.setBounds (16, 4, textWidth (caption.getFont(), caption.getText()) + 5, 20);
    range.setBounds (caption.getRight() + 10, 0, 200, 28);
    unit.setBounds (range.getRight() + 2, 4, textWidth (unit.getFont(), unit.getText()) + 10, 20);
}
