#include "pages/strategy/TradeActions.h"

#include "data/account/CUserMgr.h"
#include "data/strategy/TradeStrategyListMgr.h"
#include "data/trade/CTradeData.h"
#include "frame/Messages.h"
#include "frame/PageServices.h"
#include "widgets/dialogs/CQNMessageBox.h"
#include "widgets/dialogs/QNBubble.h"

namespace {

TradeStrategyListMgr& trades()      { return *TradeStrategyListMgr::getInstance(); }

constexpr int okAndCancel = CQNMessageBox::ok | CQNMessageBox::cancel;

// False also when somebody else has signed in while the question was open.
bool isConfirmed (const wchar_t* title, const juce::String& question, int width = 300)
{
    const auto user = CUserMgr::getInstance()->getUserId();
    return showMessageBox (title, question, okAndCancel, width) == 1 && user == CUserMgr::getInstance()->getUserId();
}

// Rows move when a trade starts, stops or comes, also from another computer: the question says which one was hit.
bool isConfirmedFor (const juce::String& id, const wchar_t* title, const wchar_t* question)
{
    return isConfirmed (title, juce::String (L"“") + trades().getStrategyById (id).jymc + L"”\n" + question);
}

// Nobody should build on what the service has not confirmed yet.
bool isSettled (const juce::String& id)
{
    const auto& trade = trades().getStrategyById (id);

    if (trade.id.isNotEmpty() && ! trade.isWaiting)
        return true;

    QNBubble::showTip (L"上一次操作正在处理，请稍候！");
    return false;
}

}

bool isRefusedByLock()
{
    const auto* session = CTradeData::getInstance();

    if (session == nullptr || ! session->isLocked())
        return false;

    QNBubble::showTip (L"交易界面已锁定，请先解锁！");
    return true;
}

// A running trade spends the account's money, and a deleted one takes its history along: only the owner does that. Anybody may stop one.
void runTrade (const juce::String& id)
{
    if (isRefusedByLock() || ! isSettled (id) || trades().getStrategyById (id).isRunning())
        return;

    if (trades().countRunning() >= TradeStrategyListMgr::maxRunning)
    {
        showMessageBox (L"运行提示", L"运行交易最多不超过5个，\n当前运行数量已达到要求上限");
        return;
    }

    if (isConfirmedFor (id, L"运行提示", L"是否确定运行该交易？\n运行后，该交易历史记录将被清除！")
        && ! isRefusedByLock()                                  // it may have locked while the question stood open
        && trades().startStrategy (id) == TradeStrategyListMgr::limitReached)
        QNBubble::showTip (L"运行交易最多不超过5个！");
}

void stopTrade (const juce::String& id)
{
    if (isSettled (id) && trades().getStrategyById (id).isRunning()
        && isConfirmedFor (id, L"停止提示", L"是否确定停止运行该交易？\n停止后，将不再执行自动化交易！"))
        trades().stopStrategy (id);
}

void viewTrade (const juce::String& senderName, const juce::String& id)
{
    if (const auto& trade = trades().getStrategyById (id); trade.id.isNotEmpty())
        postOpenStockPage (senderName, "trade_strategy_detail.json", trade.id, 0, trade.jymc, {}, {}, {});
}

void deleteTrade (const juce::String& id)
{
    if (isRefusedByLock() || ! isSettled (id))
        return;

    if (trades().getStrategyById (id).isRunning())
        return QNBubble::showTip (L"先停止交易，再执行删除操作！");

    if (! isConfirmedFor (id, L"删除提示", L"是否确定删除该交易？\n删除后，对应交易列表将隐藏，且历史交易记录将被清除！") || isRefusedByLock())
        return;

    if (trades().getStrategyById (id).isRunning())              // started meanwhile, here or on another computer
        return QNBubble::showTip (L"先停止交易，再执行删除操作！");

    trades().removeStrategy (id);
}

void deleteTrades (const std::vector<juce::String>& ids)
{
    const auto anyRuns = [&] { return std::any_of (ids.begin(), ids.end(), [] (auto& id) { return trades().getStrategyById (id).isRunning(); }); };

    if (isRefusedByLock() || ! std::all_of (ids.begin(), ids.end(), isSettled))
        return;

    if (anyRuns())
        return QNBubble::showTip (L"存在运行策略，无法全部删除！");

    if (! isConfirmed (L"删除提示", L"是否确定全部删除？\n全部删除后，交易列表将隐藏对应删除项，且历史交易记录将被清除！") || isRefusedByLock())
        return;

    if (anyRuns())
        return QNBubble::showTip (L"存在运行策略，无法全部删除！");

    trades().removeStrategies (ids);
}

void stopAllTrades()
{
    if (isConfirmed (L"提示", L"确定一键停止？\n将停止全部运行中的策略，并撤销这些策略未成交的委托，手动委托不受影响。", 400))
        trades().stopAllStrategies();
}

//==============================================================================
// The user may have left the page before the service refuses what he asked for there. What he wanted stopped still spends his
// money: that stays on the screen until he has read it.
void tellTradeOutcomes()
{
    trades().onChanged.add ([] (eType_Operator operation, unsigned result, const juce::String& message)
    {
        if (auto* session = CTradeData::getInstance(); session != nullptr && operation == strategyStopped && result == TradeStrategyListMgr::done)
            session->refreshAfterChange();                      // its open orders have ended with it

        if (result == TradeStrategyListMgr::done || message.isEmpty())
            return;

        if (operation != strategyStopped)
            return QNBubble::showTipOver (pageServices().mainContent, message);

        juce::MessageManager::callAsync ([message] { showMessageBox (L"停止提示", message, CQNMessageBox::ok, 400); });
    });
}
