#include "mdlink/market/World.h"

#include <array>
#include <cstdio>
#include <functional>
#include <numeric>

#include "mdlink/market/Names.h"
#include "mdlink/market/TradingDays.h"
#include "mdlink/market/Workers.h"

namespace mdlink::market {

namespace {

enum Flag { flagChiNext = 1, flagStar = 2, flagMargin = 4, flagNew = 8, flagNorthShanghai = 16,
            flagNorthShenzhen = 32 };

constexpr int freeDays = 5, newDays = 60;                          // without a limit; called new
constexpr int meanDays = 5;                                        // before a day: it is compared with their volume
constexpr double wholeRange = 0.054;                               // of an index or a sector: as a share's

std::string numbered (const char* format, int number)
{
    char text[32];
    std::snprintf (text, sizeof text, format, number);
    return text;
}

// Of share k of so many.
int listingDay (const char* first, const char* last, int k, int count, int begun)
{
    const int from = days::upTo (timeFrom (first)), to = days::upTo (timeFrom (last)), atOnce = std::max (1, count * begun / 100);
    return k < atOnce ? from : from + (to - from) * (k - atOnce + 1) / (count - atOnce);
}

// A company's row: each comes as often as its number says. 0 <= thrown < 1.
template <class Rows, class Count> int draw (const Rows& rows, double thrown, const Count& count)
{
    int all = 0, row = 0;
    for (const auto& one : rows)
        all += count (one);
    for (double left = thrown * all; (left -= count (rows[std::size_t (row)])) >= 0;)
        ++row;
    return row;
}

}

// What the members of all indices and sectors were worth, day after day: at the close, and how much more when the next day
// began. Whole numbers: the sums are the same in any order.
struct World::Worth
{
    Table closes, changes;
    std::vector<std::int64_t> lots;                                 // of the days that this one is compared with
    std::mutex lock;
};

World::World (std::shared_ptr<const Prices> prices, int count, int dataDay)
    : model (std::move (prices)), day (dataDay), shares (count)
{
    addShares (count);
    firstWhole = int (all.size());
    addSectors();
    addBlocks();
    for (auto& i : all)
        i.traits.home = 1 / i.traits.base;
    moods = model->moods (day + 1);
    for (const auto* block : sectorBlocks[1])
        industryWaves[model->keyOf (block->code)] = Prices::waves (model->keyOf (block->code), day + 1);
    todays.resize (std::size_t (firstWhole));
    wholeCloses.resize (all.size() - std::size_t (firstWhole));

    Worth worth;
    const Table none (wholeCloses.size() * std::size_t (day + 1));
    worth.changes = none;
    worth.lots.resize (wholeCloses.size());
    inParallel (firstWhole, 64, [&] { return none; }, [&] (int i, auto& closes) { readHistory (i, worth, closes); },
                [&] (auto& closes)
                {
                    worth.closes.resize (closes.size());
                    for (std::size_t d = 0; d < closes.size(); ++d)
                        worth.closes[d] += closes[d];
                });
    for (int i = firstWhole; i < int (all.size()); ++i)
        readWhole (i, worth);
}

Instrument& World::add (const std::string& code, Board board)
{
    byCode.emplace (code, int (all.size()));
    auto& i = all.emplace_back();
    i.code = code;
    i.board = board;
    i.traits.key = model->keyOf (code);
    i.bookKey = model->keyOf (code + "book");
    i.auctionKey = model->keyOf (code + "auction");
    return i;
}

// Neighbours by their codes do different things. Banks, mines and breweries are on the main boards only. The first companies are one
// of each kind, so that a small market has them all.
void World::addCompanies (int count)
{
    std::array<int, industryCount> numbers {};
    const int main = shares * 70 / 100, regionCount = int (regions.size());
    for (int c = 0; c < count; ++c)
    {
        const auto n = std::uint64_t (c);
        const int industry = c < industryCount ? c * 7 % industryCount
                           : draw (industries, u (1, n), [=] (const IndustryRow& row) { return c < main || row.young ? row.companies : 0; });
        const int region = c < regionCount ? c : draw (regions, u (2, n << 32), [] (const RegionRow& row) { return row.companies; });
        companies.push_back ({ industry, numbers[std::size_t (industry)]++, region });
    }
}

// Boards follow each other in the order of their codes, so that neighbours stand side by side.
void World::addShares (int n)
{
    // begun: how many in a hundred are listed on the first of these two days; the others follow until the last. Behind them stand
    // those that go public one by one, on four boards in turn, irregularly.
    struct Row { Board board; const char* format; int firstCode, firstCompany, count, type, flags; double limit; const char* first; int begun; const char* last; };
    constexpr auto start = "2016-01-04";
    const int main = n * 40 / 100, shenzhen = n * 15 / 100, small = n * 15 / 100, chiNext = n * 18 / 100;
    const int star = n - main - shenzhen - small - chiNext, listings = std::clamp (25000 / std::max (1, n), 5, 20);
    constexpr int turns = 4;
    addCompanies (n + day / listings + 1);
    const std::array<Row, 11> rows { {
        { boardShanghai, "SH%06d",  600000, 0,                                 main,     v1::objStock,      flagNorthShanghai, 0.1, start, 80, "2022-12-30" },
        { boardShanghai, "SH%06d",  603001, n,                                 day,      v1::objStock,      0,                 0.1, start, 0,  "" },
        { boardStar,     "SH%06d",  688001, main + shenzhen + small + chiNext, star,     v1::objAfterHours, flagNorthShanghai | flagStar, 0.2, "2019-07-22", 10, "2022-12-30" },
        { boardStar,     "SH%06d",  688001 + star, n + 1,                      day,      v1::objAfterHours, flagStar,          0.2, "2019-07-22", 0, "" },
        { boardShenzhen, "SZ%06d",  1,      main,                              shenzhen, v1::objStock,      flagNorthShenzhen, 0.1, start, 95, "2022-12-30" },
        { boardShenzhen, "SZ%06d",  1201,   n + 2,                             day,      v1::objStock,      0,                 0.1, start, 0,  "" },
        { boardSmall,    "SZ%06d",  2001,   main + shenzhen,                   small,    v1::objStock,      flagNorthShenzhen, 0.1, start, 80, "2020-12-31" },
        { boardChiNext,  "SZ%06d",  300001, main + shenzhen + small,           chiNext,  v1::objStock,      flagNorthShenzhen | flagChiNext, 0.2, start, 55, "2022-12-30" },
        { boardChiNext,  "SZ%06d",  301001, n + 3,                             day,      v1::objStock,      flagChiNext,       0.2, start, 0,  "" },
        { boardShanghaiB, "SH%06d", 900901, 0,                                 10,       v1::objBShare,     0, 0.1, start, 100, start },
        { boardShenzhenB, "SZ%06d", 200011, main,                              10,       v1::objBShare,     0, 0.1, start, 100, start } } };

    for (const auto& row : rows)
        for (int k = 0, code = row.firstCode; k < row.count; ++k)
        {
            const bool isNew = row.firstCompany >= n, isB = row.type == v1::objBShare;
            const int company = row.firstCompany + (isNew ? turns : 1) * k, turn = company - n;
            const int firstDay = isNew ? listings * turn + 1 + int (listings * u (3, std::uint64_t (turn)))
                                       : listingDay (row.first, row.last, k, row.count, row.begun);
            if (firstDay > day)
                break;
            if (firstDay < days::upTo (timeFrom (row.first)))                       // the board did not exist yet
                continue;
            auto& i = add (numbered (row.format, code++), row.board);
            i.firstDay = firstDay;
            i.joins = firstDay + (firstDay > 0 ? freeDays : 0);
            i.company = company;
            i.type = row.type;
            i.flags = row.flags;
            i.riskWarning = ! isNew && i.company % 50 == 17;
            const auto [industry, number, region] = companies[std::size_t (company)];
            const int name = (i.riskWarning ? i.company / 50 * 77 : number * 77 + industry * 123)      // no two are called alike
                             % int (firstCharacters.size() * secondCharacters.size());
            const auto& first = firstCharacters[std::size_t (name) % firstCharacters.size()];
            const auto& second = secondCharacters[std::size_t (name) / firstCharacters.size()];
            const auto& about = industries[std::size_t (industry)];
            const auto& trade = about.trade;
            i.name = std::string (i.riskWarning ? "ST" : "") + first.text + second.text
                     + (i.riskWarning ? "" : trade.text) + (isB ? "B" : "");
            i.initials = std::string (i.riskWarning ? "ST" : "") + first.initials + second.initials
                         + (i.riskWarning ? "" : trade.initials) + (isB ? "B" : "");
            if (firstDay > 0 && day - firstDay < newDays)
                i.flags |= flagNew;
            if (i.riskWarning)
                i.flags &= ~(flagNorthShanghai | flagNorthShenzhen);
            else if (! isB && ! isNew)
                i.flags |= flagMargin;
            if (row.board == boardShanghaiB)
                i.decimals = 3;
            const bool isWild = row.limit > 0.1, isHeld = i.riskWarning && ! isWild;
            auto& t = i.traits;
            t.firstDay = firstDay;
            t.industry = model->keyOf (numbered ("BK1100%02d", industry + 1));
            t.base = 700 * std::exp (2.4 * u (t.key, ~0ull));
            const double dearness = std::log (about.years / 25);                       // of its industry: banks -1.4, semiconductors 1
            t.range = (isWild ? 0.058 : isHeld ? 0.035 : 0.054) * (0.7 + 0.5 * u (t.key, ~2ull)) * std::exp (0.34 * dearness);
            t.limit = isHeld ? 0.05 : row.limit;
            t.market = 0.39; t.taste = 0.25 * dearness + (isWild ? 0.18 : -0.1); t.sector = 0.3; t.own = 0.5;
            t.floatShares = 1e8 * std::exp ((industry == banks || industry == insurers ? 6 : 3) * u (t.key, ~1ull));
            t.turnover = std::clamp (std::sqrt (6e8 / t.floatShares) * (0.4 + 1.4 * u (t.key, ~3ull)), 0.15, 4.0);
            i.firstPrice = firstDay > 0 ? t.base / (1.5 + 1.5 * u (t.key, ~4ull)) : t.base;
            const auto key = model->keyOf (i.code + "fin");
            i.firstTotalShares = t.floatShares / (0.5 + 0.5 * u (key, 0));
            i.years = about.years * (0.6 + 0.9 * u (key, 1));
            i.loses = u (key, 9) < (i.riskWarning ? 0.8 : 0.09);
        }
}

void World::addMembers (Instrument& whole, const std::vector<int>& members)
{
    whole.members = members;
    whole.firstDay = day;
    for (int m : members)
    {
        all[std::size_t (m)].wholes.push_back (indexOf (whole));
        whole.firstDay = std::min (whole.firstDay, at (m).joins);
    }
}

void World::addSectors ()
{
    const int shareCount = int (all.size());
    const auto addType = [&] (int type, Board board, const char* id, const char* code, const auto& words, const auto& belongs)
    {
        for (int s = 0; s < int (words.size()); ++s)
        {
            const int index = int (all.size());
            auto& sector = add (numbered (code, s + 1), board);
            sector.type = v1::objSector;
            sector.name = words[std::size_t (s)].text;
            sector.initials = words[std::size_t (s)].initials;
            std::vector<int> members;
            for (int i = 0; i < shareCount; ++i)
                if (belongs (all[std::size_t (i)].company, s))
                {
                    all[std::size_t (i)].sectors.push_back (index);
                    if (at (i).isShareA())
                        members.push_back (i);
                }
            addMembers (sector, members);
            auto& t = sector.traits;
            t.industry = t.key;
            t.base = 100000; t.range = wholeRange;
            auto& block = blocks.emplace_back (Block { numbered (id, s + 1), "", sector.name, sector.code, members });
            blocksById[block.id] = blocksById[block.code] = &block;
            sectorBlocks[type].push_back (&block);
        }
    };
    addType (1, boardIndustry, "qn_2_hy_%02d", "BK1100%02d", industries, [&] (int c, int s) { return companies[std::size_t (c)].industry == s; });
    addType (2, boardConcept, "qn_2_gn_%02d", "BK1200%02d", concepts, [&] (int c, int s)
    {
        const auto& fitting = concepts[std::size_t (s)].industries;
        return std::find (fitting.begin(), fitting.end(), companies[std::size_t (c)].industry) != fitting.end() && mix (std::uint64_t (c) * 12 + std::uint64_t (s)) % 3 == 0;
    });
    addType (3, boardRegion, "qn_2_dy_%02d", "BK1300%02d", regions, [&] (int c, int s) { return companies[std::size_t (c)].region == s; });
}

std::vector<int> World::membersWhere (bool (*fits) (const Instrument&)) const
{
    std::vector<int> found;
    for (int i = 0; i < int (all.size()); ++i)
        if (fits (at (i)))
            found.push_back (i);
    std::sort (found.begin(), found.end(), [this] (int a, int b) { return at (a).code < at (b).code; });
    return found;
}

void World::addBlocks ()
{
    const auto addBlock = [this] (const std::string& id, const char* market, const char* name, const char* code,
                                  std::vector<int> members)
    {
        auto& block = blocks.emplace_back (Block { id, market, name, code, std::move (members) });
        blocksById[block.id] = &block;
        if (! block.market.empty())
            blocksById[block.market] = &block;
    };

    struct Row { const char* id; const char* market; const char* name; const char* code; bool (*fits) (const Instrument&); };
    using I = const Instrument&;
    for (const auto& row : std::initializer_list<Row> {
             { "qn_1_sec_8",   "HS_A",    "沪深A股", "SH000300", [] (I i) { return i.isShareA(); } },
             { "SHind365",     "SH_A",    "上证A股", "SH000001", [] (I i) { return i.board == boardShanghai || i.board == boardStar; } },
             { "SZI00051",     "SZ_A",    "深证A股", "SZ399001", [] (I i) { return i.board == boardShenzhen || i.board == boardSmall || i.board == boardChiNext; } },
             { "SZI00052",     "SZ_ZX",   "中小板",  "SZ399005", [] (I i) { return i.board == boardSmall; } },
             { "SZI00131",     "SZ_CY",   "创业板",  "SZ399006", [] (I i) { return i.board == boardChiNext; } },
             { "qn_1_sec_101", "SZ_KC",   "科创板",  "SH000688", [] (I i) { return i.board == boardStar; } },
             { "SHind366",     "SH_B",    "上证B股", "",         [] (I i) { return i.board == boardShanghaiB; } },
             { "SZI00132",     "SZ_B",    "深证B股", "",         [] (I i) { return i.board == boardShenzhenB; } },
             { "qn_1_sec_1",   "quanbu",  "全部板块", "",        [] (I i) { return i.board >= boardIndustry; } },
             { "qn_1_sec_5",   "hangye",  "行业板块", "",        [] (I i) { return i.board == boardIndustry; } },
             { "qn_1_sec_3",   "gainian", "概念板块", "",        [] (I i) { return i.board == boardConcept; } },
             { "qn_1_sec_4",   "diyu",    "地域板块", "",        [] (I i) { return i.board == boardRegion; } },
             { "qn_1_sec_10",  "BX_GGJH", "北向个股", "",        [] (I i) { return (i.flags & (flagNorthShanghai | flagNorthShenzhen)) != 0; } } })
        addBlock (row.id, row.market, row.name, row.code, membersWhere (row.fits));

    // The largest companies of the first day, by what their free shares were worth. A small market shares out what it has.
    auto largest = membersWhere ([] (I i) { return i.isShareA(); });
    std::erase_if (largest, [this] (int i) { return at (i).firstDay > 0; });
    const auto worth = [this] (int i) { return at (i).traits.floatShares * at (i).traits.base; };
    std::sort (largest.begin(), largest.end(), [&] (int a, int b) { return worth (a) > worth (b); });
    const auto cut = [this] (auto first, auto last)
    {
        std::vector<int> part (first, last);
        std::sort (part.begin(), part.end(), [this] (int a, int b) { return at (a).code < at (b).code; });
        return part;
    };
    const int available = int (largest.size()), first300 = std::min (300, available / 2),
        next500 = std::min (500, available - first300);
    addBlock ("qn_3_000300", "", "沪深300", "SH000300", cut (largest.begin(), largest.begin() + first300));
    addBlock ("qn_3_000905", "", "中证500", "SH000905",
              cut (largest.begin() + first300, largest.begin() + first300 + next500));
    std::erase_if (largest, [this] (int i) { return at (i).board != boardShanghai && at (i).board != boardStar; });
    addBlock ("qn_3_000016", "", "上证50", "SH000016",
              cut (largest.begin(), largest.begin() + std::min (50, int (largest.size()))));

    // The index rows refer to the blocks above; their own lists come last.
    for (const auto& row : indices)
    {
        auto& index = add (row.code, boardIndex);
        index.type = v1::objIndex;
        index.name = row.name;
        index.initials = row.initials;
        addMembers (index, findBlock (row.members)->members);
        index.traits.base = row.first * 100;
        index.traits.range = wholeRange;
        index.byTotal = row.byTotal;
        auto& block = blocks.emplace_back (Block { row.members, "", row.name, row.code, index.members });
        blocksById[block.code] = &block;
    }
    for (const auto& row : std::initializer_list<Row> {
             { "qn_1_sec_2",   "ZS_ZH", "综合指数", "", [] (I i) { return i.board == boardIndex; } },
             { "qn_1_sec_6",   "ZS_SH", "上证指数", "", [] (I i) { return i.board == boardIndex && i.code[1] == 'H'; } },
             { "qn_1_sec_7",   "ZS_SZ", "深证指数", "", [] (I i) { return i.board == boardIndex && i.code[1] == 'Z'; } },
             { "qn_1_sec_103", "ZS_CY", "成长指数", "", [] (I i) { return i.code == "SZ399006" || i.code == "SH000688"; } },
             { "qn_1_sec_19",  "",      "全部品种", "", [] (I) { return true; } } })
        addBlock (row.id, row.market, row.name, row.code, membersWhere (row.fits));
}

World::Walker::Walker (const World& w, const Instrument& i, int f)
    : world (w), instrument (i), traits (i.traits), close (std::int64_t (i.firstPrice)), first (f),
      canPause (i.isShareA() && i.code != "SH600000" && i.code != "SZ000001"), pays (i.isShareA() && ! i.loses)
{
    now.number = i.firstDay - 1;
    const int spans = i.firstDay / milestoneDays;                 // before the first milestone
    if (const int passed = std::min (first / milestoneDays - spans, int (i.milestones.size())); passed > 0)
    {
        now.number = (spans + passed) * milestoneDays - 1;
        close = i.milestones[std::size_t (passed) - 1].close;
        traits.floatShares = i.milestones[std::size_t (passed) - 1].floatShares;
        traits.interest = i.milestones[std::size_t (passed) - 1].interest;
        traits.home *= traits.floatShares / i.traits.floatShares;
    }
    if (const auto known = world.industryWaves.find (traits.industry); known != world.industryWaves.end())
        industry = &known->second;
    findReport (days::year (std::max (now.number, i.firstDay)));
}

// Once a year, in June or July.
void World::Walker::findReport (int year)
{
    for (nextReport = 0; nextReport <= std::max (now.number, instrument.firstDay); ++year)
        nextReport = days::firstOfJune (year) + int (40 * u (traits.key, 8ull * std::uint64_t (year) + 6));
}

// The owners get a part of what the company earns, and so little that no price of the past is adjusted to less than nothing.
void World::Walker::payOwners ()
{
    const double v = u (traits.key, 8ull * std::uint64_t (days::year (now.number)) + 7);
    const auto cash = std::int64_t (std::min (double (close) / instrument.years * (0.35 - 0.2 * v), 0.02 / traits.home));
    if (cash == 0)
        return;
    now.bonus = v < 0.3 && close > 1800 ? 0.3 : 0;                 // of dear shares
    now.cash = instrument.price (cash);
    ref = std::llround (double (close - cash) / (1 + now.bonus));
    traits.floatShares *= 1 + now.bonus;
    traits.home *= 1 + now.bonus;
}

bool World::Walker::next ()
{
    if (now.number >= world.day)
        return false;
    const int d = ++now.number;
    ref = close;
    now.cash = now.bonus = 0;
    reports = d == nextReport;
    if (reports)
    {
        findReport (days::year (d) + 1);
        if (pays)
            payOwners();
    }

    const auto& mood = world.moods[std::size_t (d)];
    const double wave = industry != nullptr ? (*industry)[std::size_t (d)] : w (traits.industry, std::uint64_t (d));
    const double limit = traits.limit;
    if (instrument.firstDay > 0 && d < instrument.firstDay + freeDays)
        traits.limit = 0;
    if (canPause && (d % 3 == 0 || d == instrument.firstDay))
        pausing = u (traits.key, std::uint64_t (8 * (d / 3) + 5)) < 0.004;
    now.floatShares = traits.floatShares;
    if (d < first)
    {
        close = world.model->closeOf (traits, d, ref, mood, wave);      // whether it is traded or not, it is talked about
        if (pausing)
            close = ref;
    }
    else
    {
        now.day = world.model->makeDay (traits, d, ref, mood, wave);
        if (pausing)
        {
            now.day.range = 0;
            now.day.start = double (ref);
            now.day.lots = 0;
        }
        now.day.yuan = 1 / instrument.scale();
        now.day.value = double (ref) * now.day.yuan * traits.floatShares;
        close = now.day.close();
    }
    traits.limit = limit;
    return true;
}

void World::readHistory (int index, Worth& worth, Table& closes)
{
    auto& i = all[std::size_t (index)];
    i.past.resize (keptDays - 1);
    Walker walker (*this, i, day - keptDays + 1);
    std::vector<std::int64_t> ends;
    ends.reserve (std::size_t (std::max (0, day - i.firstDay + 1)));
    std::vector<std::pair<std::size_t, std::int64_t>> changes;
    const auto wholeWeight = [&] (int whole) { return std::llround (8 * weightIn (at (whole), i)); };
    std::int64_t end = 0, lots = 0;                                 // lots: of the last days
    std::vector<double> moves;                                      // of the last days on which it traded
    i.reports.push_back ({ 0, i.traits.base / i.scale() / i.years });
    while (walker.next())
    {
        const auto hands = walker.now.number < i.joins ? 0 : std::int64_t (walker.now.floatShares / 100);
        if (const auto begin = hands * walker.ref; begin != end)
            changes.push_back ({ std::size_t (walker.now.number), begin - end });
        ends.push_back (end = hands * walker.close);
        const int back = day - walker.now.number;
        if (back == 0)
            todays[std::size_t (index)] = walker.now.day;
        else if (back < keptDays)
            i.past[std::size_t (back) - 1] = walker.now.day;
        if (back > 0 && back <= meanDays)
            lots += walker.now.day.lots;
        if (back > 0 && back <= 2 * keptDays && ! walker.pausing)
            moves.push_back (double (walker.close) / double (walker.ref));
        if ((walker.now.number + 1) % Walker::milestoneDays == 0)
            i.milestones.push_back ({ walker.close, walker.now.floatShares, walker.traits.interest });
        if (walker.reports)
            i.reports.push_back ({ days::midnight (walker.now.number), i.price (walker.ref) / i.years });
        if (walker.now.cash > 0)
            i.exRights.push_back ({ days::midnight (walker.now.number), walker.now.cash, walker.now.bonus });
    }
    for (int w : i.wholes)
    {
        auto* sums = &closes[std::size_t (w - firstWhole) * std::size_t (day + 1) + std::size_t (i.firstDay)];
        const auto weight = wholeWeight (w);
        for (std::size_t d = 0; d < ends.size(); ++d)
            sums[d] += weight * ends[d];
    }
    {
        const std::lock_guard guard (worth.lock);
        for (int w : i.wholes)
        {
            for (const auto& [d, change] : changes)
                worth.changes[std::size_t (w - firstWhole) * std::size_t (day + 1) + d] += wholeWeight (w) * change;
            worth.lots[std::size_t (w - firstWhole)] += lots;
        }
    }
    i.floatShares = walker.now.floatShares;
    i.totalShares = i.firstTotalShares * i.floatShares / i.traits.floatShares;
    const auto key = model->keyOf (i.code + "fin");
    const auto& industry = industries[std::size_t (companies[std::size_t (i.company)].industry)];
    const double earnings = i.reports.back().earnings;
    i.navPerShare = earnings * 100 / (industry.profitability * (0.6 + 0.8 * u (key, 2)));
    i.debtRatio = 100 - (100 - industry.debts) * (0.7 + 0.6 * u (key, 5));
    i.eps = earnings * (i.loses ? -0.2 - 1.5 * u (key, 10) : 1);
    for (auto [count, kept] : { std::pair { std::ptrdiff_t (2), &i.change2 }, { 4, &i.change4 }, { 9, &i.change9 }, { 19, &i.change19 } })
        *kept = std::accumulate (moves.end() - std::min (count, std::ssize (moves)), moves.end(), 1.0, std::multiplies());
    int traded = 0;
    for (auto d = i.past.begin(); d != i.past.end() && traded < meanDays; ++d)
        if (d->lots > 0)
        {
            i.lotsPerMinute += double (d->lots) / meanDays / minutesPerDay;
            ++traded;
        }
}

//==============================================================================
// Indices and sectors

void World::readWhole (int index, const Worth& worth)
{
    auto& i = all[std::size_t (index)];
    auto& closes = wholeCloses[std::size_t (index - firstWhole)];
    closes.reserve (std::size_t (day + 1));
    auto price = std::int64_t (i.traits.base);
    std::int64_t end = 0;
    for (auto d = std::size_t (index - firstWhole) * std::size_t (day + 1); closes.size() <= std::size_t (day); ++d)
    {
        const auto begin = end + worth.changes[d];
        end = worth.closes[d];
        closes.push_back (price = begin > 0 ? std::llround (double (price) * (double (end) / double (begin))) : price);
    }

    for (int m : i.members)
        i.floatShares += at (m).floatShares;
    i.lotsPerMinute = double (worth.lots[std::size_t (index - firstWhole)]) / meanDays / minutesPerDay;
    i.totalShares = i.floatShares;
    for (auto [count, kept] : { std::pair { 2, &i.change2 }, { 4, &i.change4 }, { 9, &i.change9 }, { 19, &i.change19 } })
        *kept = double (wholeRef (index, day)) / double (wholeRef (index, std::max (0, day - count)));
}

double World::weightIn (const Instrument& whole, const Instrument& member) const
{
    return whole.byTotal ? member.firstTotalShares / member.traits.floatShares : 1;
}

std::int64_t World::wholeRef (int index, int number) const
{
    return number == 0 ? std::int64_t (at (index).traits.base) : wholeCloses[std::size_t (index - firstWhole)][std::size_t (number) - 1];
}

double World::closeOf (int index, int number) const  { return at (index).price (wholeRef (index, number + 1)); }

std::shared_ptr<const WholeDay> World::wholeDay (int index, int number, const Basket& basket) const
{
    return basket.make (*model, wholeRef (index, number), wholeRef (index, number + 1), at (index).traits.range);
}

const WholeDay& World::wholeToday (int index) const
{
    return *at (index).whole.get ([&] { return wholeDay (index, day, recentBasket (index, day)); });
}

Basket World::recentBasket (int index, int number) const
{
    Basket basket;
    for (int m : at (index).members)
        if (const Day& d = past (m, day - number); d.shape != nullptr)
        {
            double shares = number < at (m).joins ? 0 : at (m).floatShares;                 // of that day
            for (auto event = at (m).exRights.rbegin(); event != at (m).exRights.rend() && event->time > days::midnight (number); ++event)
                shares /= 1 + event->bonus;
            basket.add (*model, d, shares, weightIn (at (index), at (m)));
        }
    return basket;
}

std::shared_ptr<const World::Baskets> World::basketsOf (int index) const
{
    const std::lock_guard guard (basketsLock);
    if (basketsIndex == index)
        return baskets;
    constexpr int slices = 8;                                       // always as many: the order of a sum shows in its last digits
    std::vector<Baskets> parts (slices, Baskets (std::size_t (day + 1)));
    const auto& members = at (index).members;
    inParallel (slices, 1, [&] (int slice)
    {
        for (auto m = std::size_t (slice); m < members.size(); m += slices)
        {
            const auto& member = at (members[m]);
            const double weight = weightIn (at (index), member);
            walk (member, [&] (const HistoryDay& d)
            {
                parts[std::size_t (slice)][std::size_t (d.number)].add (*model, d.day, d.number < member.joins ? 0 : d.floatShares, weight);
            });
        }
    });
    for (std::size_t slice = 1; slice < slices; ++slice)
        for (std::size_t d = 0; d < parts[0].size(); ++d)
            parts[0][d].add (parts[slice][d]);
    basketsIndex = index;
    return baskets = std::make_shared<const Baskets> (std::move (parts[0]));
}

void World::eachWholeDay (int index, int first, int last, const std::function<void (int, const WholeDay&)>& each) const
{
    const auto old = first <= day - keptDays ? basketsOf (index) : nullptr;
    inParallel (last - first + 1, 8, [&] (int place)
    {
        const int number = first + place;
        if (number == day)
            each (place, wholeToday (index));
        else
            each (place, *wholeDay (index, number, old != nullptr ? (*old)[std::size_t (number)] : recentBasket (index, number)));
    });
}

std::shared_ptr<const Day> World::dayOf (int index, int number) const
{
    if (number < at (index).firstDay || number > day)
        return nullptr;
    if (index >= firstWhole)
    {
        const auto whole = number > day - keptDays ? wholeDay (index, number, recentBasket (index, number))
                                                   : wholeDay (index, number, (*basketsOf (index))[std::size_t (number)]);
        return { whole, &whole->day };
    }
    return std::make_shared<const Day> (number > day - keptDays ? past (index, day - number)
                                                                : history (at (index))[std::size_t (number - at (index).firstDay)].day);
}

std::vector<HistoryDay> World::history (const Instrument& i) const
{
    std::vector<HistoryDay> found;
    found.reserve (std::size_t (std::max (0, day - i.firstDay + 1)));
    walk (i, [&] (const HistoryDay& d) { found.push_back (d); });
    return found;
}

const Day& World::past (int index, int back) const
{
    return back == 0 ? today (index) : at (index).past[std::size_t (back) - 1];
}

int World::indexOf (const std::string& code) const
{
    const auto found = byCode.find (code);
    return found == byCode.end() ? -1 : found->second;
}

const Instrument* World::find (const std::string& code) const
{
    const int index = indexOf (code);
    return index < 0 ? nullptr : &at (index);
}

const Block* World::findBlock (const std::string& id) const
{
    const auto found = blocksById.find (id);
    return found == blocksById.end() ? nullptr : found->second;
}

const std::vector<const Block*>& World::sectorsOf (int type) const
{
    return sectorBlocks[type >= 1 && type <= 3 ? type : 0];
}

}
