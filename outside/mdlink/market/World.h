#pragma once

// Everything there is on one data day: instruments with their prices, sectors, blocks. Immutable once made, any thread;
// the market makes a new one when a trading day begins.

#include <atomic>
#include <cstdint>
#include <deque>
#include <functional>
#include <memory>
#include <mutex>
#include <string>
#include <unordered_map>
#include <vector>

#include "mdlink/market/Basket.h"
#include "mdlink/market/BigPages.h"
#include "mdlink/records.h"

namespace mdlink::market {

enum Board { boardShanghai, boardStar, boardShenzhen, boardSmall, boardChiNext, boardShanghaiB, boardShenzhenB,
             boardIndex, boardIndustry, boardConcept, boardRegion };

// Made by whoever asks first; the value is the same whoever makes it.
template <class T> class Lazy
{
public:
    ~Lazy ()  { delete value.load(); }

    bool isKnown () const  { return value.load (std::memory_order_acquire) != nullptr; }

    template <class Make> const T& get (const Make& make) const
    {
        if (const T* known = value.load (std::memory_order_acquire))
            return *known;
        const T* made = new T (make());
        const T* expected = nullptr;
        if (value.compare_exchange_strong (expected, made, std::memory_order_acq_rel))
            return *made;
        delete made;
        return *expected;
    }

private:
    mutable std::atomic<const T*> value { nullptr };
};

struct Instrument
{
    std::string code, name, initials;
    Board board = boardShanghai;
    int type = v1::objStock, flags = 0, decimals = 2;
    int company = -1;                    // B shares: that of the A share
    int firstDay = 0;
    int joins = 0;                       // from this day on it moves indices and sectors: not while it is new and has no limit
    bool riskWarning = false;
    Traits traits;                       // of the first day
    double firstPrice = 0;               // in price units, before its first day
    double firstTotalShares = 0;
    double years = 0;                    // of profit that a share costs when the company reports
    bool loses = false;                  // makes a loss instead
    bool byTotal = false;                // an index whose members weigh by all their shares, not by the free ones
    std::vector<int> members;            // of an index or a sector, by code
    std::vector<int> sectors;            // industry, concepts, region
    std::vector<int> wholes;             // all indices and sectors that it is a member of
    std::uint64_t bookKey = 0, auctionKey = 0;

    // Of the data day
    double floatShares = 0, totalShares = 0, eps = 0, navPerShare = 0, debtRatio = 0;
    std::vector<v1::ExRight_t> exRights;                            // all so far, oldest first
    struct Report { std::int64_t time = 0; double earnings = 0; };
    std::vector<Report> reports;                                    // what a share earns in a year: from its first day, and from each report on
    double change2 = 1, change4 = 1, change9 = 1, change19 = 1;     // close / reference over so many days before on which it traded
    double lotsPerMinute = 0;                                       // mean of the last five such days
    struct Milestone { std::int64_t close = 0; double floatShares = 0, interest = 0; };
    std::vector<Milestone> milestones;                              // of a share, see Walker
    std::vector<Day> past;                                          // of a share: the days before, latest first; empty ones before its first
    Lazy<std::vector<double>> amounts;                              // up to the end of each minute, in price units x shares
    Lazy<std::vector<int>> trades;                                  // number of trades up to the end of each minute
    struct PastFlow { std::int64_t net2 = 0, net4 = 0, net9 = 0; };
    Lazy<PastFlow> pastFlow;
    Lazy<std::shared_ptr<const WholeDay>> whole;                    // index, sector

    bool isIndex () const       { return board >= boardIndex; }
    bool isShareA () const      { return board <= boardChiNext; }
    bool afterHours () const    { return type == v1::objAfterHours; }
    double scale () const       { return decimals == 3 ? 1000 : 100; }
    double price (std::int64_t units) const  { return double (units) / scale(); }
};

struct Block
{
    std::string id, market, name, code;  // market: "SH_A"; code: instrument under which it is quoted
    std::vector<int> members;            // by code
};

// One day of an instrument's history.
struct HistoryDay
{
    int number = 0;
    Day day;
    double floatShares = 0;
    double cash = 0, bonus = 0;          // of an ex-right event on this day, in yuan and shares a share
};

class World
{
public:
    World () = default;                                             // knows nothing
    World (std::shared_ptr<const Prices>, int stocks, int dataDay);

