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
        const auto overThePrice = getLocalBounds().withTrimmedTop (24).withHeight (28);      // below the marks of news
        g.setColour (juce::Colour (0xff999999));
        g.setFont (makeYaHeiFont (18.0f));
        g.drawText (text, axis != nullptr ? getLocalBounds() : overThePrice, juce::Justification::centred, true);
        return;
    }
    if (axis != nullptr)
        axis->paintGrid (g, getWidth());
    view.paint (g);
}
