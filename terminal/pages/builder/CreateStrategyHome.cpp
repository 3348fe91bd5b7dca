#include "pages/builder/CreateStrategyHome.h"

#include "data/account/CUserMgr.h"
#include "data/strategy/CreateStrategyData.h"
#include "data/strategy/StrategyListMgr.h"
#include "frame/Messages.h"
#include "frame/PageServices.h"
#include "pages/builder/rules/CSaveStrategy.h"
#include "widgets/dialogs/QNBubble.h"
#include "widgets/looks/CLookAndFeelMgr.h"

static const juce::String filterTab (L"股票筛选"), buyTab (L"买入规则"), sellTab (L"卖出规则"), backtestTab (L"策略回测");

namespace {

// What the user has built so far, while he looks at another page.
struct KeptStrategy final : juce::ReferenceCountedObject
{
    explicit KeptStrategy (std::shared_ptr<CreateStrategyData> d) : data (std::move (d)) {}

    const std::shared_ptr<CreateStrategyData> data;
};

const KeptStrategy* keptStrategy (const juce::var& left)        { return dynamic_cast<KeptStrategy*> (left["strategy"].getObject()); }

// What another user has left is nothing to this one.
juce::var leftState (const BaseComponent::PageState& state)
{
    const auto left = state ? state() : juce::var();
    const auto* kept = keptStrategy (left);
    return kept != nullptr && kept->data->user != CUserMgr::getInstance()->getUserId() ? juce::var() : left;
}

std::shared_ptr<CreateStrategyData> keptOrNew (const juce::var& left)
{
    const auto* kept = keptStrategy (left);
    return kept != nullptr ? kept->data : std::make_shared<CreateStrategyData>();
}

}

CreateStrategyHome::CreateStrategyHome (const juce::String& name, const juce::String& second, PageState state)
    : FormPage (name, second, std::move (state)), data (keptOrNew (leftState (callback))), filter (*data), buyRules (*data),
      sellRules (*data), backtest (callService ("back-test", pageServices().makeBacktestView, data.get())),
      openedAs (describe())
{
    for (auto* panel : std::initializer_list<juce::Component*> { &filter, &buyRules, &sellRules, backtest.get() })
        if (panel != nullptr)
            addChildComponent (panel);
    setLookAndFeel (&CLookAndFeelMgr::getInstance()->getDarkLook());    // after the panels are there: lists read their colours once

    data->getEditedStrategyId = [this] { return strategyId; };
    data->onConditionsRestored = data->onSellRulesRestored = [this]
    {
        if (backtest != nullptr)
            backtest->showSavedSettings();
        openedAs = describe();
    };
    if (backtest != nullptr)
    {
        data->onBackTestAccepted = [this] (auto& report, auto& benchmark) { backtest->startReportWait (report, benchmark); };
        backtest->onBackTest = [this]
        {
            const auto s = backtest->getBacktestSettings();
            data->runBackTest (s.benchmarkCode, s.startTime, s.endTime, s.initialCapital);
        };
        backtest->onSave = [this] { askForName(); };
    }
    listListener = StrategyListMgr::getInstance()->onChanged.add (
        [this] (eType_Operator operation, unsigned status, auto&) { strategiesChanged (operation, status); });
}

CreateStrategyHome::~CreateStrategyHome()
{
    StrategyListMgr::getInstance()->onChanged.remove (listListener);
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
    strategyId = state["strategy_id"].toString();
    if (keptStrategy (state) != nullptr)
    {
        data->tellEverything();
        openedAs = state["opened_as"].toString();
        if (tabBar != nullptr)
            tabBar->setCurrentTab (state["tab"], false);
    }
    if (strategyId.isNotEmpty())                                // all of it comes back, whatever the user opens first
        for (auto& tab : { filterTab, buyTab, sellTab })
            requestMissingCatalogues (tab);
    if (tabBar != nullptr)
        switchSection (tabBar->getCurrentTabName());
}

juce::var CreateStrategyHome::getArchiveData()
{
    juce::DynamicObject::Ptr state (new juce::DynamicObject());
    state->setProperty ("strategy_id", strategyId);
    state->setProperty ("strategy", new KeptStrategy (data));
    state->setProperty ("opened_as", openedAs);
    state->setProperty ("unsaved", describe() != openedAs);
    state->setProperty ("tab", tabBar != nullptr ? tabBar->getCurrentIndex() : 0);
    return state.get();
}

void CreateStrategyHome::tabChanged (CTabBarComponent*, const juce::String&, int, const juce::String& text)
{
    switchSection (text);
}

// A catalogue that never came is asked for again at the next visit.
void CreateStrategyHome::requestMissingCatalogues (const juce::String& tab)
{
    if (tab == filterTab && data->getFactorCatalogue().empty())
        data->requestFactorCatalogue();
    if (tab == buyTab && data->getBuyPriorityCatalogue().empty())
        data->requestBuyPriorityCatalogue();
    if (tab == sellTab && data->getSellRuleCatalogue().empty())
        data->requestSellRuleCatalogue();
}

void CreateStrategyHome::switchSection (const juce::String& tab)
{
    const std::pair<const juce::String&, juce::Component*> sections[] = {
        { filterTab, &filter }, { buyTab, &buyRules }, { sellTab, &sellRules }, { backtestTab, backtest.get() } };
    if (std::none_of (std::begin (sections), std::end (sections), [&] (auto& s) { return s.first == tab; }))
        return;

    requestMissingCatalogues (tab);
    for (auto& [name, panel] : sections)
        if (panel != nullptr)
            panel->setVisible (name == tab);
    resized();
}

//==============================================================================
juce::String CreateStrategyHome::describe() const
{
    return data->describe (backtest != nullptr ? backtest->getBacktestSettings() : data->getBacktestSettings());
}

void CreateStrategyHome::askForName()
{
    if (sent.isNotEmpty())
        return QNBubble::showTipOver (this, L"策略正在保存，请稍候！");
    showSaveStrategyDialog ([page = juce::Component::SafePointer<CreateStrategyHome> (this)] (const juce::String& name)
    {
        if (page != nullptr)
            page->save (name);
    });
}

void CreateStrategyHome::setSent (const juce::String& strategy)
{
    sent = strategy;
    backtest->showSaving (sent.isNotEmpty());
}

void CreateStrategyHome::save (const juce::String& name)
{
    static const std::map<int, const wchar_t*> refusals {
        { StrategyList::nameTooLong, L"名称不可超出20个字符" }, { StrategyList::nameHasBadCharacter, L"不支持特殊字符" },
        { StrategyList::nameTaken, L"名称重复不可创建" },      { StrategyList::limitReached, L"最多创建100个策略" } };

    const auto settings = backtest->getBacktestSettings();
    setSent (describe());                                       // what cannot be sent is refused at once
    const int result = data->saveStrategy (name, settings.benchmarkCode, settings.startTime, settings.endTime, settings.initialCapital);
    if (result != StrategyList::done)
        setSent ({});
    if (const auto refusal = refusals.find (result); refusal != refusals.end())
        QNBubble::showTipOver (this, refusal->second);
}

// The page closes after its own save only; changes that come from elsewhere leave the work alone. What the user has changed meanwhile
// is for the next one.
void CreateStrategyHome::strategiesChanged (eType_Operator operation, unsigned status)
{
    if (sent.isEmpty() || (operation != strategyAdded && operation != strategyChanged))
        return;
    const auto answered = sent;
    setSent ({});
    if (status != StrategyList::done)
        return;
    openedAs = answered;
    if (describe() == answered)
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
}
