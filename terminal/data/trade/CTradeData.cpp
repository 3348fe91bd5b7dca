#include "data/trade/CTradeData.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <mutex>

#include "data/Answer.h"
#include "data/Background.h"
#include "data/account/CUserMgr.h"
#include "data/account/SiteData.h"
#include "data/account/TerminalInfo.h"
#include "data/trade/BrokerChannel.h"
#include "data/trade/TradePassword.h"
#include "mdlink/mdlink.h"
#include "sys/Files.h"
#include "sys/Log.h"

static constexpr int lastPriceField = 33, longestReason = 200;
static const std::string loginProblem = "登录接口异常";

FundRecord::FundRecord()
{
    for (auto* amount : { &cashBalanceAmt, &cashAvailableAmt, &cashAvailableFrzAmt, &preferredCapitalAmt, &grossAssetAmt,
                          &marketValue })
        *amount = mdlink::invalidDouble;
}

//==============================================================================
static std::recursive_mutex instanceLock;
static CTradeData* tradeData = nullptr;
static bool wasMade = false;

CTradeData* CTradeData::getInstance()
{
    const std::lock_guard guard (instanceLock);
    if (! wasMade)
    {
        wasMade = true;                                     // once a run; asked for by its own constructor it is null
        tradeData = new CTradeData();
    }
    return tradeData;
}

void CTradeData::deleteInstance()
{
    std::unique_ptr<CTradeData> last;                       // ends after the lock: its callbacks may ask for it
    const std::lock_guard guard (instanceLock);
    last.reset (std::exchange (tradeData, nullptr));
}

CTradeData::CTradeData() : makeStationText (getStationText)
{
    quotes.onQuotes = [this] (const mdlink::UnionBlockSort::ReturnT& newPrices)
    {
        if (! newPrices.rows.empty()) prices = newPrices;
        valuePositions();
    };

    // After a cut line the last login is sent again by itself. Only a plain "signed in" lets the session go on.
    qntd::registerReconnection ([this, owner = std::weak_ptr<void> (alive)]
                                (std::shared_ptr<MsgNode> answer, qntd::indicator result)
    {
        if (owner.expired() || result == qntd::NotConnected) return;    // the user signed out before it went out
        const auto error = qntd::getErrorInfo (answer, qntd::Login);
        const bool success = result == qntd::Ok && error.success;
        const bool isUnclear = ! success && (error.errorCode.empty() || error.errorCode == "0");
        if (isUnclear) forgetLine();
        callOwner (owner, [this, success, isUnclear, error]
        {
            if (success)
            {
                if (onLoginResult) onLoginResult (true, error.errorCode, {});
                refreshAfterChange();                       // what was under way when the line was cut shows in the orders
                return;
            }
            if (isUnclear) connectServer (host, port);
            endedByBroker (error.errorCode, loginRefusal (error));
        });
    });
}

CTradeData::~CTradeData()
{
    qntd::disconnect();
    alive.reset();
}

// qntd keeps a login that was not plainly refused, and sends what waits behind it. Signed out without a line, it forgets both
// and writes nothing.
void CTradeData::forgetLine()
{
    qntd::disconnect();
    qntd::logout ({}, {});
}

//==============================================================================
void CTradeData::start (std::function<void (bool)> callback)
{
    onConnected = std::move (callback);
    auto* sites = SiteData::getInstance();
    sites->isTradeLineUp = qntd::isConnected;
    if (! std::exchange (listensToSites, true))
        sites->addListener ([this, owner = std::weak_ptr<void> (alive)] (int event)
        {
            if (owner.expired() || event != SiteData::applied) return;
            const auto site = SiteData::getInstance()->getCurrentSite (SiteData::tradeSites);
            useSite (site.host, site.port);
        });

    if (const auto site = sites->getCurrentSite (SiteData::tradeSites); ! site.host.empty() && ! site.port.empty())
    {
        useSite (site.host, site.port);
        return;
    }
    const auto [configuredHost, configuredPort, unused] = mdlink::readCfg ("servers", "tradeServer");
    connectServer (configuredHost, configuredPort);
}

void CTradeData::useSite (const std::string& newHost, const std::string& portText)
{
    const int newPort = std::atoi (portText.c_str());
    if (newHost.empty() || newPort == 0 || (connectionAnswered && newHost == host && newPort == port)) return;
    connectServer (newHost, newPort);
}

