#pragma once

// The rows of a quotation list that are on screen: built from what the data know, and followed while they stay there.
// Part of one list; message thread.

#include "data/quotes/CQuotationData.h"
#include "widgets/table/CTableController.h"

class ListRows final : private juce::Timer
{
public:
    using Codes = ns_quote::CQuotationData::Codes;
    using CellMaker = std::function<std::shared_ptr<CCellBase> (const std::string& code, const juce::String& key, int rowNumber)>;

    // onRest: the user has stopped scrolling, so the market can be asked
    ListRows (ns_quote::CQuotationData&, CTableController&, CellMaker, std::function<void()> onRest);

    void showRange (int first, int end);
    int getFirst() const                         { return first; }
    int getEnd() const                           { return end; }
    int getCount() const                         { return end - first; }

    void build (int row);
    void buildAll (bool subscribe);
    void follow();                               // the rows that are on screen now: only what is new there is built

    // Whatever asks for rows between the two, each is built once, at the end.
    void beginChanges()                          { ++changes; }
    void endChanges();

private:
    void timerCallback() override;
    void buildMissing();
    void buildNow (int row);

    ns_quote::CQuotationData& quotes;
    CTableController& table;
    const CellMaker makeCell;
    const std::function<void()> onRest;
    int first = 0, end = 0, changes = 0;
    std::set<int> waiting;                       // rows to build when the changes end
    std::set<std::string> followed;
};
