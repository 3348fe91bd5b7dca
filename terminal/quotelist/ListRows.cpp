/*
 * Builds the rows of the table that are in view and subscribes to their quotes. While the user
 * scrolls, only missing rows are built from known data; a short timer then reports that the list
 * has come to rest. Between beginChanges and endChanges rows are collected instead of built, so a
 * row that changes several times is built once.
 */
#include "quotelist/ListRows.h"

static constexpr int scrollPause = 5;

ListRows::ListRows (ns_quote::CQuotationData& q, CTableController& t, CellMaker maker, std::function<void()> rest)
    : quotes (q), table (t), makeCell (std::move (maker)), onRest (std::move (rest))
{
}

void ListRows::showRange (int newFirst, int newEnd)
{
    // The first range has no scrolling to wait for, so the list is at rest at once.
    const auto isFirstLook = first <= 0 && end <= 0;
    first = newFirst;
    end = newEnd;
    quotes.setWindow (first, end - first);
    if (isFirstLook)
        return onRest();

    buildMissing();                              // what is known shows at once; the market is asked when the list rests
    // In milliseconds. Each new range restarts the timer, so onRest runs only after the last one.
    startTimer (scrollPause);
}

void ListRows::timerCallback()
{
    // Stopped first, since a juce timer repeats until then.
    stopTimer();
    onRest();
}

void ListRows::buildAll (bool subscribe)
{
    Codes visible;
    quotes.copyVisibleCodes (visible);
    if (visible.empty())
        return;

    beginChanges();
    const auto start = quotes.getWindowStart();
    table.model->keepRows (start, start + int (visible.size()));     // what scrolls in later is built then
    for (int i = 0; i < int (visible.size()); ++i)
        build (start + i);
    if (subscribe)
    {
        quotes.subscribeCodes (visible);
        followed = { visible.begin(), visible.end() };
    }
    endChanges();
}

void ListRows::follow()
{
    Codes visible;
    quotes.copyVisibleCodes (visible);
    if (visible.empty())
        return;

    beginChanges();
    quotes.subscribeCodes (visible);             // tells of every code that it knows already
    // Rows of codes followed before need no rebuilding. If A and B were followed and B and C are
    // now visible from row 10, row 10 is dropped and row 11 stays. Inside an outer batch nothing
    // is dropped, because that batch may have queued rows for reasons of its own.
    for (int i = 0; changes == 1 && i < int (visible.size()); ++i)
        if (followed.contains (visible[size_t (i)]))
            waiting.erase (quotes.getWindowStart() + i);
    followed = { visible.begin(), visible.end() };
    buildMissing();
    endChanges();
}

void ListRows::buildMissing()
{
    table.model->keepRows (first, end);
    // A row is also rebuilt when another code has moved into it.
    for (int row = first; row < end; ++row)
        if (const auto shown = table.model->findRow (row); shown == nullptr || shown->key != quotes.getCodeAt (row))
            build (row);
}

void ListRows::build (int row)
{
    if (changes > 0)
        waiting.insert (row);
    else
        buildNow (row);
}

void ListRows::endChanges()
{
    if (--changes > 0)
        return;
    // The set is emptied before building, so the loop runs over a copy that nothing else changes.
    for (int row : std::exchange (waiting, {}))
        buildNow (row);
}

void ListRows::buildNow (int row)
{
    // The row may have been queued before the list became shorter.
    if (row < 0 || row >= table.getRowCount())
        return;

    auto record = std::make_shared<stRowCellInfo>();
    record->index = row;
    record->key = quotes.getCodeAt (row);
    if (record->key.empty())
        return;
    record->isNews = quotes.isNews (record->key);

    // Cells follow the order of the table's columns. The maker counts rows from 1.
    for (auto& column : table.view->getColumns())
        record->cells.push_back (makeCell (record->key, column.key, row + 1));
    table.updateRow (record);
}
