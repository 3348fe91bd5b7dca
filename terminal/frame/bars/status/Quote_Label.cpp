/*
 * An index is shown as a row of texts made from its latest quote. getColumnText() is the one
 * source of these texts, for measuring as well as for painting, so getIdealWidth() agrees with
 * what paint() needs. A quote that outgrows the present width makes the parent lay out again; the
 * parent in turn measures with getIdealWidth() and may narrow the gaps with setTextGap().
 */
#include "frame/bars/status/Quote_Label.h"

#include "data/quotes/GoodsInfo.h"
#include "data/quotes/Numbers.h"
#include "frame/Messages.h"
#include "widgets/looks/Fonts.h"

static juce::Font nameFont()    { return makeYaHeiFont (18, juce::Font::bold).withExtraKerningFactor (0.05f); }
static juce::Font figureFont()  { return makeYaHeiFont (17, juce::Font::bold); }

Quote_Label::Quote_Label (const std::string& indexCode) : code (indexCode)
{
    setWantsKeyboardFocus (false);
    setMouseCursor (juce::MouseCursor::PointingHandCursor);
    // Gives the label its name before the first quote arrives.
    quote.name = goodsInfoOf (code).name;
}

void Quote_Label::setQuote (const IndexQuote& latest)
{
    // The owner hands every quote to all labels; each picks out its own here.
    if (latest.code != code)
        return;

    quote = latest;
    quote.name = goodsInfoOf (code).name;
    repaint();

    // Only growth asks for a new layout. Shorter figures stay in the wider place, so the row does
    // not move with every quote.
    if (auto* parent = getParentComponent(); parent != nullptr && getIdealWidth() > getWidth())
        parent->resized();
}

// Does not ask the parent for a layout, because the parent calls this in the middle of one.
void Quote_Label::setTextGap (int pixels)
{
    if (std::exchange (textGap, pixels) != pixels)
        repaint();
}

juce::String Quote_Label::getShortName (const juce::String& indexName)
{
    static const std::map<juce::String, juce::String> shortNames {
        { L"上证指数", L"沪" }, { L"深证成指", L"深" }, { L"创业板指", L"创" }, { L"科创50", L"科" } };

    const auto found = shortNames.find (indexName);
    return found != shortNames.end() ? found->second : indexName;
}

juce::String Quote_Label::getColumnText (int column) const
{
    switch (column)
    {
        case name:          return getShortName (juce::String::fromUTF8 (quote.name.c_str()));
        case price:         return quote.value1 == 0 ? juce::String ("-") : juce::String::formatted ("%.02f", quote.value1);
        case change:        return formatDecimals (quote.value3, 2);
        case changePercent: return formatDecimals (quote.value4, 2) + "%";
        // The unit follows the size: 250000000 gives "2.50亿", 123456 gives "12万" without decimals,
        // and 9999 stays "9999.00".
        case amount:
            if (quote.value5 >= 1e8) return juce::String::formatted ("%.02f", quote.value5 / 1e8) + L"亿";
            if (quote.value5 >= 1e4) return juce::String::formatted ("%.00f", quote.value5 / 1e4) + L"万";
            return juce::String::formatted ("%.02f", quote.value5);
        default:            return "-";
    }
}

int Quote_Label::getIdealWidth() const
{
    auto width = textWidth (nameFont(), getColumnText (name)) + textGap;

    for (auto column : { price, change, changePercent })
        width += textWidth (figureFont(), getColumnText (column)) + textGap;

    // The loop adds a gap after each text, the last one too; four texts have only three gaps
    // between them.
    return width - textGap;
}

void Quote_Label::paint (juce::Graphics& g)
{
    auto area = getLocalBounds();
    auto write = [&] (const juce::Font& font, int column)
    {
        const auto text = getColumnText (column);
        g.setFont (font);
        // Each text takes its own width plus the gap, the same sum as in getIdealWidth(). The two
        // must change together.
        g.drawText (text, area.removeFromLeft (textWidth (font, text) + textGap), juce::Justification::centredLeft, false);
    };

    g.setColour (findColour (int (0xa1010401)));
    write (nameFont(), name);
    // The sign of the change colours all three figures; the name keeps the normal text colour.
    g.setColour (findColour (int (quote.value3 > 0 ? 0xa000000f : quote.value3 < 0 ? 0xa0000010 : 0xa0000011)));

    for (auto column : { price, change, changePercent })
        write (figureFont(), column);
}

void Quote_Label::mouseDoubleClick (const juce::MouseEvent&)
{
    PageParams params;
    params.code = juce::String (code);
    openStockDetail ("Status", params);
}
