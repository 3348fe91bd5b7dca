// What an account's commands of the day came to. It outlasts the program: who starts it anew because an order hangs must still be
// told that the broker may have it.

#include <boost/archive/binary_oarchive.hpp>
#include <boost/serialization/map.hpp>
#include <boost/serialization/set.hpp>
#include <boost/serialization/string.hpp>
#include <boost/serialization/vector.hpp>

#include "data/formula/BarTimes.h"
#include "data/trade/CTradeData.h"
#include "sys/ArchiveReader.h"
#include "sys/Clock.h"
#include "sys/Files.h"
#include "sys/Writer.h"

template <class Archive> void serialize (Archive& a, Missing<qntd::EntrustOrderInfo>& order, unsigned)
{
    a & order.since & order.orderReffCode & order.exchCode & order.secuCode & order.openCloseFlagCode & order.marketPriceTypeCode
      & order.orderNetPrice & order.orderQty;
}

template <class Archive> void serialize (Archive& a, Missing<qntd::BankTransferReq>& transfer, unsigned)
{
    a & transfer.since & transfer.bankNo & transfer.transferDirection & transfer.occurAmt;
}

template <class Archive> void CTradeData::Day::serialize (Archive& a, unsigned)
{
    bool isLogKnown = knownTransfers.has_value();
    a & missingOrders & missingTransfers & sentOrders & sentTransfers & knownOrders & isLogKnown;
    if (isLogKnown && ! knownTransfers) knownTransfers.emplace();
    if (isLogKnown) a & *knownTransfers;
}

static sys::fs::path file()                                     { return sys::userFolder ({}) / "tradeDay"; }

CTradeData::Day& CTradeData::today (const OperatorInfo& account)
{
    const auto number = bar_times::dayOf (sys::now());
    if (std::exchange (dayNumber, number) != number) readDay();
    return accountDays[account.operatorCode];
}

const CTradeData::Day& CTradeData::recordsOfToday() const
{
    static const Day nothing;
    const auto found = accountDays.find (operatorInfo.operatorCode);
    return found == accountDays.end() || dayNumber != bar_times::dayOf (sys::now()) ? nothing : found->second;
}

void CTradeData::readDay()
{
    accountDays.clear();
    keptDay.emplace();
    const bool mayWrite = sys::readKept (file(), "结果未知的委托和转账（请核对当日委托和转账流水）", [this] (const std::string& stored)
    {
        keptDay = stored;
        try
        {
            std::istringstream bytes (stored);
            sys::ArchiveReader archive (bytes);
            std::int64_t day = 0;
            archive >> day;
            if (day == dayNumber) archive >> accountDays;
            return true;
        }
        catch (const std::exception&)
        {
            accountDays.clear();
            return false;
        }
    });
    if (! mayWrite) keptDay.reset();
    const auto miss = [] (auto& sent, auto& missing)            // the answer went to a program that has ended
    {
        missing.insert (missing.end(), sent.begin(), sent.end());
        sent.clear();
    };
    for (auto& [account, day] : accountDays)
    {
        miss (day.sentOrders, day.missingOrders);
        miss (day.sentTransfers, day.missingTransfers);
    }
    keepDay();
}

void CTradeData::keepDay()
{
    std::ostringstream bytes;
    if (std::ranges::any_of (accountDays, [] (const auto& one)
        {
            const auto& day = one.second;
            return day.missingOrders.size() + day.missingTransfers.size() + day.sentOrders.size() + day.sentTransfers.size() > 0;
        }))
    {
        boost::archive::binary_oarchive archive (bytes);
        archive << std::as_const (dayNumber) << std::as_const (accountDays);
    }
    if (! keptDay || std::exchange (*keptDay, bytes.str()) == bytes.str()) return;
    if (keptDay->empty()) sys::removeLater (file());
    else                  sys::writeLater (file(), *keptDay, {}, 0600);
}
