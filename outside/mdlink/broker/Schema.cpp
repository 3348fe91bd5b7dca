/*
 * Turns request bodies into maps of text and answers into bytes, in the wire format of Protocol
 * Buffers but without its library. A table gives the names and types of the fields for each
 * message id, and a field's place in its list decides its number on the wire. Decoding goes from
 * number to name and encoding from name to number, so both follow the table alone. A caller looks
 * up the message by id, decodes the body with it and passes the same message on to encode the
 * answer.
 */
#include "mdlink/broker/Schema.h"

#include <algorithm>
#include <cstdio>
#include <cstring>

namespace mdlink::services::broker {
namespace {

// "orgid s, sysStatus i"
std::vector<Field> fields (std::string_view text)
{
    // The parser relies on one form: a name, one space and one type letter, with a comma and a
    // space between entries.
    std::vector<Field> result;
    while (! text.empty())
    {
        const auto end = std::min (text.find (", "), text.size());
        // In the example above, end is 7 at first: the name is the five characters before the
        // space, and the type is the character at 6. Nine characters are then dropped, which
        // leaves "sysStatus i".
        result.push_back ({ std::string (text.substr (0, end - 2)), text[end - 1] });
        // For the last entry end is already the size of the text, so the limit keeps remove_prefix
        // inside it and the loop ends.
        text.remove_prefix (std::min (end + 2, text.size()));
    }
    return result;
}

// Request lists that several messages share. A change to one of them changes the wire numbers or
// names of every message that uses it.
constexpr auto account = "fundAcctCode s";
constexpr auto days = "fundAcctCode s, startDate s, endDate s";
constexpr auto tradeDays = "fundAcctCode s, startDate s, endDate s, exchCode s, secuAcctCode s, secuCode s";

// Each entry holds the id, the request, the answer, the name of the list and its row, in that
// order. Since the place of a field gives its number, a field put in the middle renumbers those
// behind it. Names are matched exactly, and the spelling differs between messages: orderNO in one,
// orderNo in another.
const std::vector<Message>& messages()
{
    // Built on the first call and constant from then on, so the pointers that findMessage hands
    // out stay valid.
    static const std::vector<Message> all {
        { 0x03010100, fields ("orgid s, brokerVersionCode s, appVersion s"),
          fields ("branchCode s, tradeDate s, sysStatus i"), {}, {} },
        { 0x03020100, {}, {}, {}, {} },
        { 0x03030100, fields ("fundAcctCode s, oldPassword s, newPassword s, operateRemarkText s"), {}, {}, {} },
        { 0x01010100, fields ("orderReffCode s, fundAcctCode s, currencyCode s, exchCode s, secuCode s, secuAcctCode s, "
                              "buySellFlagCode s, bizSubTypeCode s, openCloseFlagCode s, hedgeFlagCode s, orderPriceTypeCode s, "
                              "marketPriceTypeCode s, orderNetPrice d, orderQty d, operateRemarkText s"),
          fields ("fundAcctCode s, tradeDate s, orderNO s, confirmTime s, brokerOrderID s, brokerOriginOrderID s, "
                  "orderReffCode s, brokerErrorCode s, brokerErrorMsg s"), {}, {} },
        { 0x01020100, fields ("orderNo s, operateRemarkText s, exchCode s, ext s"),
          fields ("fundAcctCode s, tradeDate s, orderNo s, origOrderNo s, brokerOrderId s, brokerOriginOrderId s, "
                  "brokerErrorCode s, brokerErrorMsg s"), {}, {} },
        { 0x01030100, fields ("fundAcctCode s, bankNo s, transferDirection s, bankPassword s, occurAmt d"),
          fields ("fundAcctCode s, bankNo s, transferDirection s, occurAmt d, orderNo s, orderOccasion s"), {}, {} },
        { 0x02010100, fields (account), {}, "fundDetails",
          fields ("fundAcctCode s, cashBalanceAmt d, cashAvailableAmt d, cashAvailableFrzAmt d, preferredCapitalAmt d, "
                  "grossAssetAmt d, marketValue d") },
        { 0x02020100, fields (account), {}, "positionDetails",
          fields ("fundAcctCode s, secuAcctCode s, exchCode s, secuCode s, posiBalanceQty l, posiQty l, posiAvailableQty l, "
                  "posiAvailableFrzQty l, investCostAmt d, investCostPrice d, qtyUnitFactorValue i, profitAmt d, profitRatio d") },
        { 0x02030100, fields ("fundAcctCode s, exchCode s"), {}, "fundAccountDetails",
          fields ("fundAcctCode s, exchCode s, secuAcctCode s, secuAcctName s, instiTypeCode s, secuAcctStatusCode s, "
                  "masterSecuAcctFlagCode s, seatId s, locationStringText s") },
        { 0x02040100, fields (account), {}, "matchDetails",
          fields ("fundAcctCode s, currencyCode s, orderNO s, orderReffCode s, exchCode s, secuAcctCode s, secuCode s, "
                  "buySellFlagCode s, secuBizTypeCode s, bizSubTypeCode s, openCloseFlagCode s, brokerOrderId s, "
                  "brokerOriginOrderId s, matchId s, matchQty d, matchNetPrice d, matchNetAmt d, withdrawQty d, matchDate s, "
                  "matchTime s") },
        { 0x02050100, fields (account), {}, "orderQueryDetail",
          fields ("orderDate s, orderTime s, fundAcctCode s, currencyCode s, orderNO s, orderReffCode s, exchCode s, "
                  "secuAcctCode s, secuCode s, secuBizTypeCode s, buySellFlagCode s, bizSubTypeCode s, openCloseFlagCode s, "
                  "hedgeFlagCode s, coveredFlagCode s, orderWithdrawFlagCode s, orderStatusCode s, orderPriceTypeCode s, "
                  "marketPriceTypeCode s, orderNetPrice d, orderQty d, matchQty d, matchNetPrice d, withdrawQty d, "
                  "withdrawTime s, brokerErrorCode i, brokerErrorMsg s, brokerConfirmTime s, brokerOrderId s, "
                  "brokerOriginOrderId s, operateRemarkText s, orderType s") },
        { 0x02060100, fields (account), {}, "bankAccountDetails",
          fields ("fundAcctCode s, openDate s, bankNo s, bankName s, bankAcct s, bankAcctStatus s") },
        { 0x02070100, fields ("fundAcctCode s, startDate s, endDate s, bankNo s"), {}, "hisTransRecordDetails",
          fields ("fundAcctCode s, tradeDate s, currDate s, orderTime s, bankNo s, bankName s, orderNo s, transType s, "
                  "sourceFlag s, occurAmt d, bktransStatus s, bankErrorCode l, bankErrorMsg s, orderOccasion s") },
        { 0x02080100, fields ("fundAcctCode s, bankNo s"), {}, "bankTransLogDetails",
          fields ("fundAcctCode s, orderDate s, orderTime s, bankNo s, bankName s, transName s, orderNo s, sourceFlag s, "
                  "occurAmt d, bktransStatus s, bankErrorCode l, cancelInfo s, bankErrorMsg s, remark s, orderOccasion s, "
                  "cashBalanceAmt d") },
        { 0x02090100, fields (tradeDays), {}, "hisOrderDetail",
          fields ("fundAcctCode s, orderNo s, exchCode s, secuAcctCode s, secuCode s, secuBizTypeCode s, orderNetPrice d, "
                  "orderQty d, matchQty d, matchNetPrice d, withdrawQty d, orderDate s, orderTime s, orderPriceTypeCode s, "
                  "marketPriceTypeCode s, brokerOrderId s, brokerOriginOrderId s, orderReffCode s, secuName s, orderStatus s, "
                  "cancelInfo s, currencyCode s, buySellFlagCode s, bizSubTypeCode s, openCloseFlagCode s, orderType s") },
        { 0x020A0100, fields (tradeDays), {}, "hisMatchDetail",
          fields ("fundAcctCode s, exchCode s, secuAcctCode s, secuCode s, secuBizTypeCode s, orderDate s, matchDate s, "
                  "matchTime s, matchQty d, matchNetPrice d, matchAmt d, orderNo s, matchNo s, brokerOrderId s, "
                  "brokerOriginOrderId s, occurAmt d, fare0 d, fare1 d, fare2 d, standardfare d, currencyCode s, "
                  "buySellFlagCode s, bizSubTypeCode s, openCloseFlagCode s") },
        { 0x020B0100, fields (days), {}, "hisTransFundDetails",
          fields ("fundAcctCode s, tradeDate s, currDate s, serialNo l, businessFlag i, businessName s, occurAmt d, remark s") },
        { 0x020C0100, fields ("brokerVersionCode s"), {}, "branchDetails", fields ("branchCode s, branchName s") },
        { 0x020D0100, fields (days), {}, "hisFundSecuDetails",
          fields ("fundAcctCode s, tradeDate s, serialNo l, exchCode s, secuAcctCode s, secuCode s, secuName s, businessFlag i, "
                  "businessName s, occurAmt d, matchQty l, matchNetPrice d, matchAmt d, matchNo s, fare0 d, fare1 d, fare2 d, "
                  "standardfare d, remark s") },
    };
    return all;
}

const std::vector<Field>& headFields()
{
    // Numbered from 1, because the head is a message of its own inside field 1 of the request.
    static const auto head = fields ("operatorCode s, operatorPassword s, operateStationText s, operateWayTypeCode s, "
                                     "brokerAcctType s, requestId s");
    return head;
}

//==============================================================================
bool readVarint (std::string_view& bytes, std::uint64_t& value)
{
    // Each byte carries seven bits, the lowest group first, and a set top bit says that another
    // byte follows. The bytes AC 02 give 0x2c + (2 << 7) = 300. What has been read is taken off
    // the caller's view, also when the number turns out to be cut short.
    value = 0;
    for (int shift = 0; shift < 70; shift += 7)
    {
        if (bytes.empty()) return false;
        const auto byte = std::uint8_t (bytes.front());
        bytes.remove_prefix (1);
        if (shift < 64) value |= std::uint64_t (byte & 0x7f) << shift;
        if (byte < 0x80) return true;
    }
    // Ten bytes are enough for 64 bits. A tenth byte that still announces another one ends up
    // here.
    return false;
}

// Calls take (number, wire type, whole number, bytes) for each field.
template <class Take>
bool forEachField (std::string_view bytes, Take take)
{
    // Stops at the first malformed field or as soon as take returns false, so earlier fields may
    // already have been handed over. The bytes passed to take are a view into the body and not a
    // copy.
    while (! bytes.empty())
    {
        std::uint64_t tag = 0, value = 0;
        std::string_view part;
        // The low three bits of a tag are the wire type and the rest is the field number: 0x12 is
        // field 2 of type 2. The upper limit is the largest number the format allows, and it keeps
        // the cast to int in range.
        if (! readVarint (bytes, tag) || tag >> 3 == 0 || tag >> 3 > 0x1fffffff) return false;
        const auto type = int (tag & 7);
        if (type == 0)
        {
            if (! readVarint (bytes, value)) return false;
        }
        else
        {
            // Type 1 has eight bytes and type 5 has four, while type 2 brings its own size. Other
            // types are refused, since there would be no telling where the next field starts.
            std::uint64_t size = type == 1 ? 8 : 4;
            if (type == 2 ? ! readVarint (bytes, size) : type != 1 && type != 5) return false;
            // Has to come before the cut: substr would quietly return a shorter part, and
            // remove_prefix must not go past the end.
            if (size > bytes.size()) return false;
            part = bytes.substr (0, size);
            bytes.remove_prefix (size);
        }
        if (! take (int (tag >> 3), type, value, part)) return false;
    }
    return true;
}

std::string numberText (std::string_view eightBytes)
{
    // The bytes are copied because they may lie at any address. Twelve significant digits hide
    // binary rounding, so 0.1 stays "0.1", but longer numbers are shortened: 1234567890123 becomes
    // "1.23456789012e+12".
    double number = 0;
    std::memcpy (&number, eightBytes.data(), 8);
    char text[40];
    std::snprintf (text, sizeof text, "%.12g", number);
    return text;
}

// A firstNumber of 2 means a request, whose field 1 is the head. The head is read by a second call
// with firstNumber 1, so the nesting goes no deeper. On failure the map may be partly filled.
bool decodeFields (const std::vector<Field>& known, int firstNumber, std::string_view bytes, const std::string& prefix,
                   std::map<std::string, std::string>& to)
{
    return forEachField (bytes, [&] (int number, int type, std::uint64_t value, std::string_view part)
    {
        if (number == 1 && firstNumber == 2)
            return type == 2 && decodeFields (headFields(), 1, part, "head.", to);
        // In a request, number 4 gives index 2, the third name of the list.
        const auto index = std::size_t (number - firstNumber);
        // Numbers that the table does not know are skipped, so a client may send more than is
        // listed here.
        if (number < firstNumber || index >= known.size()) return true;

        const auto& field = known[index];
        const int expected = field.type == 's' ? 2 : field.type == 'd' ? 1 : 0;
        // A known field with another wire type makes the whole body unreadable.
        if (type != expected) return false;
        // A field that comes twice keeps its last value, and one that is not sent gets no entry at
        // all. The cast to a signed number brings negative values back.
        to[prefix + field.name] = type == 2 ? std::string (part) : type == 1 ? numberText (part)
                                                                            : std::to_string (std::int64_t (value));
        return true;
    });
}

void writeVarint (std::string& to, std::uint64_t value)
{
    // The reverse of readVarint: for 300 it writes AC, then 02. The cast to char drops what lies
    // above the low eight bits.
    for (; value >= 0x80; value >>= 7)
        to += char (value | 0x80);
    to += char (value);
}

void writeBytes (std::string& to, int number, std::string_view bytes)
{
    // Type 2 is a size followed by that many bytes, so field 1 starts with 0x0A. Empty bytes are
    // still written, as a tag and a size of 0.
    writeVarint (to, std::uint64_t (number) << 3 | 2);
    writeVarint (to, bytes.size());
    to.append (bytes);
}

// Walks the known fields and not the values, so the output is in order of number and a value whose
// name is not listed is left out.
std::string encodeFields (const std::vector<Field>& known, int firstNumber, const Values& values)
{
    std::string bytes;
    for (std::size_t i = 0; i < known.size(); ++i)
    {
        const auto found = values.find (known[i].name);
        if (found == values.end()) continue;
        const int number = firstNumber + int (i);

        if (known[i].type == 's')
        {
            // An s field must hold a string, and a numeric field must not: std::get throws on the
            // wrong kind. Empty text is left out, which a reader of this format takes as the
            // default.
            const auto& text = std::get<std::string> (found->second);
            if (! text.empty()) writeBytes (bytes, number, text);
            continue;
        }
        // Numeric fields take either kind of number, whatever their type letter says.
        const bool isWhole = std::holds_alternative<std::int64_t> (found->second);
        if (known[i].type == 'd')
        {
            const double value = isWhole ? double (std::get<std::int64_t> (found->second)) : std::get<double> (found->second);
            char raw[8];
            std::memcpy (raw, &value, 8);
            // Zero is the default too and stays off the wire.
            if (value == 0) continue;
            writeVarint (bytes, std::uint64_t (number) << 3 | 1);
            bytes.append (raw, 8);
        }
        else if (const auto value = isWhole ? std::get<std::int64_t> (found->second)
                                            : std::int64_t (std::get<double> (found->second)); value != 0)
        {
            // A double meant for a whole field has lost its fraction by now: 99.9 is sent as 99,
            // and 0.5 is not sent. A negative number takes ten bytes.
            writeVarint (bytes, std::uint64_t (number) << 3);
            writeVarint (bytes, std::uint64_t (value));
        }
    }
    return bytes;
}

}

//==============================================================================
const Message* findMessage (std::uint32_t id)
{
    const auto& all = messages();
    const auto found = std::find_if (all.begin(), all.end(), [id] (const Message& m) { return m.id == id; });
    return found == all.end() ? nullptr : &*found;
}

std::optional<std::map<std::string, std::string>> decodeRequest (const Message& message, std::string_view body)
{
    std::map<std::string, std::string> result;
    // An empty body is valid and gives an empty map. A failure drops whatever had been decoded
    // before it.
    if (! decodeFields (message.request, 2, body, {}, result)) return {};
    return result;
}

std::string encodeAnswer (const Message& message, const Answer& answer, const std::string& requestId)
{
    static const auto baseFields = fields ("errorCode s, errorMsg s, requestId s");
    std::string bytes;
    // The outcome is always field 1, and an errorCode of "0" is text, so it is written and not
    // left out as a zero.
    writeBytes (bytes, 1, encodeFields (baseFields, 1, { { "errorCode", answer.errorCode }, { "errorMsg", answer.errorMsg },
                                                         { "requestId", requestId } }));
    // Both the plain fields and the rows start at number 2. They do not collide because no message
    // in the table has both an answer list and a row list.
    bytes += encodeFields (message.answer, 2, answer.fields);
    for (const auto& row : answer.rows)
        writeBytes (bytes, 2, encodeFields (message.row, 1, row));
    return bytes;
}

}