void CTradeData::connectServer (const std::string& newHost, int newPort)
{
    host = newHost;
    port = newPort;
    sys::logInfo ("connect trade server. host:" + host + ", port:" + std::to_string (port));
    qntd::connect (host, port, [this, owner = std::weak_ptr<void> (alive)] (auto, qntd::indicator result, bool isIpv4)
    {
        if (owner.expired()) return;
        const bool connected = result == qntd::Ok;
        if (! connected) sys::logError ("fail to connect trade server");
        callOwner (owner, [this, connected, isIpv4]
        {
            ipv4 = isIpv4;
            connectionAnswered = true;
            if (onConnected) onConnected (connected);
        });
    });
}

//==============================================================================
void CTradeData::login (const juce::String& account, const juce::String& password, LoginResult callback)
{
    const auto refuse = [callback] { if (callback) callback (false, {}, loginProblem); };
    const int number = ++loginNumber;
    OperatorInfo candidate;
    candidate.operatorCode = account.toStdString();
    candidate.operatorPassword = encryptTradePassword (password.toStdString());
    if (! connectionAnswered || candidate.operatorCode.empty() || candidate.operatorPassword.empty())
    {
        callOwner (alive, refuse);
        return;
    }

    // Looking up the addresses takes seconds.
    inBackground (alive, [make = makeStationText, v4 = ipv4] { return make (v4); },
                  [this, number, candidate, callback, refuse] (const std::string& station)
    {
        auto whole = candidate;
        whole.operateStationText = station;
        if (number == loginNumber) sendLogin (whole, number, callback);
        else                       refuse();
    });
}

// The broker may write anything, and any amount of it.
static std::string brief (const std::string& text)
{
    return juce::String::fromUTF8 (text.c_str()).replaceCharacters ("\r\n", "  ").trim().substring (0, longestReason).toStdString();
}

std::string CTradeData::loginRefusal (const ErrorInfo& error)
{
    const auto reason = brief (outcomeOf (false, error.errorCode, error.errorMsg).message);
    return reason.empty() ? loginProblem : reason;
}

void CTradeData::sendLogin (const OperatorInfo& candidate, int number, LoginResult callback)
{
    qntd::login (candidate, getCounterSystem(), [this, candidate, number, callback, owner = std::weak_ptr<void> (alive)]
                                                (std::shared_ptr<MsgNode> answer, qntd::indicator result)
    {
        if (owner.expired()) return;
        const auto error = answer != nullptr ? qntd::getErrorInfo (answer, qntd::Login) : ErrorInfo();
        const bool success = result == qntd::Ok && error.success;
        if (! success) sys::logError ("client login error. code:" + brief (error.errorCode) + ", errmsg:" + loginRefusal (error));
        callOwner (owner, [this, candidate, number, callback, success, code = error.errorCode, message = loginRefusal (error)]
        {
            if (number != loginNumber)
            {
                if (success)  unwanted = candidate;
                if (callback) callback (false, {}, loginProblem);
                return;
            }
            if (success)
            {
                unwanted = {};
                onLoginResult = callback;
                signedIn (candidate);
            }
            else
                leaveUnwanted();
            if (callback) callback (success, code, message);
        });
    });
}

// A refused login changes nothing: the account that is signed in goes on with its own credentials.
void CTradeData::signedIn (const OperatorInfo& candidate)
{
    const bool isAnother = candidate.operatorCode != operatorInfo.operatorCode;
    if (isAnother) resetAccount();
    operatorInfo = candidate;
    today (candidate);                                      // what he left unknown
    isLeaving = false;
    if (std::exchange (locked, false) || isAnother) showAccount();
}

// What should have taken its place was refused, or was a logout: the server goes back to whom the terminal shows.
void CTradeData::leaveUnwanted()
{
    const auto account = std::exchange (unwanted, {});
    if (account.operatorCode.empty()) return;
    if (operatorInfo.operatorCode.empty()) qntd::logout (account, {});
    else                                   qntd::login (operatorInfo, getCounterSystem(), {});
}

