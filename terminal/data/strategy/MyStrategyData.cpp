/*
 * Keeps one row for each strategy that the service has accepted, with its tick and its earnings
 * figures. A change of the strategy list rebuilds the rows, announces them and then asks for the
 * figures, which arrive later and are matched to the rows by id. Ticks and known figures are
 * carried over by id too, but a reload restores the order of the list, so a sort has to be
 * repeated after it.
 */
#include "data/strategy/MyStrategyData.h"

#include <algorithm>
#include <cmath>

#include "data/strategy/StrategyFigures.h"
#include "data/strategy/StrategyListMgr.h"
#include "mdlink/QuoteField.h"
#include "mdlink/strategy.h"

static const MyStrategyItem nothing;

// The list may be gone before this: it keeps a listener that knows whether there is anybody to tell.
MyStrategyData::MyStrategyData()
{
    StrategyListMgr::getInstance()->onChanged.add ([this, life = std::weak_ptr<void> (alive)] (auto, auto, auto&)
    {
        if (! life.expired())
            reload();
    });
    reload();
}

// Known figures stay until others come, and so do the ticks.
void MyStrategyData::reload()
{
    // Built beside the old rows, because findByCode must still find the earlier ticks and figures
    // there until the move below.
    std::vector<MyStrategyItem> now;
    for (const auto& strategy : StrategyListMgr::getInstance()->getStrategies())
    {
        if (strategy.id.isEmpty())                              // the service has not accepted it yet
            continue;
        now.emplace_back (strategy);
        if (const auto& before = findByCode (strategy.id); ! before.isEmpty())
        {
            now.back().ticked = before.ticked;
            now.back().todayYield = before.todayYield;
            now.back().yield = before.yield;
            now.back().maxRetreat = before.maxRetreat;
        }
    }
    rows = std::move (now);
    // One new, unticked strategy is enough to clear the flag.
    allTicked = allTicked && std::all_of (rows.begin(), rows.end(), [] (auto& row) { return row.ticked; });
    onRowsChanged.call();
    // Done here as well, because requestRevenue returns early when there are no rows or no user.
    revenueRequests.forget();
    requestRevenue();
}

void MyStrategyData::requestRevenue()
{
    const auto user = strategyUser();
    if (rows.empty() || ! user)
        return;

    xgcl::getRevenue (user->name, user->token, getCodes(), revenueRequests.next ([this] (const std::string& answer) { takeRevenue (answer); }));
}

void MyStrategyData::takeRevenue (const std::string& answer)
{
    // This variable owns the array that the pointer below refers to, so it has to live as long as
    // the loop.
    const auto data = StrategyAnswer (answer).data;
    const auto* figures = data.getArray();
    if (figures == nullptr)
        return;

    for (auto& row : rows)
    {
        const auto found = std::find_if (figures->begin(), figures->end(), [&] (auto& entry) { return entry["id"].toString() == row.id; });
        // A strategy missing from the answer goes back to unknown, whereas an answer without an
        // array leaves all figures as they were.
        const auto figure = [&] (const char* key) { return found == figures->end() ? MyStrategyItem::unknown : figureOf ((*found)[key]); };
        row.todayYield = figure ("todayYield");
        row.yield = figure ("yield");
        row.maxRetreat = figure ("maxRetreat");
    }
    onFiguresChanged.call();
}

//==============================================================================
MyStrategyData::Codes MyStrategyData::getCodes() const
{
    Codes codes;
    for (const auto& row : rows)
        codes.push_back (row.id.toStdString());
    return codes;
}

// The reference points into the rows, so it must not be kept across a reload or a sort.
const MyStrategyItem& MyStrategyData::getItem (int row) const
{
    return juce::isPositiveAndBelow (row, int (rows.size())) ? rows[size_t (row)] : nothing;
}

const MyStrategyItem& MyStrategyData::findByCode (const juce::String& id) const
{
    const auto found = std::find_if (rows.begin(), rows.end(), [&] (auto& row) { return row.id == id; });
    return found == rows.end() ? nothing : *found;
}

// Unknown figures stand last, in either direction.
void MyStrategyData::sort (int fieldId, bool largestFirst)
{
    const auto valueOf = [fieldId] (const MyStrategyItem& row)
    {
        switch (fieldId)
        {
            case QuoteField::yieldToday:   return row.todayYield;
            case QuoteField::yieldInAll:   return row.yield;
            case QuoteField::worstLoss:    return row.maxRetreat;
            case QuoteField::createdAt:    return double (row.createTime);
            // Equal values for all rows keep their order, as the sort is stable.
            default:                     return 0.0;
        }
    };
    std::stable_sort (rows.begin(), rows.end(), [&] (auto& a, auto& b)
    {
        const auto first = valueOf (a), second = valueOf (b);
        // Two unknown figures count as equal; plain comparisons with NaN would break the
        // consistent order that std::stable_sort requires. Yields of 0.02, NaN and 0.05 become
        // 0.05, 0.02, NaN with the largest first, else 0.02, 0.05, NaN.
        if (std::isnan (first) || std::isnan (second))
            return ! std::isnan (first) && std::isnan (second);
        return largestFirst ? first > second : first < second;
    });
}

//==============================================================================
void MyStrategyData::setAllTicked (bool state)
{
    allTicked = state;
    for (auto& row : rows)
        row.ticked = state;
    onRowsChanged.call();
}

void MyStrategyData::toggleTicked (int row)
{
    if (! juce::isPositiveAndBelow (row, int (rows.size())))
        return;
    auto& ticked = rows[size_t (row)].ticked;
    ticked = ! ticked;
    // Unticking one row clears the flag, but ticking it again does not bring it back: only
    // setAllTicked can set it.
    allTicked = allTicked && ticked;
    onRowChanged.call (row);
}

std::vector<MyStrategyItem> MyStrategyData::getTicked() const
{
    std::vector<MyStrategyItem> ticked;
    std::copy_if (rows.begin(), rows.end(), std::back_inserter (ticked), [] (auto& row) { return row.ticked; });
    return ticked;
}
