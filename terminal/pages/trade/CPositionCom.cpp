#include "pages/trade/CPositionCom.h"

#include "data/trade/CTradeData.h"
#include "pages/trade/TradeStyle.h"

CPositionOverview::CPositionOverview()
{
    values.fill (mdlink::invalidDouble);
    const juce::Colour orange (0xffff7700), pale = orange.withAlpha (0.12f);
    currency.setFont (makeYaHeiFont (16.0f));
    currency.setInterceptsMouseClicks (false, false);
    trade::setColours (currency, { { colours::buttonText, orange }, { colours::buttonTextOver, orange }, { colours::buttonBackground, pale },
                                   { colours::buttonBackgroundOver, pale }, { colours::buttonBackgroundOn, pale } });
    addAndMakeVisible (currency);
}

void CPositionOverview::setValues (const Values& newValues)
{
    values = newValues;
    repaint();
}

void CPositionOverview::paint (juce::Graphics& g)
{
    static const juce::String labels[] = { L"余额", L"可用", L"参考市值", L"资产", L"盈亏" };
    g.fillAll (trade::ground);
    g.setFont (makeYaHeiFont (17.0f));
    auto row = getLocalBounds().withTrimmedLeft (90);
    for (std::size_t i = 0; i < values.size(); ++i)
    {
        g.setColour (juce::Colour (0xff999999));
        g.drawText (labels[i], row.removeFromLeft (labels[i].length() == 2 ? 36 : 70), juce::Justification::centred, false);
        row.removeFromLeft (10);
        g.setColour (trade::text);
        g.drawText (values[i] == 2147483647.0 ? juce::String ("--") : trade::fixed (values[i]), row.removeFromLeft (130), juce::Justification::centredLeft, true);
    }
}

//==============================================================================
CPositionCom::CPositionCom (bool isElsewhere) : note ({ qntd::Fund, qntd::Position }, [this] { refresh(); resized(); }, isElsewhere)
{
    table.onCellDoubleClicked = [this] (const juce::String& code, int) { if (onRowDoubleClick) onRowDoubleClick (code); };
    table.onCellClicked = [this] (const juce::String& code, int)
    {
        if (onRowClick)    onRowClick (code);
        if (onStockChosen) onStockChosen (code);
    };
    addAndMakeVisible (overview);
    addAndMakeVisible (table);
    addAndMakeVisible (note);
    juce::MessageManager::callAsync ([page = SafePointer<CPositionCom> (this)] { if (page != nullptr) page->refresh(); });
}

void CPositionCom::refresh()
{
    if (const auto* session = CTradeData::getInstance())
    {
        const auto& fund = session->getFundRecord();
        overview.setValues ({ fund.cashBalanceAmt, fund.cashAvailableAmt, fund.marketValue, fund.grossAssetAmt, fund.positionsProfit });
    }
    table.updateRows();
}

void CPositionCom::resized()
{
    auto area = getLocalBounds().reduced (10, 0);
    overview.setBounds (area.removeFromTop (52).reduced (0, 10));
    table.setBounds (note.takeRoom (area));
}
