#include "pages/minute/ViewTitle.h"

#include "data/minute/MinuteTime.h"
#include "data/quotes/Numbers.h"
#include "pages/minute/LegendItem.h"
#include "pages/minute/MinuteIndicatorSecondView.h"
#include "widgets/looks/Colours.h"
#include "widgets/looks/Fonts.h"

void ViewTitle::update (std::int64_t moment)
{
    values = formula.getValuesAt (moment);
    repaint();
}

void ViewTitle::paint (juce::Graphics& g)
{
    const auto& name = formula.getName();
    const juce::String caption = name == "VOL" ? juce::String (L"成交量") : name == "CJE" ? juce::String (L"成交额") : formula.getTitle();
    const bool inUnits = name == "VOL" || name == "CJE";
    const int decimals = name == "MACD" ? 3 : 2;
    const bool inAuction = values.moment != 0 && minutes.isInCallAuction (clockOf (values.moment));

    std::vector<ColouredText> texts { { caption, findColour (colours::minuteTitle) } };
    for (size_t i = 0; i < values.entries.size(); ++i)
    {
        const auto& entry = values.entries[i];                   // one without a name belongs to the caption
        const auto text = ! hasValue (entry.value) ? juce::String ("--") : inAuction ? juce::String ("0") : formatAmountText (entry.value, decimals, ! inUnits);
        texts.push_back ({ (entry.name.isEmpty() ? juce::String() : "   " + entry.name) + ":" + text, outputColour (*this, entry.colour, int (i)) });
    }
    drawColouredTexts (g, texts, makeYaHeiFont (15.0f), getLocalBounds().reduced (2, 0));
}
