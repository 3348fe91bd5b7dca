// The requests of the session, and what their answers do. An answer is read on qntd's thread and applied on the message
// thread.

#include <algorithm>

#include "data/Answer.h"
#include "data/formula/BarTimes.h"
#include "data/quotes/GoodsInfo.h"
#include "data/trade/CTradeData.h"
#include "sys/Clock.h"

static constexpr std::size_t firstHistoryRows = 30;
static const std::string unknownOrder = "委托结果未知，请先查看当日委托，确认后再操作！",
                         unknownCancel = "撤单结果未知，原委托仍可能成交，请先查看当日委托。",
                         unknownTransfer = "转账结果未知，请先查看转账流水，确认后再操作！";

// Line breaks would push the rest of a notice out of sight.
static std::string inOneLine (std::string text)
{
    std::ranges::replace_if (text, [] (char c) { return std::uint8_t (c) < ' '; }, ' ');
    return juce::String::fromUTF8 (text.c_str()).trim().toStdString();
}

CTradeData::Outcome CTradeData::outcomeOf (bool success, const std::string& errorCode, const std::string& errorMsg)
{
    if (success) return { true, {}, errorCode };
    const auto friendly = brokerErrorText (errorCode);
    return { false, friendly.isEmpty() ? inOneLine (errorMsg) : friendly.toStdString(), errorCode };
}

// Nothing goes out for an account that is not signed in, or no longer: a page may still ask when the broker has ended the session,
// or has not yet answered the logout.
template <class Request, class... More>
void CTradeData::ask (auto send, qntd::Reply reply, const Request& request, const More&... more) const
{
    const auto& account = [&]() -> const OperatorInfo&
    {
        if constexpr (requires { request.operatorInfo; }) return request.operatorInfo;
        else                                              return request;
    }();
    if (isLeaving || account.operatorCode.empty() || account.operatorCode != operatorInfo.operatorCode)
        reply (nullptr, qntd::NotConnected);
    else
        send (request, more..., std::move (reply));
}

// A page asks when it opens, and each click on the menu opens a new one. While one question of a kind is under way, the next takes
// the place of the one that waits: else a slow broker would answer them all before anything else. Without a line it is told so.
template <class Request, class... More>
void CTradeData::askLast (qntd::ErrorSourceType type, auto send, qntd::Reply reply, const Request& request, const More&... more)
{
    auto& question = questions[type];
    question.next = [=, this]
    {
        const std::shared_ptr<void> answered (this, [this, type, owner = std::weak_ptr<void> (alive)] (void*)
        {
            callOwner (owner, [this, type] { if (const auto next = std::exchange (questions[type].next, nullptr)) next(); });
        });
        questions[type].underWay = answered;
        ask (send, [reply, answered] (auto message, qntd::indicator result) { reply (message, result); }, request, more...);
    };
    if (question.underWay.expired() || ! qntd::isConnected()) std::exchange (question.next, nullptr)();
}

//==============================================================================
static bool isOnTheBook (const EntrustOrderResp& answer)        { return qntd::isNumber (answer.orderNO); }
static bool isOnTheBook (const BankTransferResp& answer)        { return qntd::isNumber (answer.orderNo); }
static bool isOnTheBook (const CancelOrderResp&)                { return false; }       // the number may be that of the order

