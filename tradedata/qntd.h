#pragma once

// The trade server as the terminal sees it. Any thread may call. A request is written in the order asked, one at a time;
// its answer comes through the callback on the library's own thread, a refusal at once on the caller's.

#include <chrono>
#include <functional>
#include <vector>

#include "qntd/records.h"

#define QNTD_API __attribute__ ((visibility ("default")))

namespace qntd {

using Reply = std::function<void (std::shared_ptr<MsgNode>, indicator)>;             // the answer is set for Ok only
using ConnectReply = std::function<void (std::shared_ptr<MsgNode>, indicator, bool ipv4)>;

// Set-up and link
QNTD_API void tld_init (const std::string& name);           // the library's own log, "logs/<name>_<date>.log"; empty = "qntd"
QNTD_API void mdl_uini();                                   // nothing
QNTD_API void connect (const std::string& host, int port, ConnectReply);    // leaves the server connected before
QNTD_API void disconnect();                                 // ends every attempt; the login is remembered
QNTD_API bool isConnected();                                // requests are taken: also for the moment in which a lost line is renewed
QNTD_API void registerReconnection (Reply);                 // answer to the login that is sent again after a cut line

struct Times
{
    std::chrono::milliseconds reply { 15000 }, firstAttempt { 1000 }, laterAttempts { 5000 }, heartbeat { 60000 },
                              command { 5000 };             // it waits that long for the answer to a query, then on a new line
};
QNTD_API void setTimes (const Times&);                      // for tests, before connect

// Session
QNTD_API void login (const OperatorInfo&, const std::string& brokerVersionCode, Reply);
QNTD_API void logout (const OperatorInfo&, Reply);
QNTD_API void modifyPassword (const OperatorInfo&, const std::string& oldPassword, const std::string& newPassword, Reply);

// Orders and transfers: written once at most, whatever happens to the line
QNTD_API void entrustOrder (const EntrustOrderInfo&, Reply);
QNTD_API void cancelOrder (const OperatorInfo&, const std::string& orderNo, const std::string& exchCode, Reply);
QNTD_API void bankTransfer (const BankTransferReq&, Reply);

// Queries: sent again after a cut line
QNTD_API void queryFund (const OperatorInfo&, Reply);
QNTD_API void queryPosition (const OperatorInfo&, Reply);
QNTD_API void querySecuAccount (const OperatorInfo&, Reply);
QNTD_API void queryOrder (const OperatorInfo&, Reply);
QNTD_API void queryMatch (const OperatorInfo&, Reply);
QNTD_API void queryBankAcct (const OperatorInfo&, Reply);
QNTD_API void queryBankTransLog (const OperatorInfo&, const std::string& bankNo, Reply);
QNTD_API void queryHisTransRecord (const HisTransRecordReq&, Reply);
QNTD_API void queryHisOrder (const HisOrderReq&, Reply);
QNTD_API void queryHisMatch (const HisOrderReq&, Reply);
QNTD_API void queryHisTransFund (const HisTransFundReq&, Reply);
QNTD_API void queryHisSecuFund (const HisTransFundReq&, Reply);
QNTD_API void queryBranch (const OperatorInfo&, const std::string& brokerVersionCode, Reply);

// Answers. No answer gives an empty record or list; a broken one what could be read of it
QNTD_API ErrorInfo getErrorInfo (std::shared_ptr<MsgNode>, ErrorSourceType);
QNTD_API EntrustOrderResp toEntrustOrder (std::shared_ptr<MsgNode>);
QNTD_API CancelOrderResp toCancelOrder (std::shared_ptr<MsgNode>);
QNTD_API BankTransferResp toBankTransfer (std::shared_ptr<MsgNode>);
QNTD_API std::vector<FundInfo> toFundInfo (std::shared_ptr<MsgNode>);
QNTD_API std::vector<PositionInfo> toPositionInfo (std::shared_ptr<MsgNode>);
QNTD_API std::vector<AccountInfo> toAccountInfo (std::shared_ptr<MsgNode>);
QNTD_API std::vector<OrderInfo> toOrderInfo (std::shared_ptr<MsgNode>);
QNTD_API std::vector<OrderInfo> toMatch (std::shared_ptr<MsgNode>);
QNTD_API std::vector<BankAcctInfo> toBankAcctInfo (std::shared_ptr<MsgNode>);
QNTD_API std::vector<HisTransRecordInfo> toHisTransRecordInfo (std::shared_ptr<MsgNode>);
QNTD_API std::vector<BankTransLogInfo> toBankTransLogInfo (std::shared_ptr<MsgNode>);
QNTD_API std::vector<HisTransFundInfo> toHisTransFundInfo (std::shared_ptr<MsgNode>);
QNTD_API std::vector<HisOrderInfo> toHisOrderInfo (std::shared_ptr<MsgNode>);
QNTD_API std::vector<HisMatchInfo> toHisMatchInfo (std::shared_ptr<MsgNode>);
QNTD_API std::vector<BranchInfo> toBranchInfo (std::shared_ptr<MsgNode>);
QNTD_API std::vector<HisSecuFundInfo> toHisSecuFundInfo (std::shared_ptr<MsgNode>);

}
