#pragma once

// The sectors that a stock belongs to, as a live list. The panel beside it hears of every choice.

#include "quotelist/CQuotationViewBase.h"

class CRelationQuoteView final : public CQuotationViewBase
{
public:
    using CQuotationViewBase::CQuotationViewBase;

    std::function<void (const std::string& code)> onRelationRowSelected;
    void showSectors (const Codes&, const juce::String& chosen);             // none: the first

protected:
    void tableVisibleRowsChanged (CTableView*, int first, int end) override { applyVisibleRange (first, end); }
    void tableSortOrderChanged (CTableView*, int columnId, bool descending) override
    {
        sortLoadedRows (columnId, descending);
    }
    void tableSelectionChanged (int row, CTableView*) override;
};
