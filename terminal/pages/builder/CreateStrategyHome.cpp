/*
 * Ties the panels for conditions, rules and back-test to one shared CreateStrategyData. The
 * constructor takes that data from the page as it was left, or makes it new, and connects the
 * notices; setPageProperties then sets the strategy id and the tab. Each change of section goes
 * through switchSection, which asks for missing catalogues and shows either one panel or the
 * loading display. Saving runs from askForName through save to saveAnswered. getArchiveData hands
 * on the data object itself, so the next page goes on with it.
 */
#include "pages/builder/CreateStrategyHome.h"

#include "data/account/CUserMgr.h"
#include "data/strategy/CreateStrategyData.h"
#include "frame/Messages.h"
#include "frame/PageServices.h"
#include "pages/builder/rules/CSaveStrategy.h"
#include "widgets/dialogs/QNBubble.h"
#include "widgets/looks/CLookAndFeelMgr.h"

// switchSection compares these with the texts of the tab bar, so the two must match exactly.
static const juce::String filterTab (L"股票筛选"), buyTab (L"买入规则"), sellTab (L"卖出规则"), backtestTab (L"策略回测");

namespace {

// The page as the user left it. The service may accept his strategy after that: then there is nothing to lose any more.
struct LeftPage final : juce::DynamicObject
{
    // The empty entry only makes the property exist, for callers that look whether it is there.
    // Its value is worked out in getProperty at each read.
    explicit LeftPage (std::shared_ptr<CreateStrategyData> d) : data (std::move (d)) { setProperty ("unsaved", {}); }

    // It is nothing to another user. Whom the broker has signed out is a visitor, and can still lose it.
    bool isAnothers() const
    {
        auto& now = *CUserMgr::getInstance();
        return now.isAccountUser() && now.getUserId() != data->user;
    }

    const juce::var& getProperty (const juce::Identifier& name) const override
    {
        // The result is a reference, so the computed answers need static objects. Another user
        // reads nothing under any name, neither the strategy id nor the tab.
        static const juce::var nothing, yes (true), no (false);
        return isAnothers() ? nothing : name != juce::Identifier ("unsaved") ? DynamicObject::getProperty (name) : data->isUnsaved() ? yes : no;
    }

    const std::shared_ptr<CreateStrategyData> data;
};

// Gives null for an empty state, for a state of another kind and for a page left by another user.
const LeftPage* leftPage (const juce::var& left)
{
    const auto* page = dynamic_cast<LeftPage*> (left.getObject());
    return page != nullptr && ! page->isAnothers() ? page : nullptr;
}

juce::var leftState (const BaseComponent::PageState& state)     { return state ? state() : juce::var(); }

std::shared_ptr<CreateStrategyData> keptOrNew (const juce::var& left)
{
    const auto* kept = leftPage (left);
    return kept != nullptr ? kept->data : std::make_shared<CreateStrategyData>();
}

}

// The base class is built first, so its callback can already be asked for the state that was left.
// The back-test view may be null, and is checked for that below.
CreateStrategyHome::CreateStrategyHome (const juce::String& name, const juce::String& second, PageState state)
    : FormPage (name, second, std::move (state)), data (keptOrNew (leftState (callback))), filter (*data), buyRules (*data),
      sellRules (*data), backtest (callService ("back-test", pageServices().makeBacktestView, data.get()))
{
    // A new strategy is measured against its untouched form. Data that was kept brings its own
    // savedAs, which must stay, or changes made before leaving would count as saved.
    if (data->savedAs.isEmpty())
        data->savedAs = describe();
    addChildComponent (loading);
    addChildComponent (failure);
    for (auto* panel : std::initializer_list<juce::Component*> { &filter, &buyRules, &sellRules, backtest.get() })
        if (panel != nullptr)
            addChildComponent (panel);
    setLookAndFeel (&CLookAndFeelMgr::getInstance()->getDarkLook());    // after the panels are there: lists read their colours once

    // Asked for through a function because the id is only known in setPageProperties.
    data->getEditedStrategyId = [this] { return strategyId; };
    data->onRestored = [this]
    {
        // The view must take over the saved settings first: describe() reads them from it, and
        // savedAs would otherwise hold the old ones.
        if (backtest != nullptr)
            backtest->showSavedSettings();
        data->savedAs = describe();
        showSection();
    };
    // Time-out and failure share one handler. If the strategy still arrives, onRestored calls
    // showSection, which hides the failure again.
    loading.onTimeout = data->onRestoreFailed = [this]          // what comes later still counts
    {
        loading.stopLoading();
        failure.setVisible (true);
    };
    data->onSaveAnswered = [this] (bool isSaved) { saveAnswered (isSaved); };
    if (backtest != nullptr)
    {
        data->onBackTestAccepted = [this] (auto& report, auto&) { backtest->startReportWait (report); };
        backtest->onBackTest = [this]
        {
            const auto s = backtest->getBacktestSettings();
            data->runBackTest (s.benchmarkCode, s.startTime, s.endTime, s.initialCapital);
        };
        backtest->onSave = [this] { askForName(); };
        // Data that was kept may still be waiting for the answer to a save begun before the page
        // was left.
        backtest->showSaving (data->isSaving());
    }
}

CreateStrategyHome::~CreateStrategyHome()
{
    // The data can outlive this page inside a LeftPage, while the notices point to the page.
    data->setNotices ({});
    setLookAndFeel (nullptr);
}