    int dataDay () const                                            { return day; }
    const Prices& prices () const                                   { return *model; }
    const std::deque<Instrument>& instruments () const              { return all; }
    const Instrument& at (int index) const                          { return all[std::size_t (index)]; }
    const Instrument* find (const std::string& code) const;         // null = unknown
    int indexOf (const std::string& code) const;                    // -1 = unknown
    int indexOf (const Instrument& i) const                         { return indexOf (i.code); }
    const Day& today (int index) const                              { return index < firstWhole ? todays[std::size_t (index)] : wholeToday (index).day; }
    const WholeDay& wholeToday (int index) const;                   // of an index or a sector

    const Block* findBlock (const std::string& id) const;           // id, market, code of a sector or an index
    const std::vector<const Block*>& sectorsOf (int type) const;    // 1 industry, 2 concept, 3 region

    static constexpr int keptDays = 20;
    const Day& past (int index, int back) const;                    // of a share; 0 = the data day, up to 19; empty before the first day
    std::shared_ptr<const Day> dayOf (int index, int number) const; // any day of any instrument; null before its first
    double closeOf (int index, int number) const;                   // of an index or a sector on a day that is over

    // An index or a sector on each of these days, oldest first: each (place, const WholeDay&), on several threads.
    void eachWholeDay (int index, int first, int last, const std::function<void (int, const WholeDay&)>& each) const;

    // A share's days between these two, oldest first: each (const HistoryDay&).
    template <class Each> void walk (const Instrument& i, const Each& each, int first = 0, int last = 1 << 30) const
    {
        Walker walker (*this, i, first);
        while (walker.now.number < last && walker.next())
            if (walker.now.number >= first)
                each (walker.now);
    }
    std::vector<HistoryDay> history (const Instrument&) const;

private:
    // A day follows from the one before. The first walk leaves a milestone every so many days, at which later ones begin.
    struct Walker
    {
        static constexpr int milestoneDays = 126;   // a multiple of the three days that a share pauses

        Walker (const World&, const Instrument&, int first);        // some days before the first one come too, with their prices only
        bool next ();
        void findReport (int year);
        void payOwners ();

        const World& world;
        const Instrument& instrument;
        Traits traits;
        std::int64_t ref = 0, close;
        const std::vector<double>* industry = nullptr;
        const int first;
        const bool canPause;                        // a share may be suspended for three days
        const bool pays;                            // its owners, on the days of its reports: these are ex-right days
        int nextReport = -1;
        bool pausing = false, reports = false;
        HistoryDay now;
    };

    struct Company { int industry, number, region; };               // number: in its industry
    double weightIn (const Instrument& whole, const Instrument& member) const;      // of a free share
    void addCompanies (int count);
    void addShares (int count);
    void addSectors ();
    void addBlocks ();
    void addMembers (Instrument&, const std::vector<int>&);
    struct Worth;
    using Table = std::vector<std::int64_t, BigPages<std::int64_t>>;    // of every index and sector, of every day
    void readHistory (int index, Worth&, Table& closes);
    void readWhole (int index, const Worth&);
    std::int64_t wholeRef (int index, int number) const;
    std::shared_ptr<const WholeDay> wholeDay (int index, int number, const Basket&) const;
    Basket recentBasket (int index, int number) const;
    using Baskets = std::vector<Basket>;                            // one a day
    std::shared_ptr<const Baskets> basketsOf (int index) const;
    std::vector<int> membersWhere (bool (*) (const Instrument&)) const;
    Instrument& add (const std::string& code, Board);

    std::shared_ptr<const Prices> model;
    int day = -1, shares = 0;
    std::vector<Company> companies;
    std::deque<Instrument> all;
    std::unordered_map<std::string, int> byCode;
    std::vector<Day> todays;                                        // of the shares
    int firstWhole = 0;                                             // indices and sectors stand behind all shares
    std::vector<std::vector<std::int64_t>> wholeCloses;             // of all days

    // Of the index or sector that was last asked for its history: a chart asks again and again.
    mutable std::mutex basketsLock;
    mutable int basketsIndex = -1;
    mutable std::shared_ptr<const Baskets> baskets;
    std::vector<Mood> moods;
    std::unordered_map<std::uint64_t, std::vector<double>> industryWaves;      // by the key of the industry
    std::deque<Block> blocks;
    std::unordered_map<std::string, const Block*> blocksById;
    std::vector<const Block*> sectorBlocks[4];
};

}
