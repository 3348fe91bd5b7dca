#include "pages/builder/mine/StrategyDeletion.h"

#include "data/strategy/StrategyListMgr.h"
#include "data/strategy/TradeStrategyListMgr.h"
#include "frame/PageServices.h"
#include "widgets/dialogs/CQNMessageBox.h"
#include "widgets/dialogs/QNBubble.h"

// He may have left the page by then on which he saved or deleted it.
void tellStrategyFailures()
{
    StrategyListMgr::getInstance()->onChanged.add ([] (eType_Operator, unsigned result, const juce::String& message)
    {
        if (result != StrategyList::done)
            QNBubble::showTipOver (pageServices().mainContent, message, QNBubble::bad);
    });
}

bool askToDeleteStrategies (const std::vector<MyStrategyItem>& strategies, const juce::String& question)
{
    std::vector<juce::String> ids;
    juce::String name;                                          // rows move while the list is sorted by a figure
    bool anyRuns = false, anyTraded = false;
    for (const auto& strategy : strategies)
        if (strategy.id.isEmpty())
            return QNBubble::showTip (L"策略正在保存，请稍候！"), false;
        else if (StrategyListMgr::getInstance()->isStrategyRunning (strategy))
            anyRuns = true;
        else if (TradeStrategyListMgr::getInstance()->planInUse (strategy.id))
            anyTraded = true;
        else
        {
            ids.push_back (strategy.id);
            name = L"“" + strategy.name + L"”\n";
        }

    if (anyRuns || anyTraded)
        QNBubble::showTip (anyRuns ? L"策略正在运行，不可删除！" : L"该策略已创建策略交易，不能删除！");
    if (ids.empty() || showMessageBox (L"提示", (ids.size() == 1 ? name : juce::String()) + question, CQNMessageBox::ok | CQNMessageBox::cancel, 300) != 1)
        return false;
    StrategyListMgr::getInstance()->removeStrategies (ids);
    return true;
}
