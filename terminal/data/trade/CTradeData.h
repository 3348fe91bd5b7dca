#pragma once

// The terminal's one session with the broker: connection, login, orders, and what the account holds. It alone talks to
// qntd. Message thread; every result comes there too, never inside the call that asked for it.

#include <map>
#include <memory>
#include <string>
#include <vector>

#include <juce_events/juce_events.h>

#include "data/trade/CQuotaData.h"
#include "data/trade/Notice.h"
#include "mdlink/types.h"
#include "qntd/qntd.h"

struct FundRecord : FundInfo                    // figures that are not known yet: mdlink::invalidDouble
{
    FundRecord();
    std::string currencyName = "\xe4\xba\xba\xe6\xb0\x91\xe5\xb8\x81";      // 人民币
    double positionsValue = mdlink::invalidDouble, positionsProfit = mdlink::invalidDouble;
};

struct PositionRow : PositionInfo
{
    double unfrozenQty = mdlink::invalidDouble, sellableQty = mdlink::invalidDouble, lastPrice = mdlink::invalidDouble,
           costPrice = mdlink::invalidDouble, boughtTodayQty = 0;
};

class CTradeData final : private juce::Timer
{
public:
    // (success, message, result). The message is empty on success. result.unknown: the request went out, but nobody
    // knows whether it was carried out; the message says so, and "failed" would be wrong.
    using EntrustResult   = std::function<void (bool, const std::string&, const EntrustOrderResp&)>;
    using CancelResult    = std::function<void (bool, const std::string&, const CancelOrderResp&)>;
    using TransferResult  = std::function<void (bool, const std::string&, const BankTransferResp&)>;
    template <class Row> using ListResult = std::function<void (bool, const std::string&, const std::vector<Row>&)>;
    using LoginResult     = std::function<void (bool success, std::string errorCode, std::string message)>;

    static CTradeData* getInstance();           // null while it is made, and once it has been deleted
    static void deleteInstance();

    CTradeData();
    ~CTradeData() override;

    // Connection and login
    void start (std::function<void (bool connected)>);      // to the selected trade site
    void connectServer (const std::string& host, int port);
    void login (const juce::String& account, const juce::String& password, LoginResult);
    void logout (std::function<void (bool, std::string message)>);

    // What the account holds, asked for anew now and every 30 seconds until the logout
    void startRefresh();
    void refreshAll();
    void queryPosition();
    void querySecuAccount();
    void queryFund();
    void queryMatch();
    void queryOrder (bool quiet);               // quiet: without onOrdersChanged

    // Requests
    void entrustOrder (const qntd::EntrustOrderInfo&, EntrustResult);
    void cancelOrder (const std::string& orderNo, const std::string& exchCode, CancelResult);
    void bankTransfer (const qntd::BankTransferReq&, TransferResult);
    void queryBankAcct (ListResult<BankAcctInfo>);
    void queryBankTransLog (ListResult<BankTransLogInfo>);
    void queryHisOrder (const qntd::HisOrderReq&, ListResult<HisOrderInfo>);     // newest first; more than 30 rows come
    void queryHisMatch (const qntd::HisOrderReq&, ListResult<HisMatchInfo>);     // in two calls: the newest, then all

    // What the last answers brought. Not to be kept across messages
    const OperatorInfo& getOperatorInfo() const                   { return operatorInfo; }       // head of every request
    const FundRecord& getFundRecord() const                       { return fund; }
    const AccountInfo& getCurrentAccount() const                  { return currentAccount; }
    const std::vector<PositionRow>& getPositionRows() const       { return positionRows; }
    const std::vector<OrderInfo>& getTodayOrders() const          { return todayOrders; }
    const std::vector<OrderInfo>& getTodayMatches() const         { return todayMatches; }
    const std::vector<OrderInfo>& getCancellableOrders() const    { return cancellableOrders; }
    double getSellableQty (const juce::String& quoteCode) const;
    const AccountInfo& findShareholderAccount (const std::string& quoteCode) const;              // empty record: none

    // Changes. Whoever listens is forgotten when its owner has gone
    Notice onPositionsChanged, onAccountsChanged, onOrdersChanged, onFundChanged;
    Notice onLoggedIn;                          // the user has signed in, and the lock is open
    void setChangeCallbacks (std::weak_ptr<void> owner, std::function<void()> ordersChanged, std::function<void()> fundChanged);

    // The terminal's own state
    bool isLocked() const                       { return locked; }
    void setLocked (bool shouldBeLocked)        { locked = shouldBeLocked; }
    bool isTradePanelWanted() const             { return tradePanelWanted; }
    void setTradePanelWanted (bool wanted)      { tradePanelWanted = wanted; }

    // What this machine tells the broker
    std::string getSystemVolumeInfo() const, getDiskInfo() const, getCpuId() const, getComputerName() const,
                getVolumeSerial() const, getLocalAddress() const, getPublicAddress() const, getMacAddress() const;

    static juce::String makeQuoteCode (const juce::String& exchCode, const juce::String& secuCode);     // "SSE", "600000": "SH600000"
    static std::string quoteCodeFromSecuCode (const std::string& secuCode);     // by its first digit: 0, 3, 6; else empty
    static std::string getCounterSystem();                                      // of the installation's broker
    static juce::String brokerErrorText (const std::string& errorCode);         // the broker's own words; empty = none

private:
    void timerCallback() override;

    OperatorInfo operatorInfo;
    FundRecord fund;
    AccountInfo currentAccount;
    std::vector<PositionRow> positionRows;
    std::vector<OrderInfo> todayOrders, todayMatches, cancellableOrders;
    std::map<std::string, int> positionIndex;   // quote code: row
    std::vector<AccountInfo> shareholderAccounts;
    bool locked = false, tradePanelWanted = true;

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (CTradeData)
};
