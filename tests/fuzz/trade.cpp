// What the trade server sends, as frames in any pieces and as the body of any answer. Started by ./run beside this file.

#include <cstdlib>
#include <vector>

#include "qntd/Frames.h"
#include "qntd/qntd.h"

using namespace qntd;

namespace {

struct Frame
{
    std::uint32_t id;
    std::string body;
    bool operator== (const Frame&) const = default;
};

std::vector<Frame> takeApart (std::string_view stream, std::size_t pieceSize)
{
    std::vector<Frame> frames;
    FrameReader reader;
    for (; ! stream.empty(); stream.remove_prefix (std::min (pieceSize, stream.size())))
        for (auto piece = stream.substr (0, pieceSize); ! piece.empty();)
        {
            const auto before = piece.size();
            const auto result = reader.read (piece);
            if (result == FrameReader::outOfStep) return frames;
            if (result == FrameReader::whole)
                frames.push_back ({ reader.id, reader.body == nullptr ? "" : std::string (reader.body->data.get(), std::size_t (reader.body->length)) });
            if (piece.size() == before) std::abort();                       // it must move on
        }
    return frames;
}

void readAsEveryAnswer (const std::string& bytes)
{
    const auto body = std::make_shared<MsgNode> (int (bytes.size()));
    std::copy (bytes.begin(), bytes.end(), body->data.get());
    for (int type = -1; type <= 16; ++type) getErrorInfo (body, ErrorSourceType (type));

    // A broken answer never reads as an order that was accepted.
    const auto order = toEntrustOrder (body);
    if (order.success && ! order.unknown && ! getErrorInfo (body, Order).success && order.brokerErrorCode == "0" && order.errorCode != "0") std::abort();
    toCancelOrder (body);
    toBankTransfer (body);
    toFundInfo (body);
    toPositionInfo (body);
    toAccountInfo (body);
    toOrderInfo (body);
    toMatch (body);
    toBankAcctInfo (body);
    toHisTransRecordInfo (body);
    toBankTransLogInfo (body);
    toHisTransFundInfo (body);
    toHisOrderInfo (body);
    toHisMatchInfo (body);
    toBranchInfo (body);
    toHisSecuFundInfo (body);
}

}

extern "C" int LLVMFuzzerTestOneInput (const std::uint8_t* data, std::size_t size)
{
    const std::string_view stream (reinterpret_cast<const char*> (data), size);
    const auto frames = takeApart (stream, size + 1);
    if (frames != takeApart (stream, 1) || frames != takeApart (stream, 7)) std::abort();
    for (const auto& frame : frames) readAsEveryAnswer (frame.body);
    readAsEveryAnswer (std::string (stream));
    return 0;
}
