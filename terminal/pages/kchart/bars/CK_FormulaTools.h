#pragma once

// The strip under a K-line chart from which the user picks indicators: groups as tabs at its left, the indicators of the chosen
// group beside them. It keeps no formulas: whoever shows the chart says which are on it. Owned by the chart; message thread.

#include <functional>

#include "pages/kchart/bars/TrapezoidBtn.h"
#include "widgets/buttons/BtnContent.h"

class CK_FormulaTools : public juce::Component, private BtnContent::listener
{
public:
    enum Tab { all, common, makers, combinations, tabCount };

    struct Listener
    {
        virtual ~Listener() = default;
        virtual void getShownIndicators (juce::StringArray& out) = 0;
        virtual void indicatorClicked (const juce::String& name) = 0;       // of a formula, or moreIndicators
        virtual void combinationClicked (const juce::String& name) = 0;
    };
    static const wchar_t* const moreIndicators;                 // "更多指标": opens the formula manager

    CK_FormulaTools();

    void setListener (Listener* l)                              { listener = l; }
    std::function<void()> onCustom;                             // "自定义": the menu of combinations

    int getSelectedTabIndex() const                             { return current; }
    void setCurrentTab (int tab);                               // and makes its buttons anew
    void showTabOf (const juce::String& formula);               // chosen elsewhere
    void refreshSelection();                                    // the chart shows other formulas
    int getBarHeight() const                                    { return content.getBarHeight(); }

    void resized() override;
    void paint (juce::Graphics&) override;

private:
    void buttonClicked (const juce::String& name) override;
    std::vector<TabItem> entriesOf (int tab) const;

    Listener* listener = nullptr;
    juce::OwnedArray<TrapezoidBtn> tabs;
    BtnContent content;
    int current = common;
};
