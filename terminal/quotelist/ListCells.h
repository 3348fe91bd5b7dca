#pragma once

// The cells of a quotation list: what the market says, what a service says, and what the list's owner puts in.
// Part of one list; message thread.

#include <array>

#include "data/quotes/CQuotationData.h"
#include "quotelist/ListColumns.h"
#include "quotelist/QuoteCells.h"
#include "widgets/table/CCellBase.h"

// What the owner of a list may add to its cells. Rows count from 1 for onCodeCell, else from 0; code = "SH600000".
struct ListCellHooks
{
    std::function<bool (int row, const juce::String& key, const juce::String& code, juce::Colour&)> onCodeCell;
    std::function<void (int row, const juce::String& key, quote_data::stUserDefineItem&)> onUserCell;
    std::function<void (int row, int resultColumn, quote_data::stUserDefineItem&)> onUserCellById;
};

// A new day has begun: the column tells nothing before something is traded.
bool waitsForTrade (const ns_quote::CQuotationData&, const juce::String& columnKey);

class ListCells final
{
public:
    ListCells (ns_quote::CQuotationData&, const ListColumns&, const ListCellHooks&);

    bool marksMyStocks = true;                   // the user's own stocks stand out
    void readColours (const juce::Component&);

    std::shared_ptr<CCellBase> make (const std::string& code, const juce::String& key, int rowNumber);
    QuoteCell describe (const std::string& code, const juce::String& key, int rowNumber);    // empty: nothing to show

private:
    juce::String resultOf (const std::string& code, const QuoteColumn&) const;
    bool fillUserCell (std::shared_ptr<CCellBase>&, const std::string& code, const juce::String& key, int rowNumber);
    juce::Colour colourOf (Tone tone) const      { return colours[size_t (tone)]; }

    ns_quote::CQuotationData& quotes;
    const ListColumns& columns;
    const ListCellHooks& hooks;
    std::array<juce::Colour, 7> colours;         // in the order of Tone
};
