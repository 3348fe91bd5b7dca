#include "pages/formula/CFormulaDrawButton.h"

#include "widgets/looks/Colours.h"
#include "widgets/looks/Fonts.h"

CFormulaDrawButton::CFormulaDrawButton (const juce::String& text, int newStyle, int width, int height, juce::Colour own)
    : TextButton (text), style (newStyle),
      fill (newStyle == ownColour && ! own.isTransparent() ? own
                : findColour (newStyle == otherButton ? colours::formulaButtonOther : colours::formulaButton))
{
    setSize (style == ownColour ? width : 70, style == ownColour ? height : 30);
}

void CFormulaDrawButton::paintButton (juce::Graphics& g, bool over, bool down)
{
    const auto darker = [] (juce::Colour c) { return c.overlaidWith (juce::Colours::black.withAlpha (0.2f)); };
    g.fillAll (! isEnabled() ? findColour (colours::formulaButtonDisabled)
                   : over && down ? darker (darker (fill)) : over ? darker (fill) : fill);
    g.setColour (findColour (! isEnabled() ? colours::formulaButtonTextOver
                                 : style == otherButton ? colours::formulaButtonTextDisabled : colours::formulaButtonText));
    g.setFont (makeYaHeiFont (16.0f));
    g.drawText (getButtonText(), getLocalBounds(), juce::Justification::centred);
}
