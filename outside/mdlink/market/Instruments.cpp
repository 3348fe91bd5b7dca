// What is known of an instrument, its sectors, its finance and its shares. Read from memory, any thread.

#include "mdlink/instruments.h"

#include "mdlink/market/BuiltInMarket.h"
#include "mdlink/market/Records.h"
#include "mdlink/market/TradingDays.h"

namespace mdlink::market {

v1::ObjInfo infoOf (const World& world, int index)
{
    const auto& i = world.at (index);
    const auto& day = world.today (index);
    v1::ObjInfo info;
    info.code = i.code;
    info.name = info.label = i.name;
    // Drops the two letters of the exchange: "SH000001" becomes "000001". A code of fewer than two
    // characters would throw.
    info.shortCode = i.code.substr (2);
    // The sector test comes first, so that a sector is reported as such even if it also counts as
    // an index.
    info.category = i.type == v1::objSector ? v1::objSector : i.isIndex() ? v1::objIndex : v1::objStock;
    info.type = i.type;
    info.flags = i.flags;
    info.volumeUnit = 100;
    info.preClose = i.price (day.ref);
    info.decimals = i.decimals;
    const auto listed = dateOf (days::midnight (i.firstDay));
    // The date as one number: 15 March 2024 is 20240315.
    info.listDay = listed.year * 10000 + listed.month * 100 + listed.day;
    info.floatShares = i.floatShares;
    // Without limits the three fields keep the defaults of the record.
    if (! i.isIndex() && day.limitDown > 1)                        // else the first days of a new stock
    {
        info.limitRatio = i.traits.limit;
        info.limitUp = i.price (day.limitUp);
        info.limitDown = i.price (day.limitDown);
    }
    return info;
}

// Members are indices into the instruments, so the block has to come from this same world.
static v1::stBlock recordOf (const World& world, const Block& block)
{
    v1::stBlock record { block.id, block.name, block.code, {} };
    for (int m : block.members)
        record.stocks.push_back (world.at (m).code);
    return record;
}

// Builds a set of figures that agree with each other: a few come from the instrument, the others
// are derived from these or drawn with `f`. Each draw has its own number, so a new figure should
// take an unused one and leave the others as they are. The two ratios to the price and the
// dividend yield follow the current price.
static std::shared_ptr<v1::Financial> financeOf (const World& world, const Phase& phase, int index)
{
    const auto& i = world.at (index);
    const double last = Live (world, phase, index).last();
    const auto key = world.prices().keyOf (i.code + "fin");
    const auto f = [key] (std::uint64_t n) { return u (key, n); };

    auto record = std::make_shared<v1::Financial>();
    auto& r = *record;
    r.code = i.code;
    r.name = i.name;
    r.eps = i.eps;
    r.navPerShare = i.navPerShare;
    r.reservePerShare = 0.4 * r.navPerShare;
    r.totalShares = i.totalShares;
    r.floatShares = i.floatShares;
    r.roe = r.eps * 100 / r.navPerShare;
    r.peRatio = last / r.eps;
    r.pbRatio = last / r.navPerShare;
    r.netProfit = r.eps * r.totalShares;
    // Divides the profit by a drawn margin, without its sign, so that a company with losses still
    // has positive revenue. A profit of 13 at a margin of 0.13 gives 100; a loss of 13 gives the
    // same revenue and a net margin of -13.
    r.revenue = std::abs (r.netProfit) / (0.03 + 0.25 * f (3));
    const double netMargin = r.netProfit / r.revenue * 100;
    r.grossMargin = std::abs (netMargin) + 5 + 20 * f (4);
    r.debtRatio = i.debtRatio;
    // The debt ratio is the percentage of all assets that is owed: equity of 60 at a ratio of 40
    // gives assets of 100 and liabilities of 40. The ratio must stay below 100, or this divides by
    // zero or turns negative.
    const double worth = r.navPerShare * r.totalShares, totalAssets = worth / (1 - r.debtRatio / 100);
    r.totalLiabilities = totalAssets - worth;
    r.currentLiabilities = 0.7 * r.totalLiabilities;
    r.longTermLiabilities = r.totalLiabilities - r.currentLiabilities;
    r.currentAssets = 0.5 * totalAssets;
    r.fixedAssets = 0.25 * totalAssets;
    const double incomeGrowth = (i.loses ? -40 : -20) + 60 * f (7);
    const double grown = (1 + incomeGrowth / 100) * (0.85 + 0.35 * f (6));              // of its profit or its loss, the margin changes too
    // A profit is multiplied by `grown`, so 1.2 means +20. A loss is divided by it: at 0.8 a loss
    // of 100 has become 125, which is -25.
    r.netProfitGrowth = 100 * (i.loses ? 1 - 1 / grown : grown - 1);

    using F = FinSupplement;
    auto extra = std::make_shared<F>();
    extra->code = i.code;
    extra->name = i.name;
    extra->figures[F::cashPerShare]  = r.eps * (0.5 + f (8));
    extra->figures[F::totalAssets]   = totalAssets;
    extra->figures[F::mainIncome]    = r.revenue;
    extra->figures[F::mainProfit]    = r.revenue * r.grossMargin / 100;
    extra->figures[F::netProfit]     = r.netProfit;
    extra->figures[F::netMargin]     = netMargin;
    extra->figures[F::incomeGrowth]  = incomeGrowth;
    // Takes the cash of the newest event only: 0.3 at a price of 15 is 2 percent, and an event
    // with bonus shares alone gives 0.
    extra->figures[F::dividendYield] = (i.exRights.empty() ? 0 : i.exRights.back().cash) / last * 100;
    extra->figures[F::floatRatio]    = r.floatShares / r.totalShares * 100;
    extra->figures[F::holders]       = std::floor (r.totalShares / 8000);
    extra->figures[F::profitGrowth]  = r.netProfitGrowth;
    r.supplement (extra);
    return record;
}

}

