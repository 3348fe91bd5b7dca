#pragma once

// Rows of the compact list: the stocks of a group or those browsed today, with price and change of what is on screen.

#include <vector>

#include "data/quotes/CQuotationData.h"
#include "widgets/looks/Colours.h"

class SourceItem final : public juce::ListBoxModel, private ns_quote::CQuotationData::Listener
{
public:
    enum Source { myStocks = 0, recentBrowse = 1 };

    struct Listener
    {
        virtual ~Listener() = default;
        virtual void rowClicked (const juce::MouseEvent&, const juce::String&) {}
        virtual void rowDoubleClicked (int, const juce::MouseEvent&) {}
        virtual void backgroundClicked (const juce::MouseEvent&) {}
        virtual void groupReset (const juce::String&) {} // the group shown has another name, or is gone: then the default
        virtual void dataChanged() {}                    // other rows
    };

    explicit SourceItem (juce::ListBox&);
    ~SourceItem() override;

    void setListener (Listener* l)               { listener = l; }
    void setSourceKind (int kind)                { sourceKind = kind; }
    void loadGroup (const juce::String& name);
    void loadRecentBrowse();
    void requestQuotes();                        // of the rows on screen

    juce::String getCodeAt (int row) const;      // empty outside the rows
    int findRow (const juce::String& code) const;

    int getNumRows() override                    { return int (rows.size()); }
    void paintListBoxItem (int row, juce::Graphics&, int width, int height, bool selected) override;
    void listBoxItemClicked (int row, const juce::MouseEvent&) override;
    void listBoxItemDoubleClicked (int row, const juce::MouseEvent&) override;
    void backgroundClicked (const juce::MouseEvent&) override;
    void listWasScrolled() override              { requestQuotes(); }

private:
    void quoteChanged (const std::string& code) override;
    void onMyStocks (int change, const juce::String& name, const juce::String& changedGroup);
    void setRows (const std::vector<std::string>& codes);

    juce::ListBox& listBox;
    std::vector<v1::ObjInfo> rows;
    std::shared_ptr<ns_quote::CQuotationData> quotes = std::make_shared<ns_quote::CQuotationData>();
    Listener* listener = nullptr;
    int sourceKind = myStocks, myStockListener = 0, browseListener = 0;
    juce::String groupName;
};
