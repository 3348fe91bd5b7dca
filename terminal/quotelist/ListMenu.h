#pragma once

// The context menu of a quotation list: what the user can do with the stocks chosen there. Part of one list; message thread.

#include "quotelist/GroupMenu.h"

class CQuotationViewBase;

class ListMenu final
{
public:
    // Lists may put more of these into their menu than all have.
    enum Item { companyInfo = 3, batchDialog, groupDialog, fourStocks, stockIncome, listOfStocks = 9 };

    explicit ListMenu (CQuotationViewBase& l) : list (l) {}

    void build (juce::PopupMenu&);
    bool run (int item, const juce::String& code);               // false: not an item of this menu

private:
    CQuotationViewBase& list;
    GroupMenu groups;
};
