#include "pages/trade/COperateBtn.h"

#include "pages/trade/TradeStyle.h"

void COperateBtn::paintButton (juce::Graphics& g, bool over, bool down)
{
    const bool chosen = getToggleState() || down;
    g.fillAll (chosen ? juce::Colour (0xff2a323d) : over ? juce::Colour (0xff292929) : trade::ground);
    g.setFont (makeYaHeiFont (18.0f));
    g.setColour (chosen ? trade::text : trade::caption);
    g.drawText (getButtonText(), 44, 2, getWidth() - 84, 22, juce::Justification::centredLeft, true);
}