using mdlink::market::BuiltInMarket;

std::size_t v1::getSizeOfKline ()  { return sizeof (Kline); }

namespace v1 {

// Gives the instrument `step` places away in the list, or the one itself for 0. Past either end,
// on another board or for an unknown code the record is left empty.
void QNdata_GetGoodsinfo (ObjInfo& out, const std::string& code, int step)
{
    // Held for the whole call, so that both indices refer to the same list of instruments.
    const auto world = BuiltInMarket::get().moment().world;
    const int index = world->indexOf (code), wanted = index + step;
    out = {};
    // The index needs its own test: -1 for an unknown code plus a step of 1 would point at the
    // first instrument.
    if (index >= 0 && wanted >= 0 && wanted < int (world->instruments().size())
        && world->at (wanted).board == world->at (index).board)
        out = infoOf (*world, wanted);
}

std::string QNdata_GetCNName (const std::string& code)
{
    const auto world = BuiltInMarket::get().moment().world;
    const auto* i = world->find (code);
    return i == nullptr ? std::string() : i->name;
}

std::string QNdata_getIndexStockWithCode (const std::string& code)
{
    using namespace mdlink::market;
    const auto world = BuiltInMarket::get().moment().world;
    const auto* i = world->find (code);
    if (i == nullptr)
        return {};
    if (i->isIndex())
        return code;
    // The two special boards go before the exchange, as their stocks also carry its letters. The
    // second letter of the code tells SH from SZ.
    return i->board == boardStar ? "SH000688" : i->board == boardChiNext ? "SZ399006" : code[1] == 'H' ? "SH000001" : "SZ399001";
}

// Unknown codes and indices are left out, so the list can be shorter than the request; match its
// records by code and not by position. All of them use the prices of one moment.
std::list<std::shared_ptr<Financial>> QNdata_getFin (const std::vector<std::string>& codes)
{
    const auto now = BuiltInMarket::get().moment();
    std::list<std::shared_ptr<Financial>> found;
    for (const auto& code : codes)
        if (const int index = now.world->indexOf (code); index >= 0 && ! now.world->at (index).isIndex())
            found.push_back (financeOf (*now.world, now.phase, index));
    return found;
}

void QNdata_GetBlockInfo (const std::string& id, stBlock& out)
{
    const auto world = BuiltInMarket::get().moment().world;
    const auto* block = world->findBlock (id);
    out = block == nullptr ? stBlock {} : recordOf (*world, *block);
}

int QNdata_GetBlockInfoWithType (int type, std::vector<stBlock>& out)
{
    const auto world = BuiltInMarket::get().moment().world;
    out.clear();
    for (const auto* block : world->sectorsOf (type))
        out.push_back (recordOf (*world, *block));
    return int (out.size());
}

// A stock's sectors are indices of instruments, so the way to the block leads through the sector's
// code. Each such code must have its block, as the result is used without a test.
void QNdata_getRelationBlockWithObj (const std::string& code, std::vector<stBlock>& out)
{
    const auto world = BuiltInMarket::get().moment().world;
    out.clear();
    if (const auto* i = world->find (code))
        for (int sector : i->sectors)
            out.push_back (recordOf (*world, *world->findBlock (world->at (sector).code)));
}

void QNdata_marketWithstock (const std::string& code, stBlock& out)
{
    using namespace mdlink::market;
    // A new board needs an entry here: `at` throws for one that is missing. Each block named must
    // also exist in the world.
    static const std::map<int, const char*> boards { { boardShanghai, "SHind365" }, { boardStar, "qn_1_sec_101" },
                                                     { boardShenzhen, "SZI00051" },
        { boardSmall, "SZI00052" }, { boardChiNext, "SZI00131" }, { boardShanghaiB, "SHind366" }, { boardShenzhenB, "SZI00132" } };
    const auto world = BuiltInMarket::get().moment().world;
    out = {};
    if (const auto* i = world->find (code); i != nullptr && ! i->isIndex())
        out = recordOf (*world, *world->findBlock (boards.at (i->board)));
}

void QNdata_industryWithstock (const std::string& code, stBlock& out, bool)
{
    const auto world = BuiltInMarket::get().moment().world;
    out = {};
    // The first sector of the stock is taken as its industry, so the order of that list matters.
    if (const auto* i = world->find (code); i != nullptr && ! i->sectors.empty())
        out = recordOf (*world, *world->findBlock (world->at (i->sectors.front()).code));
}

}