// What must not be done twice. "Failed" is said only when the server refused it or it never went out.
template <class Answer>
qntd::Reply CTradeData::commandReply (Answer (*convert) (std::shared_ptr<MsgNode>), std::string notSent, std::string unknown,
                                      std::function<void (const Outcome&, const Answer&)> apply)
{
    ++commandsUnderWay;
    return [=, this, owner = std::weak_ptr<void> (alive)] (std::shared_ptr<MsgNode> message, qntd::indicator result)
    {
        if (owner.expired()) return;
        auto answer = convert (message);
        const bool isRead = message != nullptr && ! answer.unknown;
        answer.unknown = answer.unknown || result == qntd::Failed;

        Outcome outcome;
        if (! isRead)
            outcome.message = answer.unknown ? unknown : notSent;
        else
            outcome = outcomeOf (answer.success, answer.errorCode, answer.errorMsg);

        if constexpr (requires { answer.brokerErrorCode; })
            if (outcome.success && qntd::isNumber (answer.brokerErrorCode))
                outcome = { false, inOneLine (answer.brokerErrorMsg), {} };
        if (isRead && ! outcome.success && (answer.unknown || isOnTheBook (answer)))
        {
            answer.unknown = true;
            outcome.message = unknown + (outcome.message.empty() ? "" : "（" + outcome.message + "）");
        }
        callOwner (owner, [this, apply, outcome, answer = std::move (answer)]
        {
            --commandsUnderWay;
            if (answer.unknown) doubtLists();
            apply (outcome, answer);
            if (outcome.success) startTimer (fillTimer, fillTime);      // most is carried out a moment after the answer
        });
    };
}

// Kept without the account's passwords.
template <class Request>
static Missing<Request> missingNow (Request request)
{
    request.operatorInfo = {};
    if constexpr (requires { request.bankPassword; }) request.bankPassword.clear();
    return { std::move (request), sys::now() };
}

void CTradeData::entrustOrder (const qntd::EntrustOrderInfo& order, EntrustResult callback)
{
    ++ordersUnderWay;
    const auto sent = missingNow (order);
    today (order.operatorInfo).sentOrders.push_back (sent);
    keepDay();
    onStateChanged.call();
    ask (qntd::entrustOrder, commandReply<EntrustOrderResp> (
        qntd::toEntrustOrder, "entrustOrder request error", unknownOrder,
        [this, callback, order, sent] (const Outcome& outcome, const EntrustOrderResp& answer)
        {
            auto& day = today (order.operatorInfo);
            if (--ordersUnderWay == 0) day.sentOrders.clear();
            if (answer.unknown)        day.missingOrders.push_back (sent);
            else if (outcome.success)  day.knownOrders.insert (order.exchCode + answer.orderNO);
            keepDay();
            onStateChanged.call();
            if (callback) callback (outcome.success, outcome.message, answer);
            refresh (! answer.unknown);                         // a refusal, too, says that the broker knows more than the terminal
        }), order);
}

void CTradeData::cancelOrder (const std::string& orderNo, const std::string& exchCode, CancelResult callback)
{
    const auto asked = operatorInfo.operatorCode + " " + exchCode + " " + orderNo;
    if (! cancelsUnderWay.insert (asked).second) return;
    if (cancelsUnderWay.size() == 1) onStateChanged.call();     // of a thousand at once, the first and the last change what pages show
    ask (qntd::cancelOrder, commandReply<CancelOrderResp> (
        qntd::toCancelOrder, "entrustOrder request error", unknownCancel,
        [this, callback, asked, orderNo, exchCode] (const Outcome& outcome, const CancelOrderResp& answer)
        {
            cancelsUnderWay.erase (asked);
            if (cancelsUnderWay.empty()) onStateChanged.call();
            if (outcome.success) std::erase_if (cancellableOrders, [&] (const OrderInfo& o) { return o.orderNO == orderNo && o.exchCode == exchCode; });
            if (callback) callback (outcome.success, outcome.message, answer);
            refreshAfterChange();
        }), operatorInfo, orderNo, exchCode);
}

void CTradeData::bankTransfer (const qntd::BankTransferReq& transfer, TransferResult callback)
{
    ++transfersUnderWay;
    const auto sent = missingNow (transfer);
    today (transfer.operatorInfo).sentTransfers.push_back (sent);
    keepDay();
    onStateChanged.call();
    ask (qntd::bankTransfer, commandReply<BankTransferResp> (
        qntd::toBankTransfer, "bankTransfer request error", unknownTransfer,
        [this, callback, transfer, sent] (const Outcome& outcome, const BankTransferResp& answer)
        {
            auto& day = today (transfer.operatorInfo);
            if (--transfersUnderWay == 0) day.sentTransfers.clear();
            if (answer.unknown)                             day.missingTransfers.push_back (sent);
            else if (outcome.success && day.knownTransfers) day.knownTransfers->insert (answer.orderNo);
            keepDay();
            onStateChanged.call();
            if (callback) callback (outcome.success, outcome.message, answer);
            if (outcome.success || answer.unknown) refreshAll();
        }), transfer);
}