void CreateStrategyHome::setPageProperties (const juce::var& entry)
{
    FormPage::setPageProperties (entry);
    sendLookAndFeelChange();                                    // the tab bar has just come
    for (int i = 0; tabBar != nullptr && i < tabBar->getNumTabs(); ++i)
        tabBar->getTabButton (i)->setWantsKeyboardFocus (true);
    const auto state = leftState (callback);
    // The id is taken from any state that has one, the tab below only from a page that was left.
    strategyId = state["strategy_id"].toString();
    if (leftPage (state) != nullptr)
    {
        // The panels are new but the data is not, so they have to be told what it already holds.
        data->tellEverything();
        if (tabBar != nullptr)
            tabBar->setCurrentTab (state["tab"], false);
    }
    showSection();
}

juce::var CreateStrategyHome::getArchiveData()
{
    // These settings live in the view, which goes with the page; the data carries them over.
    if (backtest != nullptr)
        data->setBacktestSettings (backtest->getBacktestSettings());
    juce::DynamicObject::Ptr state (new LeftPage (data));
    state->setProperty ("strategy_id", strategyId);
    state->setProperty ("tab", tabBar != nullptr ? tabBar->getCurrentIndex() : 0);
    return state.get();
}

void CreateStrategyHome::tabChanged (CTabBarComponent*, const juce::String&, int, const juce::String& text)
{
    switchSection (text);
}

// A catalogue that never came is asked for again at the next visit. A saved strategy needs them all.
void CreateStrategyHome::requestMissingCatalogues (const juce::String& tab)
{
    // With a restored strategy the buying tab asks for the buying catalogue alone; while one is
    // still awaited, any tab asks for all that are empty.
    const bool all = ! data->isRestored();
    if ((all || tab == filterTab) && data->getFactorCatalogue().empty())
        data->requestFactorCatalogue();
    if ((all || tab == buyTab) && data->getBuyPriorityCatalogue().empty())
        data->requestBuyPriorityCatalogue();
    if ((all || tab == sellTab) && data->getSellRuleCatalogue().empty())
        data->requestSellRuleCatalogue();
}

void CreateStrategyHome::showSection()  { switchSection (tabBar != nullptr ? tabBar->getCurrentTabName() : filterTab); }

void CreateStrategyHome::switchSection (const juce::String& tab)
{
    const std::pair<const juce::String&, juce::Component*> sections[] = {
        { filterTab, &filter }, { buyTab, &buyRules }, { sellTab, &sellRules }, { backtestTab, backtest.get() } };
    // An unknown tab leaves everything as it is.
    if (std::none_of (std::begin (sections), std::end (sections), [&] (auto& s) { return s.first == tab; }))
        return;

    requestMissingCatalogues (tab);
    const bool isThere = data->isRestored();                    // what the user changed before would be lost when it comes
    for (auto& [name, panel] : sections)
        if (panel != nullptr)
            panel->setVisible (isThere && name == tab);
    failure.setVisible (false);
    if (isThere)
        loading.stopLoading();
    else
        loading.startLoading (200);
    // resized() skips hidden panels, so the one just shown gets its bounds here.
    resized();
}

//==============================================================================
juce::String CreateStrategyHome::describe() const
{
    return data->describe (backtest != nullptr ? backtest->getBacktestSettings() : data->getBacktestSettings());
}

void CreateStrategyHome::askForName()
{
    if (data->isSaving())
        return QNBubble::showTipOver (this, L"策略正在保存，请稍候！");
    // The page can be closed before the dialog answers; the name is then dropped.
    showSaveStrategyDialog ([page = juce::Component::SafePointer<CreateStrategyHome> (this)] (const juce::String& name)
    {
        if (page != nullptr)
            page->save (name);
    });
}

void CreateStrategyHome::save (const juce::String& name)
{
    static const std::map<int, const wchar_t*> refusals {
        { StrategyList::nameTooLong, L"名称不可超出20个字符" }, { StrategyList::nameHasBadCharacter, L"不支持特殊字符" },
        { StrategyList::nameTaken, L"名称重复不可创建" },      { StrategyList::limitReached, L"最多创建100个策略" } };

    // Only the view's onSave leads here, so the view exists.
    const auto settings = backtest->getBacktestSettings();
    const int result = data->saveStrategy (name, settings.benchmarkCode, settings.startTime, settings.endTime, settings.initialCapital);
    // Asked of the data rather than assumed, since a refused strategy is not on its way. A result
    // that is missing from the table shows no tip.
    backtest->showSaving (data->isSaving());
    if (const auto refusal = refusals.find (result); refusal != refusals.end())
        QNBubble::showTipOver (this, refusal->second);
}

// What the user has changed meanwhile is for the next one, and so is what he chooses in a dialog now.
void CreateStrategyHome::saveAnswered (bool isSaved)
{
    backtest->showSaving (false);
    if (! isSaved)
        return;
    // Moving on is only right if nothing has changed since and no dialog is open; otherwise the
    // page stays and just reports the success.
    if (describe() == data->savedAs && ! isCurrentlyBlockedByAnotherModalComponent())
        openMyStrategyPage ({});
    else
        QNBubble::showTipOver (this, L"策略保存成功！");
}

void CreateStrategyHome::resized()
{
    auto area = getLocalBounds();
    if (tabBar != nullptr)
        tabBar->setBounds (tabBar->getPosition() == 1 ? area.removeFromTop (tabBar->getTabHeight()) : area.removeFromBottom (tabBar->getTabHeight()));
    for (auto* panel : std::initializer_list<juce::Component*> { &filter, &buyRules, &sellRules, backtest.get() })
        if (panel != nullptr && panel->isVisible())
            panel->setBounds (area);
    loading.setBounds (area);
    failure.setBounds (area);
}
