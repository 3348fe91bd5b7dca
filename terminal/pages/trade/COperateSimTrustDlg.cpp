#include "pages/trade/COperateSimTrustDlg.h"

#include "pages/trade/OrderRules.h"
#include "pages/trade/TradeStyle.h"
#include "widgets/dialogs/CQNCommonDialog.h"

COperateSimTrustDlg::COperateSimTrustDlg (EOperateSimTradeType side, const qntd::EntrustOrderInfo& order, const juce::String& stockName)
    : confirmButton (juce::String (side == EOperateSimTradeType::buy ? L"买入确认" : L"卖出确认"))
{
    const bool isPurchase = side == EOperateSimTradeType::buy, isEmpty = order.secuCode.empty();
    const bool isBounded = ! order.marketPriceTypeCode.empty() && order.orderNetPrice > 0;
    const juce::Colour caption (0xff555555), own = isPurchase ? trade::buy : trade::loss, warning (0xfff04848);
    const std::pair<juce::String, juce::Colour> texts[] = {
        { L"操作类别：", caption }, { L"股票代码：", caption }, { isBounded ? L"保护限价：" : L"委托价格：", caption }, { L"委托数量：", caption }, { L"委托方式：", caption }, { L"股东代码：", caption },
        { isPurchase ? L"买入" : L"卖出", own }, { juce::String (order.secuCode), own }, { stockName, own },
        { isEmpty ? juce::String() : order.orderNetPrice == 0 ? juce::String (L"市价委托") : juce::String (order.orderNetPrice, 2, false), own },
        { isEmpty ? juce::String() : juce::String (juce::int64 (std::llround (order.orderQty))) + L"股", own },
        { trade::priceTypeText (order.marketPriceTypeCode), own }, { juce::String (order.secuAcctCode), own },
        { isPurchase ? juce::String() : juce::String (L"注：如股东代码有误，请取消委托并联系营业部。"), warning },
        { isPurchase ? L"买入申报价格应不高于买入有效申报价格限制。" : L"卖出申报价格应不低于卖出有效申报价格限制", warning } };
    for (std::size_t i = 0; i < std::size (texts); ++i)
    {
        trade::setUpLabel (labels[i], texts[i].first, texts[i].second, i < captions + values ? 20.0f : 18.0f);
        addAndMakeVisible (labels[i]);
    }

    using namespace colours;
    const juce::Colour white (juce::Colours::white), grey (0xff333333), edge (0xffcccccc);
    trade::setColours (cancelButton, { { buttonBackground, white }, { buttonBackgroundOver, white }, { buttonBackgroundOn, white }, { buttonText, grey },
                                       { buttonTextOver, grey }, { buttonTextOn, grey }, { buttonOutline, edge }, { buttonOutlineOver, edge } });
    for (auto* button : { &cancelButton, &confirmButton })
    {
        button->setFont (makeYaHeiFont (18.0f));
        addAndMakeVisible (button);
    }
    cancelButton.onClick = [this] { endDialog (*this, 2); };
    confirmButton.onClick = [this]
    {
        if (onConfirm) onConfirm();
        endDialog (*this, 1);
    };
    setSize (500, 360);
}

void COperateSimTrustDlg::resized()
{
    constexpr int left = 20, valueLeft = 124, lineHeight = 30;
    for (int i = 0; i < captions; ++i) labels[i].setBounds (left, 20 + lineHeight * i, 104, 24);
    int line = 0;
    for (int i = captions; i < captions + values; ++i)
    {
        const bool isName = i == captions + 2;                  // beside the code
        labels[i].setBounds (isName ? valueLeft + 84 : valueLeft, 20 + lineHeight * (isName ? line - 1 : line), isName ? 250 : i == captions + 1 ? 80 : 330, 24);
        if (! isName) ++line;
    }
    const bool isOneNote = labels[captions + values].getText().isEmpty();
    labels[captions + values].setBounds (30, 212, getWidth() - 60, 24);
    labels[captions + values + 1].setBounds (isOneNote ? 30 : 66, isOneNote ? 225 : 238, getWidth() - 96, 24);
    cancelButton.setBounds (getWidth() - 216, getHeight() - 38, 96, 28);
    confirmButton.setBounds (cancelButton.getRight() + 8, cancelButton.getY(), 96, 28);
}

void COperateSimTrustDlg::paint (juce::Graphics& g)
{
    g.fillAll (juce::Colours::white);
    g.setColour (juce::Colour (0xfff6f7f9));
    g.fillRoundedRectangle (20.0f, 204.0f, float (getWidth() - 40), 66.0f, 2.0f);
}
