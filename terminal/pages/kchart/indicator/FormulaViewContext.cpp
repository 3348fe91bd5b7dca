#include "pages/kchart/indicator/FormulaViewContext.h"

#include "widgets/looks/Fonts.h"

FormulaViewContext::FormulaViewContext (CFormula_View& v, CY_Coordinate* a) : view (v), axis (a)
{
    setInterceptsMouseClicks (false, false);
}

void FormulaViewContext::paint (juce::Graphics& g)
{
    if (const auto text = notice ? notice() : juce::String(); text.isNotEmpty())
    {
        constexpr int lineHeight = 40;               // over the price it leaves the candles alone
        g.setColour (juce::Colour (0xff999999));
        g.setFont (makeYaHeiFont (18.0f));
        g.drawText (text, axis != nullptr ? getLocalBounds() : getLocalBounds().removeFromTop (lineHeight), juce::Justification::centred, true);
        return;
    }
    if (axis != nullptr)
    {
        g.setColour (findColour (colours::chartGrid));
        for (const auto& tick : axis->getTicks())
            for (int x = 0, y = int (tick.position); x < getWidth(); x += 7)
                g.fillRect (x, y, 3, 1);
    }
    view.paint (g);
}