//==============================================================================
// A list answers only for the account that asked: rows of others are left out. One that came late or twice may be all of the account
// before: that says nothing.
template <class Row>
static bool isAbout (const std::string& account, std::vector<Row>& rows)
{
    const bool isEmpty = rows.empty();
    std::erase_if (rows, [&] (const Row& row) { return ! row.fundAcctCode.empty() && row.fundAcctCode != account; });
    return isEmpty || ! rows.empty();
}

// Lists that somebody waits for.
template <class Row>
qntd::Reply CTradeData::listReply (std::vector<Row> (*convert) (std::shared_ptr<MsgNode>), qntd::ErrorSourceType type,
                                   ListResult<Row> callback)
{
    const int question = startQuestion (type);
    return [=, this, account = operatorInfo.operatorCode, owner = std::weak_ptr<void> (alive)] (std::shared_ptr<MsgNode> message, qntd::indicator result)
    {
        if (owner.expired()) return;
        Outcome outcome { false, "bankTransfer request error", {} };
        auto rows = convert (message);
        if (isAbout (account, rows) && result == qntd::Ok)
        {
            const auto error = qntd::getErrorInfo (message, type);
            outcome = outcomeOf (error.success, error.errorCode, error.errorMsg);
        }
        callOwner (owner, [=, this, rows = std::move (rows)]
        {
            if (account == operatorInfo.operatorCode) settle (type, question, outcome.success);
            if (callback) callback (outcome.success, outcome.message, rows);
        });
    };
}

void CTradeData::queryBankAcct (ListResult<BankAcctInfo> callback)
{
    askLast (qntd::BankAccount, qntd::queryBankAcct, listReply (qntd::toBankAcctInfo, qntd::BankAccount, std::move (callback)), operatorInfo);
}

void CTradeData::queryBankTransLog (ListResult<BankTransLogInfo> callback)
{
    transferLog.reset();                                        // it may be hours old, and would look fresh
    askLast (qntd::BankTransLog, qntd::queryBankTransLog, listReply<BankTransLogInfo> (qntd::toBankTransLogInfo, qntd::BankTransLog,
        [this, callback, account = operatorInfo.operatorCode] (bool success, const std::string& message, const std::vector<BankTransLogInfo>& log)
        {
            if (success && account == operatorInfo.operatorCode) takeTransferLog (log);
            if (callback) callback (success, message, log);
        }), operatorInfo, std::string());
}

//==============================================================================
static std::pair<const std::string&, const std::string&> timeOf (const HisOrderInfo& row) { return { row.orderDate, row.orderTime }; }
static std::pair<const std::string&, const std::string&> timeOf (const HisMatchInfo& row) { return { row.matchDate, row.matchTime }; }

// The newest rows are handed over before the others are looked through.
template <class Row>
qntd::Reply CTradeData::historyReply (std::vector<Row> (*convert) (std::shared_ptr<MsgNode>), qntd::ErrorSourceType type,
                                      std::string notSent, ListResult<Row> callback)
{
    return [=, this, account = operatorInfo.operatorCode, owner = std::weak_ptr<void> (alive)] (std::shared_ptr<MsgNode> message, qntd::indicator result)
    {
        if (owner.expired()) return;
        Outcome outcome { false, notSent, {} };
        auto rows = convert (message);
        if (isAbout (account, rows) && result == qntd::Ok)
        {
            const auto error = qntd::getErrorInfo (message, type);
            outcome = outcomeOf (error.success, error.errorCode, error.errorMsg);
            std::stable_sort (rows.begin(), rows.end(), [] (const Row& a, const Row& b) { return timeOf (a) > timeOf (b); });
        }

        const auto handOver = [callback, outcome] (std::vector<Row> part)
        {
            std::erase_if (part, [] (const Row& row) { return goodsInfoOf (quoteCodeFromSecuCode (row.secuCode)).code.empty(); });
            if (callback) callback (outcome.success, outcome.message, part);
        };
        callOwner (owner, [this, account, owner, handOver, rows = std::move (rows)]() mutable
        {
            if (account != operatorInfo.operatorCode) rows.clear();
            if (! knownAccountCodes.empty())
                std::erase_if (rows, [this] (const Row& row) { return ! knownAccountCodes.contains (row.secuAcctCode); });
            std::vector<Row> newest (rows.begin(), rows.begin() + std::ptrdiff_t (std::min (rows.size(), firstHistoryRows)));
            if (rows.size() > newest.size())
                callOwner (owner, [handOver, rows = std::move (rows)] { handOver (rows); });
            handOver (std::move (newest));
        });
    };
}

