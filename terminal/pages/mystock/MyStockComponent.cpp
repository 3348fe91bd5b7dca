#include "pages/mystock/MyStockComponent.h"

#include "data/account/CUserMgr.h"
#include "data/quotes/GoodsInfo.h"
#include "frame/Commands.h"
#include "frame/Messages.h"
#include "frame/PageServices.h"
#include "frame/page/BaseScrollPage.h"
#include "pages/mystock/CMyStockTabBarComponent.h"
#include "pages/mystock/MyStockGroupMenuComponent.h"
#include "pages/mystock/UserStocks.h"
#include "settings/Constants.h"
#include "widgets/dialogs/CallOutHelper.h"
#include "widgets/looks/CImageMgr.h"

using Store = MyStockInterFaceBase;
static constexpr int moreWidth = 16;

MyStockComponent::MyStockComponent (const juce::String& name, const juce::String& second, PageState state)
    : CQuotationViewWithResult (name, second, std::move (state))
{
    tabBar = std::make_unique<CTabBarComponent> (this);
    tabBar->setOwnerName (name);
    tabBar->arrowsEnabled = false;
    addAndMakeVisible (*tabBar);

    newGroupButton.setTooltip (L"新建分组");
    editGroupsButton.setTooltip (L"管理分组");
    moreButton.setTooltip (L"更多分组");
    moreButton.onClick = [this] { showGroupMenu(); };
    newGroupButton.onClick = [this] { openGroupSettings (true); };
    editGroupsButton.onClick = [this] { openGroupSettings (false); };
    for (auto* button : { &moreButton, &newGroupButton, &editGroupsButton })
    {
        button->setWantsKeyboardFocus (false);
        addAndMakeVisible (button);
    }
    MyStockComponent::lookAndFeelChanged();

    addPrompt.setListener (this);
    addChildComponent (addPrompt);

    userMonitor = CUserMgr::getInstance()->addMonitor ([this, alive = std::weak_ptr<int> (token)] (const auto& event, auto&, auto&)
    {
        if (! alive.expired() && event == CUserMgr::userChanged)
        {
            rebuildGroupTabs();
            showGroup (defaultGroupName());
        }
    });
    groupListener = store().addListener ([this] (int change, const juce::String& text, const juce::String& oldName, int)
    {
        groupsChanged (change, text, oldName);
    });
    rebuildGroupTabs();
}

MyStockComponent::~MyStockComponent()
{
    store().removeListener (groupListener);
    CUserMgr::getInstance()->removeMonitor (userMonitor);
}

//==============================================================================
// the page

void MyStockComponent::setPageProperties (const juce::var& entry)
{
    isLite = entry["isLite"];
    if (! bool (entry.getProperty ("showNumber", true)))
        columns.hidden.insert ("XuHao");

    CQuotationViewBase::setPageProperties (entry);
    setTableType (getTableType());
    rebuildGroupTabs();

    const auto state = wasLeftBefore() && callback ? callback() : juce::var();
    const auto left = state["group"].toString();
    if (left.isNotEmpty())
    {
        chooseLeftStocks();
        showGroup (left);
    }
    else if (showsGroupAtOnce())
    {
        const auto wanted = entry["SourceLinkage"].toString();
        showGroup (wanted.isEmpty() ? defaultGroupName() : wanted);
    }
}

juce::var MyStockComponent::getArchiveData()
{
    auto state = CQuotationViewWithResult::getArchiveData();
    if (auto* object = state.getDynamicObject())
        object->setProperty ("group", groupName);
    return state;
}

PageParams MyStockComponent::groupParams (const juce::String& code) const
{
    auto params = paramsOf (code);
    params.sourceLinkage = groupName;
    params.typeLinkage = 1;
    return params;
}

PageParams* MyStockComponent::getPageParams()
{
    const auto extend = pageParams.extend;
    pageParams = groupParams (getSelectedCode());
    pageParams.extend = extend;
    return &pageParams;
}

