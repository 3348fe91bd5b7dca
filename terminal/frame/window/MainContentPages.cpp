// Pages, the menus above them, and the way back.

#include "data/account/CUserMgr.h"
#include "data/trade/CTradeData.h"
#include "frame/Commands.h"
#include "frame/Messages.h"
#include "frame/TypedForm.h"
#include "frame/bars/menu/MainMenuModel.h"
#include "frame/page/CPageMgr.h"
#include "frame/page/ReadJson.h"
#include "frame/window/MainContentComponent.h"
#include "settings/Constants.h"
#include "sys/Log.h"
#include "sys/gui/Display.h"

void MainContentComponent::keepPageState()
{
    if (const auto state = content->getPageState(); isSet (state))
        CPageMgr::getInstance()->savePageState (content->getPageName(), state);
}

void MainContentComponent::loadPage (const juce::String& pageName, const PageParams& given, const juce::var& pageState,
                                     bool noHistory, const juce::var& openSource)
{
    if (pageName.isEmpty())
        return;

    const auto params = given;                                  // may belong to the page that goes now
    auto* pages = CPageMgr::getInstance();
    keepPageState();

    const auto start = juce::Time::getMillisecondCounterHiRes();

    if (createPageContent (pageName, params, pageState, openSource))
        sys::logInfo (("page " + pageName + ", " + juce::String (juce::Time::getMillisecondCounterHiRes() - start, 1) + " ms").toStdString());
    else
        sys::logError ("load page");

    if (pages->openPage (pageName, params) && ! noHistory)
        backQueue.push (pageName, params);
}

void MainContentComponent::replaceContent (const juce::StringArray& titles)
{
    content.reset();                                            // two pages never live side by side
    content = std::make_unique<BaseContent> (titles);
    content->setComponentID ("BaseContent");
    addAndMakeVisible (*content);
    resized();

    // Keys go on to the window although the panel that had them is gone.
    if (isShowing() && juce::Component::getCurrentlyModalComponent() == nullptr)
        grabKeyboardFocus();
}

bool MainContentComponent::createPageContent (const juce::String& pageName, const PageParams& params,
                                              const juce::var& pageState, const juce::var& openSource)
{
    juce::var description;
    const bool found = readPageFile (pageName, description);
    juce::StringArray titles;

    if (auto* texts = openSource.getArray(); texts != nullptr && found)
        for (auto& text : *texts)
            titles.add (text.toString());

    replaceContent (titles);
    leaveForms();

    if (! found)
        return false;

    content->setPageName (pageName);
    content->buildPage (description, params, pageState);

    if (auto* window = findParentComponentOfClass<juce::DocumentWindow>(); window != nullptr && ! window->isFullScreen())
        content->adjustTradeSplit (true);                       // a small page gives the order form the room that it needs

    content->resized();
    return true;
}

//==============================================================================
// Menus

// A page that stands in no menu belongs to the first module.
static juce::String moduleOfPage (const juce::String& pageName)
{
    auto* model = MainMenuModel::getInstance();
    const auto& module = model->findModuleOfPage (pageName);
    return module.title.isNotEmpty() || model->getItems().empty() ? module.title : model->getItems().front().title;
}

void MainContentComponent::selectMenusForPage (const juce::String& pageName, bool notify)
{
    const auto module = moduleOfPage (pageName);
    auto entry = MainMenuModel::getInstance()->findSecondLevelOfPage (pageName).title;

    if (CPageMgr::isStockDetailPage (pageName))
        entry = L"个股";
    else if (entry.isEmpty())
        entry = " ";                                            // none is marked

    mainMenu.selectModule (module);
    secondMenu.showMenu (module, entry, notify);
    resized();
}

// As the user left it. Work that is finished comes back with "返回" only: else its page begins anew.
juce::var MainContentComponent::keptStateOf (const juce::String& page)
{
    const auto state = CPageMgr::getInstance()->getPage (page).params.extend;
    return state.hasProperty ("unsaved") && ! bool (state["unsaved"]) ? juce::var() : state;
}