void CTradeData::queryHisOrder (const qntd::HisOrderReq& request, ListResult<HisOrderInfo> callback)
{
    askLast (qntd::HisOrder, qntd::queryHisOrder, historyReply (qntd::toHisOrderInfo, qntd::HisOrder, "hisOrder request error", std::move (callback)), request);
}

void CTradeData::queryHisMatch (const qntd::HisOrderReq& request, ListResult<HisMatchInfo> callback)
{
    askLast (qntd::HisMatch, qntd::queryHisMatch, historyReply (qntd::toHisMatchInfo, qntd::HisMatch, "hisMatch request error", std::move (callback)), request);
}

//==============================================================================
// What the session keeps. An error says nothing about the account: everything stays as it was. So does an answer about an
// account that has signed out meanwhile.
template <class Row>
qntd::Reply CTradeData::cacheReply (std::vector<Row> (*convert) (std::shared_ptr<MsgNode>), qntd::ErrorSourceType type,
                                    std::function<void (std::vector<Row>)> take)
{
    const int question = startQuestion (type);
    return [=, this, account = operatorInfo.operatorCode, underWay = holdRefresh(), owner = std::weak_ptr<void> (alive)]
           (std::shared_ptr<MsgNode> message, qntd::indicator result)
    {
        if (owner.expired()) return;
        const auto error = result == qntd::Ok ? qntd::getErrorInfo (message, type) : ErrorInfo();
        auto rows = convert (message);
        const bool isGood = isAbout (account, rows) && error.success;
        callOwner (owner, [=, this, rows = std::move (rows)]
        {
            if (account != operatorInfo.operatorCode) return;
            if (result == qntd::Ok && ! error.success) leaveLostSession (error);
            if (isGood) take (rows);
            settle (type, question, isGood);
        });
    };
}

int CTradeData::startQuestion (qntd::ErrorSourceType type)
{
    if (! isTimerRunning (type)) startTimer (type, patience);
    return ++lists[type].asked;
}

void CTradeData::giveUp (qntd::ErrorSourceType type)
{
    stopTimer (type);
    settle (type, lists[type].asked, false);
}

// An answer counts unless a later question was answered before it: one that was given up, or refused for want of a line, was not.
void CTradeData::settle (qntd::ErrorSourceType type, int question, bool isAnswered)
{
    auto& list = lists[type];
    if (operatorInfo.operatorCode.empty() || question <= list.answered) return;
    if (question == list.asked)     stopTimer (type);
    else if (isTimerRunning (type)) startTimer (type, patience);
    if (isAnswered)
    {
        list.answered = question;
        list.lastAnswer = sys::now();
    }
    if (std::exchange (list.isOutdated, ! isAnswered) == isAnswered) onStateChanged.call();
}

// Something may have been carried out that no list shows yet.
void CTradeData::doubtLists()
{
    for (auto& [type, list] : lists) list.isOutdated = true;
    onStateChanged.call();
}

std::optional<std::int64_t> CTradeData::outdatedSince (Lists wanted) const
{
    if (knownAccountCodes.empty()) wanted.push_back (qntd::SecuAccount);        // without them no row can be told to be the account's
    std::optional<std::int64_t> since;
    for (const auto type : wanted)
        if (const auto found = lists.find (type); found != lists.end() && found->second.isOutdated)
            since = std::min (since.value_or (found->second.lastAnswer), found->second.lastAnswer);
    return since;
}

