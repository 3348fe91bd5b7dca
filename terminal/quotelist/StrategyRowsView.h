#pragma once

// A list whose rows are no stocks but strategies or trades: the table, its columns and its choice of rows, and nothing that
// asks the market about them. Its owner fills the cells and opens the rows. Message thread.

#include "quotelist/CQuotationViewWithResult.h"

class StrategyRowsView final : public CQuotationViewWithResult
{
public:
    StrategyRowsView (const juce::String& componentName, int tableType);

    std::map<juce::String, int> narrowWidths;                           // of columns that give way where not all would fit

    std::function<void (const juce::String& id)> onOpenRow;             // Return, F5 or a double-click

    void setRows (const Codes& ids);                                    // the chosen one stays chosen
    void figuresChanged();                                              // that the cells show and the order may rest on
    void openStock (const juce::String& id) override;
    void openStockWithPeriod (const juce::String& id, int) override     { openStock (id); }
    bool keyPressed (const juce::KeyPress&) override;
    void resized() override;

private:
    void applyColumnFlags (std::vector<QuoteColumnView>&) override;

    int widthOfAll = 0;
    bool isNarrow = false;
};
