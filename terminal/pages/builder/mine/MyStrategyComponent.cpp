/*
 * Lists the user's saved strategies and lets him open, tick and delete them, or create a first
 * one. The rows, their order and their ticks are held by the shared MyStrategyData; the page
 * listens to it and redraws the list, one row or the figures. Clicks and sorting change that data,
 * not the view. A timer asks for new revenue every three seconds while the page exists. Deletion
 * goes through askToDeleteStrategies, and the outcome comes back through the strategy list's
 * onChanged.
 */
#include "pages/builder/mine/MyStrategyComponent.h"

#include "data/account/CUserMgr.h"
#include "data/quotes/Numbers.h"
#include "data/strategy/StrategyListMgr.h"
#include "frame/Messages.h"
#include "pages/builder/mine/CardStyle.h"
#include "pages/builder/mine/StrategyDeletion.h"
#include "widgets/dates/Dates.h"
#include "widgets/dialogs/QNBubble.h"
#include "widgets/looks/CImageMgr.h"
#include "widgets/looks/CLookAndFeelMgr.h"

static constexpr int myTable = 4, createdField = 293, refreshPeriod = 3000;

MyStrategyComponent::MyStrategyComponent (const juce::String& name, const juce::String& second, PageState state)
    : FormPage (name, second, std::move (state)), deleteButton (L"删除策略"), createButton (L"＋ 创建策略"), list ({}, myTable)
{
    auto* data = MyStrategyData::getInstance();
    StrategyListMgr::getInstance()->requestStrategyList();

    mine::setUpTitle (titleLabel, L"我创建的策略");
    std::vector<juce::Image> images;
    // Only the third picture is used, for both states, so at least three must have been loaded.
    if (CImageMgr::getInstance()->getImages (pictures::clear, images); images.size() > 2)
        deleteButton.setImages (images[2], images[2]);
    deleteButton.setFont (makeYaHeiFont (15.0f));
    // The ticks are read at the click, so the question is about what is ticked then.
    deleteButton.onClick = [data] { askToDeleteStrategies (data->getTicked(), L"确定删除策略？"); };
    createButton.setFont (makeYaHeiFont (18.0f));
    createButton.setCornerSize (3.0f);
    createButton.onClick = [this] { createStrategy(); };
    for (auto* button : std::initializer_list<CHvButton*> { &deleteButton, &createButton })
    {
        button->setColour (colours::buttonText, juce::Colours::white);
        button->setColour (colours::buttonBackground, mine::accent);
        button->setColour (colours::buttonBackgroundOver, mine::accent.withAlpha (0.4f));
        button->setColour (colours::buttonBackgroundDisabled, mine::accent.withAlpha (0.3f));
        button->setColour (colours::buttonTextDisabled, juce::Colours::white.withAlpha (0.4f));
    }

    for (auto* child : std::initializer_list<juce::Component*> { &titleLabel, &deleteButton, &list, &createButton })
        addAndMakeVisible (child);
    setUpList();
    setLookAndFeel (&CLookAndFeelMgr::getInstance()->getDarkLook());

    // The ids returned by add are kept because the destructor needs them to unhook these handlers,
    // which capture this. They are in place before reload below, so that nothing it announces at
    // once is missed.
    rowsListener = data->onRowsChanged.add ([this] { showRows(); });
    // A changed row is found in the list by its id, not by its number. The change may have been a
    // tick, the first or the last one, so the delete button is checked again.
    rowListener = data->onRowChanged.add ([this] (int row)
    {
        list.updateRowsOfCode (MyStrategyData::getInstance()->getItem (row).id.toStdString());
        deleteButton.setEnabled (! MyStrategyData::getInstance()->getTicked().empty());
    });
    figuresListener = data->onFiguresChanged.add ([this] { list.figuresChanged(); });
    listListener = StrategyListMgr::getInstance()->onChanged.add ([this] (auto operation, auto status, auto&) { listChanged (operation, status); });
    data->reload();
    if (! StrategyListMgr::getInstance()->getStrategyById ({}).isEmpty())
        QNBubble::showTip (L"策略正在保存，请稍候！");          // its row comes with the answer
    if (const auto sorted = data->getCodes(); ! sorted.empty())
        list.selectCode (sorted.front());                       // the newest: he may have saved it just now
    startTimer (refreshPeriod);
}

MyStrategyComponent::~MyStrategyComponent()
{
    // The data and the list manager are shared and may go on announcing changes after this page
    // has gone; a handler left behind would then call into a destroyed object.
    auto* data = MyStrategyData::getInstance();
    data->onRowsChanged.remove (rowsListener);
    data->onRowChanged.remove (rowListener);
    data->onFiguresChanged.remove (figuresListener);
    StrategyListMgr::getInstance()->onChanged.remove (listListener);
    // The look is shared and not owned by the page, so it is detached before the component's base
    // is destroyed, as JUCE expects.
    setLookAndFeel (nullptr);
}

