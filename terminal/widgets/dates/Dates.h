#pragma once

// Dates of the market for date bars and calendars: whole days at UTC+8, whatever the machine's time zone.

#include <unordered_set>

#include <boost/date_time/gregorian/gregorian.hpp>

#include <juce_core/juce_core.h>

using Date = boost::gregorian::date;                                // may be not-a-date
using DaySet = std::unordered_set<int>;                             // keys as dayKey gives them

inline int dayKey (const Date& date) { return int (date.year()) * 10000 + int (date.month()) * 100 + int (date.day()); }

Date today();
Date dateOfSeconds (juce::int64 secondsSince1970);
juce::int64 secondsOfDate (const Date&);                            // of its midnight; 0 for not-a-date

Date parseDate (const juce::String&);                               // "20240131" or "2024-01-31"; else not-a-date
juce::String compactDateText (const Date&);                         // "20240131", empty for not-a-date
juce::String dateText (const Date&);                                // "2024-01-31", empty for not-a-date

inline const Date firstPossibleDate { 1401, 1, 1 }, lastPossibleDate { 9998, 12, 31 };