void CTradeData::logout (std::function<void (bool, std::string)> callback)
{
    const int number = ++loginNumber;
    isLeaving = true;
    stopTimer (refreshTimer);
    qntd::logout (operatorInfo, [this, number, callback, owner = std::weak_ptr<void> (alive)]
                                (std::shared_ptr<MsgNode> answer, qntd::indicator result)
    {
        if (owner.expired()) return;
        Outcome outcome { false, "logout request error", {} };
        if (result == qntd::Ok)
        {
            const auto error = qntd::getErrorInfo (answer, qntd::Logout);
            outcome = outcomeOf (error.success, error.errorCode, error.errorMsg);
        }
        callOwner (owner, [this, number, callback, outcome]
        {
            quotes.stopQuotes();
            resetAccount();
            onLoginResult = nullptr;
            if (number == loginNumber) leaveUnwanted();
            showAccount();
            if (callback) callback (outcome.success, outcome.message);
        });
    });
}

// The line is there, but whatever is asked, the broker wants a new login first. The user gives it: another place may have taken over.
void CTradeData::leaveLostSession (const ErrorInfo& error)
{
    const auto reason = loginRefusal (error);
    if (isLeaving || std::ranges::none_of (std::array { "重新登录", "请先登录", "未登录", "会话" }, [&] (auto* words) { return reason.find (words) != reason.npos; })) return;
    forgetLine();
    connectServer (host, port);
    endedByBroker (error.errorCode, reason);
}

// The password was changed elsewhere, or the account is closed. Nothing that carries the old password goes out any more.
void CTradeData::endedByBroker (const std::string& errorCode, const std::string& reason)
{
    if (operatorInfo.operatorCode.empty()) return;
    sys::logError ("the trade server ended the session. code:" + brief (errorCode));
    stopTimer (refreshTimer);
    quotes.stopQuotes();
    resetAccount();
    showAccount();
    if (const auto tell = std::exchange (onLoginResult, nullptr)) tell (false, errorCode, reason);
    onSignedOut.call (reason);
}

void CTradeData::resetAccount()
{
    operatorInfo = {};
    fund = {};
    currentAccount = {};
    shareholderAccounts.clear();
    knownAccountCodes.clear();
    positionRows.clear();
    positionIndex.clear();
    arePositionsKnown = false;
    todayOrders.clear();
    todayMatches.clear();
    cancellableOrders.clear();
    transferLog.reset();
    for (auto& [type, list] : lists)
        list = { list.asked, list.asked, 0, false };
}

// The name, the shares and the money of the account before must not stay on the screen.
void CTradeData::showAccount()
{
    onAccountsChanged.call();
    onPositionsChanged.call();
    onFundChanged.call();
    onStateChanged.call();
}

//==============================================================================
void CTradeData::startRefresh()
{
    if (isLeaving) return;                                  // the terminal hears of its visitor before the broker has answered
    if (! shareholderAccounts.empty()) querySecuAccount();  // else the refresh begins with them
    refreshAll();
    quotes.startQuotes (lastPriceField, true);
    startTimer (refreshTimer, refreshPeriod);
}

// A slow broker is not asked again before it has answered: an order would have to wait behind all those questions.
void CTradeData::timerCallback (int timer)
{
    if (timer == fillTimer)
    {
        stopTimer (timer);
        if (isTimerRunning (refreshTimer)) refreshAfterChange();
    }
    else if (timer != refreshTimer)          giveUp (qntd::ErrorSourceType (timer));
    else if (refreshing.expired())           refreshAll();
}

void CTradeData::refreshAll() { refresh (true); }

void CTradeData::refreshByHand()
{
    if (refreshing.expired()) refresh (false);
}

// Of many cancels at once, one asks for all. What was asked before them may be answered without them.
void CTradeData::refreshAfterChange()
{
    hasChangedMeanwhile = ! refreshing.expired();
    refreshByHand();
}

std::shared_ptr<void> CTradeData::holdRefresh()
{
    auto held = refreshing.lock();
    if (held == nullptr)
    {
        held = { this, [this, owner = std::weak_ptr<void> (alive)] (void*)
        {
            callOwner (owner, [this] { if (std::exchange (hasChangedMeanwhile, false)) refreshByHand(); });
        } };
        refreshing = held;
    }
    return held;
}

// Without the accounts nothing else can be told apart, and no order can be made: they are asked for until they are there.
void CTradeData::refresh (bool quietOrders)
{
    if (shareholderAccounts.empty()) querySecuAccount();
    queryPosition();
    queryOrder (quietOrders);
    queryMatch();
    queryFund();
    if (! recordsOfToday().missingTransfers.empty()) queryBankTransLog ({});
}

