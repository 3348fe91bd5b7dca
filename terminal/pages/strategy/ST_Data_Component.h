#pragma once

// "交易概况": eight figures of one trade as cards in two columns. Its page scrolls it and feeds it. Message thread.

#include "data/strategy/TradeZongLanData.h"
#include "frame/page/BaseComponent.h"
#include "widgets/cards/NameValueCards.h"
#include "widgets/tips/ImageWithTipComponent.h"

class ST_Data_Component final : public BaseComponent
{
public:
    ST_Data_Component (const juce::String&, const juce::String&, PageState);

    void setData (const tradeGaiKuang&);
    void refresh();

    void paint (juce::Graphics&) override;
    void resized() override;

private:
    struct Cards final : NameValueCards
    {
        Cards() : NameValueCards (Measures { 108, 10, 0, 0, 20, 10 }) {}
        std::shared_ptr<NameValueComponent> makeCard() override;
    };

    ImageWithTipComponent infoIcon;
    Cards cards;
    tradeGaiKuang data;
};
