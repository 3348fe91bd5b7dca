/*
 * Ties the cards of a strategy page together. setStrategy() is where a strategy enters: it starts
 * the requests for profit, positions and back-test and passes the record to the cards for logic
 * and results. Answers come back through the data's callbacks, which refresh the cards concerned.
 * A card whose height changes has the whole page laid out again by resized(), which in turn tells
 * the surrounding page through callbackA.
 */
#include "pages/builder/mine/XGStrategyDetailComoponent.h"

#include "data/strategy/BacktestSettings.h"
#include "data/strategy/StrategyListMgr.h"
#include "frame/Commands.h"
#include "frame/Messages.h"
#include "frame/page/CPageMgr.h"
#include "pages/builder/mine/CardStyle.h"
#include "pages/builder/mine/StrategyDeletion.h"
#include "widgets/buttons/KeyFocus.h"
#include "widgets/dialogs/CQNMessageBox.h"
#include "widgets/looks/CLookAndFeelMgr.h"

XGStrategyTitle::XGStrategyTitle()
    : deleteButton (addBlueHvButton (this, L"删除策略", makeYaHeiFont (15.0f), true)),
      copyButton (addBlueHvButton (this, L"复制并编辑", makeYaHeiFont (15.0f), true))
{
    mine::setUpTitle (nameLabel, {});
    addAndMakeVisible (nameLabel);
    deleteButton->onClick = [this] { if (onDelete) onDelete(); };
    copyButton->onClick = [this] { if (onCopyAndEdit) onCopyAndEdit(); };
    setTabOrder ({ copyButton.get(), deleteButton.get() });     // Tab and Return do no harm
}

void XGStrategyTitle::paint (juce::Graphics& g)  { g.fillAll (juce::Colour (0xff191919)); }

void XGStrategyTitle::resized()
{
    nameLabel.setBounds (17, 20, 600, 25);
    // The copy button hangs on the right edge and the delete button is placed from it, 10 to its
    // left, so this one has to be placed first.
    copyButton->setBounds (getWidth() - 107, 20, 90, 24);
    deleteButton->setBounds (copyButton->getX() - 90, 20, 80, 24);
}

//==============================================================================
XGStrategyDetailComoponent::XGStrategyDetailComoponent (const juce::String& name, const juce::String& second, PageState state)
    : FormPage (name, second, std::move (state))
{
    for (auto* child : std::initializer_list<juce::Component*> { &title, &overview, &income, &positions, &backTest, &logic, &results })
        addAndMakeVisible (child);
    setLookAndFeel (&CLookAndFeelMgr::getInstance()->getDarkLook());
    // Each of these cards pushes down those below it, so a new height of one needs a layout of
    // them all.
    overview.onHeightChanged = backTest.onHeightChanged = income.callbackA = logic.callbackA = [this] { resized(); };

    title.onDelete = [this] { deleteStrategy(); };
    title.onCopyAndEdit = [this] { copyStrategy(); };
    data->onProfitChanged = [this]
    {
        overview.refresh();
        income.refresh();
    };
    // A trade changes what the open tab lists, so its rows are asked for again.
    data->onTraded = [this] { positions.setStrategy (strategy); };
    data->onBackTestChanged = [this] { backTest.refresh(); };
    listListener = StrategyListMgr::getInstance()->onChanged.add ([this] (auto, auto, auto&)
    {
        if (! StrategyListMgr::getInstance()->isLoaded())       // somebody else has signed in
            setStrategy (MyStrategyItem());

        if (wantedId.isNotEmpty())
            showStrategy (wantedId);
    });
}

XGStrategyDetailComoponent::~XGStrategyDetailComoponent()
{
    // The list manager lives on after the page, and its listener points to this page.
    StrategyListMgr::getInstance()->onChanged.remove (listListener);
    setLookAndFeel (nullptr);
}

void XGStrategyDetailComoponent::handleMessage (const juce::Message& message)
{
    FormPage::handleMessage (message);
    juce::var command;
    // The command for a chosen stock serves for strategies too: its Code is taken as the id of a
    // strategy.
    if (getMessageData (command) && int (command["FunctionNo"]) == commands::stockChosen)
        showStrategy (command["Code"].toString());
}

