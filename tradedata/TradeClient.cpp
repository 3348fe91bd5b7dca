#include "qntd/TradeClient.h"

#include <cmath>

#include "BankAccountMessage.pb.h"
#include "BankTransLogMessage.pb.h"
#include "BankTransferMessage.pb.h"
#include "BranchMessage.pb.h"
#include "CancelorderMessage.pb.h"
#include "FundqueryMessage.pb.h"
#include "HisFundSecuMessage.pb.h"
#include "HisMatchMessage.pb.h"
#include "HisOrderMessage.pb.h"
#include "HisTransFundMessage.pb.h"
#include "HisTransRecordMessage.pb.h"
#include "LoginMessage.pb.h"
#include "LogoutMessage.pb.h"
#include "MatchqueryMessage.pb.h"
#include "ModifyPassMessage.pb.h"
#include "OrderqueryMessage.pb.h"
#include "PositionqueryMessage.pb.h"
#include "SecuacctqueryMessage.pb.h"
#include "SendorderMessage.pb.h"
#include "qntd/qntd.h"

namespace qntd {
namespace {

template <class Message>
Message makeRequest (const OperatorInfo& from)
{
    Message message;
    auto& head = *message.mutable_tradeheadproto();         // there also when all its texts are empty
    head.set_operatorcode (from.operatorCode);
    head.set_operatorpassword (from.operatorPassword);
    head.set_operatestationtext (from.operateStationText);
    head.set_operatewaytypecode (from.operateWayTypeCode);
    head.set_brokeraccttype (from.brokerAcctType);
    head.set_requestid (from.requestId);
    return message;
}

template <class Message>
Message makeAccountRequest (const OperatorInfo& from)
{
    auto message = makeRequest<Message> (from);
    message.set_fundacctcode (from.operatorCode);
    return message;
}

template <class Message, class Request>
Message makeHistoryRequest (const Request& request)
{
    auto message = makeAccountRequest<Message> (request.operatorInfo);
    message.set_startdate (request.startDate);
    message.set_enddate (request.endDate);
    return message;
}

template <class Message>
Message makeTradeHistoryRequest (const HisOrderReq& request)
{
    auto message = makeHistoryRequest<Message> (request);
    message.set_exchcode (request.exchCode);
    message.set_secuacctcode (request.secuAcctCode);
    message.set_secucode (request.secuCode);
    return message;
}

template <class Message>
void send (RequestId id, const Message& message, Reply& callback, NameAnswer nameAnswer = {})
{
    TradeClient::getInstance().sendRequest (id.value, message, std::move (callback), std::move (nameAnswer));
}

template <class Answer>
bool read (const std::shared_ptr<MsgNode>& body, Answer& answer)
{
    return answer.ParseFromArray (body->data.get(), body->length) && ! answer.respbaseproto().errorcode().empty();
}

// Of what it repeats, all must be the request's own; brokers leave out one or the other.
bool repeats (const std::string& answered, const std::string& asked)
{
    return answered.empty() || asked.empty() || answered == asked;
}

}

TradeClient& TradeClient::getInstance()
{
    static TradeClient instance;
    return instance;
}

TradeClient::~TradeClient()
{
    if (client->isOwnThread())                  // a callback ends the process: its thread cannot wait for itself
        client.release();
}

void mdl_uini() {}

void connect (const std::string& host, int port, ConnectReply callback)
{
    TradeClient::getInstance().client->connect (host, port, std::move (callback));
}

void disconnect()                           { TradeClient::getInstance().client->close(); }
bool isConnected()                          { return TradeClient::getInstance().client->isConnected(); }
void registerReconnection (Reply callback)  { TradeClient::getInstance().client->setReconnectCallback (std::move (callback)); }
void setTimes (const Times& times)          { TradeClient::getInstance().client->setTimes (times); }

void login (const OperatorInfo& operatorInfo, const std::string& brokerVersionCode, Reply callback)
{
    auto message = makeRequest<LoginProto> (operatorInfo);
    message.set_brokerversioncode (brokerVersionCode);
    message.set_appversion ("01");
    send (loginId, message, callback);
}

void logout (const OperatorInfo& operatorInfo, Reply callback)
{
    send (logoutId, makeRequest<LogoutProto> (operatorInfo), callback);
}

void modifyPassword (const OperatorInfo& operatorInfo, const std::string& oldPassword, const std::string& newPassword,
                     Reply callback)
{
    auto message = makeAccountRequest<ModifyPasswordProto> (operatorInfo);
    message.set_oldpassword (oldPassword);
    message.set_newpassword (newPassword);
    Reply changed = [account = operatorInfo.operatorCode, newPassword, callback] (std::shared_ptr<MsgNode> answer, indicator result)
    {
        if (result == Ok && getErrorInfo (answer, ModifyPassword).success)
            TradeClient::getInstance().client->changeSavedLogin ([&] (std::string_view body)
            {
                LoginProto saved;
                saved.ParseFromArray (body.data(), int (body.size()));
                if (saved.tradeheadproto().operatorcode() == account)
                    saved.mutable_tradeheadproto()->set_operatorpassword (newPassword);
                return saved.SerializeAsString();
            });
        if (callback) callback (std::move (answer), result);
    };
    send (changePassId, message, changed);
}

void entrustOrder (const EntrustOrderInfo& order, Reply callback)
{
    auto message = makeAccountRequest<SendOrderProto> (order.operatorInfo);
    message.set_orderreffcode (order.orderReffCode);
    message.set_currencycode ("CNY");
    message.set_exchcode (order.exchCode);
    message.set_secucode (order.secuCode);
    message.set_secuacctcode (order.secuAcctCode);
    message.set_buysellflagcode (order.buySellFlagCode);
    message.set_bizsubtypecode (order.bizSubTypeCode);
    message.set_opencloseflagcode (order.openCloseFlagCode);
    message.set_hedgeflagcode (order.hedgeFlagCode);
    message.set_orderpricetypecode (order.orderPriceTypeCode);
    message.set_marketpricetypecode (order.marketPriceTypeCode);
    message.set_ordernetprice (order.orderNetPrice);
    message.set_orderqty (order.orderQty);
    send (entrustOrderId, message, callback, [order] (const std::shared_ptr<MsgNode>& body)
    {
        OrderresposeProto answer;
        return AnswerName { read (body, answer) && repeats (answer.orderreffcode(), order.orderReffCode)
                                && repeats (answer.fundacctcode(), order.operatorInfo.operatorCode),
                            ! answer.orderreffcode().empty() };
    });
}

void cancelOrder (const OperatorInfo& operatorInfo, const std::string& orderNo, const std::string& exchCode, Reply callback)
{
    auto message = makeRequest<CancelOrderProto> (operatorInfo);
    message.set_orderno (orderNo);
    message.set_exchcode (exchCode);
    send (cancelOrderId, message, callback, [orderNo, account = operatorInfo.operatorCode] (const std::shared_ptr<MsgNode>& body)
    {
        CancelresposeProto answer;
        return AnswerName { read (body, answer) && repeats (answer.origorderno(), orderNo) && repeats (answer.fundacctcode(), account),
                            ! answer.origorderno().empty() };
    });
}

void bankTransfer (const BankTransferReq& transfer, Reply callback)
{
    auto message = makeAccountRequest<BankTransferRequestProto> (transfer.operatorInfo);
    message.set_bankno (transfer.bankNo);
    message.set_transferdirection (transfer.transferDirection);
    message.set_bankpassword (transfer.bankPassword);
    message.set_occuramt (transfer.occurAmt);
    send (bankTransferId, message, callback, [transfer] (const std::shared_ptr<MsgNode>& body)
    {
        BankTransferResponseProto answer;
        const bool isOwn = read (body, answer) && repeats (answer.fundacctcode(), transfer.operatorInfo.operatorCode)
                        && repeats (answer.bankno(), transfer.bankNo)
                        && repeats (answer.transferdirection(), transfer.transferDirection)
                        && (answer.occuramt() == 0 || std::abs (answer.occuramt() - transfer.occurAmt) < 0.005);
        return AnswerName { isOwn, false };     // the next may be the same again: a bank password is soon mistyped
    });
}

void queryFund (const OperatorInfo& from, Reply callback)
{
    send (queryFundId, makeAccountRequest<FundQueryRequestProto> (from), callback);
}

void queryPosition (const OperatorInfo& from, Reply callback)
{
    send (queryPositionId, makeAccountRequest<PositionQueryRequestProto> (from), callback);
}

void querySecuAccount (const OperatorInfo& from, Reply callback)
{
    send (querySecuAccountId, makeAccountRequest<SecuAcctQueryRequestProto> (from), callback);
}

void queryMatch (const OperatorInfo& from, Reply callback)
{
    send (queryMatchId, makeAccountRequest<MatchQueryRequestProto> (from), callback);
}

void queryOrder (const OperatorInfo& from, Reply callback)
{
    send (queryOrderId, makeAccountRequest<OrderQueryRequestProto> (from), callback);
}

void queryBankAcct (const OperatorInfo& from, Reply callback)
{
    send (queryBankAcctId, makeAccountRequest<BankAccountRequestProto> (from), callback);
}

void queryHisTransRecord (const HisTransRecordReq& request, Reply callback)
{
    auto message = makeHistoryRequest<HisTransRecordRequestProto> (request);
    message.set_bankno (request.bankNo);
    send (queryHisTransRecordId, message, callback);
}

void queryBankTransLog (const OperatorInfo& from, const std::string& bankNo, Reply callback)
{
    auto message = makeAccountRequest<BankTransLogRequestProto> (from);
    message.set_bankno (bankNo);
    send (queryBankTransLogId, message, callback);
}

void queryHisOrder (const HisOrderReq& request, Reply callback)
{
    send (queryHisOrderId, makeTradeHistoryRequest<HisOrderRequestProto> (request), callback);
}

void queryHisMatch (const HisOrderReq& request, Reply callback)
{
    send (queryHisMatchId, makeTradeHistoryRequest<HisMatchRequestProto> (request), callback);
}

void queryHisTransFund (const HisTransFundReq& request, Reply callback)
{
    send (queryHisTransFundId, makeHistoryRequest<HisTransFundRequestProto> (request), callback);
}

void queryHisSecuFund (const HisTransFundReq& request, Reply callback)
{
    send (queryHisSecuFundId, makeHistoryRequest<HisFundSecuRequestProto> (request), callback);
}

void queryBranch (const OperatorInfo& from, const std::string& brokerVersionCode, Reply callback)
{
    auto message = makeRequest<BranchRequestProto> (from);
    message.set_brokerversioncode (brokerVersionCode);
    send (queryBranchId, message, callback);
}

}
