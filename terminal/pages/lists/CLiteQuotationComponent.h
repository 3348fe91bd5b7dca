#pragma once

// Narrow list beside a chart: the stocks of a group, or those browsed today. Arrow keys lead the page through it.

#include "frame/page/BaseComponent.h"
#include "pages/lists/SourceItem.h"
#include "quotelist/CAddStockComponent.h"
#include "quotelist/GroupMenu.h"
#include "quotelist/StockGroups.h"

class CLiteQuotationComponent final : public BaseComponent,
                                      private SourceItem::Listener,
                                      private ns_common_component::CAddStockComponent::Listener
{
public:
    CLiteQuotationComponent (const juce::String& componentName, const juce::String& secondName);
    ~CLiteQuotationComponent() override;

    void setSource (int source);                 // SourceItem::Source; once, before it is shown

    void handleMessage (const juce::Message&) override;
    bool keyPressed (const juce::KeyPress&) override;
    void refreshData() override;
    juce::String getCurrentCode() override       { return items.getCodeAt (listBox.getSelectedRow()); }
    void visibilityChanged() override;
    void lookAndFeelChanged() override;
    void paint (juce::Graphics&) override;
    void resized() override;

private:
    void rowClicked (const juce::MouseEvent&, const juce::String& code) override;
    void rowDoubleClicked (int row, const juce::MouseEvent&) override;
    void backgroundClicked (const juce::MouseEvent&) override;
    void groupReset (const juce::String& name) override          { groupName = name; }
    void dataChanged() override;
    void addStockClicked (ns_common_component::CAddStockComponent*) override;

    void link (const juce::String& code);
    void takeLinkedCode (const juce::String& code);
    void showRowMenu (const juce::String& code);
    void openBatchDialog();
    void openMyStocks (const juce::String& code);

    juce::ListBox listBox;
    SourceItem items { listBox };
    ns_common_component::CAddStockComponent placeholder;
    GroupMenu groupMenu;
    StockGroups stockGroups { *this };
    int source = SourceItem::myStocks;
    juce::String groupName, linkedCode;
};
