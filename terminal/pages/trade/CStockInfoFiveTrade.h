#pragma once

// Five levels of one stock beside an order form, with the day's limits below them. A double-click on a price hands it to the
// form. Message thread.

#include <optional>

#include "data/quotes/CStockInfoFiveData.h"
#include "frame/page/BaseComponent.h"

class CStockInfoFiveTradeView : public juce::Component
{
public:
    explicit CStockInfoFiveTradeView (CStockInfoFiveData& data) : data (data) {}

    std::function<void (double)> onPriceSelected;

    void paint (juce::Graphics&) override;
    void mouseDown (const juce::MouseEvent&) override;
    void mouseDoubleClick (const juce::MouseEvent&) override;

private:
    void paintLevel (juce::Graphics&, juce::Rectangle<int>, int side, int level, double price, juce::int64 volume, double preClose) const;
    void paintLimits (juce::Graphics&, juce::Rectangle<int>, const FiveLevelRecord&);
    juce::String priceText (double) const;

    CStockInfoFiveData& data;
    std::vector<std::pair<juce::Rectangle<int>, double>> hits;      // where which price stands
    std::optional<double> pressed;                                  // by the first of two clicks: the levels may have moved since
};

class CStockInfoFiveTrade : public BaseComponent,
                            private CStockInfoDataBase::Listener
{
public:
    explicit CStockInfoFiveTrade (const juce::String& componentName);
    ~CStockInfoFiveTrade() override;

    std::function<void (const FiveLevelRecord&)> onLevels;          // with each quote
    std::function<void (double)> onPriceSelected;

    void setStockCode (const juce::String& code);
    juce::String getStockCode() const                               { return juce::String (data.getObjInfo().code); }
    FiveLevelRecord getLevels() const                               { return data.getFiveLevels(); }
    int getTradingStatus() const                                    { return data.getTradingStatus(); }
    static constexpr int preferredHeight = 327;

    void handleMessage (const juce::Message&) override;
    void refreshData() override                                     { data.setStockCode (getStockCode().toStdString(), true); }
    void paint (juce::Graphics&) override;
    void resized() override                                         { view.setBounds (getLocalBounds()); }

private:
    void onQuoteChanged() override;

    CStockInfoFiveData data;
    CStockInfoFiveTradeView view { data };
};
