#include "mdlink/market/World.h"

#include <array>
#include <cstdio>

#include "mdlink/market/Names.h"
#include "mdlink/market/TradingDays.h"
#include "mdlink/market/Workers.h"

namespace mdlink::market {

namespace {

enum Flag { flagChiNext = 1, flagStar = 2, flagMargin = 4, flagNew = 8, flagNorthShanghai = 16,
            flagNorthShenzhen = 32 };

constexpr int newEvery = 20, freeDays = 5, newDays = 60;           // listings on ChiNext; days without a limit; days called new

std::string numbered (const char* format, int number)
{
    char text[32];
    std::snprintf (text, sizeof text, format, number);
    return text;
}

}

// What the members of all indices and sectors were worth, day after day: at the close, and how much more when the next day
// began. Whole numbers: the sums are the same in any order.
struct World::Worth
{
    Table closes, changes;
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
        i.traits.logBase = std::log (i.traits.base);
    marketWaves = model->marketWaves (day + 1);
    for (const auto* block : sectorBlocks[1])
        industryWaves[model->keyOf (block->code)] = Prices::waves (model->keyOf (block->code), day + 1);
    todays.resize (std::size_t (firstWhole));
    wholeCloses.resize (all.size() - std::size_t (firstWhole));

    Worth worth;
    const Table none (wholeCloses.size() * std::size_t (day + 1));
    worth.changes = none;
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

// Boards follow each other in the order of their codes, so that neighbours stand side by side.
void World::addShares (int n)
{
    struct Row { Board board; const char* format; int firstCode, firstCompany, count, type, flags; double limit; };
    const int main = n * 40 / 100, shenzhen = n * 15 / 100, small = n * 15 / 100, chiNext = n * 18 / 100;
    const int star = n - main - shenzhen - small - chiNext;
    const std::array<Row, 8> rows { {
        { boardShanghai, "SH%06d",  600000, 0,                                 main,     v1::objStock,      flagNorthShanghai, 0.1 },
        { boardStar,     "SH%06d",  688001, main + shenzhen + small + chiNext, star,     v1::objAfterHours, flagNorthShanghai | flagStar, 0.2 },
        { boardShenzhen, "SZ%06d",  1,      main,                              shenzhen, v1::objStock,      flagNorthShenzhen, 0.1 },
        { boardSmall,    "SZ%06d",  2001,   main + shenzhen,                   small,    v1::objStock,      flagNorthShenzhen, 0.1 },
        { boardChiNext,  "SZ%06d",  300001, main + shenzhen + small,           chiNext,  v1::objStock,      flagNorthShenzhen | flagChiNext, 0.2 },
        { boardChiNext,  "SZ%06d",  301001, n,                                 std::max (0, day / newEvery), v1::objStock, flagChiNext, 0.2 },
        { boardShanghaiB, "SH%06d", 900901, 0,                                 10,       v1::objBShare,     0, 0.1 },
        { boardShenzhenB, "SZ%06d", 200011, main,                              10,       v1::objBShare,     0, 0.1 } } };

    for (const auto& row : rows)
        for (int k = 0; k < row.count; ++k)
        {
            auto& i = add (numbered (row.format, row.firstCode + k), row.board);
            const int c = i.company = row.firstCompany + k, name = c / 20;
            const bool isNew = c >= n, isB = row.type == v1::objBShare;
            i.type = row.type;
            i.flags = row.flags;
            i.riskWarning = ! isNew && c % 50 == 17;
            const auto& first = firstCharacters[std::size_t (name % 20)];
            const auto& second = secondCharacters[std::size_t (name / 20 % 16)];
            const auto& trade = trades[std::size_t (c % 20)];
            i.name = std::string (i.riskWarning ? "ST" : "") + first.text + second.text
                     + (i.riskWarning ? "" : trade.text) + (isB ? "B" : "");
            i.initials = std::string (i.riskWarning ? "ST" : "") + first.initials + second.initials
                         + (i.riskWarning ? "" : trade.initials) + (isB ? "B" : "");
            if (isNew)
            {
                i.firstDay = newEvery * (k + 1);
                if (day - i.firstDay < newDays)
                    i.flags |= flagNew;
            }
            else if (i.riskWarning)
                i.flags &= ~(flagNorthShanghai | flagNorthShenzhen);
            else if (! isB)
                i.flags |= flagMargin;
            if (row.board == boardShanghaiB)
                i.decimals = 3;
            auto& t = i.traits;
            t.industry = model->keyOf (numbered ("BK1100%02d", c % 20 + 1));
            t.base = 300 * std::exp (3.2 * u (t.key, ~0ull));
            t.range = 0.035;
            t.limit = i.riskWarning && row.limit == 0.1 ? 0.05 : row.limit;
            t.market = 0.4; t.sector = 0.25; t.own = 0.5;
            t.floatShares = 1e8 * std::exp (3 * u (t.key, ~1ull));
            i.firstTotalShares = t.floatShares / (0.5 + 0.5 * u (model->keyOf (i.code + "fin"), 0));
        }
}

void World::addMembers (Instrument& whole, const std::vector<int>& members)
{
    whole.members = members;
    for (int m : members)
        all[std::size_t (m)].wholes.push_back (indexOf (whole));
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
            t.base = 100000; t.range = 0.02;
            auto& block = blocks.emplace_back (Block { numbered (id, s + 1), "", sector.name, sector.code, members });
            blocksById[block.id] = blocksById[block.code] = &block;
            sectorBlocks[type].push_back (&block);
        }
    };
    addType (1, boardIndustry, "qn_2_hy_%02d", "BK1100%02d", industries, [] (int c, int s) { return c % 20 == s; });
    addType (2, boardConcept, "qn_2_gn_%02d", "BK1200%02d", concepts,
             [] (int c, int s)
    {
        const auto drawn = mix (std::uint64_t (c));
        const int one = int (drawn % 12), other = int (drawn / 12 % 11);
        return one == s || other + (other >= one ? 1 : 0) == s;
    });
    addType (3, boardRegion, "qn_2_dy_%02d", "BK1300%02d", regions, [] (int c, int s) { return c / 3 % 12 == s; });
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