template <class Row>
bool CTradeData::isOwn (const Row& row) const
{
    return knownAccountCodes.contains (row.secuAcctCode) && ! goodsInfoOf (quoteCodeFromSecuCode (row.secuCode)).code.empty();
}

void CTradeData::queryPosition()
{
    ask (qntd::queryPosition, cacheReply<PositionInfo> (qntd::toPositionInfo, qntd::Position,
        [this] (const std::vector<PositionInfo>& list) { takePositions (list); }), operatorInfo);
}

void CTradeData::querySecuAccount()
{
    ask (qntd::querySecuAccount, cacheReply<AccountInfo> (qntd::toAccountInfo, qntd::SecuAccount,
        [this] (std::vector<AccountInfo> list) { takeAccounts (std::move (list)); }), operatorInfo);
}

void CTradeData::queryFund()
{
    ask (qntd::queryFund, cacheReply<FundInfo> (qntd::toFundInfo, qntd::Fund,
        [this] (const std::vector<FundInfo>& list) { takeFunds (list); }), operatorInfo);
}

void CTradeData::queryMatch()
{
    ask (qntd::queryMatch, cacheReply<OrderInfo> (qntd::toMatch, qntd::Match,
        [this] (std::vector<OrderInfo> list) { takeMatches (std::move (list)); }), operatorInfo);
}

void CTradeData::queryOrder (bool quiet)
{
    ask (qntd::queryOrder, cacheReply<OrderInfo> (qntd::toOrderInfo, qntd::Order,
        [this, quiet] (std::vector<OrderInfo> list) { takeOrders (std::move (list), quiet); }), operatorInfo);
}

void CTradeData::takePositions (const std::vector<PositionInfo>& list)
{
    std::vector<PositionRow> rows;
    std::map<std::string, std::size_t> index;
    for (const auto& position : list)
    {
        if (! isOwn (position)) continue;
        PositionRow row { position };
        row.unfrozenQty = position.posiQty - position.posiAvailableFrzQty;
        row.sellableQty = position.posiAvailableQty;
        row.costPrice = position.investCostPrice;

        const auto code = makeQuoteCode (position.exchCode, position.secuCode).toStdString();
        if (const auto old = positionIndex.find (code); old != positionIndex.end())
        {
            row.lastPrice = positionRows[old->second].lastPrice;
            row.boughtTodayQty = positionRows[old->second].boughtTodayQty;
        }
        index[code] = rows.size();
        rows.push_back (std::move (row));
    }
    positionRows = std::move (rows);
    positionIndex = std::move (index);
    arePositionsKnown = ! knownAccountCodes.empty();            // else all rows were left out
    onPositionsChanged.call();
    valuePositions();
}

void CTradeData::takeAccounts (std::vector<AccountInfo> list)
{
    if (list.empty()) return;
    std::erase_if (list, [] (const AccountInfo& account) { return account.masterSecuAcctFlagCode != "1"; });
    for (const auto& account : list)
        knownAccountCodes.insert (account.secuAcctCode);
    shareholderAccounts = std::move (list);
    if (! shareholderAccounts.empty())
    {
        currentAccount = shareholderAccounts.front();
        fund.fundAcctCode = currentAccount.fundAcctCode;
    }
    onAccountsChanged.call();
}

void CTradeData::takeFunds (const std::vector<FundInfo>& list)
{
    if (list.empty()) return;
    const auto account = fund.fundAcctCode;
    static_cast<FundInfo&> (fund) = list.front();
    fund.fundAcctCode = account;
    onFundChanged.call();
}

//==============================================================================
// Commands of unknown outcome. The broker may take them after his list was made: who looks there must not give them again.
static bool isOf (const qntd::EntrustOrderInfo& asked, const OrderInfo& row)
{
    if (! row.orderReffCode.empty()) return row.orderReffCode == asked.orderReffCode;
    const bool isOtherSide = ! row.openCloseFlagCode.empty() && (row.openCloseFlagCode == "1") != (asked.openCloseFlagCode == "1");
    const bool isOtherPrice = asked.marketPriceTypeCode.empty() && std::abs (row.orderNetPrice - asked.orderNetPrice) > 0.0005;
    return row.secuCode == asked.secuCode && row.orderQty == asked.orderQty && row.orderType != "2" && ! isOtherSide && ! isOtherPrice;
}

