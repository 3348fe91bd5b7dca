/*
 * Sums up an interval of bars as a table of captions, texts and colours, and draws it. setBars
 * works out all the figures once and keeps them as finished rows; paint and getText only read
 * these. The order of the rows matters, since paint takes the first three for the two dates and
 * the bar count and lays out the rest in two columns. The arrows alter nothing here: they report a
 * direction through onDirection, and the figures change when setBars is called again.
 */
#include "pages/kchart/chart/QN_KStatistics.h"

#include "data/formula/BarTimes.h"
#include "data/quotes/Numbers.h"
#include "data/kline/CK_Data.h"
#include "pages/kchart/chart/CQN_ReticleView.h"

// White in both themes, as all dialogs.
static const juce::Colour ink (0xff333333), rise (0xffff2d4b), fall (0xff01d56a), gold (0xffb3a000);
static constexpr int margin = 20, figureHeight = 20, headRows = 3;

QN_KStatistics::QN_KStatistics (const v1::ObjInfo& info) : instrument (info)
{
    static constexpr const char* names[] { "startLeft", "startRight", "endLeft", "endRight" };
    for (int i = 0; i < 4; ++i)
    {
        // Even indices point left (half a turn), odd ones right; i / 2 is the date row that the
        // arrow belongs to.
        arrows.push_back (std::make_unique<juce::ArrowButton> (names[i], i % 2 == 0 ? 0.5f : 0.0f, ink));
        arrows.back()->onClick = [this, i]
        {
            // The handler runs from a copy, so it stays alive even if the call replaces
            // onDirection or deletes this component. The index added to startEarlier gives 2 to 5,
            // in the order of Direction.
            if (const auto tell = onDirection)
                tell (startEarlier + i);
        };
        addAndMakeVisible (*arrows.back());
    }
    setOpaque (true);
    // Comes after the arrows are made, because it triggers resized, which places them.
    setSize (360, 303);
}

static juce::String dateText (std::int64_t time)
{
    const auto two = [] (int number) { return juce::String (number).paddedLeft ('0', 2); };
    const auto date = bar_times::dateOfDay (bar_times::dayOf (time));
    const int second = bar_times::secondOfDay (time);
    auto text = juce::String (date.year) + "-" + two (date.month) + "-" + two (date.day);
    // A time in the first minute of the day counts as a date alone. Otherwise 34200 seconds give
    // 34200 / 3600 = 9 and 570 % 60 = 30, thus "09:30".
    return second < 60 ? text : text + " " + two (second / 3600) + ":" + two (second / 60 % 60);
}

// What a share cost on average during a bar, adjusted like the bar's prices. A week or more may hold days of both kinds.
static double averageOf (const KBar& bar, const std::vector<v1::ExRight_t>& events, int exRight)
{
    // Without volume there is nothing to divide by, so the close stands in.
    if (bar.volume <= 0)
        return bar.close;
    const double traded = bar.amount / double (bar.volume);
    const double adjusted = exRight == CK_Data::forwardAdjusted ? mdlink::helper::to_formaer_kline (events, traded, bar.time)
                          : exRight == CK_Data::backwardAdjusted ? mdlink::helper::to_latter_kline (events, traded, bar.time) : traded;
    // Held within the bar's own range: 10.60 in a bar from 10.00 to 10.50 counts as 10.50.
    return juce::jlimit (bar.low, bar.high, adjusted);
}

