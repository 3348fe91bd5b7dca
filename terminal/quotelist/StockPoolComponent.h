#pragma once

// A pool of stocks with live quotes, as strategy pages show it. They hand over its codes and its columns.

#include "quotelist/CQuotationViewComponent.h"

class StockPoolComponent : public BaseComponent
{
public:
    StockPoolComponent (const juce::String& componentName, const juce::String& secondName, PageState callback = {});

    void setStockList (const std::vector<std::string>& codes)    { list.setStockList (codes); }
    void setup (int tableType, int sortFieldId);                 // first
    virtual void clear();                                        // new codes are on their way
    void showFailure (const juce::String& reason);               // and have not come
    CQuotationViewComponent* getListView()                       { return &list; }

    void setPageProperties (const juce::var&) override           {}
    void paint (juce::Graphics&) override;
    void resized() override                                      { list.setBounds (getLocalBounds()); }

protected:
    CQuotationViewComponent list;
};