    // The largest companies by what their free shares were worth at the start. A small market shares out what it has.
    auto largest = membersWhere ([] (I i) { return i.isShareA(); });
    std::erase_if (largest, [this] (int i) { return at (i).company >= shares; });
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
        index.traits.range = 0.014;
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
    : world (w), instrument (i), traits (i.traits), close (std::int64_t (i.traits.base)), first (f),
      canPause (i.isShareA() && i.code != "SH600000" && i.code != "SZ000001")
{
    now.number = i.firstDay - 1;
    const int spans = i.firstDay / milestoneDays;                 // before the first milestone
    if (const int passed = std::min (first / milestoneDays - spans, int (i.milestones.size())); passed > 0)
    {
        now.number = (spans + passed) * milestoneDays - 1;
        close = i.milestones[std::size_t (passed) - 1].close;
        traits.floatShares = i.milestones[std::size_t (passed) - 1].floatShares;
    }
    if (const auto known = world.industryWaves.find (traits.industry); known != world.industryWaves.end())
        industry = &known->second;
    if (i.isShareA())
        findExRight (days::year (std::max (now.number, i.firstDay)));
}

// Once a year, in June or July.
void World::Walker::findExRight (int year)
{
    for (exRight = 0; exRight <= std::max (now.number, instrument.firstDay); ++year)
        exRight = days::firstOfJune (year) + int (40 * u (traits.key, 8ull * std::uint64_t (year) + 6));
}

void World::Walker::applyExRight ()
{
    const int year = days::year (now.number);
    const double v = u (traits.key, 8ull * std::uint64_t (year) + 7);
    const auto cash = std::max<std::int64_t> (1, std::int64_t (double (close) * (0.005 + 0.02 * v)));
    now.bonus = v < 0.2 ? 0.3 : 0;
    now.cash = instrument.price (cash);
    ref = std::llround (double (close - cash) / (1 + now.bonus));
    traits.floatShares *= 1 + now.bonus;
    findExRight (year + 1);
}

bool World::Walker::next ()
{
    if (now.number >= world.day)
        return false;
    const int d = ++now.number;
    ref = close;
    now.cash = now.bonus = 0;
    if (d == exRight)
        applyExRight();

    const Prices::Waves waves { world.marketWaves[std::size_t (d)],
                                industry != nullptr ? (*industry)[std::size_t (d)] : w (traits.industry, std::uint64_t (d)) };
    const double limit = traits.limit;
    if (instrument.firstDay > 0 && d < instrument.firstDay + freeDays)
        traits.limit = 0;
    if (canPause && (d % 3 == 0 || d == instrument.firstDay))
        pausing = u (traits.key, std::uint64_t (8 * (d / 3) + 5)) < 0.004;
    now.floatShares = traits.floatShares;
    if (d < first)
        close = pausing ? ref : world.model->closeOf (traits, d, ref, waves);
    else
    {
        now.day = world.model->makeDay (traits, d, ref, waves);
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
    std::int64_t end = 0;
    while (walker.next())
    {
        const auto hands = std::int64_t (walker.now.floatShares / 100);
        if (const auto begin = hands * walker.ref; begin != end)
            changes.push_back ({ std::size_t (walker.now.number), begin - end });
        ends.push_back (end = hands * walker.close);
        if (const int back = day - walker.now.number; back == 0)
            todays[std::size_t (index)] = walker.now.day;
        else if (back < keptDays)
            i.past[std::size_t (back) - 1] = walker.now.day;
        if ((walker.now.number + 1) % Walker::milestoneDays == 0)
            i.milestones.push_back ({ walker.close, walker.now.floatShares });
        if (walker.now.cash > 0)
            i.exRights.push_back ({ days::midnight (walker.now.number), walker.now.cash, walker.now.bonus });
    }
    for (int w : i.wholes)
    {
        auto* sums = &closes[std::size_t (w - firstWhole) * std::size_t (day + 1) + std::size_t (i.firstDay)];
        for (std::size_t d = 0; d < ends.size(); ++d)
            sums[d] += ends[d];
    }
    {
        const std::lock_guard guard (worth.lock);
        for (int w : i.wholes)
            for (const auto& [d, change] : changes)
                worth.changes[std::size_t (w - firstWhole) * std::size_t (day + 1) + d] += change;
    }
    i.floatShares = walker.now.floatShares;
    i.totalShares = i.firstTotalShares * i.floatShares / i.traits.floatShares;
    const auto key = model->keyOf (i.code + "fin");
    const double profit = i.traits.base / i.scale() / (10 + 50 * u (key, 1)) * i.firstTotalShares;
    i.eps = profit / i.totalShares;
    i.navPerShare = i.eps * 100 / (4 + 16 * u (key, 2));
    double change = 1, lots = 0;
    for (int back = 1; back < keptDays; ++back)
    {
        if (const Day& d = i.past[std::size_t (back) - 1]; d.shape != nullptr)
        {
            change *= double (d.close()) / double (d.ref);
            if (back <= 5)
                lots += double (d.lots);
        }
        for (auto [count, kept] : { std::pair { 2, &i.change2 }, { 4, &i.change4 }, { 9, &i.change9 },
                                    { 19, &i.change19 } })
            if (back == count)
                *kept = change;
    }
    i.lotsPerMinute = lots / 5 / minutesPerDay;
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
    {
        i.floatShares += at (m).floatShares;
        i.lotsPerMinute += at (m).lotsPerMinute;
    }
    i.totalShares = i.floatShares;
    for (auto [count, kept] : { std::pair { 2, &i.change2 }, { 4, &i.change4 }, { 9, &i.change9 }, { 19, &i.change19 } })
        *kept = double (wholeRef (index, day)) / double (wholeRef (index, std::max (0, day - count)));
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
            double shares = at (m).floatShares;                     // of that day
            for (auto event = at (m).exRights.rbegin(); event != at (m).exRights.rend() && event->time > days::midnight (number); ++event)
                shares /= 1 + event->bonus;
            basket.add (*model, d, shares);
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
            walk (at (members[m]), [&] (const HistoryDay& d) { parts[std::size_t (slice)][std::size_t (d.number)].add (*model, d.day, d.floatShares); });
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
