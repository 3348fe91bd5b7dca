/*
 * Shows a date bar with a stock count beside it. A day picked on the bar goes out through
 * onDateChanged, after which the owner reads getSelectedDate(). The other way round, showDay()
 * puts the day of the data's write time on the bar. The data is held by reference, so it has to
 * outlive the header.
 */
#include "pages/builder/mine/TablelistInfoHeader.h"

#include "data/quotes/TradeCalendar_Mgr.h"
#include "data/strategy/CreateStrategyData.h"
#include "pages/builder/mine/CardStyle.h"

TablelistInfoHeader::TablelistInfoHeader (const CreateStrategyData& d) : data (d), dateBar ({}, true)
{
    setUpLabel (countLabel, {}, makeYaHeiFont (19.0f), mine::caption);
    // Added without being shown, so no count appears until setResultCount() gets a number above 0.
    addChildComponent (countLabel);

    dateBar.setStyle (12, Date (2022, 12, 13), true);
    dateBar.setFontHeight (17.5f);
    dateBar.setCornerSize (4.0f);
    dateBar.setColours (juce::Colour (0xff363636), juce::Colours::transparentBlack, mine::text);
    dateBar.onDateChanged = [this]
    {
        if (onDateChanged)
            onDateChanged();
    };
    dateBar.onOpening = [this] (CDateBar*) { return ! canOpenCalendar || canOpenCalendar(); };
    dateBar.onServerDate = [this] { showDay(); };               // a new day has other stocks, which nobody has asked for yet
    if (const auto latest = TradeCalendar_Mgr::getInstance()->getLatestTradeDay(); latest > 0)
        dateBar.setDate (dateOfSeconds (latest), false);        // a bar without a date would ask for stocks by itself
    addAndMakeVisible (dateBar);
}

void TablelistInfoHeader::showDay()
{
    // The write time is in thousandths of a second: 1700000000000 becomes 1700000000 for
    // dateOfSeconds(). At 0 or below the bar keeps its date.
    if (const auto day = data.getWriteTime(); day > 0)
        dateBar.setDate (dateOfSeconds (day / 1000), true);
}

juce::int64 TablelistInfoHeader::getSelectedDate() const
{
    return dateBar.getSelectedSeconds (true);
}

void TablelistInfoHeader::setResultCount (int count)
{
    countLabel.setText (countPrefix + juce::String (count) + juce::String (L"只"), juce::dontSendNotification);
    countLabel.setVisible (count > 0);
    resized();
}

void TablelistInfoHeader::resized()
{
    auto area = getLocalBounds();
    dateBar.setBounds (area.removeFromLeft (130));
    area.removeFromLeft (15);
    countLabel.setBounds (area);
}
