#pragma once

// What the user confirms before an order goes out: a copy of that order. 1: confirmed. Message thread.

#include "pages/trade/EOperateSimTradeType.h"
#include "qntd/qntd.h"
#include "widgets/buttons/CHvButton.h"

class COperateSimTrustDlg : public juce::Component
{
public:
    COperateSimTrustDlg (EOperateSimTradeType side, const qntd::EntrustOrderInfo&, const juce::String& stockName);

    std::function<void()> onConfirm;                            // at once, before the dialog ends

    void paint (juce::Graphics&) override;
    void resized() override;

private:
    enum { captions = 6, values = 7, notes = 2 };
    juce::Label labels[captions + values + notes];
    CHvButton cancelButton { juce::String (L"取消") }, confirmButton;
};
