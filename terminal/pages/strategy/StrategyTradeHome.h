#pragma once

// "交易总览": how all running trades do together, and the list in which the user runs, stops and deletes each. Message thread.

#include "data/quotes/Global_QuoteDataMgr.h"
#include "data/strategy/StrategyList.h"
#include "data/strategy/TradeListData.h"
#include "frame/page/FormPage.h"
#include "quotelist/StrategyRowsView.h"
#include "widgets/buttons/SubHvButton.h"
#include "widgets/cards/NameValueCards.h"
#include "widgets/tips/ImageWithTipComponent.h"

class StrategyTradeHome final : public FormPage, private Global_QuoteDataMgr::Listener
{
public:
    StrategyTradeHome (const juce::String& componentName, const juce::String& secondName, PageState callback);
    ~StrategyTradeHome() override;

    void setPageProperties (const juce::var&) override;
    juce::var getArchiveData() override;                        // which trade was chosen
    bool keyPressed (const juce::KeyPress& key) override        { return FormPage::keyPressed (key) || list.keyPressed (key); }
    void paint (juce::Graphics&) override;
    void resized() override;

private:
    void onIndexQuote (const std::string&) override             { updateMarketState(); }
    void updateMarketState();
    void refreshSummary();
    void buildButtons();
    void bindList();
    void fillList();
    void updateCells();
    void runRowAction (const juce::String& id, int action);
    void addTrade();
    void showCreateMenu();
    void tradesChanged (eType_Operator, unsigned result);

    juce::String dateText { "--" }, stateText;
    juce::Colour stateColour { 0xff22a875 };
    juce::String wantedTrade;                                   // chosen when the user left the page
    juce::Rectangle<int> bottomBand;

    ImageWithTipComponent infoIcon;
    juce::ImageButton addButton, expandButton;
    SubHvButton deleteButton { L"全部删除", SubHvButton::rectangle }, stopButton { L"一键停止", SubHvButton::rectangle };
    std::unique_ptr<CHvButton> createLink;
    NameValueCardsH summary;
    StrategyRowsView list;

    TradeListData rows;
    int changeListener = -1, editListener = -1, accountListener = -1;
};
