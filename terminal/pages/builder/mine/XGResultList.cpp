/*
 * Asks for the stocks that fit a strategy's conditions and lists them under a header with day and
 * count. setStrategy() and a new day on the header both go through requestResult(); the answer
 * comes back by callback to showResults(), which fills the table and then the header.
 */
#include "pages/builder/mine/XGResultList.h"

#include "data/strategy/CreateStrategyData.h"
#include "data/strategy/XgStrategyRecord.h"
#include "pages/builder/mine/CardStyle.h"

static constexpr int resultTable = 70;

// The header keeps a reference to what the holder points to, so the holder has to stay declared
// before it.
XGResultList::XGResultList() : holder (std::make_shared<CreateStrategyData>()), header (*holder), table ({}, {})
{
    mine::setUpTitle (titleLabel, L"选股结果");
    table.setup (resultTable, QuoteField::changeRatio);
    table.getListView()->setGround (mine::ground);
    for (auto* child : std::initializer_list<juce::Component*> { &titleLabel, &header, &table })
        addAndMakeVisible (child);

    holder->onAllResultsCheckedChanged = [this] { showResults(); };
    holder->onResultQueryFailed = [this] (auto& message)
    {
        if (conditions.isNotEmpty())                            // else there is no strategy yet
            table.showFailure (message);
    };
    header.onDateChanged = [this] { requestResult (conditions, header.getSelectedDate()); };
}

XGResultList::~XGResultList()
{
    // The holder is shared and may outlive this list, so its callbacks must let go of it.
    holder->onAllResultsCheckedChanged = nullptr;
    holder->onResultQueryFailed = nullptr;
}

void XGResultList::setStrategy (const XgStrategyRecord& strategy)
{
    conditions = strategy.tiaoJianTree;
    requestResult (conditions, 0);
}

void XGResultList::requestResult (const juce::String& document, juce::int64 date)
{
    // Cleared first, so that stocks of the former day do not stand under the new one while the
    // answer is on its way.
    table.clear();
    holder->requestStockResult (document, date);
}

void XGResultList::showResults()
{
    std::vector<std::string> codes;
    for (const auto& row : holder->getResultRows())
        codes.push_back (row.code);
    table.setStockList (codes);
    // After a request with date 0 this is what puts the actual day of the answer on the bar.
    header.showDay();
    header.setResultCount (int (codes.size()));
}

void XGResultList::paint (juce::Graphics& g)
{
    g.setColour (mine::ground);
    g.fillRect (getLocalBounds().removeFromBottom (395));
}

void XGResultList::resized()
{
    titleLabel.setBounds (0, 0, 104, 24);
    auto area = getLocalBounds().reduced (20, 0).withTrimmedTop (61);
    header.setBounds (area.removeFromTop (24));
    table.setBounds (area.reduced (0, 20));
}
