#pragma once

// The terminal's menu: entries in titled groups. Message thread.

#include <functional>
#include <memory>
#include <vector>

#include "pages/trade/COperateBtn.h"

enum class TradeItem { buy, sell, cancel, positions, orders, matches, pastOrders, pastMatches, transfer, transferLog };

class TradeMenu : public juce::Component
{
public:
    explicit TradeMenu (bool withBank);

    std::function<void (TradeItem)> onChosen;                   // also when it is chosen already
    void select (TradeItem);                                    // tells nobody

    void takeFocus();                                           // Up and Down lead on from the chosen entry

    static constexpr int width = 190;
    int getNeededHeight() const;
    void paint (juce::Graphics&) override;
    void resized() override;
    bool keyPressed (const juce::KeyPress&) override;

private:
    struct Group : juce::Component                              // a picture and a title over its entries
    {
        void paint (juce::Graphics&) override;
        juce::String title;
        juce::Image picture;
        std::vector<std::pair<TradeItem, std::unique_ptr<COperateBtn>>> entries;
    };
    std::vector<COperateBtn*> getEntries() const;

    std::vector<std::unique_ptr<Group>> groups;
};
