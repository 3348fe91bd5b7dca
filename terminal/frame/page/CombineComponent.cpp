#include "frame/page/CombineComponent.h"

#include "data/mystock/my_stock_interface_mgr.h"
#include "data/quotes/CodeLists.h"
#include "data/quotes/GoodsInfo.h"
#include "frame/Commands.h"
#include "frame/Messages.h"
#include "frame/PageServices.h"
#include "frame/page/BaseContent.h"
#include "frame/page/ReadJson.h"
#include "settings/Constants.h"

using juce::KeyPress;

CombineComponent::CombineComponent (const juce::String& name, const juce::String& second)
    : BaseComponent (name, second), groupName (defaultGroupName())
{
}

CombineComponent::~CombineComponent() = default;

//==============================================================================
// Page file

bool CombineComponent::readTabs (const juce::var& archive)
{
    associations.clear();
    pageArchive = archive.clone();

    if (auto* entries = pageArchive["AssociateWithStock"].getArray())
    {
        for (auto& entry : *entries)
            associations.emplace (int (entry["typeStock"]), entry);

        return false;
    }

    sizeMode = bool (pageArchive["minimizeButton"]) ? 1 : 0;

    if (isSet (pageArchive["MenuTabBar"]))
    {
        tabBar = std::make_unique<CTabBarComponent> (this);
        tabBar->setPageProperties (pageArchive["MenuTabBar"]);
        addAndMakeVisible (*tabBar);
    }

    tabList = pageArchive["CombineContent"];
    return true;
}

void CombineComponent::setPageProperties (const juce::var& archive)
{
    if (readTabs (archive))
        showTab (int (archive["typeLinkage"]) == 2 ? 1 : 0, true);

    BaseComponent::setPageProperties (archive);
}

int CombineComponent::indexOfTab (const char* contentName) const
{
    for (int i = tabList.size(); --i > 0;)
        if (tabList[i]["ContentName"] == contentName)
            return i;

    return 0;
}

void CombineComponentEx::setPageProperties (const juce::var& archive)
{
    BaseComponent::setPageProperties (archive);

    if (! readTabs (archive))
        return;

    if (isSet (archive["MyStockTabBar"]))
        if (auto bar = callService ("bar of stock groups", pageServices().makeMyStockTabBar, this))
        {
            tabBar = std::move (bar);
            tabBar->setPageProperties (archive["MyStockTabBar"]);
            addAndMakeVisible (*tabBar);
        }

    int first = 0;

    if (isSet (archive["typeLinkage"]))
    {
        const bool recent = int (archive["typeLinkage"]) == 2;
        first = indexOfTab (recent ? "RecentBrowseList" : "MyStockList");

        if (! recent)
            my_stock_interface_mgr::getInstance()->load();
    }

    first = tabLeftOpen (first);

    if (tabBar != nullptr && tabBar->getCurrentIndex() != first)
        tabBar->setCurrentTab (first, false);

    showTab (first, true);                                      // its panel may choose a group's button
}

//==============================================================================
// The way back

juce::var CombineComponent::getArchiveData()
{
    const auto panel = currentTab != nullptr ? currentTab->getArchiveData() : juce::var();

    if (! panel.isObject())
        return {};

    auto* state = new juce::DynamicObject();
    state->setProperty ("tabs", componentName);
    state->setProperty ("openedWith", pageArchive["typeLinkage"]);
    state->setProperty ("tab", currentIndex);
    state->setProperty ("panel", panel);
    return state;
}

int CombineComponent::tabLeftOpen (int otherwise)
{
    const auto state = callback ? callback() : juce::var();

    if (state["tabs"] != componentName || state["openedWith"] != pageArchive["typeLinkage"])
        return otherwise;

    leftState = state["panel"];
    return state["tab"];
}

//==============================================================================
// Tabs

void CombineComponent::showTab (int index, bool fullMyStockList)
{
    if (index < 0 || index >= tabList.size() || ! tabList[index].isObject())
        return;

    const auto tab = tabList[index];
    currentIndex = index;
    createTabPanel (tab["ContentName"].toString(), tab, fullMyStockList);

    if (linkCode.isNotEmpty())
        ComponentRouter::getInstance()->sendMessage (messageText ({ { "TO_COMPONENT_NAME", componentName }, { "FunctionNo", commands::stockChosen },
                                                                    { "Code", linkCode }, { "Time", linkTime } }));

    resized();

    if (currentTab != nullptr)
        currentTab->repaint();
}

