#pragma once

// A quotation list that shows the block of its page file as soon as the page is there.

#include "quotelist/CQuotationViewBase.h"

class CQuotationWithHistory : public CQuotationViewBase
{
public:
    using CQuotationViewBase::CQuotationViewBase;

    void setPageProperties (const juce::var& entry) override
    {
        CQuotationViewBase::setPageProperties (entry);
        setTableType (getTableType());
        reloadListSource();
    }
};