void MyStockComponent::openStock (const juce::String& code)
{
    const auto name = juce::String::fromUTF8 (goodsInfoOf (code.toStdString()).name.c_str());
    callService ("usage events of stocks", pageServices().recordStockEvent, getSecondName(), code, name);
    openStockDetail (getComponentName(), groupParams (code), {}, OpenSource { getSecondName() }, false);
}

bool MyStockComponent::onUserChanged()
{
    CQuotationViewWithResult::onUserChanged();
    showGroup (defaultGroupName());
    return true;
}

void MyStockComponent::refreshData()
{
    showGroup (juce::String (groupName));
}

void MyStockComponent::handleMessage (const juce::Message& message)
{
    CQuotationViewWithResult::handleMessage (message);
    juce::var command;
    if (! getMessageData (command))
        return;
    if (int (command["FunctionNo"]) == commands::showGroup)
        showGroup (command["GroupName"].toString());
    if (int (command["FunctionNo"]) == commands::addStock)
        addStockClicked (nullptr);
}

//==============================================================================
// the shown group

MyStockComponent::Codes MyStockComponent::codesOfGroup() const
{
    Codes codes;
    for (auto& code : store().getGroup (groupName).codes)
        codes.push_back (code.toStdString());
    return codes;
}

void MyStockComponent::showGroup (const juce::String& wanted)
{
    if (wanted.isEmpty())
        return;
    const juce::String found = store().getGroup (wanted).name;
    const auto name = found.isEmpty() ? defaultGroupName() : found;
    const auto isOther = ! hasShown || name != groupName;
    groupName = name;
    hasShown = true;

    const auto codes = codesOfGroup();
    if (isOther)
        showCodes (codes);
    else if (codes != shownCodes)
        updateCodes (codes);
    selectGroupTab();
}

void MyStockComponent::showCodes (const Codes& codes)
{
    shownCodes = codes;
    showStates = ! codes.empty();                // an empty group offers to add stocks
    if (codes.empty())
        setDisplayState (rowsShown);
    addPrompt.setVisible (codes.empty());
    selection.code.clear();
    setStockList (codes);
    table.scrollToTop();
    table.view->setRowDragEnabled (isInOwnOrder());
    if (codes.empty())
        postLinkageMessage (getComponentName(), {}, {}, groupName, 1);       // the page around shows no stock
}

void MyStockComponent::updateCodes (const Codes& codes)
{
    if (codes.empty() || shownCodes.empty())
        return showCodes (codes);

    Codes before;
    quotes->copyAllCodes (before);
    shownCodes = codes;
    const auto selected = getSelectedCode().toStdString();
    const auto row = quotes->findRowInList (selected);
    const auto stays = std::find (codes.begin(), codes.end(), selected) != codes.end();

    // Streams and records of the stocks that stay go on; a sorted list keeps its order until the market gives the new one.
    quotes->setOrder (isInOwnOrder() ? codes : mergeSortOrder (codes, std::move (before), true));
    setRowCount (int (codes.size()));
    if (! stays)
    {
        selection.code.clear();
        selection.pendingRow = juce::jlimit (0, int (codes.size()) - 1, row);
    }
    refresh (true);
    if (! isInOwnOrder())
        sortBy (quotes->sortField, quotes->descending);
}

bool MyStockComponent::isInOwnOrder() const
{
    return quotes->sortField == QuoteField::none || quotes->sortField == QuoteField::rowNumber;
}

// A column sorts down, then up; then the user's own order is back.
void MyStockComponent::tableSortOrderChanged (CTableView* view, int columnId, bool forwards)
{
    if (columnId < 1)
        return;
    const auto field = getColumnId (columnId);
    if (field == QuoteField::rowNumber || (field == quotes->sortField && ! quotes->descending))
        return showOwnOrder();

    CQuotationViewWithResult::tableSortOrderChanged (view, columnId, forwards);
    table.view->setRowDragEnabled (isInOwnOrder());
}

void MyStockComponent::showOwnOrder()
{
    setSortColumn (QuoteField::none, true);
    quotes->descending = true;
    quotes->setOrder (shownCodes);
    refresh (true);
    table.view->setRowDragEnabled (true);
}

