#pragma once

// The columns of a quotation list: the set of its kind in the user's order, without those that its page leaves out.
// Part of one list; message thread.

#include <set>

#include "data/quotes/CQuotationData.h"
#include "data/quotes/CQuotationTitleMgr.h"
#include "widgets/table/CTableController.h"

class ListColumns final
{
public:
    ListColumns (ns_quote::CQuotationData& q, CTableController& t) : quotes (q), table (t) {}

    int tableType = 0;                           // key of the column set
    std::set<juce::String> hidden;               // keys that the page leaves out
    int suppressedFlags = 0;

    std::vector<QuoteColumnView> ofType() const; // before anything is left out
    void leaveOutHidden (std::vector<QuoteColumnView>&) const;
    void markSorted (std::vector<QuoteColumnView>&, const std::function<int (const juce::String& key)>& onTagColumn) const;
    void show (const std::vector<QuoteColumnView>&);

    void setSorted (int fieldId, bool forwards);
    juce::String keyOf (int columnId) const;
    int fieldOf (int columnId) const;            // what it shows and sorts by

    void keepDraggedOrder (const juce::TableHeaderComponent&) const;
    std::vector<QuoteColumnView> restoreDefault() const;

private:
    ns_quote::CQuotationData& quotes;
    CTableController& table;
};
