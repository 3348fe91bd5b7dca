/*
 * Shows the figures of one record, in one of two layouts: a narrow column with labels above their
 * values, or rows with label and value side by side for the call auction. showMinute() fetches the
 * record and keeps it, and painting works from that copy. The record's markerKind picks the
 * layout; when that changes, the owner is told so that it can give the panel another size.
 */
#include "pages/minute/MinuteTips.h"

#include "data/minute/MinuteTime.h"
#include "data/quotes/Numbers.h"
#include "pages/minute/LegendItem.h"
#include "widgets/looks/Colours.h"
#include "widgets/looks/Fonts.h"

static constexpr double unitsFrom = 10'000;

MinuteTips::MinuteTips (const Min_Data& data) : minutes (data)
{
    setMouseCursor (juce::MouseCursor::UpDownLeftRightResizeCursor);
    setSize (49, 260);
}

void MinuteTips::showMinute (std::int64_t moment)
{
    // The layout is read before the record is replaced. The callback runs after that, so
    // isAuctionLayout() already gives the new layout to whoever places the panel.
    const bool before = isAuctionLayout();
    record = minutes.findRecordAt (moment);
    if (before != isAuctionLayout() && onLayoutChanged)
        onLayoutChanged();
    repaint();
}

// With as many decimals as there is room for.
static juce::String amountText (double value, int width)
{
    const auto font = makeYaHeiFont (16.0f);
    // Amounts from 10,000 up start with two decimals and lose one at a time until the text fits.
    // With none left the loop ends, even if the text is still too wide; smaller amounts start
    // without decimals.
    int decimals = std::abs (value) >= unitsFrom ? 2 : 0;
    while (decimals > 0 && textWidth (font, formatAmountText (value, decimals, false)) > width)
        --decimals;
    return formatAmountText (value, decimals, false);
}

void MinuteTips::paint (juce::Graphics& g)
{
    g.setColour (findColour (colours::minuteTip).withAlpha (0.8f));
    g.fillRect (getLocalBounds());
    g.setColour (findColour (colours::minuteTipBorder));
    g.drawRect (getLocalBounds());
    if (! minutes.getCode().empty())
        isAuctionLayout() ? paintAuction (g) : paintMinute (g);
}

void MinuteTips::paintMinute (juce::Graphics& g)
{
    // Each label and each value takes a row. All seven pairs make 14 rows of 18, which with the 3
    // above come to 255 of the panel's 260 pixels.
    static constexpr int rowHeight = 18;
    const double base = minutes.getPreCloseOf (dayKeyOf (record.time));
    const int decimals = juce::jmax (2, minutes.getInfo().getDecimal()), width = getWidth() - 2;
    const int clock = clockOf (record.time);
    int y = 3;
    g.setFont (makeYaHeiFont (16.0f));
    const auto draw = [&] (const juce::String& text, int colourId)
    {
        g.setColour (findColour (colourId));
        g.drawFittedText (text, 1, y, width, 15, juce::Justification::centred, 1, 0.7f);     // an index has long prices
        y += rowHeight;
    };
    const bool isKnown = record.price > 0;                       // not a minute still to come
    const auto row = [&] (const wchar_t* label, const juce::String& value, int colourId)
    {
        draw (label, colours::minuteTipLabel);
        draw (isKnown ? value : juce::String ("--"), isKnown ? colourId : colours::minuteTipLabel);
    };
    const auto direction = [] (bool up)                          { return up ? colours::minuteRise : colours::minuteFall; };

    if (record.time > 0)
    {
        draw (L"时间", colours::minuteTipLabel);
        draw (juce::String::formatted ("%02d:%02d", clock / 100, clock % 100), colours::minuteTipLabel);
    }
    row (L"价格", formatDecimals (record.price, decimals), direction (record.price > base));
    if (! minutes.isMainIndex())
        row (L"均价", record.average > 0 ? formatDecimals (record.average, decimals) : juce::String ("--"), direction (record.average > base));
    // Without a previous close the change is 0, and the percentage below is not divided by it.
    const double change = base > 0 ? record.price - base : 0;
    row (L"涨跌", formatDecimals (change, decimals), direction (change > 0));
    row (L"涨幅", formatDecimals (base > 0 ? change / base * 100 : 0, 2) + "%", direction (change > 0));
    const bool late = minutes.isAfterHours (clock);
    // Volume is shown in hundreds: 12,300 reads as 123.
    row (late ? L"盘后手" : L"成交量", amountText (double (record.volume / 100), width), colours::minuteTipValue);
    row (late ? L"盘后额" : L"成交额", amountText (record.amount, width), colours::minuteTipValue);
}

void MinuteTips::paintAuction (juce::Graphics& g)
{
    // Change stays 0 unless both the price and the previous close are known, which gives the
    // neutral colour and 0.00%.
    const double base = minutes.getPreCloseOf (dayKeyOf (record.time)), change = base > 0 && record.price > 0 ? record.price - base : 0;
    const int decimals = juce::jmax (2, minutes.getInfo().getDecimal()), clock = clockOf (record.time);
    const int neutral = colours::minuteTipLabel, direction = change == 0 ? neutral : change > 0 ? colours::minuteRise : colours::minuteFall;
    auto area = getLocalBounds().reduced (4);
    // The labels get 55 pixels. In a panel 130 wide, 122 remain inside the edges, so 67 are left
    // for a value.
    const int valueWidth = area.getWidth() - 55;
    // Each call cuts 22 pixels off the top of `area`, so the order of the calls is the order on
    // screen. Six rows need 132.
    const auto row = [&] (const wchar_t* label, const juce::String& value, int colourId)
    {
        drawColouredTexts (g, { { label, findColour (colours::minuteTipLabel) }, { value, findColour (colourId) } }, makeYaHeiFont (16.0f), area.removeFromTop (22));
    };
    // The clock is hours times 100 plus minutes, so 925 prints as 09:25; the seconds have to come
    // from the time itself.
    row (L"时间: ", juce::String::formatted ("%02d:%02d:%02d", clock / 100, clock % 100, int (record.time % 60)), neutral);
    row (L"匹配价: ", formatDecimals (record.price, decimals), direction);
    row (L"竞价涨幅: ", formatDecimals (base > 0 ? change / base * 100 : 0, 2) + "%", direction);
    row (L"竞价量: ", amountText (std::round (double (record.volume) / 100), valueWidth), neutral);
    // The turnover is worked out here, as matched volume times matched price.
    row (L"竞价额: ", amountText (double (record.volume) * record.price, valueWidth), neutral);
    row (L"未匹配量: ", amountText (std::round (double (record.afterHoursVolume) / 100), valueWidth), neutral);
}

// The full height and width must stay on screen at each side, so no part of the panel can be
// dragged out of its parent. The amounts follow the size, which differs between the layouts.
void MinuteTips::resized()                           { insideParent.setMinimumOnscreenAmounts (getHeight(), getWidth(), getHeight(), getWidth()); }
void MinuteTips::mouseDown (const juce::MouseEvent& event)      { dragger.startDraggingComponent (this, event); }

void MinuteTips::mouseDrag (const juce::MouseEvent& event)
{
    dragger.dragComponent (this, event, &insideParent);
    // Nothing here sets this back: once dragged, the panel counts as placed by the user for as
    // long as it lives.
    dragged = true;
}