namespace mdlink {

// Circulating shares change with bonus shares only.
void QNdata_getStockCapital (const std::string& code, std::map<std::string, std::int64_t>& out)
{
    using namespace market;
    out.clear();
    const auto world = BuiltInMarket::get().moment().world;
    const auto* i = world->find (code);
    if (i == nullptr || i->isIndex())
        return;
    // Begins with the shares at the listing and multiplies event by event: 1,000,000 with bonuses
    // of 0.5 and 0.2 become 1,500,000 and then 1,800,000. The running number stays a double, and
    // only the stored ones are cut to whole shares. Events must come oldest first for each date to
    // get its own total.
    double shares = i->traits.floatShares;
    out[dateText (days::midnight (i->firstDay))] = std::int64_t (shares);
    for (const auto& event : i->exRights)
        if (event.bonus > 0)
            out[dateText (event.time)] = std::int64_t (shares *= 1 + event.bonus);
}

std::int64_t QNdata_getCapital (const std::string& code, std::int64_t time)
{
    std::map<std::string, std::int64_t> shares;
    QNdata_getStockCapital (code, shares);
    // Finds the first change after the day of `time` and goes back one, so a change on that same
    // day already counts. This relies on date texts sorting as their dates do. Before the listing,
    // and for an unknown code or an index, there is nothing to go back to and the result is 0.
    const auto next = shares.upper_bound (market::dateText (time));
    return next == shares.begin() ? 0 : std::prev (next)->second;
}

}
