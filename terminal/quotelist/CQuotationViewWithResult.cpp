/*
 * Keeps a handed-over list of codes in order with the help of sortCache, a second data object that
 * ranks the whole market. setStockList shows the codes as given, then sortBy either takes an order
 * from the owner's handler at once or sends a request to sortCache. When its rows arrive, ranking
 * calls takeRanking, which merges them into the list and offers order and values to quotes
 * together. The wanted field and direction are kept in quotes, so they outlast a change of list.
 */
#include "quotelist/CQuotationViewWithResult.h"

#include <algorithm>

#include "data/quotes/CodeLists.h"
#include "sys/Log.h"

namespace {

bool isSortedByOwner (int fieldId)
{
    const auto group = CQuotationTitleMgr::getInstance()->getGroupOfField (fieldId);
    return group == QuoteColumn::result || group == QuoteColumn::margin;
}

bool isSortedByMarket (int fieldId)
{
    return fieldId != QuoteField::none && fieldId != QuoteField::rowNumber && ! isSortedByOwner (fieldId)
        && CQuotationTitleMgr::getInstance()->getGroupOfField (fieldId) != QuoteColumn::hotWheel;
}

}

CQuotationViewWithResult::CQuotationViewWithResult (const juce::String& name, const juce::String& second,
                                                    PageState state)
    : CQuotationWithHistory (name, second, std::move (state))
{
    sortCache->setListener (&ranking);
}

CQuotationViewWithResult::~CQuotationViewWithResult()
{
    // sortCache is shared and could outlive the view, while ranking refers back to the view and
    // dies with it, so the listener has to go first.
    sortCache->setListener (nullptr);
}

void CQuotationViewWithResult::setPageProperties (const juce::var& entry)
{
    // Skips the version of CQuotationWithHistory, which would also call reloadListSource; the
    // codes here come through setStockList.
    CQuotationViewBase::setPageProperties (entry);
    setTableType (getTableType());
}

void CQuotationViewWithResult::setStockList (const Codes& codes)
{
    sortCache->reset();
    table.model->clearRows();
    // Read before setCodes and put back after it, so that the new list keeps the window of the old
    // one.
    const auto first = quotes->getWindowStart(), count = quotes->getWindowCount();
    quotes->setCodes (codes, false);
    quotes->setWindow (first, count);
    setRowCount (int (codes.size()));
    if (codes.empty())
        return;

    // As given, until an order comes. Where nothing was chosen, its first row is marked then, and none before.
    selection.pendingRow = 0;
    table.view->getListBox().deselectAllRows();
    // Reselects at once if a stock was chosen or no market order is to come. Otherwise row 0 would
    // be marked now, and another stock could stand there once the ranking arrives.
    CQuotationWithHistory::refresh (selection.code.isNotEmpty() || ! isSortedByMarket (quotes->sortField));
    sortBy (quotes->sortField, quotes->descending);
}

void CQuotationViewWithResult::sortBy (int fieldId, bool largestFirst)
{
    // Stored even while the list is empty, because setStockList sorts the next list by it.
    quotes->sortField = fieldId;
    quotes->descending = largestFirst;
    if (quotes->listSize() == 0)
        return;

    if (isSortedByOwner (fieldId))
    {
        Codes sorted;
        if (ownerSortHandler)
            ownerSortHandler (fieldId, largestFirst, sorted);
        // Without a handler, or with an empty answer, the rows stay in their present order.
        if (! sorted.empty())
        {
            quotes->setOrder (sorted);
            refresh (true);
        }
    }
    else if (fieldId != QuoteField::none && fieldId != QuoteField::rowNumber)
        requestServerSort (fieldId, largestFirst);
}

void CQuotationViewWithResult::requestServerSort (int fieldId, bool largestFirst)
{
    la::Sort wanted;
    wanted.code = allInstruments;
    wanted.sortField = fieldId;
    wanted.descending = largestFirst;
    // Asks for the full length of the market, since a code of the list may rank anywhere in it.
    wanted.count = getBlockStockCount (wanted.code);
    sortCache->applyRequest (wanted, true);
}

// The order shows together with the values that it was made from.
void CQuotationViewWithResult::takeRanking()
{
    // The sort field may have changed since the request, so a ranking that comes while an owner's
    // column is sorted is dropped.
    Codes ranked, list;
    sortCache->copyRowCodes (ranked);
    if (ranked.empty() || ! isSortedByMarket (quotes->sortField))
        return;

    quotes->copyAllCodes (list);
    list = mergeSortOrder (std::move (list), std::move (ranked), true);
    if (sortedCodesHandler)
        sortedCodesHandler (list);
    auto values = sortCache->rankedValuesOf (list);
    quotes->offerOrder ({ std::move (list), std::move (values) });
}

void CQuotationViewWithResult::visibleRangeChanged()
{
    quotes->setWindow (rows.getFirst(), rows.getCount());
    CQuotationWithHistory::refresh (false);

    Codes visible;
    quotes->copyVisibleCodes (visible);
    if (visibleCodesHandler && ! visible.empty())
        visibleCodesHandler (visible);
}

void CQuotationViewWithResult::tableSortOrderChanged (CTableView*, int columnId, bool forwards)
{
    if (columnId < 1)
        return;
    table.scrollToTop();
    sortBy (getColumnId (columnId), forwards);
}

// For the list A B A C and the ranking C A X, rankedFirst gives C A A B: X is not in the list,
// both A stand together, and B has no rank. Without rankedFirst it is B C A A.
std::vector<std::string> mergeSortOrder (std::vector<std::string> list, std::vector<std::string> ranking,
                                         bool rankedFirst)
{
    if (hasDuplicateCodes (ranking))
    {
        sys::logError ("exist same stock of sort");
        removeDuplicateCodes (ranking);
    }

    std::map<std::string, int> left;             // how often the list holds a code
    for (auto& code : list)
        ++left[code];

    const auto size = list.size();
    list.clear();
    for (auto& code : ranking)
        if (const auto found = left.find (code); found != left.end())
        {
            list.insert (list.end(), size_t (found->second), code);
            left.erase (found);
        }

    // What is still in the map has no rank. It comes out in ascending order of code, not in the
    // order of the list.
    std::vector<std::string> others;
    for (auto& [code, times] : left)
        others.insert (others.end(), size_t (times), code);
    list.insert (rankedFirst ? list.end() : list.begin(), others.begin(), others.end());
    jassert (list.size() == size);
    juce::ignoreUnused (size);
    return list;
}
