/*
 * Turns a formula's values at one moment into coloured texts and draws them in a row. update()
 * builds the texts and measures them with the font that paint() uses, and paint() draws whatever
 * the last update() left.
 */
#include "pages/minute/ViewTitle.h"

#include "data/minute/MinuteTime.h"
#include "data/quotes/Numbers.h"
#include "pages/minute/MinuteIndicatorSecondView.h"
#include "widgets/looks/Colours.h"
#include "widgets/looks/Fonts.h"

static juce::Font titleFont()                        { return makeYaHeiFont (15.0f); }

void ViewTitle::update (std::int64_t moment)
{
    const auto values = formula.getValuesAt (moment);
    const auto& name = formula.getName();
    const juce::String caption = name == "VOL" ? juce::String (L"成交量") : name == "CJE" ? juce::String (L"成交额") : formula.getTitle();
    const bool inUnits = name == "VOL" || name == "CJE";
    const int decimals = name == "MACD" ? 3 : 2;
    const bool inAuction = values.moment != 0 && minutes.isInCallAuction (clockOf (values.moment));

    texts = { { caption, findColour (colours::minuteTitle) } };
    for (size_t i = 0; i < values.entries.size(); ++i)
    {
        const auto& entry = values.entries[i];                   // one without a name belongs to the caption
        // A missing value shows as "--" even in the auction, where one that is there shows as "0".
        const auto text = ! hasValue (entry.value) ? juce::String ("--") : inAuction ? juce::String ("0") : formatAmountText (entry.value, decimals, ! inUnits);
        texts.push_back ({ (entry.name.isEmpty() ? juce::String() : "   " + entry.name) + ":" + text, outputColour (*this, entry.colour, int (i)) });
    }

    // 2 pixels on either side, as paint() reduces its area by 2.
    int width = 4;
    for (const auto& part : texts)
        width += textWidth (titleFont(), part.text);
    // The wider of the old and new rows is repainted, so going from 200 to 150 wide still wipes
    // the old tail.
    repaint (getLocalBounds().withWidth (juce::jmax (width, std::exchange (textsWidth, width))));    // there are bars below the rest
}

void ViewTitle::paint (juce::Graphics& g)            { drawColouredTexts (g, texts, titleFont(), getLocalBounds().reduced (2, 0)); }
