#pragma once

// The stocks chosen in a quotation list. They stay chosen while the market moves their rows, also off the screen.
// Part of one list; message thread.

#include "data/quotes/CQuotationData.h"
#include "widgets/table/CTableController.h"

class ListSelection final
{
public:
    ListSelection (const ns_quote::CQuotationData& q, CTableController& t) : quotes (q), table (t) {}

    juce::String code;                           // the one that the page knows of
    int pendingRow = 0;                          // chosen when its data come; -1: none
    void choose (const juce::StringArray& codes);            // the same by code: these, once their rows are known

    int restore (const juce::String& wanted);    // empty: the pending row. The row that is chosen now; -1: nothing changed
    bool take (int row, const juce::String& codeOfRow, bool tellsAgain);         // the user's choice. True: the page must know

    juce::String first() const;                  // empty: nothing is chosen
    juce::StringArray all() const;
    bool isInSight() const;                      // any of them
    void bringIntoSight();

private:
    juce::SparseSet<int> rowsOf (const juce::StringArray& codes) const;

    const ns_quote::CQuotationData& quotes;
    CTableController& table;
    juce::String pendingCode;
    juce::StringArray chosen;                    // all of them: a new order moves their rows
};
