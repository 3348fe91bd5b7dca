#pragma once

// "SingleStockInfo": the column beside a chart or a list with everything about one stock. Its tabs, when the page file gives it some,
// show the levels, figures and trades together ("quote"), the trades ("ticks"), the prices ("prices") or the chips ("chip").
// Message thread.

#include "pages/stock/CFenBi.h"
#include "pages/stock/CFenJia.h"
#include "pages/stock/CStockInfoDetail.h"
#include "pages/stock/CStockInfoFive.h"
#include "pages/stock/CStockInfoTitle.h"

class SingleVarietyInformation final : public BaseComponent
{
public:
    SingleVarietyInformation (const juce::String& name, const juce::String& secondName);

    void setPageProperties (const juce::var& entry) override;
    void handleMessage (const juce::Message&) override;
    void takeText (const juce::String& code) override;
    juce::String getCurrentCode() override          { return pageParams.code; }
    void refreshData() override;
    bool goBack() override                          { return tabBar != nullptr && tabBar->goBack(); }
    void tabChanged (CTabBarComponent*, const juce::String& id, int index, const juce::String& text) override;
    void paint (juce::Graphics&) override;
    void resized() override;

private:
    struct Layers final : juce::Component           // one above the other, the last takes what is left
    {
        void show (std::vector<BaseComponent*>);
        void paint (juce::Graphics&) override;
        void resized() override;

        std::vector<BaseComponent*> panels;
    };

    juce::String getTab() const                     { return tabBar != nullptr ? tabBar->getCurrentTabId() : juce::String(); }
    void showTab();
    void showNothing();
    void updateTabs (bool isIndex);

    CStockInfoTitle title { "CommodityTitle" };
    CStockInfoFive levels { "PanKouList" };
    CStockInfoDetail figures { "CommodityInfo" };
    CFenBi ticks { "TimeDetailLite" };
    CFenJia prices { "PriceDetailLite" };
    std::unique_ptr<BaseComponent> chips;           // made when they are looked at
    Layers layers;
    juce::Viewport viewport;
    std::vector<TabItem> tabItems;                  // all that the page file names
    juce::String chartSize;                         // the chart's latest message about its height
};