void MyStockComponent::tableRowDropped (CTableView*, int from, int to)
{
    const auto& codes = store().getStockList (groupName);
    if (isInOwnOrder() && juce::isPositiveAndBelow (from, int (codes.size())))
        store().moveStockTo (juce::String (groupName), juce::String (codes[size_t (from)]), to);
}

//==============================================================================
// changes of the groups

void MyStockComponent::groupsChanged (int change, const juce::String& text, const juce::String& oldName)
{
    switch (change)
    {
        case Store::groupAdded:
            rebuildGroupTabs();
            showGroup (text);
            break;
        case Store::groupDeleted:
            rebuildGroupTabs();
            showGroup (groupName);               // gone: the first one
            break;
        case Store::groupChanged:
            if (groupName == oldName && store().getGroup (oldName).name.isEmpty())
                groupName = text;
            rebuildGroupTabs();
            showGroup (groupName);
            break;
        case Store::codesChanged:
            showGroup (groupName);
            break;
        case Store::orderChanged:
            rebuildGroupTabs();
            break;
        default:
            break;
    }
    resized();
}

void MyStockComponent::rebuildGroupTabs()
{
    std::vector<TabItem> items;
    for (auto& group : store().getGroups())
        items.push_back ({ {}, group.name });

    const juce::ScopedValueSetter<bool> quiet (buildingTabs, true);
    tabBar->setTabs (items);
    selectGroupTab();
}

void MyStockComponent::selectGroupTab()
{
    tabBar->setCurrentTabByName (groupName);
    if (auto* bar = barAround())
        bar->showCurrentGroup (groupName);
}

void MyStockComponent::tabChanged (CTabBarComponent*, const juce::String&, int, const juce::String& text)
{
    if (! buildingTabs)
        showGroup (text);
}

CMyStockTabBarComponent* MyStockComponent::barAround() const
{
    if (auto* page = getParentComponent())
        for (auto* sibling : page->getChildren())
            if (auto* bar = dynamic_cast<CMyStockTabBarComponent*> (sibling))
                return bar;
    return nullptr;
}

juce::StringArray MyStockComponent::getHiddenGroupNames() const
{
    juce::StringArray names;
    for (auto& group : store().getGroups())
        if (! tabBar->isTabShown (group.name))
            names.add (group.name);
    return names;
}

bool MyStockComponent::hasHiddenGroups() const
{
    return CUserMgr::getInstance()->isAccountUser() && ! getHiddenGroupNames().isEmpty();
}

void MyStockComponent::showGroupMenu()
{
    auto page = std::make_unique<BaseScrollPage<MyStockGroupMenuComponent>> (juce::String(), juce::String());
    auto& bar = page->getViewport().getVerticalScrollBar();
    bar.setColour (juce::ScrollBar::backgroundColourId, juce::Colours::white);
    bar.setColour (juce::ScrollBar::trackColourId, juce::Colours::white);
    bar.setColour (juce::ScrollBar::thumbColourId, juce::Colour (0xffd8dfe6));
    auto& menu = *page->getContent();
    menu.setGroups (getHiddenGroupNames(), groupName);
    menu.onPick = [list = SafePointer<MyStockComponent> (this)] (const juce::String& group)
    {
        CallOutHelper::getInstance()->dismiss();
        if (list != nullptr)
            list->showGroup (group);
    };
    page->setSize (340, juce::jmin (480, menu.layoutForWidth (340)));
    CallOutHelper::getInstance()->show (page.release(), moreButton.getScreenBounds());
}

//==============================================================================
// what the user asks for

void MyStockComponent::openGroupSettings (bool startNewGroup)
{
    if (CUserMgr::getInstance()->isVisitor())
        postOpenLoginDialog (L"自选股");
    else
        callService ("dialog of stock groups", pageServices().showCustomizeBlockDialog, startNewGroup);
}

