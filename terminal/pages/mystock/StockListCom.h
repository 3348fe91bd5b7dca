#pragma once

// The stocks of a group as buttons in columns, one of them chosen; scrolls sideways. Message thread.

#include "widgets/buttons/CHvButton.h"

struct ChosenStock { juce::String code; int index = -1; };

class StockList final : public juce::Component
{
public:
    std::function<void()> onLayout;
    std::function<void (const ChosenStock&)> onChosen;

    void setStocks (const std::vector<juce::String>& codes, bool resetSelection);
    const ChosenStock& getSelected() const       { return selected; }
    juce::Rectangle<int> getSelectedBounds() const;
    bool chooseByKey (const juce::KeyPress&);
    int getContentWidth() const                  { return contentWidth; }

    void paint (juce::Graphics&) override;
    void resized() override;

private:
    void choose (const juce::String& code, int index);

    juce::OwnedArray<CHvButton> buttons;
    ChosenStock selected;
    int contentWidth = 580, columns = 0, perColumn = 1, columnWidth = 100;
};

class StockListCom final : public juce::Component
{
public:
    StockListCom();
    ~StockListCom() override;

    std::function<void (const ChosenStock&)> onChosen;
    void setStocks (const std::vector<juce::String>& codes, bool resetSelection);
    const ChosenStock& getSelected() const       { return list.getSelected(); }

    void paint (juce::Graphics&) override;
    void resized() override;
    bool keyPressed (const juce::KeyPress&) override;

private:
    void showChosen();

    StockList list;
    juce::Viewport viewport;
};
