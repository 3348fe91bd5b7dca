#include "pages/trade/CStockInfoFiveTrade.h"

#include "data/quotes/Numbers.h"
#include "frame/Commands.h"
#include "pages/trade/TradeStyle.h"

static constexpr int limitsHeight = 30, smallestRow = 16;
static const juce::String nothing (L"一");
static const juce::Colour askColour (0xff22a875), bidColour (0xfff04848);

// Filled with 0xcd bytes, a price was never set.
static bool isPrice (double value)   { return hasValue (value) && value > 0; }

juce::String CStockInfoFiveTradeView::priceText (double price) const
{
    const int decimals = data.getObjInfo().getDecimal();
    return formatDecimals (price + 1e-7, decimals < 0 ? 2 : decimals);
}

void CStockInfoFiveTradeView::paint (juce::Graphics& g)
{
    hits.clear();
    auto area = getLocalBounds();
    const auto record = data.getFiveLevels();
    g.setColour (trade::tableLine);
    g.fillRect (1, 0, getWidth() - 2, 1);

    const int rowHeight = juce::jmax ((area.getHeight() - limitsHeight) / 10, smallestRow);
    for (int row = 0; row < 10 && area.getHeight() >= rowHeight; ++row)
    {
        const int side = row < 5 ? 0 : 1, level = side == 0 ? 5 - row : row - 4;
        const auto price = (side == 0 ? record.sellPrices : record.buyPrices)[level - 1];
        const auto volume = (side == 0 ? record.sellVolumes : record.buyVolumes)[level - 1];
        const auto slice = area.removeFromTop (rowHeight);
        paintLevel (g, slice, side, level, price, volume, record.preClose);
        if (! data.isTimeToClear() && price > 0 && volume > 0) hits.emplace_back (slice, price);      // what is shown
    }
    if (area.getHeight() >= limitsHeight - 5) paintLimits (g, area.removeFromBottom (limitsHeight), record);
}

void CStockInfoFiveTradeView::paintLevel (juce::Graphics& g, juce::Rectangle<int> row, int side, int level, double price, juce::int64 volume,
                                          double preClose) const
{
    const auto font = makeYaHeiFont (17.0f);
    const bool clear = data.isTimeToClear(), shown = ! clear && price > 0 && volume > 0;
    const juce::Colour colour = side == 0 ? askColour : bidColour, own = side == 0 ? trade::blue : bidColour;
    g.setColour (colour.withAlpha (level % 2 == 1 ? 0.12f : 0.3f));
    g.fillRect (row);
    row.reduce (10, 0);
    g.setFont (font);

    const juce::String label (side == 0 ? L"卖" : L"买");
    g.setColour (trade::text);
    g.drawText (label, row.removeFromLeft (textWidth (font, label) + 1), juce::Justification::centredLeft, true);
    row.removeFromLeft (2);
    const auto badge = row.withWidth (13).withSizeKeepingCentre (13, 15);
    g.setColour (own);
    g.fillRect (badge);
    g.setColour (trade::text);
    g.drawText (juce::String (level), badge, juce::Justification::centred, false);
    row.removeFromLeft (18);

    g.setColour (! shown || ! isPrice (preClose) ? trade::text : price > preClose ? bidColour : price < preClose ? askColour : juce::Colours::white);
    g.drawText (shown ? priceText (price) : nothing, row.removeFromLeft (row.getWidth() / 2 + 6), juce::Justification::centred, true);
    g.setColour (clear ? juce::Colours::white : own);
    const auto unit = juce::jmax (1, int (data.getObjInfo().volumeUnit));
    g.drawText (shown ? juce::String (volume / unit) : nothing, row, juce::Justification::centredRight, true);
}

void CStockInfoFiveTradeView::paintLimits (juce::Graphics& g, juce::Rectangle<int> area, const FiveLevelRecord& record)
{
    const auto font = makeYaHeiFont (15.0f);
    g.setColour (juce::Colour (0xff242424));
    g.fillRect (area.reduced (1, 0).withTrimmedTop (1));
    g.setFont (font);
    area.removeFromLeft (6);
    const int half = area.getWidth() / 2;
    for (const auto& [label, price, colour] : { std::tuple (juce::String (L"涨停："), record.limitUpPrice, bidColour),
                                                std::tuple (juce::String (L"跌停："), record.limitDownPrice, askColour) })
    {
        auto part = area.removeFromLeft (half);
        g.setColour (trade::caption);
        g.drawText (label, part.removeFromLeft (textWidth (font, label)), juce::Justification::centredLeft, false);
        const bool clear = data.isTimeToClear();
        g.setColour (clear ? trade::caption : colour);
        g.drawText (clear || ! isPrice (price) ? nothing : priceText (price), part, juce::Justification::centredLeft, true);
        if (! clear && isPrice (price)) hits.emplace_back (part, price);
    }
}

void CStockInfoFiveTradeView::mouseDown (const juce::MouseEvent& event)
{
    if (event.getNumberOfClicks() > 1) return;
    const auto hit = std::find_if (hits.begin(), hits.end(), [&] (auto& one) { return one.first.contains (event.getPosition()); });
    pressed = hit != hits.end() ? std::optional (hit->second) : std::nullopt;
}

void CStockInfoFiveTradeView::mouseDoubleClick (const juce::MouseEvent&)
{
    if (pressed && onPriceSelected) onPriceSelected (*pressed);
}

//==============================================================================
CStockInfoFiveTrade::CStockInfoFiveTrade (const juce::String& name) : BaseComponent (name, {})
{
    data.setListener (this);
    view.onPriceSelected = [this] (double price) { if (onPriceSelected) onPriceSelected (price); };
    addAndMakeVisible (view);
}

CStockInfoFiveTrade::~CStockInfoFiveTrade()  { data.setListener (nullptr); }

void CStockInfoFiveTrade::setStockCode (const juce::String& code)
{
    if (code.isEmpty())
        data.clearQuote();
    else
        data.setStockCode (code.toStdString(), false);
    view.repaint();
}

void CStockInfoFiveTrade::onQuoteChanged()
{
    juce::DynamicObject::Ptr command = new juce::DynamicObject;
    command->setProperty ("FunctionNo", commands::refreshList);
    command->setProperty ("ComponentName", getComponentName());
    postMessage (new CallsMessage (juce::JSON::toString (juce::var (command.get()), true)));
}

void CStockInfoFiveTrade::handleMessage (const juce::Message& message)
{
    BaseComponent::handleMessage (message);
    juce::var command;
    if (! getMessageData (command)) return;
    const int number = command["FunctionNo"];
    if (number == commands::stockChosen && command["Code"].toString().isNotEmpty())
        data.setStockCode (command["Code"].toString().toStdString(), false);
    if (number != commands::refreshList || command["ComponentName"].toString() != getComponentName() || ! isVisible()) return;
    view.repaint();
    if (const auto record = data.getFiveLevels(); ! record.code.empty() && onLevels) onLevels (record);
}

void CStockInfoFiveTrade::paint (juce::Graphics& g)
{
    g.fillAll (juce::Colours::black);
    g.setColour (trade::outline);
    g.drawRoundedRectangle (getLocalBounds().toFloat(), 1.0f, 2.0f);
}
