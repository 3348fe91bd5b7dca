#pragma once

// "StockTrade": puts the program's one trading terminal on a page, and tells the page how much room it takes. Message thread.

#include "frame/page/BaseComponent.h"
#include "pages/trade/CTradeCom.h"

class CMarketingCom : public BaseComponent,
                      private juce::AsyncUpdater
{
public:
    CMarketingCom (const juce::String& componentName, const juce::String& secondName);
    ~CMarketingCom() override;

    void setPageProperties (const juce::var& entry) override;  // "underChart": never over the whole page by itself
    void handleMessage (const juce::Message&) override;
    void paint (juce::Graphics&) override;
    void resized() override;

private:
    enum Layout { part, whole, none };                          // of the page; as callbackD takes them

    void handleAsyncUpdate() override;
    void layOut (Layout);

    std::shared_ptr<CTradeCom> tradeCom;
    int monitorId = -1;
    Layout layout = part;
    bool underChart = false;
};
