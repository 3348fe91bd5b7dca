#pragma once

// The stocks that meet the chosen conditions on a day: to look at, to add to the user's own, to export. Message thread.

#include "pages/builder/mine/TablelistInfoHeader.h"
#include "quotelist/StockPoolComponent.h"
#include "widgets/buttons/SubHvButton.h"

class CreateStrategyData;

class XG_ResultListComponent final : public juce::Component
{
public:
    explicit XG_ResultListComponent (CreateStrategyData&);

    std::function<void (juce::int64 day)> onDateChosen;         // midnight in seconds; 0: the latest trading day

    void queryStarted()                                         { header.showDay(); }
    void queryFailed (const juce::String& message);
    void refreshChecks();                                       // new stocks, or all of them ticked or not
    void repaintTable();

    void resized() override;
    void paint (juce::Graphics&) override;

private:
    int findRow (const juce::String& code) const;               // of the strategy's stocks; -1: none
    void fillCell (int row, const juce::String& key, quote_data::stUserDefineItem&);
    bool clickCell (const juce::String& key, const juce::String& code);
    void addToMine (const juce::StringArray& codes);

    CreateStrategyData& data;
    juce::Label title;
    TablelistInfoHeader header { data };
    std::unique_ptr<CHvButton> addButton;
    SubHvButton exportButton { L"导出数据", SubHvButton::rectangle };
    StockPoolComponent table { {}, {} };
    std::vector<std::string> shown;                             // in the order of the table
};