// After a restart on this page the user's list may still be on its way.
void XGStrategyDetailComoponent::showStrategy (const juce::String& id)
{
    const auto& known = StrategyListMgr::getInstance()->getStrategyById (id);
    wantedId = known.isEmpty() ? id : juce::String();
    if (id.isNotEmpty() && ! known.isEmpty())
        setStrategy (MyStrategyItem (known));
}

static juce::String benchmarkCodeFor (const XgStrategyRecord& strategy)
{
    // The record holds the position in benchmarkIndices as text. Empty text reads as 0 and gives
    // the first index; a number outside the table, such as -1, falls back to SH000300.
    const auto index = strategy.standardLine.getIntValue();
    return juce::isPositiveAndBelow (index, int (std::size (benchmarkIndices))) ? benchmarkIndices[index].code : "SH000300";
}

void XGStrategyDetailComoponent::setStrategy (const MyStrategyItem& item)
{
    strategy = item;
    title.setName (strategy.name);
    // This call gives the data the strategy's id. The positions ask right after it without naming
    // a strategy, so it has to stay ahead of them.
    data->requestProfitReport (strategy.id, benchmarkCodeFor (strategy));
    positions.setStrategy (strategy);
    data->requestBackTest (strategy.reportId);
    logic.setStrategy (strategy);
    results.setStrategy (strategy);
    resized();
}

void XGStrategyDetailComoponent::deleteStrategy()
{
    // Name and id are copied before the question, so the message that follows is about the
    // strategy shown at that moment, whatever the member holds by then. Without a strategy no
    // question is asked.
    const auto name = getComponentName(), id = strategy.id;
    if (id.isNotEmpty() && askToDeleteStrategies ({ strategy }, L"确定删除该策略？"))
        postOpenStockPage (name, "myStrategy.json", id, 0, {}, {}, {}, {});
}

// The copy takes the place of what is being built.
void XGStrategyDetailComoponent::copyStrategy()
{
    const auto name = getComponentName(), id = strategy.id;
    // The user is asked only if the builder page has unsaved work; an answer of 1 goes on, another
    // leaves that work alone.
    if (! CPageMgr::getInstance()->hasUnsavedWork ("createStrategy.json")
        || showMessageBox (L"提示", L"正在创建的策略尚未保存，\n复制后将被覆盖，是否继续？", CQNMessageBox::ok | CQNMessageBox::cancel) == 1)
        openCreateStrategyPage (name, id);
}

//==============================================================================
void XGStrategyDetailComoponent::paint (juce::Graphics& g)
{
    g.fillAll (juce::Colours::black);
}

void XGStrategyDetailComoponent::resized()
{
    if (widthHint <= 0 || isPlacing)                            // a card that changes while it is asked for its height
        return;

    // Asking a card for its height may make it report a change, which leads back here. The flag
    // ends that inner call, and the setter restores it on the way out.
    const juce::ScopedValueSetter<bool> placing (isPlacing, true);
    // 20 are left free on either side.
    const auto width = widthHint - 40;
    title.setBounds (0, 0, widthHint, 64);
    int y = title.getBottom() + 15;
    // Places a card at y and moves y below it, so the order of the calls is the order on the page.
    // The first card starts at 64 + 15 = 79; if it is 200 high, the next one starts at 79 + 200 +
    // 20 = 299.
    const auto place = [&] (juce::Component& card, int height, int gap)
    {
        card.setBounds (20, y, width, height);
        y = card.getBottom() + gap;
    };
    place (overview, overview.getHeightForWidth (width), 20);
    place (income, income.layoutForWidth (width), 25);
    place (positions, 395, 20);
    place (backTest, backTest.getHeightForWidth (width), 20);
    place (logic, logic.layoutForWidth (width), 20);
    place (results, 432, 20);

    // y includes the gap below the last card. The surrounding page is told only when the total
    // differs from the one before.
    if (std::exchange (contentHeight, y) != y && callbackA)
        callbackA();
}
