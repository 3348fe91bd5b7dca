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

// The first of them by name: the user may have ticked a hundred.
static juce::String listed (const juce::StringArray& names)
{
    const auto first = L"“" + names.joinIntoString (juce::String (L"”、“"), 0, 3) + L"”";
    return names.size() > 3 ? first + L"等" + juce::String (names.size()) + L"个" : first;
}

bool askToDeleteStrategies (const std::vector<MyStrategyItem>& strategies, const juce::String& question)
{
    if (! TradeStrategyListMgr::getInstance()->isLoaded())      // nobody knows yet which of them are traded
        return QNBubble::showTip (L"策略交易正在加载，请稍候！"), false;

    std::vector<juce::String> ids;                              // rows move while the list is sorted by a figure
    juce::StringArray going, staying;
    bool allRun = true;                                         // those that stay
    for (const auto& strategy : strategies)
    {
        const bool runs = StrategyListMgr::getInstance()->isStrategyRunning (strategy);
        if (runs || TradeStrategyListMgr::getInstance()->planInUse (strategy.id))
        {
            staying.add (strategy.name);
            allRun = allRun && runs;
        }
        else
        {
            ids.push_back (strategy.id);
            going.add (strategy.name);
        }
    }

    const juce::String reason (allRun ? L"策略正在运行，不可删除！" : L"该策略已创建策略交易，不能删除！");
    if (ids.empty())
        return QNBubble::showTip (reason), false;
    const auto kept = staying.isEmpty() ? juce::String() : reason + L"\n保留：" + listed (staying) + L"\n删除：";
    if (showMessageBox (L"提示", kept + listed (going) + "\n" + question, CQNMessageBox::ok | CQNMessageBox::cancel, 300) != 1)
        return false;
    StrategyListMgr::getInstance()->removeStrategies (ids);
    return true;
}
