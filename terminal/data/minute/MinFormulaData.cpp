/*
 * Runs one built-in formula over each shown day of the minutes and keeps its lines, their times
 * and their common range. Nothing is computed until setFormula has found a formula; compute then
 * fills days, reusing those whose key and revision are unchanged, and ends with computeRange.
 * getValuesAt reads from the stored days and computes nothing itself.
 */
#include "data/minute/MinFormulaData.h"

#include <algorithm>
#include <cmath>

#include "data/minute/MinuteTime.h"
#include "data/quotes/Numbers.h"
#include "mdlink/instruments.h"

bool MinFormulaData::setFormula (const juce::String& wanted)
{
    if (wanted == name)
        return false;
    auto made = createBuiltinFormula (wanted.toStdString());
    if (made == nullptr)
        return false;
    name = wanted;
    formula = std::move (made);
    // The formula calls back into this object through the captured pointer, so this object has to
    // stay in place for as long as the formula may ask for inputs.
    formula->valueProvider = [this] (const std::string& key, int argument) { return getInput (key, argument); };
    // Results are matched by day and revision, not by formula, so without this compute would keep
    // lines of the previous one.
    days.clear();
    maximum = Min_Data::none;
    minimum = -Min_Data::none;
    return true;
}

juce::String MinFormulaData::getTitle() const
{
    juce::StringArray params;
    if (formula != nullptr)
        for (const int value : formula->params)
            params.add (juce::String (value));
    return params.isEmpty() ? name : name + "(" + params.joinIntoString (",") + ")";
}

double MinFormulaData::getInput (const std::string& key, int argument) const
{
    if (key == "CirculateEquityA")
    {
        const auto figures = v1::QNdata_getFin ({ minutes.getCode() });
        return figures.empty() || ! hasValue (figures.front()->floatShares) ? 0 : figures.front()->floatShares;
    }
    if (key == "PreClose")
        return minutes.getPreCloseOf (argument);
    return key == "BDJXPX" ? -1 : 0;
}

//======================================================================================================================
void MinFormulaData::compute()
{
    if (formula == nullptr)
        return;
    const auto& auction = minutes.getAuction();
    const bool auctionCounts = minutes.isCallAuctionShown();
    auto old = std::exchange (days, {});
    // Auction records do not raise a day's revision. Results are therefore reused only when the
    // auction counted neither last time nor now.
    const bool canKeep = ! std::exchange (withAuction, auctionCounts) && ! auctionCounts;

    for (const auto* source : minutes.getDays())
    {
        const auto kept = std::ranges::find (old, source->revision, &Day::revision);
        if (canKeep && kept != old.end() && kept->key == source->key)
        {
            days.push_back (std::move (*kept));
            continue;
        }
        if (isMainChart && minutes.hasAfterHours())              // the price stands still then
        {
            // Times rise within a day, so stepping back from the end over the after-hours minutes
            // leaves exactly those before them.
            auto end = source->minutes.end();
            while (end != source->minutes.begin() && minutes.isAfterHours (clockOf ((end - 1)->time)))
                --end;
            formula->setBarRange (source->minutes.begin(), end);
        }
        else
            formula->setBars (source->minutes, auctionCounts ? auction : std::vector<v1::HisQuote>());
        formula->setDate (source->key);
        formula->compute();
        days.push_back ({ source->key, formula->results, formula->times, source->revision });
    }
    computeRange();
}

void MinFormulaData::computeRange()
{
    maximum = Min_Data::none;
    minimum = -Min_Data::none;
    bool fromZero = false;
    const auto widen = [this] (const Series& values)
    {
        // Zeros are left out along with missing values, so a line of nothing but zeros yields no
        // range.
        for (const double v : values)
            if (v != 0 && hasValue (v))
            {
                maximum = std::max (maximum, v);
                minimum = std::min (minimum, v);
            }
    };
    for (const auto& day : days)
        for (const auto& output : day.outputs)
            if (output.line != nullptr)
            {
                widen (output.line->values);
                widen (output.line->third);                      // matched and unmatched volume of the auction stand above each other
                fromZero = fromZero || output.line->style == QNFormulaLine::volumeSticks;
            }
    if (maximum == Min_Data::none)
        return;
    if (fromZero)
        minimum = std::min (minimum, 0.0);

    if (isMainChart)
    {
        // The range is made equal on both sides of the middle: with a previous close of 10 and
        // values from 9.8 to 10.3 the reach is 0.3, giving 9.7 to 10.3.
        const double middle = name == "DKX" ? 0 : minutes.getPreClose();
        const double reach = std::max (std::abs (maximum - middle), std::abs (minimum - middle));
        maximum = middle + reach;
        minimum = middle - reach;
    }
}

FormulaValues MinFormulaData::getValuesAt (std::int64_t moment) const
{
    const auto latest = std::find_if (days.rbegin(), days.rend(), [] (const Day& day) { return ! day.times.empty(); });
    if (latest == days.rend())
        return {};
    const auto last = latest->times.back();
    FormulaValues found;
    // A negative moment or one past the end becomes the last known time. One that falls between
    // two days is kept, matches no day and comes back without entries.
    found.moment = moment < 0 || moment > last ? last : moment;
    for (const auto& day : days)
    {
        if (day.times.empty() || found.moment < day.times.front() || found.moment > day.times.back())
            continue;
        // The last time at or before the moment counts: with values at 9:31, 9:32 and 9:33, the
        // moment 9:32:30 gives index 1. The check above rules out -1.
        const auto at = std::ranges::upper_bound (day.times, found.moment) - day.times.begin() - 1;
        for (const auto& output : day.outputs)
            if (output.line != nullptr && size_t (at) < output.line->values.size())
                found.entries.push_back ({ juce::String::fromUTF8 (output.line->name.c_str()), output.line->colour, output.line->values[size_t (at)] });
        break;
    }
    return found;
}