void CombineComponent::createTabPanel (const juce::String& tabName, const juce::var& tab, bool fullMyStockList)
{
    // What may stand in a tab, and its caption where it is not that of the page.
    static const std::map<juce::String, const wchar_t*> kinds {
        { "ReportList", L"报价列表" }, { "MinuteView", nullptr }, { "TimeDetailLite", nullptr }, { "PriceDetailLite", nullptr },
        { "KChart", nullptr }, { "RelationBlock", L"关联报价" }, { "RecentBrowseList", L"最近浏览" }, { "PositionStockList", nullptr },
        { "MyStockList", nullptr }, { "WebBrowser", nullptr }, { "LiteQuotationComponent-mystock", nullptr },
        { "LiteQuotationComponent-recent", nullptr } };

    const auto type = panelTypeOf (tabName);
    const auto kind = kinds.find (type);
    const auto& panels = pageServices().panels;
    const auto maker = panels.find (type);

    if (kind == kinds.end() || maker == panels.end())
    {
        if (tabName.isNotEmpty())
            noteMissingService ("panel " + type.substring (0, 100));

        return;
    }

    if (tab.isObject())
        tab.getDynamicObject()->setProperty ("mainModule", false);

    PanelRequest request;
    request.name = tabName;
    request.title = kind->second != nullptr ? juce::String (kind->second) : secondName;
    request.address = tab["url"].toString();
    request.wholeMyStockList = fullMyStockList;
    request.pageState = [state = std::exchange (leftState, {})] { return state; };

    if (auto panel = maker->second (request))
    {
        currentTab = std::move (panel);
        addAndMakeVisible (*currentTab);
        currentTab->setPageProperties (tab);
    }
}

// Another kind of stock may ask for another panel, or for none at all.
void CombineComponent::followKindOf (const juce::String& code)
{
    const auto& info = goodsInfoOf (code.toStdString());
    const int kind = ! info.isIndex() ? (info.getType() != 10 ? 1 : 0) : getBlockStockCount (code.toStdString()) > 0 ? 2 : 0;

    if (kind == currentKind)
        return;

    currentKind = kind;

    if (const auto found = associations.find (kind); found != associations.end())
        showAssociatedPanel (found->second);
}

void CombineComponent::showAssociatedPanel (const juce::var& entry)
{
    const auto name = entry["ContentName"].toString(), type = panelTypeOf (name);

    if (name.isEmpty())
    {
        if (parentContent != nullptr)
            parentContent->showInPage (false);

        return;
    }

    std::unique_ptr<BaseComponent> panel;

    if (type == "CombineComponent")
        panel = std::make_unique<CombineComponent> (name, secondName);
    else if (type == "ReportList")
        if (const auto maker = pageServices().panels.find (type); maker != pageServices().panels.end())
            panel = maker->second ({ name, L"报价列表", {}, {}, {}, true });

    if (panel != nullptr)
    {
        currentTab = std::move (panel);
        currentTab->setParentContent (parentContent);
        addAndMakeVisible (*currentTab);
    }

    if (currentTab == nullptr)
        return;

    currentTab->setPageProperties (entry["Archive"]);

    if (parentContent != nullptr)
        parentContent->showInPage (true);

    resized();
}

//==============================================================================
// Messages and the tab bar

void CombineComponent::handleMessage (const juce::Message& received)
{
    BaseComponent::handleMessage (received);
    juce::var message;

    if (getMessageData (message) && int (message["FunctionNo"]) == commands::stockChosen)
    {
        linkCode = message["Code"].toString();
        linkTime = juce::int64 (message["Time"]);

        if (! associations.empty())
            followKindOf (linkCode);
    }

    if (currentTab != nullptr)
        currentTab->handleMessage (received);
}

void CombineComponent::toggleMinimised()
{
    sizeMode = sizeMode == 2 ? 1 : 2;

    if (parentContent != nullptr)
        parentContent->relayoutPage();
}

void CombineComponent::showGroup (const juce::String& name)
{
    if (currentTab != nullptr)
        postToSelf (messageText ({ { "FunctionNo", commands::showGroup }, { "GroupName", name }, { "ComponentName", currentTab->getComponentName() } }));
}

void CombineComponent::tabItemClicked (CTabBarComponent*, int index, int kind, const juce::String& text)
{
    if (index < 0)
    {
        if (text == "minimized")
            toggleMinimised();
    }
    else if (kind == 0)
    {
        showTab (index, true);
        showGroup (groupName);
    }
    else if (kind == 1)
        showGroupMenu (index);
}

void CombineComponent::tabChanged (CTabBarComponent*, const juce::String& id, int index, const juce::String& text)
{
    if (id == "minimized")
        toggleMinimised();
    else if (text.isNotEmpty())
        showTab (index, true);
}

void CombineComponentEx::tabItemClicked (CTabBarComponent* bar, int index, int kind, const juce::String& text)
{
    if (kind == 101)
    {
        if (const auto tab = indexOfTab ("MyStockList"); currentTab == nullptr || tab != currentIndex)
            showTab (tab, false);                               // else the list stays and shows another group

        showGroup (text);
    }
    else if (kind == 0 && currentTab != nullptr && index == currentIndex && index == indexOfTab ("MyStockList"))
        showGroup (defaultGroupName());                         // the tab's text may be another group's name
    else if (kind == 102 && index == 101)
        postToSelf (messageText ({ { "FunctionNo", commands::addStock }, { "SourceComponent", 0 } }));
    else if (kind == 102)
        callService ("dialog of stock groups", pageServices().showCustomizeBlockDialog, index == 102);
    else
        CombineComponent::tabItemClicked (bar, index, kind, text);

    if (secondName == juce::String (L"全景图") && (text == juce::String (L"研报") || text == juce::String (L"公告")))
    {
        trackElementClick (L"pc首页", L"全景图", L"功能点击", text);
        trackPageView (text);
    }
}