void MyStrategyComponent::setUpList()
{
    auto* data = MyStrategyData::getInstance();
    list.setSortColumn (createdField, true);
    list.onUserCell = [this] (int row, const juce::String& key, quote_data::stUserDefineItem& cell) { fillCell (row, key, cell); };
    list.onCellClick = [data] (int row, const juce::String& key, int, const juce::String& id)
    {
        // Ticking works by row number, but the user clicked on an id. If a sort has moved another
        // strategy into row 2 since the list was drawn, ticking row 2 would mark the wrong one, so
        // such a click is swallowed.
        if (data->getItem (row).id != id)                       // the rows have changed, and he has not seen it yet
            return true;
        if (key == "CheckBoxComponent")
            data->toggleTicked (row);
        // Here the strategy is looked up by its id and passed as a list of one, the same way in
        // which the button passes all ticked ones.
        if (key == "MyStrategyOperation" && ! data->findByCode (id).isEmpty())
            askToDeleteStrategies ({ data->findByCode (id) }, L"确定删除该策略？");
        return true;
    };
    list.onTableEvent = [data] (const juce::String& type, bool state, const juce::String&)
    {
        if (type == "CheckBoxComponent")
            data->setAllTicked (state);
    };
    list.onOpenRow = [this] (const juce::String& id) { postOpenStockPage (getComponentName(), "my_strategy_detail.json", id, 0, {}, {}, {}, {}); };
    // The data sorts itself and hands its codes back as the order. The list and the data thus
    // number their rows alike, on which getItem (row) in fillCell and in the click handler relies.
    list.ownerSortHandler = [data] (int fieldId, bool largestFirst, CQuotationViewBase::Codes& order)
    {
        data->sort (fieldId, largestFirst);
        order = data->getCodes();
    };
}

// Fills the cell for one column key from the strategy at that row. An unknown row gives an empty
// item and leaves the cell untouched. The creation time is kept in milliseconds and is divided by
// 1000 before it becomes a date.
void MyStrategyComponent::fillCell (int row, const juce::String& key, quote_data::stUserDefineItem& cell) const
{
    const auto& strategy = MyStrategyData::getInstance()->getItem (row);
    if (strategy.isEmpty())
        return;

    // Yields and retreat are fractions: 0.0523 is shown as 5.23. A value that hasFigure rejects is
    // shown as a dash. The colour set here replaces the plain one, since the lambda is called only
    // after that has been set.
    const auto figure = [&] (double value)
    {
        cell.texts = { hasFigure (value) ? formatDecimals (value * 100, 2) : juce::String (L"一") };
        cell.colour = riseFallColour (value);
    };
    cell.colour = plainFigure;
    if (key == "CheckBoxComponent")
    {
        cell.kind = quote_data::stUserDefineItem::checkBox;
        cell.texts = { strategy.ticked ? "1" : "0" };
    }
    else if (key == "StrategyName")
        cell.texts = { strategy.name };
    else if (key == "ChuangJianRiQi")
        cell.texts = { dateText (dateOfSeconds (strategy.createTime / 1000)) };
    else if (key == "JinRiShouYi")
        figure (strategy.todayYield);
    else if (key == "LeiJiShouYi")
        figure (strategy.yield);
    else if (key == "ZuiDaHuiChe")
        figure (strategy.maxRetreat);
}

//==============================================================================
void MyStrategyComponent::showRows()
{
    list.setRows (MyStrategyData::getInstance()->getCodes());
    deleteButton.setEnabled (! MyStrategyData::getInstance()->getTicked().empty());
    // The page's size has not changed, but the layout depends on whether there are rows, so it is
    // done again by hand.
    resized();
}

void MyStrategyComponent::timerCallback()
{
    MyStrategyData::getInstance()->requestRevenue();
}

// Tells only of successes, and only of adding and deleting. Failures are reported by the handler
// that tellStrategyFailures adds, which does not depend on this page.
void MyStrategyComponent::listChanged (int operation, unsigned status)
{
    if (status == StrategyList::done && (operation == strategyDeleted || operation == strategyAdded))
        QNBubble::showTip (operation == strategyDeleted ? L"策略删除成功！" : L"策略保存成功！");
}

void MyStrategyComponent::createStrategy()
{
    // Without an account the user gets the login dialog instead of the builder page.
    if (CUserMgr::getInstance()->isAccountUser())
        openCreateStrategyPage (getComponentName(), {});
    else
        postOpenLoginDialog (L"策略选股");
}

//==============================================================================
void MyStrategyComponent::paint (juce::Graphics& g)
{
    g.fillAll (juce::Colours::black);
}

// Without strategies there is one button, in the middle of the page.
void MyStrategyComponent::resized()
{
    const bool isEmpty = MyStrategyData::getInstance()->getCodes().empty();
    titleLabel.setBounds (36, 13, 170, 24);
    deleteButton.setBounds (getWidth() - 116, 8, 84, 32);
    deleteButton.setVisible (! isEmpty);
    // The two buttons exclude each other: delete shows with rows, create without. At a page width
    // of 1000 the create button starts at 442, half of the 885 left over, rounded down.
    createButton.setBounds ((getWidth() - 115) / 2, (getHeight() - 32) / 2, 115, 32);
    createButton.setVisible (isEmpty);
    auto area = getLocalBounds().withTrimmedTop (40).reduced (20, 16);
    // Without rows the list shrinks to a strip of 29 at the top. Otherwise it fills the area: on a
    // page 600 high it runs from 56 to 584.
    list.setBounds (isEmpty ? area.removeFromTop (29) : area);
}
