#include "pages/builder/mine/TablelistInfoHeader.h"

#include "pages/builder/mine/CardStyle.h"

TablelistInfoHeader::TablelistInfoHeader() : dateBar ({}, true)
{
    setUpLabel (countLabel, {}, makeYaHeiFont (19.0f), mine::caption);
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
    addAndMakeVisible (dateBar);
}

void TablelistInfoHeader::setDate (const juce::String& compact, bool notify)
{
    dateBar.setDateText (compact, true, notify);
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
