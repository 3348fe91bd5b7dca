#pragma once

// The terminal's one session with the broker: connection, login, orders, and what the account holds. It alone talks to
// qntd. Message thread; every result comes there too, never inside the call that asked for it.

#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include <juce_events/juce_events.h>

#include "data/CallbackList.h"
#include "data/trade/CQuotaData.h"
#include "mdlink/types.h"
#include "qntd/qntd.h"

struct FundRecord : FundInfo                    // figures that are not known yet: mdlink::invalidDouble
{
    FundRecord();
    std::string currencyName = "人民币";
    double positionsValue = mdlink::invalidDouble, positionsProfit = mdlink::invalidDouble;
};

struct PositionRow : PositionInfo
{
    double unfrozenQty = mdlink::invalidDouble, sellableQty = mdlink::invalidDouble, lastPrice = mdlink::invalidDouble,
           costPrice = mdlink::invalidDouble, boughtTodayQty = 0;
};

template <class Request> struct Missing : Request { std::int64_t since = 0; };      // by the market's clock

class CTradeData final : private juce::MultiTimer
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
    // The result comes once more whenever the line was cut and the account has signed in again by itself.
    void login (const juce::String& account, const juce::String& password, LoginResult);
    void logout (std::function<void (bool, std::string message)>);

    // What the account holds, asked for anew now and every 30 seconds until the logout
    void startRefresh();
    void refreshAll();
    void refreshByHand();                       // however often the user asks: not before the broker has answered
    void refreshAfterChange();                  // the same, and again when an answer under way may be older than the change
    void queryPosition();
    void querySecuAccount();
    void queryFund();
    void queryMatch();
    void queryOrder (bool quiet);               // quiet: without onOrdersChanged

    // Requests
    void entrustOrder (const qntd::EntrustOrderInfo&, EntrustResult);
    void cancelOrder (const std::string& orderNo, const std::string& exchCode, CancelResult);       // again before the answer: nothing
    void bankTransfer (const qntd::BankTransferReq&, TransferResult);

    // While one of a kind is under way, only the last that was asked meanwhile goes out after it; the others have no answer.
    void queryBankAcct (ListResult<BankAcctInfo>);
    void queryBankTransLog (ListResult<BankTransLogInfo>);
    void queryHisOrder (const qntd::HisOrderReq&, ListResult<HisOrderInfo>);     // newest first; more than 30 rows come
    void queryHisMatch (const qntd::HisOrderReq&, ListResult<HisMatchInfo>);     // in two calls: the newest, then all

    // What the last answers brought. Not to be kept across messages. Money, shares and orders of a locked account are nobody's
    // to read, wherever they would show: none then
    const OperatorInfo& getOperatorInfo() const                   { return operatorInfo; }       // head of every request
    const FundRecord& getFundRecord() const                       { return unlessLocked (fund); }
    const AccountInfo& getCurrentAccount() const                  { return currentAccount; }
    const std::vector<PositionRow>& getPositionRows() const       { return unlessLocked (positionRows); }
    const std::vector<OrderInfo>& getTodayOrders() const          { return unlessLocked (todayOrders); }
    const std::vector<OrderInfo>& getTodayMatches() const         { return unlessLocked (todayMatches); }
    const std::vector<OrderInfo>& getCancellableOrders() const    { return unlessLocked (cancellableOrders); }
    const std::optional<std::vector<BankTransLogInfo>>& getTransferLog() const { return unlessLocked (transferLog); }   // none: no answer yet
    double getSellableQty (const juce::String& quoteCode) const;                                 // mdlink::invalidDouble: not known yet
    const AccountInfo& findShareholderAccount (const std::string& quoteCode) const;              // empty record: none
    bool areShareholderAccountsKnown() const;                                                    // else there may be one all the same

    // One went out, and nobody knows yet what became of it: no form sends the next.
    bool isOrderUnderWay() const                { return ordersUnderWay > 0; }
    bool isTransferUnderWay() const             { return transfersUnderWay > 0; }
    bool isCancelUnderWay() const               { return ! cancelsUnderWay.empty(); }
    bool isCommandUnderWay() const              { return commandsUnderWay > 0; }    // of these or a cancel: it may not even have gone out

    // Of unknown outcome, and not yet in the broker's list: he may still take them, as long as the day lasts.
    using MissingOrders = std::vector<Missing<qntd::EntrustOrderInfo>>;
    using MissingTransfers = std::vector<Missing<qntd::BankTransferReq>>;
    const MissingOrders& getMissingOrders() const                 { return unlessLocked (recordsOfToday().missingOrders); }
    const MissingTransfers& getMissingTransfers() const           { return unlessLocked (recordsOfToday().missingTransfers); }

    // The broker may have changed these since: the last question failed or has no answer yet. When the oldest of them came, by
    // the market's clock (0: never); none when all are as he has them.
    using Lists = std::vector<qntd::ErrorSourceType>;           // Position, Fund, Order, Match, BankTransLog
    std::optional<std::int64_t> outdatedSince (Lists) const;

    // Changes
    CallbackList<> onPositionsChanged, onAccountsChanged, onOrdersChanged, onFundChanged;
    CallbackList<> onStateChanged;              // locked or open; some list outdated, or no longer; an order, cancel or transfer under way, or answered
    CallbackList<std::string> onSignedOut;      // after a cut line the broker did not let the account in again: why
    void setChangeCallbacks (std::function<void()> ordersChanged, std::function<void()> fundChanged);   // instead of the last ones

    // The terminal's own state
    bool isLocked() const                       { return locked; }
    void setLocked (bool);                      // only while somebody is signed in: else no password opens it again
    bool isTradePanelWanted() const             { return tradePanelWanted; }
    void setTradePanelWanted (bool wanted)      { tradePanelWanted = wanted; }

    // What this machine tells the broker. The public address is looked up on the first call: "NA" until it is known
    std::string getSystemVolumeInfo() const, getDiskInfo() const, getCpuId() const, getComputerName() const,
                getVolumeSerial() const, getLocalAddress() const, getMacAddress() const;
    std::string getPublicAddress();

    static juce::String makeQuoteCode (const juce::String& exchCode, const juce::String& secuCode);     // "SSE", "600000": "SH600000"
    static std::string quoteCodeFromSecuCode (const std::string& secuCode);     // by its first digit: 0, 3, 6; else empty
    static std::string getCounterSystem();                                      // of the installation's broker
    static juce::String brokerErrorText (const std::string& errorCode);         // the broker's own words; empty = none

    // Tests set theirs.
    std::function<std::string (bool ipv4)> makeStationText;     // takes seconds, on a thread of its own
    int refreshPeriod = 30000, fillTime = 3000, patience = 3000;    // patience: with a question that has no answer

