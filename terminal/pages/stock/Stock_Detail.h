#pragma once

// "StockDetail": the page of one stock. At the left its parts (minutes, K-lines, trades, ...), beside them the chosen one, a page
// of its own from its own page file. Message thread.

#include "frame/PageServices.h"
#include "frame/bars/sidebar/SidebarComponent.h"
#include "frame/page/BaseContent.h"

class Stock_Detail final : public BaseComponent,
                           public StockDetailView
{
public:
    Stock_Detail (const juce::String& name, const juce::String& secondName);

    int getViewKind() const override                { return kind; }

    void setPageProperties (const juce::var& entry) override;
    void handleMessage (const juce::Message&) override;
    void takeText (const juce::String& code) override;
    juce::String getCurrentCode() override;
    juce::String getSecondaryText() override;
    PageParams* getPageParams() override;
    juce::var getArchiveData() override;            // the part that is shown, and how each of them was left
    void refreshData() override;
    bool onUserChanged() override;
    bool setPanelActive (bool) override;
    bool keyPressed (const juce::KeyPress&) override;
    bool goBack() override                          { return sideBar != nullptr && sideBar->goBack(); }
    void paint (juce::Graphics&) override;
    void resized() override;

private:
    BaseComponent* activePanel() const              { return content != nullptr ? content->findMainModulePanel() : nullptr; }
    void makeSideBar (const juce::var& entry);
    void showKind (int index, const juce::String& code, const juce::var& extend);
    bool loadPage (const juce::String& name);
    juce::var stateOf (const juce::String& part) const;
    void noteStock (const juce::String& code);

    int kind = 0;
    struct { juce::String code; juce::var extend; } wanted;      // by whoever asked for the part that is being built
    juce::NamedValueSet left;                                    // how the other parts were left, by their pages
    juce::var untold;                                            // how the shown part was left, while it has no stock yet
    std::unique_ptr<SidebarComponent> sideBar;
    std::unique_ptr<BaseContent> content;
};