bool MainContentComponent::openMenuItem (const MenuItem& shown)
{
    const auto item = shown;                                    // signing in builds the menus anew

    if (item.title.isEmpty())
        return false;

    if (MainMenuModel::getInstance()->needsAccount (item.title))
    {
        showLoginWindow (item.title);
        return false;
    }

    keepPageState();                                            // it may be the page that is shown
    PageParams params;
    params.code = juce::String (DEFAULT_STOCK_CODE);
    params.sourceLinkage = item.parameter;
    params.extend = keptStateOf (item.page);
    loadPage (item.page, params, new juce::DynamicObject(), false, item.title);
    return true;
}

void MainContentComponent::openMenuItemByKey (const juce::String& name, bool selectTop)
{
    if (name.isEmpty() || selectTop)
        mainMenu.selectModule (name);

    if (openMenuItem (MainMenuModel::getInstance()->findItem (name)))
    {
        secondMenu.showMenu (name, {}, true);
        resized();
    }
    else
        selectMenusForPage (backQueue.current().page, false);   // refused: the page stays, and so do its menus
}

void MainContentComponent::openListPageByKey (const juce::String& pageName, const juce::String& block)
{
    PageParams params;
    params.code = juce::String (DEFAULT_STOCK_CODE);
    params.sourceLinkage = block;
    selectMenusForPage (pageName, false);
    loadPage (pageName, params);
}

bool MainContentComponent::goBack()
{
    if (content->goBack())
        return true;

    const auto shown = backQueue.current().page;
    BackQueueEntry entry;

    do
        entry = backQueue.goBack();
    while (entry.page.isNotEmpty() && (entry.page == shown || MainMenuModel::getInstance()->needsAccount (moduleOfPage (entry.page))));

    if (backQueue.current().page == shown)                      // nothing came before it: the keys stay where they are
        return true;

    keepPageState();

    if (entry.page.isEmpty())                                   // the page that the program began with
        entry = { CPageMgr::getInstance()->getPage ("mystock.json").params, "mystock.json" };

    selectMenusForPage (entry.page, false);
    loadPage (entry.page, entry.params, {}, true);
    return true;
}

// What Escape ends or leads back within the page comes first: a web page has a way of its own.
bool MainContentComponent::backClicked()
{
    return content->dispatchKey (juce::KeyPress (juce::KeyPress::escapeKey)) || goBack();
}

bool MainContentComponent::itemClicked (const juce::String& title)
{
    return title == juce::String (L"返回") ? backClicked() : openMenuItem (MainMenuModel::getInstance()->findItem (title));
}

void MainContentComponent::menuCommand (int command, juce::Button* button)
{
    switch (command)
    {
        case MainMenuComponent::logo:
        case MainMenuComponent::system:
        case MainMenuComponent::settings: break;
        case MainMenuComponent::user:     backClicked(); break;
        case MainMenuComponent::trade:    openTrade (L"交易按钮"); break;
        case MainMenuComponent::notices:  openMessageCenter (true, 0); break;
        case MainMenuComponent::maximise: toggleMaximised(); break;
        case MainMenuComponent::close:    confirmExit(); break;

        case MainMenuComponent::minimise:
            if (auto* window = findParentComponentOfClass<juce::DocumentWindow>())
                window->minimiseButtonPressed();
            break;

        default:
            userClicked();
            openMenuItemByKey (button != nullptr ? button->getButtonText() : juce::String(), false);
            break;
    }
}

// Whoever asks for a page wants to see it, not the trading terminal over it.
void MainContentComponent::userClicked()
{
    if (auto* trade = CTradeData::getInstance())
        trade->setTradePanelWanted (false);
}

void MainContentComponent::openMyStocks (const juce::String& senderName)
{
    userClicked();
    openMyStockPage (senderName, {}, 1, defaultGroupName());
}

// A visitor gets there by signing in.
void MainContentComponent::openTrade (const juce::String& source)
{
    if (auto* trade = CTradeData::getInstance())
        trade->setTradePanelWanted (true);

    if (CUserMgr::getInstance()->isVisitor())
    {
        showLoginWindow (source);
        return;
    }

    if (! content->hasTradePanel())
        openMenuItemByKey (L"行情", true);

    postCommand ("StockTrade", commands::showWholeTerminal);
}

void MainContentComponent::toggleMaximised()
{
    auto* window = findParentComponentOfClass<juce::DocumentWindow>();
    const auto area = sys::gui::displayArea (window);
    const bool fits = area.getWidth() >= smallestWidth && area.getHeight() >= smallestHeight;

    if (window != nullptr && (fits || ! window->isFullScreen()))
        window->maximiseButtonPressed();
}
