/*
 * Joins a list of stocks with the buttons that act on the chosen one. Only the name of the group
 * is kept here; its codes are read from the store when they are needed.
 */
#pragma once

// The stocks of one group in the settings of the user's stocks: more of them, fewer, another order. Message thread.

#include "pages/mystock/OptBtnComponent.h"
#include "pages/mystock/StockListCom.h"
#include "widgets/dialogs/emptyData_Component.h"

class RightstockSetComponent final : public juce::Component
{
public:
    RightstockSetComponent();
    ~RightstockSetComponent() override;

    void setGroup (const juce::String& name);
    void paint (juce::Graphics& g) override      { g.fillAll (juce::Colours::white); }
    void resized() override;

private:
    void showStocks (bool resetSelection);
    void updateButtons();
    void run (eOptType);

    juce::String groupName;
    juce::Label title;
    CHvButton addButton { juce::String (L"+ 添加股票") };
    emptyData_Component emptyNote;
    StockListCom stocks;
    // The order is that on the screen: OptBtnComponent puts the first four on the left and the
    // rest on the right.
    OptBtnComponent buttons { { { L"最上", toTop }, { L"前移", stockForward }, { L"后移", stockBackward }, { L"最下", toBottom },
                                { L"移除", removeOne }, { L"清空", removeAll } } };
    // What addListener returned, needed to remove the listener again.
    int listener = 0;

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (RightstockSetComponent)
};
