/*
 * Plays the broker for one account: requests become orders, quotes decide what is matched, and
 * cash and shares follow. place and cancel only change the order list; trades happen in match, by
 * way of tryOrder and fill. Open purchases hold back cash through frozen and open sales hold back
 * shares through sellable, both worked out anew from the orders. takeRights has to run before
 * startDay, which moves the day that it compares with. Status '2' is unmatched, '7' partly
 * matched, '8' done, '5' withdrawn after a part and '6' withdrawn whole.
 */
#include "mdlink/broker/Account.h"

#include <algorithm>
#include <cmath>
#include <ctime>
#include <optional>

namespace mdlink::services::broker {
namespace {

constexpr int tradingStatus = 4, afterHours = 6, closed = 7, suspended = 8, delisted = 9, callAuction = 23;
constexpr auto inClosingAuction = "closing auction";        // in place of the levels that an order was tried against

// gmtime_r on a time moved by eight hours gives China time whatever zone the machine is set to:
// time 0 becomes 19700101 and 08:00:00.
std::string timeText (std::int64_t time, const char* format)
{
    const std::time_t china = time + 8 * 3600;
    std::tm parts {};
    gmtime_r (&china, &parts);
    char text[32];
    std::strftime (text, sizeof text, format, &parts);
    return text;
}

// None: not a whole number of hundredths, or out of any reason.
std::optional<Money> moneyOf (const std::string& text)
{
    // atof gives 0 for empty or unreadable text, so a missing price is 0 and not none. "12.34"
    // gives 1234; "12.345" gives 1234.5, half a unit off, and is refused. The negated comparison
    // also catches a NaN.
    const double hundredths = std::atof (text.c_str()) * 100;
    if (! (std::abs (hundredths) < 1e15) || std::abs (hundredths - std::round (hundredths)) > 1e-4) return {};
    return Money (std::llround (hundredths));
}

// Rounds, because 4.35 * 100 is a little less than 435 as a double and would be cut to 434.
Money inHundredths (double price) { return std::llround (price * 100); }

Answer refusal (const std::string& brokerCode, const std::string& text)
{
    return { "0", {}, { { "brokerErrorCode", brokerCode }, { "brokerErrorMsg", text } }, {} };
}

bool isKnownPriceType (const std::string& type, const std::string& marketType)
{
    if (type == "0") return marketType.empty();
    const auto known = { "MTK", "FAK", "MTL", "FOK", "CPM", "SMO" };
    return type == "1" && std::find (known.begin(), known.end(), marketType) != known.end();
}

// Looks only at the size of the order; place checks afterwards that the shares are there. An
// isStar stock takes any count from 200, and less only when a sale clears all that is sellable.
// Others go by hundreds, but a sale may carry the odd part: with 250 sellable, 50, 150 and 250
// pass and 70 does not.
bool isAllowedQuantity (const std::string& stock, bool isSale, bool isMarketOrder, std::int64_t quantity, std::int64_t sellable)
{
    const std::int64_t most = isStar (stock)    ? (isMarketOrder ? 50000 : 100000)
                            : isChiNext (stock) ? (isMarketOrder ? 150000 : 300000) : 1000000;
    if (quantity <= 0 || quantity > most) return false;
    if (isStar (stock))
        return quantity >= 200 || (isSale && quantity == sellable);
    return quantity % 100 == 0 || (isSale && quantity % 100 == sellable % 100);
}

// The five levels that an order can be matched with, best first.
std::vector<std::pair<Money, std::int64_t>> otherSide (const Order& order, const v1::FiveOrder& five)
{
    std::vector<std::pair<Money, std::int64_t>> levels;
    for (int i = 0; i < 5; ++i)
    {
        const auto price = order.isSale ? five.buyPrices[i] : five.sellPrices[i];
        const auto volume = order.isSale ? five.buyVolumes[i] : five.sellVolumes[i];
        if (price > 0 && volume > 0) levels.push_back ({ inHundredths (price), volume });
    }
    return levels;
}

// The auction's one price, for both sides; at a limit everybody else is on the same side.
veltra::FullQuote closingMatchOf (veltra::FullQuote quote)
{
    const auto& now = quote.dyna;
    const auto price = inHundredths (now.lastPrice);
    quote.five = {};
    // With a last price of 11.00 at an upper limit of 11.00 only the buying side is filled: sales
    // are matched, purchases find nobody.
    if (price != inHundredths (now.limitDownPrice))
    {
        quote.five.buyPrices[0] = now.lastPrice;
        quote.five.buyVolumes[0] = now.lastVolume;
    }
    if (price != inHundredths (now.limitUpPrice))
    {
        quote.five.sellPrices[0] = now.lastPrice;
        quote.five.sellVolumes[0] = now.lastVolume;
    }
    return quote;
}

}

std::string fieldOf (const Fields& fields, const std::string& name)
{
    const auto found = fields.find (name);
    return found == fields.end() ? std::string() : found->second;
}

std::string dayText (std::int64_t time)          { return timeText (time, "%Y%m%d"); }
std::string clockText (std::int64_t time)        { return timeText (time, "%H:%M:%S"); }
std::string exchangeOf (const std::string& stock){ return stock.starts_with ("SH") ? "SSE" : "SZSE"; }
bool isStar (const std::string& stock)           { return stock.starts_with ("SH688"); }
bool isChiNext (const std::string& stock)        { return stock.starts_with ("SZ30"); }

std::string Account::shareholderOf (const std::string& stock) const
{
    return (stock.starts_with ("SH") ? "A" : "0") + code + "0";
}

//==============================================================================
Money Account::frozen() const
{
    // 500 ordered, 200 matched and 1000 reserved hold back 300000, which is 3000.00 yuan.
    Money sum = 0;
    for (const auto& order : orders)
        if (! order.isSale && ! order.isCancelEntry) sum += order.reservedPrice * order.open();
    return sum;
}

std::int64_t Account::inOpenSales (const std::string& stock) const
{
    std::int64_t sum = 0;
    for (const auto& order : orders)
        if (order.isSale && ! order.isCancelEntry && order.code == stock) sum += order.open();
    return sum;
}

// Shares bought today cannot be sold until startDay clears boughtToday. 1000 held, 300 of them
// bought today and 200 in open sales leave 500.
std::int64_t Account::sellable (const std::string& stock) const
{
    const auto found = positions.find (stock);
    const auto position = found == positions.end() ? Position() : found->second;
    return position.held - position.boughtToday - inOpenSales (stock);
}

// What the shares are worth is the same before and after: a dividend counts as a part of the price that came back.
void Account::takeRights (const ExRights& rights, const std::string& newDay)
{
    // latestDay stays ahead when the clock was set back, so an event is not taken twice. The
    // yyyymmdd texts compare like dates.
    const auto last = std::max (day, latestDay);
    for (auto& [stock, position] : positions)
    {
        std::vector<v1::ExRight_t> events;
        rights (stock, events);
        for (const auto& event : events)
            if (const auto date = dayText (event.time); date > last && date <= newDay)
            {
                // The dividend goes by the shares held before the bonus adds to them. With 1000
                // held, cash 0.5 and bonus 0.3, 50000 goes to cash and off the cost, and 1300 are
                // held.
                const auto dividend = inHundredths (event.cash * double (position.held));
                cash += dividend;
                position.cost -= dividend;
                position.held += std::llround (event.bonus * double (position.held));
            }
    }
}

void Account::startDay (const std::string& newDay)
{
    if (newDay.empty() || newDay == day) return;
    for (auto& order : orders)
    {
        if (order.isCancelEntry) continue;
        if (const auto rest = order.open(); rest > 0)
        {
            order.withdrawn = rest;
            order.status = order.matched > 0 ? '5' : '6';
        }
    }
    pastOrders.insert (pastOrders.end(), orders.begin(), orders.end());
    pastMatches.insert (pastMatches.end(), matches.begin(), matches.end());
    orders.clear();
    matches.clear();
    std::erase_if (positions, [] (const auto& entry) { return entry.second.held == 0; });
    for (auto& [stock, position] : positions)
        position.boughtToday = 0;
    day = newDay;
    latestDay = std::max (latestDay, day);
}

//==============================================================================
Answer Account::place (const Fields& request, const Quotes& quotes, std::int64_t now)
{
    const auto exchange = fieldOf (request, "exchCode"), secuCode = fieldOf (request, "secuCode");
    // Anything but SSE is taken as SZ here; the comparison with exchangeOf below then refuses an
    // exchange that is neither.
    const auto stock = (exchange == "SSE" ? "SH" : "SZ") + secuCode;
    const auto quote = quotes (stock);
    const bool isShare = secuCode.size() == 6 && (stock.starts_with ("SH6") || stock.starts_with ("SZ0") || stock.starts_with ("SZ3"));
    if (! isShare || quote.dyna.code != stock || exchange != exchangeOf (stock)
        || fieldOf (request, "secuAcctCode") != shareholderOf (stock))
        return refusal ("300001", "证券代码或股东账号错误");
    if (isStar (stock) && ! mayTradeStar)
        return refusal ("251259", "[251259]账户无交易权限");
    if (quote.status == suspended || quote.status == delisted)
        return refusal ("300002", "证券停牌");
    if (quote.status == afterHours || quote.status == closed)   // until the next day begins, which cancels what is open
        return refusal ("300011", "非委托时间，交易日09:00至15:00接受委托");

    Order order;
    order.priceType = fieldOf (request, "orderPriceTypeCode");
    order.marketType = fieldOf (request, "marketPriceTypeCode");
    if (! isKnownPriceType (order.priceType, order.marketType))
        return refusal ("300003", "委托类型错误");

    const bool isMarketOrder = order.priceType == "1";
    const auto upper = inHundredths (quote.dyna.limitUpPrice), lower = inHundredths (quote.dyna.limitDownPrice);
    const auto price = moneyOf (fieldOf (request, "orderNetPrice"));
    // An upper limit of 0 means there is none. The price of a market order is not held to the
    // limits, as it only becomes its protection.
    if (! price || (! isMarketOrder && (*price <= 0 || (upper > 0 && *price > upper) || *price < lower)))
        return refusal ("300004", "委托价格超出涨跌幅限制");

    order.isSale = fieldOf (request, "openCloseFlagCode") != "1";
    const double quantity = std::atof (fieldOf (request, "orderQty").c_str());
    // Out of range becomes 0, and a fraction is cut: 100.5 gives 100. The check below then refuses
    // both.
    order.quantity = quantity > 0 && quantity < 1e9 ? std::int64_t (quantity) : 0;
    const auto canSell = sellable (stock);
    if (double (order.quantity) != quantity || ! isAllowedQuantity (stock, order.isSale, isMarketOrder, order.quantity, canSell))
        return refusal ("251150", "[251150]委托数量必须是每手股数的整数倍");

    (isMarketOrder ? order.protection : order.price) = *price;  // a market order gets a price when its rest becomes a limit order
    const auto ask = inHundredths (quote.five.sellPrices[0]);   // a share in its first days has no upper limit
    // The most that a share may cost, from the first source that is known: the order's own price,
    // the upper limit, the best ask and 2 percent (1000 gives 1020), or twice the previous close.
    order.reservedPrice = ! isMarketOrder ? order.price : upper > 0 ? upper : ask > 0 ? ask * 102 / 100 : inHundredths (quote.dyna.preClose) * 2;
    if (order.isSale ? order.quantity > canSell : order.reservedPrice * order.quantity > cash - frozen())
        return order.isSale ? refusal ("300006", "可用股份不足") : refusal ("300005", "可用资金不足");

    order.number = nextNumber();
    order.date = day;
    order.time = clockText (now);
    order.reference = fieldOf (request, "orderReffCode");
    order.code = stock;
    order.name = quote.dyna.name;
    orders.push_back (order);
    return { "0", {}, { { "tradeDate", day }, { "orderNO", order.number }, { "confirmTime", order.time },
                        { "brokerOrderID", order.number }, { "brokerOriginOrderID", order.number },
                        { "orderReffCode", order.reference }, { "brokerErrorCode", "0" } }, {} };
}

// Closes the order in place. Cash and shares need no change, since frozen and sellable stop
// counting it once open() is 0; for the same reason withdrawn must be set before the status.
void Account::withdraw (Order& order, std::int64_t now)
{
    order.withdrawn = order.open();
    order.withdrawTime = clockText (now);
    order.status = order.matched > 0 ? '5' : '6';
}

Answer Account::cancel (const Fields& request, std::int64_t now)
{
    const auto number = fieldOf (request, "orderNo");
    const auto found = std::find_if (orders.begin(), orders.end(), [&] (const Order& o)
    {
        return o.number == number && exchangeOf (o.code) == fieldOf (request, "exchCode");
    });
    if (found == orders.end())
        return refusal ("300007", "委托不存在");
    if (found->isCancelEntry || found->open() == 0)
        return refusal ("300007", "委托不可撤销");

    withdraw (*found, now);
    // A copy, because push_back may move the list and leave found dangling. It is taken after
    // withdraw, so it carries the order's withdrawn count and time.
    auto entry = *found;
    entry.number = nextNumber();
    entry.time = clockText (now);
    entry.isCancelEntry = true;
    entry.status = '6';
    entry.matched = entry.matches = entry.amount = 0;   // the fills are the order's own
    orders.push_back (entry);
    return { "0", {}, { { "tradeDate", day }, { "orderNo", entry.number }, { "origOrderNo", number },
                        { "brokerOrderId", entry.number }, { "brokerOriginOrderId", number }, { "brokerErrorCode", "0" } }, {} };
}

void Account::cancelMarked (const std::string& mark, std::int64_t now)
{
    for (auto& order : orders)
        if (order.mark == mark && ! order.isCancelEntry && order.open() > 0) withdraw (order, now);
}

Answer Account::transfer (const Fields& request, bool passwordFits, std::int64_t now)
{
    const auto direction = fieldOf (request, "transferDirection");
    const auto amount = moneyOf (fieldOf (request, "occurAmt"));
    // A refusal stands in the first field here, not under brokerErrorCode as in place and cancel.
    // Direction 1 brings money in and needs the password; direction 2 takes it out and is held to
    // the cash that open purchases leave free.
    if (fieldOf (request, "bankNo") != "1001")
        return { "300010", "银行不存在", {}, {} };
    if (! amount || *amount <= 0 || *amount > 10'000'000'00 || (direction != "1" && direction != "2"))
        return { "300009", "金额错误", {}, {} };
    if (direction == "1" && ! passwordFits)
        return { "300008", "银行密码错误", {}, {} };
    if (direction == "2" && *amount > cash - frozen())
        return { "300005", "可用资金不足", {}, {} };

    cash += direction == "1" ? *amount : -*amount;
    transfers.push_back ({ nextNumber(), day, clockText (now), direction == "2", *amount, cash });
    return { "0", {}, { { "bankNo", "1001" }, { "transferDirection", direction }, { "occurAmt", double (*amount) / 100 },
                        { "orderNo", transfers.back().number }, { "orderOccasion", day } }, {} };
}

//==============================================================================
std::vector<Match> Account::match (const Quotes& quotes, std::int64_t now)
{
    std::vector<Match> done;
    for (auto& order : orders)
    {
        if (order.isCancelEntry || order.open() == 0)
            continue;
        const auto quote = quotes (order.code);
        // The mark in takenFrom outlasts the auction. Once trading has ended, the order is tried
        // against the auction's price, and tryOrder overwrites the mark, so later rounds leave it
        // alone.
        if (quote.status == tradingStatus && quote.five.phaseCode == callAuction)
            order.takenFrom = inClosingAuction;                                 // orders wait for its end
        else if (quote.status == tradingStatus)
            tryOrder (order, quote, now, done);
        else if (order.takenFrom == inClosingAuction)
            tryOrder (order, closingMatchOf (quote), now, done);
    }
    matches.insert (matches.end(), done.begin(), done.end());
    return done;
}

void Account::tryOrder (Order& order, const veltra::FullQuote& quote, std::int64_t now, std::vector<Match>& done)
{
    const auto levels = otherSide (order, quote.five);
    // The quote's time and its usable levels in one text. The same text again means the same
    // offers, which must not be matched twice; a newer time counts as new offers even at equal
    // prices and volumes.
    std::string seen = std::to_string (quote.dyna.time);
    for (const auto& [price, volume] : levels)
        seen += ' ' + std::to_string (price) + ':' + std::to_string (volume);
    if (seen == order.takenFrom) return;
    order.takenFrom = seen;

    // isWithin and take hold limit by reference, so a price set further down binds them too. A
    // limit of 0 lets any price through.
    auto limit = order.price > 0 ? order.price : order.protection;
    const auto isWithin = [&] (Money price)
    {
        return limit <= 0 || (order.isSale ? price >= limit : price <= limit);
    };
    const auto take = [&]
    {
        for (const auto& [price, volume] : levels)
            if (order.open() > 0 && isWithin (price)) fill (order, price, std::min (order.open(), volume), now, done);
    };

    const auto& type = order.marketType;
    if (order.price > 0)
    {
        take();
    }
    else if (type == "CPM" || type == "SMO")
    {
        const auto own = order.isSale ? quote.five.sellPrices[0] : quote.five.buyPrices[0];
        // SMO goes by the first price on its own side, CPM by the best one opposite. That price
        // becomes the order's limit and the rest stays open at it; without such a price within the
        // protection the order is withdrawn.
        const Money best = type == "SMO" ? inHundredths (own) : levels.empty() ? 0 : levels.front().first;
        if (best > 0 && isWithin (best))
        {
            limit = order.price = best;
            take();
        }
        else
            withdraw (order, now);
    }
    else
    {
        std::int64_t offered = 0;
        for (const auto& [price, volume] : levels)
            if (isWithin (price)) offered += volume;
        // FOK is matched whole or not at all: 500 wanted with 300 offered within the limit takes
        // nothing and is withdrawn below.
        if (type != "FOK" || offered >= order.quantity) take();
        // done.back() is this order's own last fill, since matched is above 0 only through the
        // take just made. A purchase of 500 that got 300 at 10.00 and 100 at 10.01 leaves 100
        // waiting at 10.01; the other types drop their rest.
        if (type == "MTL" && order.matched > 0 && order.open() > 0) order.price = done.back().price;
        else if (order.open() > 0)                                  withdraw (order, now);
    }
    if (order.price > 0) order.reservedPrice = order.price;
}

void Account::fill (Order& order, Money price, std::int64_t quantity, std::int64_t now, std::vector<Match>& done)
{
    const auto amount = price * quantity;
    auto& position = positions[order.code];
    if (order.isSale)
    {
        // Takes off the sold part of the cost before held shrinks: 100 of 300 shares with a cost
        // of 300000 take 100000 along. Selling all leaves exactly 0.
        position.cost -= position.cost * quantity / position.held;
        position.held -= quantity;
        cash += amount;
    }
    else
    {
        position.cost += amount;
        position.held += quantity;
        position.boughtToday += quantity;
        cash -= amount;
    }
    order.matched += quantity;
    order.amount += amount;
    order.status = order.matched == order.quantity ? '8' : '7';
    // The count has at least two digits: the third fill of order 100001 is 10000103.
    const auto number = std::to_string (++order.matches);
    done.push_back ({ order.number + (number.size() < 2 ? "0" : "") + number, order.number, order.reference, order.code, order.name,
                      order.date, day, clockText (now), order.isSale, price, quantity });
}

}