// The profit belongs to the price that is shown beside it. Without one, the broker's own figures stay.
void CTradeData::valuePositions()
{
    for (const auto& [code, price] : prices.rows)
        if (const auto found = positionIndex.find (code); found != positionIndex.end() && price > 0)
            positionRows[found->second].lastPrice = price;

    fund.positionsValue = fund.positionsProfit = 0;
    for (auto& row : positionRows)
    {
        if (row.lastPrice > 0)
        {
            row.profitAmt = std::round ((row.posiQty * row.lastPrice - row.investCostAmt) * 100) / 100;
            if (row.investCostAmt > 0) row.profitRatio = row.profitAmt / row.investCostAmt * 100;
        }
        if (row.profitAmt == mdlink::invalidDouble) continue;
        fund.positionsProfit += row.profitAmt;
        fund.positionsValue += row.investCostAmt + row.profitAmt;
    }
    onFundChanged.call();
}

//==============================================================================
void CTradeData::setLocked (bool shouldBeLocked)
{
    const bool wasLocked = std::exchange (locked, shouldBeLocked && ! operatorInfo.operatorPassword.empty());
    if (locked == wasLocked) return;
    if (locked)
        CUserMgr::getInstance()->forgetPasswords();         // else the login window, filled in by itself, would open the lock
    showAccount();
    if (! locked && ! isLeaving) refreshByHand();           // the computer may have slept since the last answers
}

void CTradeData::setChangeCallbacks (std::function<void()> ordersChanged, std::function<void()> fundChanged)
{
    onOrdersChanged.remove (orderCallback);
    onFundChanged.remove (fundCallback);
    orderCallback = onOrdersChanged.add (std::move (ordersChanged));
    fundCallback = onFundChanged.add (std::move (fundChanged));
}

double CTradeData::getSellableQty (const juce::String& quoteCode) const
{
    const auto found = positionIndex.find (quoteCode.toStdString());
    if (found != positionIndex.end()) return positionRows[found->second].sellableQty;
    return arePositionsKnown ? 0 : mdlink::invalidDouble;
}

const AccountInfo& CTradeData::findShareholderAccount (const std::string& quoteCode) const
{
    static const AccountInfo none;
    const auto market = quoteCode.substr (0, 2);
    for (const auto& account : shareholderAccounts)
        if ((market == "SH" && account.exchCode == "SSE") || (market == "SZ" && account.exchCode == "SZSE")) return account;
    return none;
}

bool CTradeData::areShareholderAccountsKnown() const
{
    const auto found = lists.find (qntd::SecuAccount);
    return found != lists.end() && found->second.lastAnswer > 0;
}

juce::String CTradeData::makeQuoteCode (const juce::String& exchCode, const juce::String& secuCode)
{
    return (exchCode == "SSE" ? "SH" : "SZ") + secuCode;
}

std::string CTradeData::quoteCodeFromSecuCode (const std::string& secuCode)
{
    const char first = secuCode.empty() ? ' ' : secuCode[0];
    return first == '0' || first == '3' ? "SZ" + secuCode : first == '6' ? "SH" + secuCode : std::string();
}

std::string CTradeData::getCounterSystem() { return counterSystemOf (sys::brokerChannel().id); }

juce::String CTradeData::brokerErrorText (const std::string& errorCode)
{
    const auto& channel = sys::brokerChannel();
    return brokerErrorTextOf (channel.flag.empty() ? channel.id : channel.flag, errorCode);
}

//==============================================================================
std::string CTradeData::getSystemVolumeInfo() const  { return ::getSystemVolumeInfo(); }
std::string CTradeData::getDiskInfo() const          { return getSystemDiskInfo(); }
std::string CTradeData::getCpuId() const             { return getCpuIdText(); }
std::string CTradeData::getComputerName() const      { return ::getComputerName(); }
std::string CTradeData::getVolumeSerial() const      { return getVolumeSerialText(); }
std::string CTradeData::getLocalAddress() const      { return getLocalIpv4(); }
std::string CTradeData::getMacAddress() const        { return ::getMacAddress(); }

std::string CTradeData::getPublicAddress()
{
    if (publicAddress.empty())
    {
        publicAddress = "NA";
        inBackground (alive, [v4 = ipv4] { return getPublicIp (v4); },
                      [this] (const std::string& found) { publicAddress = found; });
    }
    return publicAddress;
}