// The menu of a tab: the user's groups, opened away from the panel.
void CombineComponent::showGroupMenu (int index)
{
    if (tabBar == nullptr || tabBar->getTabButton (index) == nullptr)
        return;

    constexpr int rowHeight = 23, tallest = 161;
    const auto& groups = my_stock_interface_mgr::getInstance()->getGroups();
    const auto current = tabBar->getCurrentTabName();
    const bool anyShown = std::any_of (groups.begin(), groups.end(), [&] (auto& group) { return group.name == current; });
    juce::PopupMenu menu;
    juce::StringArray names;

    for (auto& group : groups)
    {
        names.add (group.name);
        menu.addItem (names.size(), group.name, true, anyShown ? group.name == current : names.size() == 1);
    }

    auto anchor = tabBar->getTabButton (index)->getScreenBounds();

    if (tabBar->getPosition() != 1)
        anchor = anchor.withY (anchor.getY() - juce::jmin (rowHeight * names.size(), tallest)).withHeight (1);

    const auto options = juce::PopupMenu::Options().withTargetScreenArea (anchor).withStandardItemHeight (rowHeight);

    menu.showMenuAsync (options, [panel = juce::Component::SafePointer<CombineComponent> (this), index, names] (int item)
    {
        if (item == 0 || panel == nullptr || panel->tabBar == nullptr)
            return;

        if (index != panel->tabBar->getCurrentIndex())
            panel->showTab (index, true);

        panel->groupName = names[item - 1];
        panel->showGroup (panel->groupName);
        panel->tabBar->setCurrentTab (index, false);
        panel->tabBar->setTabText (index, panel->groupName);
    });
}

//==============================================================================
// The shown tab speaks for the container

bool CombineComponent::onUserChanged()
{
    return currentTab != nullptr && currentTab->onUserChanged();
}

bool CombineComponentEx::onUserChanged()
{
    const bool result = CombineComponent::onUserChanged();

    if (auto* bar = dynamic_cast<MyStockTabBar*> (tabBar.get()))
        bar->reloadGroupButtons();

    return result;
}

void CombineComponent::refreshData()
{
    if (currentTab != nullptr)
        currentTab->refreshData();
}

juce::String CombineComponent::getCurrentCode()
{
    return currentTab != nullptr ? currentTab->getCurrentCode() : juce::String();
}

int CombineComponent::getSizeMode()
{
    auto* inner = getInnerContainer();
    return inner != nullptr ? inner->getSizeMode() : sizeMode;
}

bool CombineComponent::hasExtensionButton()
{
    auto* inner = getInnerContainer();
    return inner != nullptr ? inner->hasExtensionButton() : sizeMode > 0;
}

PageParams* CombineComponent::getPageParams()
{
    return currentTab != nullptr ? currentTab->getPageParams() : &pageParams;
}

int CombineComponent::getExtraHeight()
{
    if (tabBar != nullptr)
        return tabBar->getTabHeight() + 2;

    auto* inner = getInnerContainer();
    return inner != nullptr ? inner->getExtraHeight() : 0;
}

void CombineComponent::setVisible (bool shouldBeVisible)
{
    if (currentTab != nullptr)
        currentTab->setVisible (shouldBeVisible);

    BaseComponent::setVisible (shouldBeVisible);
}

void CombineComponent::resized()
{
    BaseComponent::resized();
    auto area = getLocalBounds();

    if (tabBar != nullptr)
        tabBar->setBounds (tabBar->getPosition() == 1 ? area.removeFromTop (tabBar->getTabHeight())
                                                      : area.removeFromBottom (tabBar->getTabHeight()));

    if (currentTab != nullptr)
        currentTab->setBounds (area);
}

bool CombineComponent::keyPressed (const KeyPress& key)
{
    static const int passedOn[] = { KeyPress::F5Key, KeyPress::F10Key, KeyPress::upKey, KeyPress::downKey, KeyPress::leftKey,
                                    KeyPress::rightKey, KeyPress::returnKey, KeyPress::pageUpKey, KeyPress::pageDownKey,
                                    KeyPress::homeKey, KeyPress::endKey,
                                    KeyPress::insertKey, KeyPress::deleteKey };

    const bool isPassedOn = std::any_of (std::begin (passedOn), std::end (passedOn), [&] (int code) { return key.isKeyCode (code); });
    return isPassedOn && currentTab != nullptr && currentTab->keyPressed (key);
}
