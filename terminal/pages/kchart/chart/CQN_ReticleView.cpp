#include "pages/kchart/chart/CQN_ReticleView.h"

#include "data/formula/BarTimes.h"
#include "data/quotes/Numbers.h"
#include "mdlink/instruments.h"
#include "settings/Constants.h"
#include "widgets/looks/Colours.h"

static const juce::String missing ("--");
static constexpr int sharesPerHand = 100, spare = 5;
static const wchar_t* const widestCaption = L"最高价:";

CQN_ReticleView::CQN_ReticleView (const CK_Data& data) : series (data)
{
    setMouseCursor (juce::MouseCursor::UpDownLeftRightResizeCursor);
    refreshRows();
}

juce::String percentText (double part, double whole)
{
    return whole > 0 ? formatDecimals (roundToDecimals (part / whole * 100, 2), 2) + "%" : missing;
}

static int colourOf (double value, double reference)
{
    return value < reference ? colours::chartFall : value > reference ? colours::chartRise : colours::chartUnchanged;
}

static juce::String timeTextOf (std::int64_t time, int period)
{
    if (time <= 0)
        return missing;
    const auto day = bar_times::dayOf (time);
    const auto two = [] (int number) { return juce::String (number).paddedLeft ('0', 2); };
    const auto& weekday = WEEKDAY_SHORT_NAMES[size_t ((day + 4) % 7)];                 // 1970 began on a Thursday
    if (period < dayPeriod)
    {
        const int second = bar_times::secondOfDay (time);
        return two (second / 3600) + ":" + two (second / 60 % 60) + "," + weekday;
    }
    const auto date = bar_times::dateOfDay (day);
    return juce::String (date.year) + "/" + two (date.month) + "/" + two (date.day) + "," + weekday;
}

// Hands and yuan are whole below ten thousand.
static juce::String amountText (double value)                   { return formatAmountText (std::trunc (value), 1, false); }

std::vector<CQN_ReticleView::Row> CQN_ReticleView::rowsOf (const KBar& bar, int index) const
{
    const auto& info = series.getObjInfo();
    const double before = bar.preClose, reference = index > 0 ? before : 0, change = bar.close - before;
    const int changeColour = colourOf (change, 0), plain = colours::chartTipValue;
    const auto price = [&] (double value) { return formatDecimals (value, series.getDecimals()); };

    std::vector<Row> all {
        { L"开  盘:", price (bar.open), colourOf (bar.open, reference) },
        { L"最高价:", price (bar.high), colourOf (bar.high, reference) },
        { L"最低价:", price (bar.low), colourOf (bar.low, reference) },
        { L"收  盘:", price (bar.close), colourOf (bar.close, reference) },
        { L"成交量:", amountText (double (bar.volume / sharesPerHand)), plain },
        { L"成交额:", amountText (bar.amount), plain },
        { L"涨  跌:", price (change), changeColour },
        { L"涨  幅:", percentText (change, before), changeColour } };
    if (! info.isIndex())
        all.push_back ({ L"换  手:", percentText (double (bar.volume), double (mdlink::QNdata_getCapital (series.getCode().toStdString(), bar.time))), plain });
    all.push_back ({ L"振  幅:", percentText (bar.high - bar.low, before), plain });
    if (info.checkType (v1::objAfterHours))
    {
        all.push_back ({ L"盘后手:", amountText (double (bar.afterHoursVolume / sharesPerHand)), plain });
        all.push_back ({ L"盘后额:", amountText (bar.afterHoursAmount), plain });
    }
    return all;
}

void CQN_ReticleView::update()
{
    const int mark = series.getMarkOffset(), index = series.getFirstIndex() + mark;
    KBar bar;
    if (mark < 0 || mark >= series.getVisibleBarCount() || ! series.getBar (index, bar))
        return;
    timeText = timeTextOf (bar.time, series.getPeriod());
    rows = rowsOf (bar, index);
    repaint();
}

void CQN_ReticleView::refreshRows()
{
    timeText = L"时  间:";
    rows = rowsOf ({}, 0);
    for (auto& row : rows)
        row.text = {};
    setSize (getPanelWidth(), getPanelHeight());
    repaint();
}

int CQN_ReticleView::getPanelWidth() const                      { return textWidth (font, widestCaption) + 80; }
int CQN_ReticleView::getPanelHeight() const                     { return int ((font.getHeight() + 6) * float (rows.size() + 1)) + 2 * spare; }

void CQN_ReticleView::mouseDown (const juce::MouseEvent& event) { dragger.startDraggingComponent (this, event); }

void CQN_ReticleView::mouseDrag (const juce::MouseEvent& event)
{
    limits.setMinimumOnscreenAmounts (getHeight(), getWidth(), getHeight(), getWidth());
    dragger.dragComponent (this, event, &limits);
    dragged = true;
}

void CQN_ReticleView::paint (juce::Graphics& g)
{
    g.fillAll (findColour (colours::chartTip).withAlpha (0.8f));
    g.setColour (findColour (colours::chartTipBorder));
    g.drawRect (getLocalBounds());

    auto area = getLocalBounds().reduced (4, 0);
    const int height = int (font.getHeight()) + 6, captions = textWidth (font, widestCaption) + 4;
    g.setFont (font);
    g.setColour (findColour (colours::chartTipLabel));
    g.drawText (timeText, area.removeFromTop (height + spare), juce::Justification::centred);
    for (const auto& row : rows)
    {
        auto line = area.removeFromTop (height);
        g.setColour (findColour (colours::chartTipLabel));
        g.drawText (row.caption, line.removeFromLeft (captions), juce::Justification::centredLeft, false);
        g.setColour (findColour (row.colourId));
        g.drawText (row.text, line, juce::Justification::centredLeft, false);
    }
}