void MyStockComponent::addStockClicked (ns_common_component::CAddStockComponent*)
{
    if (CUserMgr::getInstance()->isVisitor())
        postOpenLoginDialog (L"自选股");
    else
        callService ("dialog to add stocks", pageServices().runAddStockDialog, groupName);
}

int MyStockComponent::showContextMenu (const juce::String& code)
{
    juce::PopupMenu menu;
    menu.addItem (ListMenu::companyInfo, L"个股资料", ! goodsInfoOf (code.toStdString()).isIndex());
    menu.addItem (ListMenu::stockIncome, L"历史涨跌统计");
    menu.addSeparator();
    buildMenu (menu);
    menu.addSeparator();
    menu.addItem (ListMenu::batchDialog, L"代码批量操作");
    menu.addItem (ListMenu::groupDialog, L"管理自选组合");
    return menu.show();
}

void MyStockComponent::openBatchDialog()
{
    const auto selectedCodes = selection.all();
    juce::StringArray codes;
    juce::Array<int> selected;
    for (auto& code : store().getGroup (groupName).codes)
    {
        if (selectedCodes.contains (code))
            selected.add (codes.size());
        codes.add (code);
    }
    callService ("dialog for many stocks", pageServices().runBatchDialog, codes, selected, juce::String (groupName));
}

bool MyStockComponent::keyPressed (const juce::KeyPress& key)
{
    if (key == juce::KeyPress::insertKey)        // they are in a group already
        return true;
    if (key == juce::KeyPress::deleteKey)
    {
        removeSelectedFromGroup (juce::String (groupName));
        return true;
    }
    return CQuotationViewWithResult::keyPressed (key);
}

void MyStockComponent::tableBackgroundClicked (const juce::MouseEvent& event)
{
    if (isLite && event.getNumberOfClicks() == 2)
        openMyStockPage (getComponentName(), {}, 1, groupName);
}

//==============================================================================
void MyStockComponent::lookAndFeelChanged()
{
    CQuotationViewWithResult::lookAndFeelChanged();
    ImageSetMgr::setButtonImages (&moreButton, pictures::arrowLeft);
    ImageSetMgr::setButtonImages (&newGroupButton, pictures::mystockNewGroup);
    ImageSetMgr::setButtonImages (&editGroupsButton, pictures::mystockEditGroup);
}

void MyStockComponent::paint (juce::Graphics& g)
{
    CQuotationViewWithResult::paint (g);
    if (! tabBar->isVisible())
        return;
    g.setColour (findColour (colours::tabBar));
    g.fillRect (getLocalBounds().removeFromTop (tabBar->getTabHeight()));
    if (moreButton.isVisible())
    {
        g.setColour (juce::Colour (0xff282828));
        for (int x : { moreButton.getX() - 1, moreButton.getRight() })
            g.fillRect (x, 0, 1, tabBar->getTabHeight());
    }
}

void MyStockComponent::resized()
{
    const auto hasTabs = barAround() == nullptr;
    tabBar->setVisible (hasTabs);
    newGroupButton.setVisible (hasTabs);
    editGroupsButton.setVisible (hasTabs);
    CQuotationViewWithResult::resized();

    const auto height = hasTabs ? tabBar->getTabHeight() : 0;
    if (hasTabs)
    {
        auto strip = getLocalBounds().removeFromTop (height);
        for (auto* button : { &editGroupsButton, &newGroupButton })
        {
            button->setBounds (strip.removeFromRight (height).withSizeKeepingCentre (16, 16));
            strip.removeFromRight (1);
        }
        tabBar->setBounds (strip);
        moreButton.setVisible (hasHiddenGroups());
        if (moreButton.isVisible())
        {
            moreButton.setBounds (strip.removeFromRight (moreWidth));
            strip.removeFromRight (1);
            tabBar->setBounds (strip);
        }
    }
    else
        moreButton.setVisible (false);

    const auto header = table.view->getHeader().getHeight();
    addPrompt.setBounds (getLocalBounds().withTrimmedTop (height + 2 * header).withSizeKeepingCentre (addPrompt.getWidth(), addPrompt.getHeight()));
}
