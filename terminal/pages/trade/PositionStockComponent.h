#pragma once

// "PositionStockList": the live quotes of what the trade account holds; a visitor is asked to sign in instead. Message thread.

#include "data/trade/CTradeData.h"
#include "quotelist/CQuotationViewComponent.h"

class PositionStockComponent : public BaseComponent
{
public:
    explicit PositionStockComponent (const juce::String& contentName);
    ~PositionStockComponent() override;

    void updateLoginState();
    void reloadPositions();
    static std::string toMarketCode (const PositionInfo&);

    void paint (juce::Graphics& g) override                     { g.fillAll (findColour (colours::panel)); }
    void resized() override;

private:
    juce::ImageButton refreshButton;
    CHvButton loginButton { juce::String() };
    CQuotationViewComponent table;
    std::vector<std::string> shown;
    int monitorId = -1, positionsCallback = -1, stateCallback = -1;
};