private:
    struct Outcome { bool success = false; std::string message, errorCode; };

    // What an account's commands came to. It outlasts the session: who is signed out at a bad moment finds it when he comes back.
    struct Day
    {
        MissingOrders missingOrders, sentOrders;                // sent: without an answer so far
        MissingTransfers missingTransfers, sentTransfers;
        std::set<std::string> knownOrders;                      // their exchanges and numbers
        std::optional<std::set<std::string>> knownTransfers;    // their numbers; none before the first log
        template <class Archive> void serialize (Archive&, unsigned version);
    };
    Day& today (const OperatorInfo&);           // for who records: here, and only here, the day before ends
    const Day& recordsOfToday() const;          // of the account that is signed in
    void readDay();
    void keepDay();                             // in a file, as long as the outcome of anything is unknown

    static constexpr int refreshTimer = -1, fillTimer = -2;     // the others: how long a list is waited for
    void timerCallback (int timer) override;
    void refresh (bool quietOrders);
    void useSite (const std::string& host, const std::string& port);
    void sendLogin (const OperatorInfo&, int number, LoginResult);
    void signedIn (const OperatorInfo&);
    void leaveUnwanted();
    static void forgetLine();
    void leaveLostSession (const ErrorInfo&);
    void endedByBroker (const std::string& errorCode, const std::string& reason);
    void resetAccount();
    void showAccount();
    void valuePositions();

    template <class Request, class... More> void ask (auto send, qntd::Reply, const Request&, const More&...) const;
    template <class Request, class... More> void askLast (qntd::ErrorSourceType, auto send, qntd::Reply, const Request&, const More&...);
    static std::string loginRefusal (const ErrorInfo&);         // the broker's own words, as far as there are any
    static Outcome outcomeOf (bool success, const std::string& errorCode, const std::string& errorMsg);
    template <class Answer> qntd::Reply commandReply (Answer (*) (std::shared_ptr<MsgNode>), std::string notSent, std::string unknown,
                                                      std::function<void (const Outcome&, const Answer&)>);
    template <class Row> qntd::Reply cacheReply (std::vector<Row> (*) (std::shared_ptr<MsgNode>), qntd::ErrorSourceType,
                                                 std::function<void (std::vector<Row>)>);
    template <class Row> qntd::Reply listReply (std::vector<Row> (*) (std::shared_ptr<MsgNode>), qntd::ErrorSourceType, ListResult<Row>);
    template <class Row> qntd::Reply historyReply (std::vector<Row> (*) (std::shared_ptr<MsgNode>), qntd::ErrorSourceType,
                                                   std::string notSent, ListResult<Row>);

    void takePositions (const std::vector<PositionInfo>&);
    void takeAccounts (std::vector<AccountInfo>);
    void takeFunds (const std::vector<FundInfo>&);
    void takeOrders (std::vector<OrderInfo>, bool quiet);
    void takeMatches (std::vector<OrderInfo>);
    void takeTransferLog (const std::vector<BankTransLogInfo>&);
    template <class Request, class Row> static bool findMissing (std::vector<Missing<Request>>&, const std::vector<Row>&, std::function<bool (const Missing<Request>&, const Row&)> wasThere);
    template <class Row> bool isOwn (const Row&) const;         // of a known share and of one of the account's own
    std::shared_ptr<void> holdRefresh();
    int startQuestion (qntd::ErrorSourceType);                  // its number
    void settle (qntd::ErrorSourceType, int question, bool isAnswered);
    void giveUp (qntd::ErrorSourceType);
    void doubtLists();

    template <class Shown> const Shown& unlessLocked (const Shown& value) const
    {
        static const Shown nothing;
        return locked ? nothing : value;
    }

    std::shared_ptr<void> alive = std::make_shared<int>();
    std::weak_ptr<void> refreshing;             // held by every question of a refresh until its answer
    bool hasChangedMeanwhile = false;           // then the answers under way are too old
    CQuotaData quotes;
    mdlink::UnionBlockSort::ReturnT prices;     // the last ones: after the close no others come

    std::string host;
    int port = 0;
    bool connectionAnswered = false, listensToSites = false;
    bool ipv4 = true;
    std::function<void (bool)> onConnected;
    int loginNumber = 0;                        // a later login or a logout makes an earlier login worthless
    OperatorInfo unwanted;                      // of an earlier login that the server accepted all the same
    LoginResult onLoginResult;                  // of the account that is signed in: hears of it after a cut line
    int orderCallback = -1, fundCallback = -1;
    std::string publicAddress;

    OperatorInfo operatorInfo;
    FundRecord fund;
    AccountInfo currentAccount;
    std::vector<AccountInfo> shareholderAccounts;
    std::set<std::string> knownAccountCodes;
    std::vector<PositionRow> positionRows;
    std::map<std::string, std::size_t> positionIndex;           // quote code: row
    bool arePositionsKnown = false;
    std::vector<OrderInfo> todayOrders, todayMatches, cancellableOrders;
    struct Timeliness { int asked = 0, answered = 0; std::int64_t lastAnswer = 0; bool isOutdated = false; };
    std::map<qntd::ErrorSourceType, Timeliness> lists;
    int ordersUnderWay = 0, transfersUnderWay = 0, commandsUnderWay = 0;
    std::set<std::string> cancelsUnderWay;
    struct Question { std::weak_ptr<void> underWay; std::function<void()> next; };
    std::map<qntd::ErrorSourceType, Question> questions;
    std::optional<std::vector<BankTransLogInfo>> transferLog;
    std::map<std::string, Day> accountDays;                     // all of the one day
    std::int64_t dayNumber = 0;
    std::optional<std::string> keptDay;                         // as the file has it; none: it cannot be read, and stays as it is
    bool locked = false, isLeaving = false, tradePanelWanted = true;

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (CTradeData)
};
