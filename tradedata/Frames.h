#pragma once

// Frames on the wire: 4 bytes message id and 4 bytes body length, both big-endian, then the body.

#include <cstddef>
#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

#include "qntd/records.h"

namespace qntd {

enum : std::uint32_t
{
    entrustOrderId = 0x01010100, cancelOrderId = 0x01020100, bankTransferId = 0x01030100,
    queryFundId = 0x02010100, queryPositionId = 0x02020100, querySecuAccountId = 0x02030100, queryMatchId = 0x02040100,
    queryOrderId = 0x02050100, queryBankAcctId = 0x02060100, queryHisTransRecordId = 0x02070100, queryBankTransLogId = 0x02080100,
    queryHisOrderId = 0x02090100, queryHisMatchId = 0x020A0100, queryHisTransFundId = 0x020B0100, queryBranchId = 0x020C0100,
    queryHisSecuFundId = 0x020D0100,
    loginId = 0x03010100, logoutId = 0x03020100, changePassId = 0x03030100, heartbeatId = 0x04040100
};

struct Message { std::uint32_t id; const char* name; bool again; };        // again: see mayGoOutAgain

inline constexpr Message messages[] {
    { entrustOrderId, "entrustOrder", false },
    { cancelOrderId, "cancelOrder", false },
    { bankTransferId, "bankTransfer", false },
    { queryFundId, "queryFund", true },
    { queryPositionId, "QueryPostion", true },
    { querySecuAccountId, "queryAcct", true },
    { queryMatchId, "queryMatch", true },
    { queryOrderId, "entrustQueryOrder", true },
    { queryBankAcctId, "QueryBankAcct", true },
    { queryHisTransRecordId, "QueryHisTransfer", true },
    { queryBankTransLogId, "QueryTransLog", true },
    { queryHisOrderId, "QueryHisOrder", true },
    { queryHisMatchId, "QueryHisMatch", true },
    { queryHisTransFundId, "QueryHisFund", true },
    { queryBranchId, "QueryBranch", true },
    { queryHisSecuFundId, "QueryHisSecu", true },
    { loginId, "login", false },
    { logoutId, "Logout", false },
    { changePassId, "ChangePass", false },
    { heartbeatId, "HeartBeat", true },
};

// What can be asked of the broker. An id without a row above does not compile: nobody would say whether it may go out again.
struct RequestId
{
    consteval RequestId (std::uint32_t id) : value (id)
    {
        bool hasRow = false;
        for (const auto& message : messages) hasRow = hasRow || message.id == id;
        if (! hasRow) throw "no row";
    }
    const std::uint32_t value;
};

constexpr std::size_t headSize = 8;

std::string messageIdName (std::uint32_t id);           // "Unknown" outside the protocol
bool isKnownId (std::uint32_t id);
bool mayGoOutAgain (std::uint32_t id);                  // false: orders, payments, and what a user waits for: login, sign-out

std::string makeFrame (std::uint32_t id, std::string_view body);

// Takes the stream apart. Memory grows with what has arrived, not with what a head promises.
class FrameReader
{
public:
    enum Result { more, whole, outOfStep };

    // Takes from `bytes` up to the end of one frame. whole: id, length and body are set, the body null for length 0.
    // outOfStep: `length` cannot be; nothing behind it can be trusted.
    Result read (std::string_view& bytes);

    std::uint32_t id = 0;
    std::int32_t length = 0;
    std::shared_ptr<MsgNode> body;

private:
    std::string pending;
    bool hasHead = false;
};

}