// Each broker has his own names for the directions: only the plain name of the other one speaks against a row.
static bool isOf (const qntd::BankTransferReq& asked, const BankTransLogInfo& row)
{
    return row.bankNo == asked.bankNo && std::abs (std::abs (row.occurAmt) - asked.occurAmt) < 0.005
        && row.transName != (asked.transferDirection == "1" ? "证券转银行" : "银行转证券");
}

// A row that was there before is another's, and each new one is that of one request. Whether one was found.
template <class Request, class Row>
bool CTradeData::findMissing (std::vector<Missing<Request>>& missing, const std::vector<Row>& list, std::function<bool (const Missing<Request>&, const Row&)> wasThere)
{
    const auto before = missing.size();
    for (const auto& row : list)
        if (const auto found = std::ranges::find_if (missing, [&] (auto& asked) { return isOf (asked, row) && ! wasThere (asked, row); }); found != missing.end())
            missing.erase (found);
    return missing.size() != before;
}

// As he writes it: "20240105", "10:30:00.000". Without a time it may be of any.
static bool isBefore (const BankTransLogInfo& row, std::int64_t time)
{
    const auto digits = juce::String (row.orderDate + row.orderTime).retainCharacters ("0123456789").substring (0, 14);
    return digits.length() < 14 || digits < juce::Time (time * 1000).formatted ("%Y%m%d%H%M%S");
}

void CTradeData::takeTransferLog (const std::vector<BankTransLogInfo>& log)
{
    auto& day = today (operatorInfo);
    const bool isFound = findMissing<qntd::BankTransferReq, BankTransLogInfo> (day.missingTransfers, log, [&] (auto& asked, auto& row)
    {
        return day.knownTransfers ? day.knownTransfers->contains (row.orderNo) : isBefore (row, asked.since);
    });
    if (! day.knownTransfers) day.knownTransfers.emplace();
    for (const auto& row : log) day.knownTransfers->insert (row.orderNo);
    keepDay();
    transferLog = log;
    if (isFound) onStateChanged.call();                         // last: at midnight whoever hears it begins a new day
    onFundChanged.call();
}

void CTradeData::takeOrders (std::vector<OrderInfo> list, bool quiet)
{
    auto& day = today (operatorInfo);
    const bool isFound = findMissing<qntd::EntrustOrderInfo, OrderInfo> (day.missingOrders, list, [&] (auto&, auto& row)
    {
        return row.orderReffCode.empty() && day.knownOrders.contains (row.exchCode + row.orderNO);
    });
    for (const auto& row : list) day.knownOrders.insert (row.exchCode + row.orderNO);
    keepDay();
    std::erase_if (list, [this] (const OrderInfo& order) { return ! isOwn (order); });
    todayOrders = std::move (list);
    cancellableOrders.clear();
    std::copy_if (todayOrders.begin(), todayOrders.end(), std::back_inserter (cancellableOrders), [] (const OrderInfo& order)
    {
        return ! order.orderNO.empty() && ((order.orderStatusCode == "2" && order.orderType != "2") || order.orderStatusCode == "7");
    });
    if (isFound) onStateChanged.call();
    if (! quiet) onOrdersChanged.call();
}

void CTradeData::takeMatches (std::vector<OrderInfo> list)
{
    std::erase_if (list, [this] (const OrderInfo& match) { return ! isOwn (match); });
    todayMatches = std::move (list);

    std::map<std::string, double> bought;
    for (const auto& match : todayMatches)
        if (match.openCloseFlagCode == "1") bought[quoteCodeFromSecuCode (match.secuCode)] += match.matchQty;
    for (const auto& [code, row] : positionIndex)
        positionRows[row].boughtTodayQty = bought[code];
}