void QN_KStatistics::setBars (std::vector<KBar> bars, int exRight)
{
    if (bars.empty())
        return;
    const auto& first = bars.front();
    const auto& last = bars.back();
    double highest = first.high, lowest = first.low, closes = 0, volume = 0, amount = 0, paid = 0;
    int unchanged = 0, rising = 0, falling = 0;
    std::vector<v1::ExRight_t> events;
    // averageOf uses the events only for adjusted prices, so the list may stay empty otherwise.
    if (exRight != CK_Data::unadjusted)
        mdlink::helper::get_exright_stock (instrument.code, events);
    for (const auto& bar : bars)
    {
        highest = juce::jmax (highest, bar.high);
        lowest = juce::jmin (lowest, bar.low);
        closes += bar.close;
        volume += double (bar.volume);
        amount += bar.amount;
        // Weighted by volume: 100 shares at 10 and 300 at 12 give 4600 / 400 = 11.50, not 11. A
        // bar without volume adds nothing.
        paid += averageOf (bar, events, exRight) * double (bar.volume);
        // Compares each bar's close with its own open, not with the close before it.
        ++(bar.open == bar.close ? unchanged : bar.close > bar.open ? rising : falling);
    }

    // Measured from the close before the interval, so the first bar's own move counts too: 10
    // before and 11 at the end make a change of 1.
    const double before = first.preClose, change = last.close - before;
    // An index gets the plain mean of its closes. The 0 for an interval without volume is shown as
    // "--" below.
    const double average = instrument.isIndex() ? closes / double (bars.size()) : volume > 0 ? paid / volume : 0;
    const int hand = instrument.volumeUnit > 0 ? instrument.volumeUnit : 100;
    const auto changeColour = change > 0 ? rise : change < 0 ? fall : ink;
    const auto price = [] (double value) { return formatDecimals (value, 2); };
    rows = {
        { L"起始日期：", dateText (first.time), ink }, { L"终止日期：", dateText (last.time), ink },
        { L"周期个数:", juce::String (bars.size()) + L"个", ink },
        { L"起始价:", price (first.open), ink },             { L"终止价:", price (last.close), ink },
        { L"最高价:", price (highest), rise },               { L"最低价:", price (lowest), fall },
        { L"均   价:", average > 0 ? price (average) : juce::String ("--"), ink },
        { L"振   幅:", percentText (highest - lowest, before), ink },
        { L"涨跌值:", price (change), changeColour },        { L"涨跌幅:", percentText (change, before), changeColour },
        { L"金   额:", formatAmountText (amount, 2, false), gold },
        { L"总   手:", formatAmountText (volume / hand, 2, false), ink },
        { L"平   线:", juce::String (unchanged), ink },      { L"阴   线:", juce::String (falling), fall },
        { L"阳   线:", juce::String (rising), rise } };
    repaint();
}

juce::String QN_KStatistics::getText (const juce::String& caption) const
{
    // The caption must match to the character: the two date captions end in a full-width colon,
    // the others in a plain one.
    for (const auto& row : rows)
        if (row.caption == caption)
            return row.text;
    return {};
}

static juce::Rectangle<int> dateField (int row)                 { return { margin + 80, margin + row * 2 * figureHeight, 160, figureHeight }; }

void QN_KStatistics::resized()
{
    // The date fields end at x = 260, so the arrows start at 232 and 246. withLeft keeps the right
    // edge, hence the width is set last.
    for (int i = 0; i < int (arrows.size()); ++i)
        arrows[size_t (i)]->setBounds (dateField (i / 2).reduced (0, 3).withLeft (dateField (0).getRight() - (i % 2 == 0 ? 28 : 14)).withWidth (10));
}

void QN_KStatistics::paint (juce::Graphics& g)
{
    g.fillAll (juce::Colours::white);
    if (rows.empty())
        return;
    g.setFont (font);
    const auto draw = [&g] (const Row& row, juce::Rectangle<int> caption, juce::Rectangle<int> value)
    {
        g.setColour (ink);
        g.drawText (row.caption, caption, juce::Justification::centredLeft, false);
        g.setColour (row.colour);
        g.drawText (row.text, value, juce::Justification::centredLeft, true);
    };
    for (int i = 0; i < 2; ++i)
    {
        const auto field = dateField (i);
        // Cutting 26 pixels ends the text at x = 230, just before the first arrow.
        draw (rows[size_t (i)], field.withX (margin).withWidth (80), field.reduced (4, 0).withTrimmedRight (26));
        g.setColour (juce::Colour (0xff999999));
        g.drawRect (field);
    }

    auto area = getLocalBounds().reduced (margin, 0).withTop (margin + 4 * figureHeight);
    auto line = area.removeFromTop (figureHeight);
    auto middle = line.withSizeKeepingCentre (130, figureHeight);
    g.setColour (juce::Colours::grey);
    // Both strokes stop 5 pixels short of the middle part, which must still have its full width of
    // 130 here.
    g.fillRect (line.getX(), line.getCentreY(), middle.getX() - line.getX() - 5, 1);
    g.fillRect (middle.getRight() + 5, line.getCentreY(), line.getRight() - middle.getRight() - 5, 1);
    draw (rows[2], middle.removeFromLeft (75), middle);

    area.removeFromTop (10);
    for (size_t i = headRows; i < rows.size(); ++i)
    {
        // Even n goes left, odd n right, and n / 2 is the line. Thirteen figures take seven lines
        // of 23 pixels from y = 130, so the last ends at 288 of the 303 set in the constructor.
        const int n = int (i) - headRows, column = area.getWidth() / 2;
        const juce::Rectangle<int> cell (area.getX() + n % 2 * column, area.getY() + n / 2 * (figureHeight + 3), column, figureHeight);
        draw (rows[i], cell.withWidth (66), cell.withTrimmedLeft (66));
    }
}
