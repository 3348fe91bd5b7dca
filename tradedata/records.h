#pragma once

// What is sent to and answered by the trade server, as plain records. Texts are UTF-8, whatever the server writes.

#include <cstdint>
#include <memory>
#include <string>

// The body of one answer, never changed once handed out. Read by the converters below on any thread.
struct MsgNode
{
    explicit MsgNode (int size = 8) : length (size), data (new char[std::size_t (size) + 1]) { data[std::size_t (size)] = 0; }

    const int length;
    const std::unique_ptr<char[]> data;                 // one 0 behind the last byte
};

// Who asks, and from where: the head of every request. The code is also the fund account of the request.
struct OperatorInfo
{
    std::string operatorCode, operatorPassword, operateStationText;
    std::string operateWayTypeCode = "PC";
    std::string brokerAcctType, requestId;
};

namespace qntd {

// Of an order, a transfer or an error: zeros and blanks stand for none.
inline bool isNumber (const std::string& text)          { return text.find_first_not_of ("0 ") != text.npos; }

enum indicator : int
{
    Ok = 1,             // an answer is there
    Failed = 2,         // written, but no usable answer: the server may have carried it out
    NotConnected = 4    // surely not written
};

struct EntrustOrderInfo
{
    OperatorInfo operatorInfo;
    std::string orderReffCode;
    std::string currencyCode;                           // not sent: always "CNY"
    std::string exchCode, secuCode, secuAcctCode;       // "SSE" or "SZSE"; "600000"
    std::string buySellFlagCode, bizSubTypeCode;
    std::string openCloseFlagCode;                      // "1" buy, "A" sell
    std::string hedgeFlagCode;
    std::string orderPriceTypeCode, marketPriceTypeCode;    // "0" and empty: limit; "1" and "MTK", "MTL", "FOK", "CPM", "SMO", "FAK"
    double orderNetPrice = 0, orderQty = 0;
};

struct BankTransferReq
{
    OperatorInfo operatorInfo;
    std::string bankNo;
    std::string transferDirection;                      // "1" from the bank, "2" to the bank
    std::string bankPassword;                           // enciphered; empty for direction "2"
    double occurAmt = 0;                                // yuan
};

struct HisOrderReq         { OperatorInfo operatorInfo; std::string startDate, endDate, exchCode, secuAcctCode, secuCode; };  // "20240131"
struct HisTransFundReq     { OperatorInfo operatorInfo; std::string startDate, endDate; };
struct HisTransRecordReq   { OperatorInfo operatorInfo; std::string startDate, endDate, bankNo; };

enum ErrorSourceType : int
{
    Fund, Position, SecuAccount, Order, Match, Login, Logout, ModifyPassword, BankAccount, HisTransRecord, BankTransLog,
    HisTransFund, HisOrder, HisMatch, Branch, HisSecuFund
};

}

// How the server answered a query, a login, a logout or a change of password.
struct ErrorInfo
{
    bool success = false;                               // errorCode is "0", and the answer could be read to its end
    std::string errorCode, errorMsg, reserved1, reserved2;
};

struct BaseResp
{
    bool success = false;                               // errorCode is "0"
    std::string errorCode, errorMsg, reserved;
    bool unknown = false;                               // written, but no answer that can be read: neither done nor refused
};

struct EntrustOrderResp : BaseResp
{
    std::string fundAcctCode, tradeDate, orderNO, confirmTime, brokerOrderID, brokerOriginOrderID, orderReffCode,
                brokerErrorCode, brokerErrorMsg;
};

struct CancelOrderResp : BaseResp
{
    std::string fundAcctCode, tradeDate, orderNo, origOrderNo, brokerOrderId, brokerOriginOrderId, brokerErrorCode,
                brokerErrorMsg;
};

struct BankTransferResp : BaseResp
{
    std::string fundAcctCode, bankNo, transferDirection;
    double occurAmt = 0;
    std::string orderNo, orderOccasion;
};

struct FundInfo
{
    std::string fundAcctCode;
    double cashBalanceAmt = 0, cashAvailableAmt = 0, cashAvailableFrzAmt = 0, preferredCapitalAmt = 0, grossAssetAmt = 0,
           marketValue = 0;
};

