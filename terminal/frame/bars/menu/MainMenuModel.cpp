#include "frame/bars/menu/MainMenuModel.h"

#include <functional>

#include "data/account/CUserMgr.h"

static const MenuItem nothing;

static std::vector<MenuItem> makePageMenuTree()
{
    return {
        { L"行情", false, {}, pictures::mainMenuQuotation, {}, {
            { L"自选", false, "mystock.json", pictures::zixuan, {}, {} },
            { L"个股", false, "increase_ranks.json", pictures::stock, "HS_A", {} },
            { L"板块", false, "blocklist.json", pictures::bankuai, {}, {} },
            { {}, false, "stock_detail.json", {}, {}, {} } } },
        { L"选股策略", true, {}, pictures::mainMenuSelectStrategy, {}, {
            { L"我的策略", false, "myStrategy.json", pictures::mystrategy, {}, {
                { L"策略交易详情", false, "my_strategy_detail.json", {}, {}, {} },
                { L"查看完整回测", false, "StrategyBacktestDetail.json", {}, {}, {} } } },
            { L"创建策略", true, "createStrategy.json", pictures::create, {}, {} } } },
        { L"策略交易", true, "trade_strategy.json", pictures::mainMenuStrategyTrade, {}, {
            { L"策略交易", false, "trade_strategy.json", {}, {}, {} },
            { L"策略交易详情", false, "trade_strategy_detail.json", {}, {}, {} } } },
    };
}

MainMenuModel::MainMenuModel() : alwaysAccountOnly { L"创建策略" }
{
    rebuild();
}

void MainMenuModel::rebuild()
{
    items = makePageMenuTree();
}

using Test = std::function<bool (const MenuItem&)>;

static bool holds (const MenuItem& item, const Test& test)
{
    return test (item) || std::any_of (item.children.begin(), item.children.end(), [&] (auto& child) { return holds (child, test); });
}

static const MenuItem& findModule (const std::vector<MenuItem>& modules, const Test& test)
{
    for (auto& module : modules)
        if (holds (module, test))
            return module;

    return nothing;
}

static const MenuItem& findSecondLevel (const std::vector<MenuItem>& modules, const Test& test)
{
    for (auto& module : modules)
        for (auto& entry : module.children)
            if (holds (entry, test))
                return entry;

    return nothing;
}

const MenuItem& MainMenuModel::findItem (const juce::String& title) const
{
    for (auto& module : items)
    {
        if (module.title == title)
            return module;

        for (auto& entry : module.children)
            if (entry.title == title)
                return entry;
    }

    return nothing;
}

const MenuItem& MainMenuModel::findModuleOf (const juce::String& title) const
{
    return findModule (items, [&] (auto& item) { return item.title == title; });
}

const MenuItem& MainMenuModel::findSecondLevelOf (const juce::String& title) const
{
    return findSecondLevel (items, [&] (auto& item) { return item.title == title; });
}

const MenuItem& MainMenuModel::findModuleOfPage (const juce::String& page) const
{
    return findModule (items, [&] (auto& item) { return page.isNotEmpty() && item.page == page; });
}

const MenuItem& MainMenuModel::findSecondLevelOfPage (const juce::String& page) const
{
    return findSecondLevel (items, [&] (auto& item) { return page.isNotEmpty() && item.page == page; });
}

bool MainMenuModel::needsAccount (const juce::String& title) const
{
    return ! CUserMgr::getInstance()->isAccountUser()
        && (alwaysAccountOnly.count (title) > 0 || findItem (title).accountOnly);
}
