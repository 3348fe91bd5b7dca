#include "frame/bars/menu/MainMenuModel.h"

#include <functional>

#include "data/account/CUserMgr.h"

static const MenuItem nothing;

static std::vector<MenuItem> makePageMenuTree()
{
    return {
        { L"行情", false, {}, 24, {}, {
            { L"自选", false, "mystock.json", 187, {}, {} },
            { L"个股", false, "increase_ranks.json", 188, "HS_A", {} },
            { L"板块", false, "blocklist.json", 189, {}, {} },
            { {}, false, "stock_detail.json", 0, {}, {} } } },
        { L"选股策略", true, {}, 25, {}, {
            { L"我的策略", false, "myStrategy.json", 204, {}, {
                { L"策略交易详情", false, "my_strategy_detail.json", 0, {}, {} },
                { L"查看完整回测", false, "StrategyBacktestDetail.json", 0, {}, {} } } },
            { L"创建策略", true, "createStrategy.json", 205, {}, {} } } },
        { L"策略交易", true, "trade_strategy.json", 26, {}, {
            { L"策略交易", false, "trade_strategy.json", 0, {}, {} },
            { L"策略交易详情", false, "trade_strategy_detail.json", 0, {}, {} } } },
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
