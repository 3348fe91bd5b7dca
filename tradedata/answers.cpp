#include <algorithm>
#include <cmath>
#include <limits>

#include <google/protobuf/io/coded_stream.h>
#include <google/protobuf/wire_format_lite.h>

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
#include "qntd/Log.h"
#include "qntd/qntd.h"
#include "sys/Text.h"

#pragma GCC diagnostic ignored "-Wmissing-field-initializers"     // orders and matches each fill their part of one record

namespace qntd {
namespace {

constexpr int mostRows = 300000;                        // far above the longest history

// An empty row takes two bytes on the wire and a thousand in memory.
bool isTooLong (const MsgNode& message)
{
    google::protobuf::io::CodedInputStream in (reinterpret_cast<const std::uint8_t*> (message.data.get()), message.length);
    int rows = 0;
    for (auto tag = in.ReadTag(); tag != 0 && rows <= mostRows; tag = in.ReadTag(), ++rows)
        if (! google::protobuf::internal::WireFormatLite::SkipField (&in, tag)) break;
    return rows > mostRows;
}

// The outcome of an answer that breaks off: only a code that came whole counts.
std::string wholeErrorCode (const MsgNode& message)
{
    google::protobuf::io::CodedInputStream in (reinterpret_cast<const std::uint8_t*> (message.data.get()), message.length);
    constexpr std::uint32_t firstText = 1 << 3 | 2;
    std::uint32_t size = 0;
    std::string code;
    if (in.ReadTag() != firstText || ! in.ReadVarint32 (&size)) return {};
    in.PushLimit (int (std::min (size, std::uint32_t (message.length))));
    if (in.ReadTag() != firstText || ! in.ReadVarint32 (&size) || ! in.ReadString (&code, int (std::min (size, 1u << 20)))) return {};
    return code;
}

// Enciphered passwords, as a broker may repeat them in a refusal: Base64 of whole blocks of 16 bytes.
void hidePasswords (std::string& text)
{
    constexpr auto letters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
    constexpr std::size_t oneBlock = 22;
    for (auto end = text.find ('='); end != text.npos; end = text.find ('=', end + 1))
    {
        const auto begin = std::string_view (text).substr (0, end).find_last_not_of (letters) + 1;
        if (end - begin < oneBlock) continue;
        text.replace (begin, text.find_first_not_of ('=', end) - begin, "***");
        end = begin;
    }
}

// Brokers cut texts off within a character, or write GBK. Whatever they write is shown and logged.
void cleanTexts (google::protobuf::Message& message)
{
    using Field = google::protobuf::FieldDescriptor;
    const auto& reflection = *message.GetReflection();
    std::vector<const Field*> fields;
    reflection.ListFields (message, &fields);
    for (const auto* field : fields)
    {
        if (field->is_repeated())
            for (auto& row : *reflection.MutableRepeatedPtrField<google::protobuf::Message> (&message, field)) cleanTexts (row);
        else if (field->cpp_type() == Field::CPPTYPE_MESSAGE)
            cleanTexts (*reflection.MutableMessage (&message, field));
        else if (field->cpp_type() == Field::CPPTYPE_STRING)
        {
            std::string unused;
            const auto& text = reflection.GetStringReference (message, field, &unused);
            auto clean = sys::toUtf8 (text);
            hidePasswords (clean);
            reflection.SetString (&message, field, std::move (clean));
        }
    }
}

// What could be read of the body stays in `to`; false when it could not be read to its end. The decoder may then have
// taken bytes from behind the end for the last text.
template <class Response>
bool parseResponse (const std::shared_ptr<MsgNode>& message, Response& to)
{
    if (message == nullptr)
    {
        log().error ("parseResponse err");
        return false;
    }
    const bool isWhole = ! isTooLong (*message) && to.ParseFromArray (message->data.get(), message->length);
    if (! isWhole)
    {
        to.mutable_respbaseproto()->Clear();
        to.mutable_respbaseproto()->set_errorcode (wholeErrorCode (*message));
    }
    cleanTexts (to);
    return isWhole;
}

std::int32_t wholeNumber (double value)
{
    using Limits = std::numeric_limits<std::int32_t>;
    if (std::isnan (value)) return 0;
    return std::int32_t (std::clamp (value, double (Limits::min()), double (Limits::max())));
}

FundInfo record (const FundQueryResposeProto::FundDetail& from)
{
    return { .fundAcctCode = from.fundacctcode(), .cashBalanceAmt = from.cashbalanceamt(),
             .cashAvailableAmt = from.cashavailableamt(), .cashAvailableFrzAmt = from.cashavailablefrzamt(),
             .preferredCapitalAmt = from.preferredcapitalamt(), .grossAssetAmt = from.grossassetamt(),
             .marketValue = from.marketvalue() };
}

PositionInfo record (const PositionQueryResposeProto::PositionDetail& from)
{
    return { .fundAcctCode = from.fundacctcode(), .secuAcctCode = from.secuacctcode(), .exchCode = from.exchcode(),
             .secuCode = from.secucode(), .posiBalanceQty = double (from.posibalanceqty()),
             .posiQty = double (from.posiqty()), .posiAvailableQty = double (from.posiavailableqty()),
             .posiAvailableFrzQty = double (from.posiavailablefrzqty()), .investCostAmt = from.investcostamt(),
             .investCostPrice = from.investcostprice(), .qtyUnitFactorValue = from.qtyunitfactorvalue(),
             .profitAmt = from.profitamt(), .profitRatio = from.profitratio() };
}

AccountInfo record (const SecuAcctQueryResposeProto::FundAccountDetail& from)
{
    return { .fundAcctCode = from.fundacctcode(), .exchCode = from.exchcode(), .secuAcctCode = from.secuacctcode(),
             .secuAcctName = from.secuacctname(), .masterSecuAcctFlagCode = from.mastersecuacctflagcode() };
}

OrderInfo record (const OrderQueryResponseProto::OrderQueryDetail& from)
{
    return { .orderDate = from.orderdate(), .orderTime = from.ordertime(), .orderType = from.ordertype(),
             .fundAcctCode = from.fundacctcode(), .currencyCode = from.currencycode(), .orderNO = from.orderno(),
             .orderReffCode = from.orderreffcode(), .exchCode = from.exchcode(), .secuAcctCode = from.secuacctcode(),
             .secuCode = from.secucode(), .secuBizTypeCode = from.secubiztypecode(),
             .buySellFlagCode = from.buysellflagcode(), .bizSubTypeCode = from.bizsubtypecode(),
             .openCloseFlagCode = from.opencloseflagcode(), .hedgeFlagCode = from.hedgeflagcode(),
             .coveredFlagCode = from.coveredflagcode(), .orderWithdrawFlagCode = from.orderwithdrawflagcode(),
             .orderStatusCode = from.orderstatuscode(), .orderPriceTypeCode = from.orderpricetypecode(),
             .marketPriceTypeCode = from.marketpricetypecode(), .orderNetPrice = from.ordernetprice(),
             .orderQty = from.orderqty(), .matchQty = from.matchqty(), .matchNetPrice = from.matchnetprice(),
             .withdrawQty = from.withdrawqty(), .withdrawTime = from.withdrawtime(),
             .brokerErrorCode = std::to_string (from.brokererrorcode()), .brokerErrorMsg = from.brokererrormsg(),
             .brokerConfirmTime = from.brokerconfirmtime(), .brokerOrderId = from.brokerorderid(),
             .brokerOriginOrderId = from.brokeroriginorderid(), .operateRemarkText = from.operateremarktext() };
}

OrderInfo record (const MatchQueryResponseProto::MatchDetail& from)
{
    return { .orderDate = from.matchdate(), .orderTime = from.matchtime(), .fundAcctCode = from.fundacctcode(),
             .currencyCode = from.currencycode(), .orderNO = from.orderno(), .orderReffCode = from.orderreffcode(),
             .exchCode = from.exchcode(), .secuAcctCode = from.secuacctcode(), .secuCode = from.secucode(),
             .secuBizTypeCode = from.secubiztypecode(), .buySellFlagCode = from.buysellflagcode(),
             .bizSubTypeCode = from.bizsubtypecode(), .openCloseFlagCode = from.opencloseflagcode(),
             .matchId = from.matchid(), .matchQty = from.matchqty(), .matchNetPrice = from.matchnetprice(),
             .withdrawQty = from.withdrawqty(), .brokerOrderId = from.brokerorderid(),
             .brokerOriginOrderId = from.brokeroriginorderid() };
}

BankAcctInfo record (const BankAccountResponseProto::BankAccountDetail& from)
{
    return { .fundAcctCode = from.fundacctcode(), .openDate = from.opendate(), .bankNo = from.bankno(),
             .bankName = from.bankname(), .bankAcct = from.bankacct(), .bankAcctStatus = from.bankacctstatus() };
}

HisTransRecordInfo record (const HisTransRecordResponseProto::HisTransRecordDetail& from)
{
    return { .fundAcctCode = from.fundacctcode(), .tradeDate = from.tradedate(), .currDate = from.currdate(),
             .orderTime = from.ordertime(), .bankNo = from.bankno(), .bankName = from.bankname(),
             .orderNo = from.orderno(), .transType = from.transtype(), .sourceFlag = from.sourceflag(),
             .occurAmt = from.occuramt(), .bktransStatus = from.bktransstatus(),
             .bankErrorCode = std::int32_t (from.bankerrorcode()), .bankErrorMsg = from.bankerrormsg(),
             .orderOccasion = from.orderoccasion() };
}

BankTransLogInfo record (const BankTransLogResponseProto::BankTransLogDetail& from)
{
    return { .fundAcctCode = from.fundacctcode(), .orderDate = from.orderdate(), .orderTime = from.ordertime(),
             .bankNo = from.bankno(), .bankName = from.bankname(), .transName = from.transname(),
             .orderNo = from.orderno(), .sourceFlag = from.sourceflag(), .occurAmt = from.occuramt(),
             .bktransStatus = from.bktransstatus(), .bankErrorCode = std::int32_t (from.bankerrorcode()),
             .cancelInfo = from.cancelinfo(), .bankErrorMsg = from.bankerrormsg(), .remark = from.remark(),
             .orderOccasion = from.orderoccasion(), .cashBalanceAmt = from.cashbalanceamt() };
}

HisTransFundInfo record (const HisTransFundResponseProto::HisTransFundDetail& from)
{
    return { .fundAcctCode = from.fundacctcode(), .tradeDate = from.tradedate(), .currDate = from.currdate(),
             .serialNo = std::int32_t (from.serialno()), .businessFlag = from.businessflag(),
             .businessName = from.businessname(), .occurAmt = from.occuramt(), .remark = from.remark() };
}

HisOrderInfo record (const HisOrderResponseProto::HisOrderDetail& from)
{
    return { .fundAcctCode = from.fundacctcode(), .currencyCode = from.currencycode(), .orderType = from.ordertype(),
             .orderNo = from.orderno(), .orderReffCode = from.orderreffcode(), .exchCode = from.exchcode(),
             .secuAcctCode = from.secuacctcode(), .secuCode = from.secucode(),
             .secuBizTypeCode = from.secubiztypecode(), .buySellFlagCode = from.buysellflagcode(),
             .bizSubTypeCode = from.bizsubtypecode(), .openCloseFlagCode = from.opencloseflagcode(),
             .orderNetPrice = from.ordernetprice(), .orderQty = from.orderqty(), .matchQty = from.matchqty(),
             .matchNetPrice = from.matchnetprice(), .withdrawQty = wholeNumber (from.withdrawqty()),
             .orderDate = from.orderdate(), .orderTime = from.ordertime(),
             .orderPriceTypeCode = from.orderpricetypecode(), .marketPriceTypeCode = from.marketpricetypecode(),
             .brokerOrderId = from.brokerorderid(), .brokerOriginOrderId = from.brokeroriginorderid(),
             .secuName = from.secuname(), .orderStatus = from.orderstatus(), .cancelInfo = from.cancelinfo() };
}

HisMatchInfo record (const HisMatchResponseProto::HisMatchDetail& from)
{
    return { .fundAcctCode = from.fundacctcode(), .currencyCode = from.currencycode(), .orderNo = from.orderno(),
             .exchCode = from.exchcode(), .secuAcctCode = from.secuacctcode(), .secuCode = from.secucode(),
             .buySellFlagCode = from.buysellflagcode(), .secuBizTypeCode = from.secubiztypecode(),
             .bizSubTypeCode = from.bizsubtypecode(), .openCloseFlagCode = from.opencloseflagcode(),
             .orderDate = from.orderdate(), .matchDate = from.matchdate(), .matchTime = from.matchtime(),
             .matchQty = wholeNumber (from.matchqty()), .matchNetPrice = from.matchnetprice(),
             .matchAmt = from.matchamt(), .matchNo = from.matchno(), .occurAmt = from.occuramt(),
             .fare0 = from.fare0(), .fare1 = from.fare1(), .fare2 = from.fare2(),
             .standardfare = from.standardfare(), .brokerOrderId = from.brokerorderid(),
             .brokerOriginOrderId = from.brokeroriginorderid() };
}

BranchInfo record (const BranchResponseProto::BranchDetail& from)
{
    return { .branchCode = from.branchcode(), .branchName = from.branchname() };
}

HisSecuFundInfo record (const HisFundSecuResponseProto::HisFundSecuDetail& from)
{
    return { .fundAcctCode = from.fundacctcode(), .tradeDate = from.tradedate(),
             .serialNo = std::int32_t (from.serialno()), .exchCode = from.exchcode(),
             .secuAcctCode = from.secuacctcode(), .secuCode = from.secucode(), .secuName = from.secuname(),
             .businessFlag = from.businessflag(), .businessName = from.businessname(), .occurAmt = from.occuramt(),
             .matchQty = std::int32_t (from.matchqty()), .matchNetPrice = from.matchnetprice(),
             .matchAmt = from.matchamt(), .matchNo = from.matchno(), .fare0 = from.fare0(), .fare1 = from.fare1(),
             .fare2 = from.fare2(), .standardfare = from.standardfare(), .remark = from.remark() };
}

template <class Response, class Detail>
auto records (const std::shared_ptr<MsgNode>& message,
              const google::protobuf::RepeatedPtrField<Detail>& (Response::*list)() const)
{
    std::vector<decltype (record (std::declval<const Detail&>()))> result;
    if (message == nullptr) return result;

    Response response;
    parseResponse (message, response);
    result.reserve (std::size_t ((response.*list)().size()));
    for (const Detail& detail : (response.*list)())
        result.push_back (record (detail));
    return result;
}

const std::string& numberOf (const OrderresposeProto& answer)     { return answer.orderno(); }
const std::string& numberOf (const CancelresposeProto& answer)    { return answer.orderno(); }

// A broken answer still tells what was read of it, but it is neither an acceptance nor a refusal.
template <class Response>
void readOutcome (const std::shared_ptr<MsgNode>& message, Response& from, BaseResp& to)
{
    const bool complete = parseResponse (message, from);
    to.errorCode = from.respbaseproto().errorcode();
    to.errorMsg = from.respbaseproto().errormsg();
    to.success = to.errorCode == "0";
    to.unknown = ! complete || to.errorCode.empty();
    // without a word of the broker, a number says that he has it
    if constexpr (requires { from.brokererrorcode(); })
        to.unknown = to.unknown || (to.success && from.brokererrorcode().empty() && ! isNumber (numberOf (from)));
}

template <class Response>
ErrorInfo outcomeOf (const std::shared_ptr<MsgNode>& message)
{
    Response response;
    const bool complete = parseResponse (message, response);
    const auto& base = response.respbaseproto();
    return { complete && base.errorcode() == "0", base.errorcode(), base.errormsg(), {}, {} };
}

}

ErrorInfo getErrorInfo (std::shared_ptr<MsgNode> message, ErrorSourceType type)
{
    switch (type)
    {
        case Fund:           return outcomeOf<FundQueryResposeProto> (message);
        case Position:       return outcomeOf<PositionQueryResposeProto> (message);
        case SecuAccount:    return outcomeOf<SecuAcctQueryResposeProto> (message);
        case Order:          return outcomeOf<OrderQueryResponseProto> (message);
        case Match:          return outcomeOf<MatchQueryResponseProto> (message);
        case Login:          return outcomeOf<LoginresposeProto> (message);
        case Logout:         return outcomeOf<LogoutresposeProto> (message);
        case ModifyPassword: return outcomeOf<ModifyPasswordresposeProto> (message);
        case BankAccount:    return outcomeOf<BankAccountResponseProto> (message);
        case HisTransRecord: return outcomeOf<HisTransRecordResponseProto> (message);
        case BankTransLog:   return outcomeOf<BankTransLogResponseProto> (message);
        case HisTransFund:   return outcomeOf<HisTransFundResponseProto> (message);
        case HisOrder:       return outcomeOf<HisOrderResponseProto> (message);
        case HisMatch:       return outcomeOf<HisMatchResponseProto> (message);
        case Branch:         return outcomeOf<BranchResponseProto> (message);
        case HisSecuFund:    return outcomeOf<HisFundSecuResponseProto> (message);
    }
    return {};
}

EntrustOrderResp toEntrustOrder (std::shared_ptr<MsgNode> message)
{
    EntrustOrderResp result;
    if (message == nullptr) return result;

    OrderresposeProto from;
    readOutcome (message, from, result);
    result.fundAcctCode = from.fundacctcode();
    result.tradeDate = from.tradedate();
    result.orderNO = from.orderno();
    result.confirmTime = from.confirmtime();
    result.brokerOrderID = from.brokerorderid();
    result.brokerOriginOrderID = from.brokeroriginorderid();
    result.orderReffCode = from.orderreffcode();
    result.brokerErrorCode = from.brokererrorcode();
    result.brokerErrorMsg = from.brokererrormsg();
    return result;
}

CancelOrderResp toCancelOrder (std::shared_ptr<MsgNode> message)
{
    CancelOrderResp result;
    if (message == nullptr) return result;

    CancelresposeProto from;
    readOutcome (message, from, result);
    result.fundAcctCode = from.fundacctcode();
    result.tradeDate = from.tradedate();
    result.orderNo = from.orderno();
    result.origOrderNo = from.origorderno();
    result.brokerOrderId = from.brokerorderid();
    result.brokerOriginOrderId = from.brokeroriginorderid();
    result.brokerErrorCode = from.brokererrorcode();
    result.brokerErrorMsg = from.brokererrormsg();
    return result;
}

BankTransferResp toBankTransfer (std::shared_ptr<MsgNode> message)
{
    BankTransferResp result;
    if (message == nullptr) return result;

    BankTransferResponseProto from;
    readOutcome (message, from, result);
    result.fundAcctCode = from.fundacctcode();
    result.bankNo = from.bankno();
    result.transferDirection = from.transferdirection();
    result.occurAmt = from.occuramt();
    result.orderNo = from.orderno();
    result.orderOccasion = from.orderoccasion();
    return result;
}

std::vector<FundInfo> toFundInfo (std::shared_ptr<MsgNode> message)
{
    return records (message, &FundQueryResposeProto::funddetails);
}

std::vector<PositionInfo> toPositionInfo (std::shared_ptr<MsgNode> message)
{
    return records (message, &PositionQueryResposeProto::positiondetails);
}

std::vector<AccountInfo> toAccountInfo (std::shared_ptr<MsgNode> message)
{
    return records (message, &SecuAcctQueryResposeProto::fundaccountdetails);
}

std::vector<OrderInfo> toOrderInfo (std::shared_ptr<MsgNode> message)
{
    return records (message, &OrderQueryResponseProto::orderquerydetail);
}

std::vector<OrderInfo> toMatch (std::shared_ptr<MsgNode> message)
{
    return records (message, &MatchQueryResponseProto::matchdetails);
}

std::vector<BankAcctInfo> toBankAcctInfo (std::shared_ptr<MsgNode> message)
{
    return records (message, &BankAccountResponseProto::bankaccountdetails);
}

std::vector<HisTransRecordInfo> toHisTransRecordInfo (std::shared_ptr<MsgNode> message)
{
    return records (message, &HisTransRecordResponseProto::histransrecorddetails);
}

std::vector<BankTransLogInfo> toBankTransLogInfo (std::shared_ptr<MsgNode> message)
{
    return records (message, &BankTransLogResponseProto::banktranslogdetails);
}

std::vector<HisTransFundInfo> toHisTransFundInfo (std::shared_ptr<MsgNode> message)
{
    return records (message, &HisTransFundResponseProto::histransfunddetails);
}

std::vector<HisOrderInfo> toHisOrderInfo (std::shared_ptr<MsgNode> message)
{
    return records (message, &HisOrderResponseProto::hisorderdetail);
}

std::vector<HisMatchInfo> toHisMatchInfo (std::shared_ptr<MsgNode> message)
{
    return records (message, &HisMatchResponseProto::hismatchdetail);
}

std::vector<BranchInfo> toBranchInfo (std::shared_ptr<MsgNode> message)
{
    return records (message, &BranchResponseProto::branchdetails);
}

std::vector<HisSecuFundInfo> toHisSecuFundInfo (std::shared_ptr<MsgNode> message)
{
    return records (message, &HisFundSecuResponseProto::hisfundsecudetails);
}

}