struct PositionInfo
{
    std::string fundAcctCode, secuAcctCode, exchCode, secuCode;
    double posiBalanceQty = 0, posiQty = 0, posiAvailableQty = 0, posiAvailableFrzQty = 0;      // shares
    double investCostAmt = 0, investCostPrice = 0;
    std::int32_t qtyUnitFactorValue = 0;
    double profitAmt = 0, profitRatio = 0;
};

struct AccountInfo { std::string fundAcctCode, exchCode, secuAcctCode, secuAcctName, masterSecuAcctFlagCode; };

// One of today's orders, or one of today's matches: then the date and time of the match, and no type, status and price.
struct OrderInfo
{
    std::string orderDate, orderTime;
    std::string orderType;                              // "2" a cancel entry
    std::string fundAcctCode, currencyCode, orderNO, orderReffCode, exchCode, secuAcctCode, secuCode, secuBizTypeCode,
                buySellFlagCode, bizSubTypeCode;
    std::string openCloseFlagCode;                      // "1" buy, else sell
    std::string hedgeFlagCode, coveredFlagCode, orderWithdrawFlagCode;
    std::string orderStatusCode;                        // "0" to "9"; "2" reported, "7" partly matched
    std::string orderPriceTypeCode, marketPriceTypeCode;
    double orderNetPrice = 0, orderQty = 0;
    std::string matchId;
    double matchQty = 0, matchNetPrice = 0, withdrawQty = 0;
    std::string withdrawTime, brokerErrorCode, brokerErrorMsg, brokerConfirmTime, brokerOrderId, brokerOriginOrderId,
                operateRemarkText;
};

struct BankAcctInfo { std::string fundAcctCode, openDate, bankNo, bankName, bankAcct, bankAcctStatus; };

struct BankTransLogInfo
{
    std::string fundAcctCode, orderDate, orderTime, bankNo, bankName, transName, orderNo, sourceFlag;
    double occurAmt = 0;
    std::string bktransStatus;
    std::int32_t bankErrorCode = 0;
    std::string cancelInfo, bankErrorMsg, remark, orderOccasion;
    double cashBalanceAmt = 0;
};

struct HisTransRecordInfo
{
    std::string fundAcctCode, tradeDate, currDate, orderTime, bankNo, bankName, orderNo, transType, sourceFlag;
    double occurAmt = 0;
    std::string bktransStatus;
    std::int32_t bankErrorCode = 0;
    std::string bankErrorMsg, orderOccasion;
};

struct HisTransFundInfo
{
    std::string fundAcctCode, tradeDate, currDate;
    std::int32_t serialNo = 0, businessFlag = 0;
    std::string businessName;
    double occurAmt = 0;
    std::string remark;
};

struct HisOrderInfo
{
    std::string fundAcctCode, currencyCode, orderType, orderNo, orderReffCode, exchCode, secuAcctCode, secuCode,
                secuBizTypeCode, buySellFlagCode, bizSubTypeCode, openCloseFlagCode;
    double orderNetPrice = 0, orderQty = 0, matchQty = 0, matchNetPrice = 0;
    std::int32_t withdrawQty = 0;
    std::string orderDate, orderTime, orderPriceTypeCode, marketPriceTypeCode, brokerOrderId, brokerOriginOrderId, secuName,
                orderStatus, cancelInfo;
};

struct HisMatchInfo
{
    std::string fundAcctCode, currencyCode, orderNo, exchCode, secuAcctCode, secuCode, buySellFlagCode, secuBizTypeCode,
                bizSubTypeCode, openCloseFlagCode, orderDate, matchDate, matchTime;
    std::int32_t matchQty = 0;
    double matchNetPrice = 0, matchAmt = 0;
    std::string matchNo;
    double occurAmt = 0, fare0 = 0, fare1 = 0, fare2 = 0, standardfare = 0;
    std::string brokerOrderId, brokerOriginOrderId;
};

struct BranchInfo { std::string branchCode, branchName; };

struct HisSecuFundInfo
{
    std::string fundAcctCode, tradeDate;
    std::int32_t serialNo = 0;
    std::string exchCode, secuAcctCode, secuCode, secuName;
    std::int32_t businessFlag = 0;
    std::string businessName;
    double occurAmt = 0;
    std::int32_t matchQty = 0;
    double matchNetPrice = 0, matchAmt = 0;
    std::string matchNo;
    double fare0 = 0, fare1 = 0, fare2 = 0, standardfare = 0;
    std::string remark;
};
