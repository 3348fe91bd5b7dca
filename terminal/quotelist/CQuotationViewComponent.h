#pragma once

// The list of codes as panels embed it: choosing a stock always tells the page, also when it is the same stock again.

#include "quotelist/CQuotationViewWithResult.h"

class CQuotationViewComponent final : public CQuotationViewWithResult
{
public:
    using CQuotationViewWithResult::CQuotationViewWithResult;

private:
    bool linksEveryTime() const override         { return true; }
};
