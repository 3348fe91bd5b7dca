// Strategies and trades of the built-in services: what they accept, which stocks they choose, what their money becomes.

#include "Market.h"

#include <atomic>
#include <chrono>
#include <cmath>
#include <filesystem>
#include <future>
#include <nlohmann/json.hpp>
#include <set>
#include <thread>

#include "mdlink/account.h"
#include "mdlink/messages.h"
#include "mdlink/my_stocks.h"
#include "mdlink/services.h"
#include "mdlink/services/Factors.h"
#include "mdlink/services/Series.h"
#include "mdlink/services/Service.h"
#include "mdlink/services/Simulation.h"
#include "mdlink/strategy.h"

using namespace test;
using Json = nlohmann::ordered_json;
namespace services = mdlink::services;

namespace {

// Requests below are made as this user under this account name, except where a test asks as
// somebody else on purpose.
const std::string user = "10001", name = "80010001";

// Makes the ids that the service gives out, a letter and a running number: ('s', 3) is the
// strategy "s3", ('t', 3) the trade "t3".
std::string numbered (char letter, int number)  { return std::string (1, letter) += std::to_string (number); }

// The built-in market as a set of functions, for tests that call pastOf or simulate directly and
// not through a request. They then read the same prices as the service does. The functions are
// given by position, so their order must follow that of the members of services::Market.
const services::Market builtIn { mdlink::market::now, mdlink::market::quote, mdlink::market::dayBars, mdlink::market::dayFlows, mdlink::market::priceAt,
                                 mdlink::market::timeBelow };

// A market whose layer is started afresh for each test, with helpers that make a request and take
// its JSON answer apart. The helpers are static, so tests without the fixture can use them too, as
// StrategySignals does with conditions.
struct Strategies : Market
{
    // The options are set between the end of the layer and its restart. Tests that bring options
    // of their own keep to the same order: end, set, restart.
    Strategies ()   { services::Options o; o.tradePort = -2; mdl_fini(); services::setOptions (o); restart(); }
    // Ends the layer before the default options return, so that neither a running service nor the
    // options of this test reach the next one.
    ~Strategies ()  { mdl_fini(); services::setOptions ({}); }

    // Parses without exceptions: an answer that is no JSON becomes a discarded value instead of
    // throwing here. The helpers below take "data" out of what this returns.
    static Json ask (const std::function<void (const mdlink::Reply&)>& operation)  { return Json::parse (text (operation), nullptr, false); }
    static Json strategies ()  { return ask ([] (const auto& r) { strategy_mgr::getStrategyList (user, name, "", r); })["data"]; }
    static Json trades ()      { return ask ([] (const auto& r) { tradeStrategy_mgr::getStrategyList (user, name, "", r); })["data"]; }

    // Builds the document of a selection with a single group. conditions ("200102") gives
    // {"params":[{"hasAndOr":1,"ids":"200102"}],"selfParams":[]}. What is passed as more lands
    // inside the group right behind the ids, so it has to begin with a comma. A join of 2 lets a
    // stock fit one of several ids, as the selection test shows.
    static std::string conditions (const std::string& ids, int join = 1, const std::string& more = "")
    {
        return R"({"params":[{"hasAndOr":)" + std::to_string (join) + R"(,"ids":")" + ids + "\"" + more + "}],\"selfParams\":[]}";
    }
    // Returns the codes in the order of the answer, since the selection test also checks how they
    // are sorted.
    static std::vector<std::string> chosen (const std::string& document)
    {
        std::vector<std::string> codes;
        // A refused document has no list; null is then iterated as empty and no codes come back. A
        // test that wants to see the refusal has to look at the code of the answer.
        const Json list = ask ([&] (const auto& r) { strategy_factor::getStockResult (user, document, r); })["data"]["dataList"];
        for (const auto& stock : list)
            codes.push_back (stock["id"]);
        return codes;
    }
};

// Needs no layer, as its series are made by hand. Each case lies exactly on a limit, where the
// last bits of a floating-point sum could tip the comparison, and none of them may count as
// crossed.
TEST (StrategySignals, AgreeWithTheChartWhereValuesAreEqual)
{
    // One day for each close, numbered from 0, with open, high and low equal to the close and a
    // volume of 100. A case then changes just what it is about.
    const auto seriesOf = [] (const std::vector<double>& closes)
    {
        services::Series s;
        for (const double close : closes)
            s.add (s.count(), close, close, close, close, 100, 0, 0);
        return s;
    };
    // 1.05 has no exact binary form, so the average of twenty such closes may differ from the
    // close in its last digits. A bare comparison could take that for a fall below the average.
    // Day 29 is the last one and has enough days behind it for each rule.
    const auto resting = seriesOf (std::vector<double> (30, 1.05));
    for (const char* rule : { "ma10", "ma20", "maCross" })
        EXPECT_FALSE (services::sellSignal (rule, resting, 29)) << rule;

    // On day 9 the averages of five and ten days are 11 and 10.5. On day 10 both are 10.2 (51 / 5
    // and 102 / 10), and from day 11 on the short one lies below, at 10.2 against 10.3. The sale
    // belongs to the first day on which the short one is no longer above, and is not repeated
    // afterwards. The loop starts at 9 because ten closes are needed.
    const auto turning = seriesOf ({ 10, 10, 10, 10, 10, 11, 11, 11, 11, 11, 7, 11, 11 });        // above, equal, below
    for (int day = 9; day < turning.count(); ++day)
        EXPECT_EQ (services::sellSignal ("maCross5_10", turning, day), day == 10) << day;

    const auto riseAbove3 = services::Conditions::read (Strategies::conditions ("200102"), {});
    ASSERT_TRUE (riseAbove3);
    // In binary 1.03 / 1 - 1 comes out slightly above 0.03, so a plain "more than 3 %" would
    // accept it. The close of 1.03 must be refused and 1.04 accepted.
    for (const double close : { 1.03, 1.04 })
        EXPECT_EQ (riseAbove3->hold (seriesOf ({ 1, close }), 1), close > 1.03) << close;

    auto swinging = seriesOf ({ 10 });
    swinging.add (1, 10, 10.3, 10, 10, 100, 0, 0);                  // by 3 %
    // The range runs from 1.1 to 2.1 and the last close is 1.4, so (1.4 - 1.1) / (2.1 - 1.1) is
    // 0.3, again right on the limit.
    std::vector<double> low (20, 1.5);                             // ends at 30 % of its range
    low.front() = 1.1;
    low[1] = 2.1;
    low.back() = 1.4;
    // The last close is higher by 2e-15, which is rounding and no rise. The volume is doubled
    // below, so that the condition on volume is met and the price alone decides.
    auto resumed = seriesOf ({ 9, 9, 9, 9, 9, 10 / 1.1, 10 / 1.1 + 2e-15 });        // after an ex-right event
    resumed.volume.back() = 200;
    for (const auto& [id, series] : { std::pair ("200501", swinging), { "20060101", seriesOf (low) }, { "3004", resumed } })
        EXPECT_FALSE (services::Conditions::read (Strategies::conditions (id), {})->hold (series, series.count() - 1)) << id;
}

// Walks the catalogue that the user chooses from and reads each leaf as a condition, so that an
// entry which the service offers but cannot evaluate is noticed here.
TEST_F (Strategies, CatalogueLeavesAreAllUsable)
{
    const Json data = ask ([] (const auto& r) { strategy_factor::getXgfactor (user, r); })["data"];
    const int last = services::dayNumber (at ("2024-01-04"));
    const auto past = services::pastOf (builtIn, "SH600000", { last - 400, last, 400, 0 });
    const auto& series = past.latest();
    // Stands for a user whose lists hold no stocks; leaves that refer to a list can be read all
    // the same.
    const auto noGroups = [] (const std::string&) { return std::vector<std::string> {}; };
    int factors = 0, leaves = 0, fitting = 0;
    std::set<std::string> ids;
    // A std::function, as the lambda calls itself for the children. The ASSERT lines inside it
    // leave only the current call, so the walk goes on with the next node after a failure.
    const std::function<void (const Json&)> walk = [&] (const Json& node)
    {
        // The set is shared by the whole walk, so an id may not occur twice anywhere in the
        // catalogue, not even once as a group and once as a leaf.
        ASSERT_TRUE (ids.insert (node["id"]).second) << node["id"];
        const std::string title = node["title"];
        for (const char* reserved : { "-", " ", ",", ":", ">>", "且", "或" })
            EXPECT_EQ (title.find (reserved), std::string::npos) << title;
        // A node with children is checked for its id and title only; just the leaves are read as
        // conditions.
        if (node.contains ("child"))
        {
            for (const auto& child : node["child"])
                walk (child);
            return;
        }
        ++leaves;
        // One document serves each kind of leaf: it also carries an empty list title and a custom
        // range from 0 without an upper end, for those leaves that ask for them.
        const auto read = services::Conditions::read (conditions (node["id"], 2, R"(,"titles":"","canMinCustom":"0","canMaxCustom":"")"), noGroups);
        ASSERT_TRUE (read.has_value()) << node["id"];
        // Every fiftieth day is enough to see whether a condition can hold at all; the bool adds 0
        // or 1.
        for (int i = 0; i < series.count(); i += 50)
            fitting += read->hold (series, i);
    };
    for (const auto& group : data)
        for (const auto& factor : group["list"])
        {
            ++factors;
            walk (factor);
        }
    EXPECT_GT (factors, 20);
    EXPECT_GT (leaves, 100);
    // On average a leaf has to hold on more than one of the days tried. Conditions that can be
    // read but never come true would not pass unnoticed.
    EXPECT_GT (fitting, leaves);
    // An unknown id and a text that is no JSON are both refused with code 1, rather than answered
    // with an empty choice.
    EXPECT_EQ (ask ([] (const auto& r) { strategy_factor::getStockResult (user, conditions ("999901"), r); })["code"], 1);
    EXPECT_EQ (ask ([] (const auto& r) { strategy_factor::getStockResult (user, "no document", r); })["code"], 1);
    EXPECT_EQ (ask ([] (const auto& r) { strategy_factor::getSellRule (user, r); })["data"].size(), 3u);
    EXPECT_EQ (ask ([] (const auto& r) { strategy_factor::getBuyPriority (user, r); })["data"].size(), 2u);
}

// The stocks chosen now are those whose quotes say so, also after days without trade and on ex-right days.
TEST_F (Strategies, SelectionAgreesWithTheQuotes)
{
    // Each document that was tried goes into the first set, and into the second once it has found
    // a stock under some seed. The comparison at the end fails for a condition that never found
    // anything, for which "found equals expected" would mean little.
    std::set<std::string> documents, chosenBy;                      // on a quiet day one may find nothing
    for (options.seed = 1; options.seed <= 6; ++options.seed)
    {
        SCOPED_TRACE (options.seed);
        // Odd seeds look at a winter morning during trade, even ones at an evening in July, when
        // ex-right days are frequent. Each of the two moments gets three different markets.
        const bool isSeason = options.seed % 2 == 0;
        time = isSeason ? "2024-07-05 16:00:00" : "2024-01-05 10:30:00";
        restart();
        v1::stBlock all;
        v1::QNdata_GetBlockInfo ("qn_1_sec_8", all);
        // Works out the expected stocks from the quotes alone and compares them with what the
        // service chose from its own series. Shares whose quote has status 8 must not be chosen,
        // whatever their figures say.
        const auto expect = [&] (const std::string& document, const std::function<bool (const v1::Dyna&)>& fits)
        {
            std::set<std::string> expected;
            for (const auto& code : all.stocks)
                if (const auto q = mdlink::market::quote (code); q.status != 8 && fits (q.dyna))
                    expected.insert (code);
            const auto found = chosen (document);
            // Compared as sets, because the order is a matter of its own and is checked below.
            EXPECT_EQ (std::set<std::string> (found.begin(), found.end()), expected) << document;
            documents.insert (document);
            if (! expected.empty())
                chosenBy.insert (document);
            // The list has to fall by today's change. The tolerance lets neighbours whose changes
            // differ only by rounding stand in either order. An empty list or a single stock
            // passes.
            for (std::size_t i = 1; i < found.size(); ++i)
                ASSERT_GE (mdlink::market::quote (found[i - 1]).dyna.changeRatio + 1e-5, mdlink::market::quote (found[i]).dyna.changeRatio);
        };
        expect (conditions ("200102"), [] (const v1::Dyna& d) { return d.changeRatio > 3; });
        auto today = conditions ("200102");
        // The document ends with "]}", so two characters before its end is the inside of the empty
        // selfParams list. What is put there is midnight of the current day in milliseconds, as
        // text. Asking for today explicitly must choose the same stocks as not asking for a day.
        today.insert (today.size() - 2, R"({"abbrs":"writeTime","value":")" + std::to_string (at (time.substr (0, 10)) * 1000) + "\"}");
        expect (today, [] (const v1::Dyna& d) { return d.changeRatio > 3; });
        // With a join of 2 the ids are alternatives: falling, or up by more than 5 %. No stock
        // could meet both together.
        expect (conditions ("200104,200103", 2), [] (const v1::Dyna& d) { return d.changeRatio < 0 || d.changeRatio > 5; });
        expect (conditions ("3004"), [] (const v1::Dyna& d) { return d.changeRatio > 0 && d.volumeRatio > 1.5; });
        expect (conditions ("300203"), [] (const v1::Dyna& d) { return d.volumeRatio > 2; });
        // The limit of 1e-8 instead of 0 keeps a change that is mere rounding from being expected
        // as a rise.
        if (! isSeason)                                             // an ex-right day in between is rounded in one of them only
            expect (conditions ("200401"), [] (const v1::Dyna& d) { return d.change20Day > 1e-8; });
        // A negative ratio comes from a loss, and a company that loses money must not pass as a
        // cheap one.
        expect (conditions ("400301"), [] (const v1::Dyna& d) { return d.peDynamic >= 0 && d.peDynamic < 20; });
        // This id takes its range from the two custom fields, which are sent as text. Both ends
        // belong to the range.
        expect (conditions ("300399", 1, R"(,"canMinCustom":"100000000","canMaxCustom":"200000000")"), [] (const v1::Dyna& d) { return d.amount >= 1e8 && d.amount <= 2e8; });
        // With a join of 3 the group brings a list of its own, and the finer id in it is what the
        // expectation follows: a positive net amount.
        expect (conditions ("300501", 3, R"(,"andOrList":[{"ids":"30050101"}])"), [] (const v1::Dyna& d) { return d.mainNet > 0; });
        // The condition names one of the user's own lists by its title. The three codes are what
        // that list holds from the start.
        expect (conditions ("1004", 2, R"(,"titles":"观察")"), [] (const v1::Dyna& d) { return d.code == "SH600001" || d.code == "SZ000002" || d.code == "SZ002001"; });
    }
    EXPECT_EQ (chosenBy, documents);
}

// Follows one strategy from its first save to its deletion, with the ids, error codes and events
// that belong to each step.
TEST_F (Strategies, SavedChangedDeleted)
{
    // Two strategies are there from the start, so the first one saved gets "s3".
    ASSERT_EQ (strategies().size(), 2u);
    const Json first = strategies()[0];
    std::vector<std::string> events;
    // Collects the events of this user, to be compared in one go after all the saves.
    xgcl::subSSE (user, "m", [&] (const std::string& event) { events.push_back (event); });
    const auto save = [&] (const std::string& title, const std::string& tree)
    {
        return ask ([&] (const auto& r) { strategy_mgr::saveStrategy (user, name, "", title, 0, tree, first["huiCeTree"], "{}", "0", "0050", r); });
    };
    const std::string tree = conditions ("200101");
    EXPECT_EQ (save ("新策略", tree)["data"]["id"], "s3");
    // A title that exists already means a change: the id stays and the conditions are replaced. No
    // second entry appears.
    EXPECT_EQ (save ("新策略", conditions ("200102"))["data"]["id"], "s3");
    EXPECT_EQ (strategies()[2]["tiaoJianTree"], conditions ("200102"));
    // An empty title and a broken document are refused with code 1. Neither may send an event,
    // which is why just two are expected for the four saves.
    EXPECT_EQ (save ("", tree)["code"], 1);
    EXPECT_EQ (save ("另一个", "{")["code"], 1);
    EXPECT_EQ (events, (std::vector<std::string> (2, R"(data:{"type":"strategy","dk":"0050"})")));

    const auto remove = [] (const std::string& id) { return ask ([&] (const auto& r) { strategy_mgr::delStrategy (user, name, "", id, "", r); })["code"].get<int>(); };
    EXPECT_EQ (remove ("s1"), 5);                                   // a trade runs it
    // The same deletion answers 0 the first time and 4 the second, when the id is no longer known.
    EXPECT_EQ (remove ("s3"), 0);
    EXPECT_EQ (remove ("s3"), 4);
    EXPECT_EQ (save ("新策略", tree)["data"]["id"], "s4");            // an id is never used again
}

// Goes through the limits on trades: one for each strategy, a title used once, and five running at
// a time.
TEST_F (Strategies, Trades)
{
    const std::string rules = strategies()[0]["huiCeTree"];
    // Saves six strategies, "s3" to "s8". Five of them get trades; the last stays free for the
    // test of the title.
    for (int i = 0; i < 6; ++i)
        ask ([&] (const auto& r) { strategy_mgr::saveStrategy (user, name, "", std::to_string (i) + "号策略", 0, conditions ("200101"), rules, "{}", "4", "", r); });
    const auto add = [] (const std::string& title, const std::string& strategy)
    {
        return ask ([&] (const auto& r) { tradeStrategy_mgr::addStrategy (user, name, "", title, 1, 1, strategy, "", r); });
    };
    const auto switchTo = [] (const std::string& id, unsigned on) { return ask ([&] (const auto& r) { tradeStrategy_mgr::oprStrategy (user, name, "", id, on, "", r); }); };
    // "s1" has a trade already, which is code 6, while an unknown strategy is code 4.
    EXPECT_EQ (add ("交易", "s1")["code"], 6);
    EXPECT_EQ (add ("交易", "s99")["code"], 4);
    // Trades are counted separately from strategies. Their numbers agree here because there were
    // two of each at the start.
    for (int i = 3; i < 8; ++i)
        EXPECT_EQ (add (std::to_string (i) + "号", numbered ('s', i))["data"]["id"], numbered ('t', i));
    // "s8" is known and has no trade yet, so the repeated title is the one reason left for the
    // refusal.
    EXPECT_EQ (add ("3号", "s8")["code"], 2);
    EXPECT_EQ (trades()[0]["yxzt"], 1);
    // "t1" is running already, so these four bring the number to five. The time of the start is
    // answered in milliseconds, while the clock of the market counts seconds.
    for (int i = 3; i < 7; ++i)
        EXPECT_EQ (switchTo (numbered ('t', i), 1)["data"]["runTime"], at (time) * 1000);
    // The sixth is refused with code 3. Switching on one that runs already is no new start and
    // must succeed although the limit is reached. Stopping "t3" then makes room for "t7".
    EXPECT_EQ (switchTo ("t7", 1)["code"], 3);
    EXPECT_EQ (switchTo ("t3", 1)["code"], 0);                      // runs already
    EXPECT_EQ (switchTo ("t3", 0)["code"], 0);
    EXPECT_EQ (switchTo ("t7", 1)["code"], 0);
    const auto remove = [] (const std::vector<std::pair<std::string, std::string>>& list)
    {
        return ask ([&] (const auto& r) { tradeStrategy_mgr::delStrategy (user, name, "", list, "", r); })["code"].get<int>();
    };
    // One unknown id spoils the whole request: "t3" must still be there, so the count remains at
    // the two first trades and the five new ones.
    EXPECT_EQ (remove ({ { "t3", "s3" }, { "t99", "" } }), 4);
    EXPECT_EQ (trades().size(), 7u);
    EXPECT_EQ (remove ({ { "t3", "s3" }, { "t4", "s4" } }), 0);
    EXPECT_EQ (trades().size(), 5u);
    ask ([] (const auto& r) { tradeStrategy_mgr::stopAllStrategy (user, name, "", r); });
    for (const Json list = trades(); const auto& trade : list)
        EXPECT_EQ (trade["yxzt"], 0);
}

// The money at the end is what was there at first and what every closed and open position has brought.
TEST_F (Strategies, FiguresOfARunFitTogether)
{
    for (options.seed = 1; options.seed <= 6; ++options.seed)
    {
        SCOPED_TRACE (options.seed);
        restart();
        for (const std::string id : { "s1", "s2" })
        {
            SCOPED_TRACE (id);
            const Json report = ask ([&] (const auto& r) { xgcl::getProfitReport (name, "", id, r); })["data"];
            const Json open = ask ([&] (const auto& r) { xgcl::getPosition (name, "", id, r); })["data"]["list"];
            // The page size of 2000 is meant to bring the whole list at once; the counts below
            // would not fit if a page were cut off.
            const Json closed = ask ([&] (const auto& r) { xgcl::getPositionHistory (name, "", id, "", "", "buyTime", true, r, 1, 2000); })["data"]["list"];
            const Json deals = ask ([&] (const auto& r) { xgcl::getTradeDetail (name, "", id, "", "", "ctime", true, r, 1, 2000); })["data"]["list"];
            ASSERT_GE (closed.size(), 5u);
            // A closed position has a purchase and a sale, an open one has only its purchase.
            EXPECT_EQ (deals.size(), 2 * closed.size() + open.size());
            EXPECT_EQ (report["yields"].size(), 120u);                    // 120 days ago up to yesterday's close
            EXPECT_NEAR (report["totalAssets"].get<double>(), report["availableFunds"].get<double>() + report["totalMarketValue"].get<double>(), 0.01);
            EXPECT_NEAR (report["yield"].get<double>(), report["totalAssets"].get<double>() / 100000 - 1, 1e-9);

            // Of dividends and bonus shares no deal tells: what was held in the evening before gets them.
            double cash = 100000, profit = 0, won = 0;
            std::map<std::string, int> held;
            std::map<std::string, std::vector<v1::ExRight_t>> rights;
            // Pays out what fell due up to the given moment. A date is a prefix of a time on that
            // day and so sorts before it: "2024-07-05" <= "2024-07-05 09:30:00". Events of the day
            // of a deal are thus settled before the deal. Each event is removed once paid, and
            // those from before the first purchase find no shares and pay nothing.
            const auto payOut = [&] (const std::string& until)
            {
                for (auto& [code, events] : rights)
                    for (; ! events.empty() && mdlink::market::dateText (events.front().time) <= until; events.erase (events.begin()))
                    {
                        // The dividend is for the shares held before the bonus shares arrive, so
                        // this line has to come first. Bonus shares are rounded to the nearest
                        // whole one: 150 shares with 0.25 each give 37.5 and so 38.
                        cash += held[code] * events.front().cash;
                        held[code] += int (held[code] * events.front().bonus + 0.5);
                    }
            };
            for (const auto& d : deals)
            {
                if (! rights.contains (d["secCode"]))
                    mdlink::helper::get_exright_stock (d["secCode"], rights[d["secCode"]]);
                // Has to come before the deal is booked. Otherwise shares bought on the ex-right
                // day would receive the dividend, and shares sold on it would lose theirs.
                payOut (d["execTime"]);
                const double money = d["execVolume"].get<double>() * d["execAvgPrice"].get<double>();
                const bool sale = d["type"] == 1;
                // A sale costs 0.08 % of its amount and a purchase 0.03 %. Both are already
                // contained in the funds that the report shows.
                cash += sale ? money * 0.9992 : -money * 1.0003;
                held[d["secCode"]] += d["execVolume"].get<int>() * (sale ? -1 : 1);
                EXPECT_GE (held[d["secCode"]], 0);
                // The deals are listed with rounded prices, so this sum may slip a little below
                // zero although the run itself never spent more than it had.
                EXPECT_GE (cash, -50);
            }
            // Events after the last deal still count for what is held now.
            payOut (time);
            for (const auto& c : closed)
            {
                profit += c["yingkui"].get<double>();
                won += c["yingkui"] > 0;
                EXPECT_LT (c["buyTime"], c["sellTime"]);
                EXPECT_TRUE (id != "s1" || c["holdingDays"] <= 8);                  // five, and up to three suspended ones
            }
            EXPECT_NEAR (cash, report["availableFunds"].get<double>(), 100);           // prices are shown in hundredths
            EXPECT_NEAR (report["winningRate"].get<double>(), won / double (closed.size()), 1e-9);
            EXPECT_LE (open.size(), 5u);
            for (const auto& p : open)                                  // the running day counts, too
            {
                const auto bought = p["buyTime"].get<std::string>().substr (0, 10);
                // Counts the days in the curve after the purchase. As the curve ends with
                // yesterday, today is added for a position that was bought earlier. Bought on 3
                // January and seen on the 5th, that is one day of the curve, the 4th, and the
                // running one: 2. A purchase of today gives 0.
                const auto since = std::count_if (report["yields"].begin(), report["yields"].end(), [&] (const Json& day) { return day["time"].get<std::string>() > bought; });
                EXPECT_EQ (p["holdingDays"], since + (bought < std::string (time).substr (0, 10))) << p;
            }

            // Start and end are the same moment, and both belong to the window: the deal itself
            // must be found, and nothing of another time with it.
            const Json window = ask ([&] (const auto& r) { xgcl::getTradeDetail (name, "", id, deals[3]["execTime"], deals[3]["execTime"], "ctime", true, r, 1, 2000); })["data"]["list"];
            for (const auto& d : window)
                EXPECT_EQ (d["execTime"], deals[3]["execTime"]);
            EXPECT_FALSE (window.empty());
        }
        // An unknown id alone is answered with null; within a list it is simply left out, and the
        // others are still answered.
        EXPECT_TRUE (ask ([] (const auto& r) { xgcl::getProfitReport (name, "", "s9", r); })["data"].is_null());
        EXPECT_EQ (ask ([] (const auto& r) { xgcl::getRevenue (name, "", { "s1", "s9", "s2" }, r); })["data"].size(), 2u);
    }
}

// Compares the figures of the trade that runs from the start with each other, as the same quantity
// is shown by several requests.
TEST_F (Strategies, RunningTrade)
{
    const Json overview = ask ([] (const auto& r) { strategyTrade_data::getTradeStrategyListData (user, name, "", r); })["data"];
    ASSERT_EQ (overview["listData"].size(), 1u);
    const Json figures = ask ([] (const auto& r) { strategyTrade_data::getStrategyTradeData (user, name, "", "s1", r); })["data"];
    EXPECT_EQ (figures["strategyTotalReturnRate"], overview["listData"]["s1"]["strategyTotalReturnRate"]);
    // With one running trade, the figure for all of them together must be the figure of that
    // trade.
    EXPECT_NEAR (overview["topData"]["todayReturnRate"].get<double>(), figures["todayReturnRate"].get<double>(), 1e-9);
    EXPECT_NEAR (figures["excessReturnRate"].get<double>(), figures["strategyReturnRate"].get<double>() - figures["benchmarkReturnRate"].get<double>(), 1e-5);
    const Json curve = ask ([] (const auto& r) { strategyTrade_data::getStrategyEarnings (user, name, "", "s1", r); })["data"];
    EXPECT_EQ (curve.size(), 60u);
    // A year counts 250 trading days. The curve has 60 closed days and the total includes the
    // running one, hence 61. A total of 10 % becomes 1.1 ^ (250 / 61) - 1, about 48 %.
    for (const auto& [ofAYear, total] : { std::pair ("annualizedStrategyReturnRate", "strategyReturnRate"), { "annualizedBenchmarkReturnRate", "benchmarkReturnRate" } })
        EXPECT_NEAR (figures[ofAYear].get<double>(), std::pow (1 + figures[total].get<double>(), 250.0 / 61) - 1, 1e-9) << "of this moment, as the total is";
    const std::string first = curve[0]["date"], last = curve[59]["date"];
    // Counts the lines of the log up to the last day of the curve. With levels 0 there are none,
    // and without a first day the log reaches less far back than the curve does.
    const auto lines = [&] (unsigned levels, const std::string& from)
    {
        return ask ([&] (const auto& r) { strategyTrade_data::getTradeLogsWithStrategy (name, "", "s1", last, from, levels, r, 1, 20000); })["data"].size();
    };
    EXPECT_GT (lines (1, first), lines (1, ""));
    EXPECT_EQ (lines (0, first), 0u);
    EXPECT_TRUE (ask ([] (const auto& r) { strategyTrade_data::getStrategyTradeData (user, name, "", "s2", r); })["data"].is_null());
    EXPECT_FALSE (ask ([] (const auto& r) { strategyTrade_data::getOrderListWithStrategy (name, "", "s1", r); })["data"].empty());

    mdlink::market::setClock (at ("2024-01-08 08:40:00"));           // today's figures are not known yet
    // The key is missing rather than 0, so that "not known yet" cannot be mistaken for a day
    // without profit.
    EXPECT_FALSE (ask ([] (const auto& r) { strategyTrade_data::getStrategyTradeData (user, name, "", "s1", r); })["data"].contains ("todayProfit"));
    // The data is itself a JSON document packed into a string, so it has to be parsed a second
    // time.
    const Json slogan = Json::parse (ask ([] (const auto& r) { yxhd::QNdata_getZhanJi (10001, r); })["data"].get<std::string>());
    EXPECT_EQ (slogan["stockPoolName"], "低估值反弹");
}

// What a company earns is known from its report on: a strategy of the past reads the figures of then, also of one that pays nothing.
TEST (SharesOfThePast, HaveTheEarningsOfTheirTime)
{
    // The clock first stands at the end of 2022, so that the figures fetched below are those known
    // on that day. They have to be taken before the clock moves on.
    const BuiltInMarket market ("2022-12-30 16:00:00");
    v1::stBlock all;
    v1::QNdata_GetBlockInfo ("qn_1_sec_8", all);
    const auto then = v1::QNdata_getFin ({ all.stocks.begin(), all.stocks.end() });
    mdlink::market::setClock (at ("2024-01-05 16:00:00"));
    const int day = services::dayNumber (at ("2022-12-30 00:00:00"));
    for (const auto& finance : then)
    {
        // Read from 2024, with a period that reaches 300 days beyond the day in question. Later
        // reports are therefore within reach, and the series that holds on that day must still
        // carry the earlier figures.
        const auto past = services::pastOf (builtIn, finance->code, { day - 10, day + 300, 60 });
        const auto* series = past.last (day).series;
        EXPECT_NEAR (series->eps, finance->eps, 1e-9) << finance->code;
        EXPECT_NEAR (series->navPerShare, finance->navPerShare, 1e-9) << finance->code;
    }
    // Makes sure that the market contains companies with a loss, without which that case would not
    // have been tried.
    EXPECT_TRUE (std::any_of (then.begin(), then.end(), [] (const auto& finance) { return finance->eps < 0; }));
}

// What has risen most is bought first: also on an ex-right day that is what the quotes say.
TEST (SharesOfThePast, RiseAsTheirQuotesDo)
{
    // With 2000 shares enough of them have their ex-right day on this very date; the count at the
    // end insists on more than ten.
    const BuiltInMarket market ("2024-07-05 16:00:00", 2000);
    const auto today = at ("2024-07-05 00:00:00");
    const int day = services::dayNumber (today);
    int number = 0;
    for (const auto& code : services::shareCodes())
    {
        std::vector<v1::ExRight_t> events;
        mdlink::helper::get_exright_stock (code, events);
        const auto quote = mdlink::market::quote (code);
        // Only shares whose latest event is today's are compared. The check for an empty list must
        // stay in front, as back() may not be called on one.
        if (events.empty() || events.back().time != today || quote.status == 8)
            continue;
        const auto past = services::pastOf (builtIn, code, { day - 10, day, 60 });
        const auto [series, i] = past.last (day);
        // The value by which the ranking sorts must be the change in the quote, which is measured
        // from the adjusted close of the day before.
        EXPECT_NEAR (services::Ranking ("zhangFu").value (*series, i), quote.dyna.changeRatio, 1e-5) << code;
        ++number;
    }
    EXPECT_GT (number, 10);
}

// A trade buys when it is started and shows that at once; once stopped it earns and sells nothing more.
TEST_F (Strategies, TradeFromItsStartToItsStop)
{
    const auto figures = [] { return ask ([] (const auto& r) { strategyTrade_data::getStrategyTradeData (user, name, "", "s3", r); })["data"]; };
    const auto log = [] { return ask ([] (const auto& r) { strategyTrade_data::getTradeLogsWithStrategy (name, "", "s3", "2024-02-01", "2024-01-01", 1, r, 1, 20000); })["data"]; };
    const auto turn = [] (unsigned on) { ask ([&] (const auto& r) { tradeStrategy_mgr::oprStrategy (user, name, "", "t3", on, "", r); }); };
    const std::string rules = strategies()[0]["huiCeTree"];
    ask ([&] (const auto& r) { strategy_mgr::saveStrategy (user, name, "", "涨", 0, conditions ("200101"), rules, "{}", "4", "", r); });
    ask ([] (const auto& r) { tradeStrategy_mgr::addStrategy (user, name, "", "涨", 1, 1, "s3", "", r); });
    // Asked before the trade is switched on: the saved strategy has positions of its own from the
    // moment at which it was saved.
    const Json bought = ask ([] (const auto& r) { xgcl::getPosition (name, "", "s3", r); })["data"]["list"];
    ASSERT_FALSE (bought.empty());
    for (const auto& position : bought)                                // nor does a saved strategy buy before it is there
        EXPECT_EQ (position["buyTime"], "2024-01-05 10:30:00");
    turn (1);
    const auto index = [] { return mdlink::market::quote ("SH000300").dyna.lastPrice; };
    // Kept from the moment of the start, since the benchmark is measured from here and not from
    // the close of the day before.
    const double indexThen = index();
    const Json first = log();
    std::string purchase;                                              // others may wait at their limits
    for (const auto& line : first)
    {
        EXPECT_EQ (line["queryDate"], "2024-01-05 10:30:00");
        // Keeps the last line that tells of a purchase; the lines are recognised by the word they
        // begin with.
        if (line["logMessage"].get<std::string>().starts_with ("买入"))
            purchase = line["logMessage"];
    }
    v1::stBlock all;
    v1::QNdata_GetBlockInfo ("qn_1_sec_8", all);
    int priced = 0;
    for (const auto& code : all.stocks)                                // at the price that the user sees
    {
        const auto d = mdlink::market::quote (code).dyna;
        char end[40];
        std::snprintf (end, sizeof end, "股 %.2f元", d.lastPrice);
        // The line has to name the share between blanks and end with its quoted price in
        // hundredths. Exactly one share of the whole market may match both.
        priced += purchase.find (" " + d.name + " ") != std::string::npos && purchase.ends_with (end);
    }
    EXPECT_EQ (priced, 1) << first;
    // Right after the start nothing but costs can have changed the total, so it stays below a
    // tenth of a percent. With no earlier high, the drawdown is that loss itself, or 0 if there is
    // none.
    EXPECT_LT (std::abs (figures()["strategyTotalReturnRate"].get<double>()), 0.001);
    EXPECT_NEAR (figures()["maxDrawdown"].get<double>(), std::max (0.0, -figures()["strategyTotalReturnRate"].get<double>()), 1e-9);
    // Rates for a year and the ratios built on them are left out on the first day, not filled with
    // numbers drawn from a few minutes.
    for (const char* ofAYear : { "annualizedStrategyReturnRate", "annualizedExcessReturnRate", "sharpeRatio", "sortinoRatio", "calmarRatio" })
        EXPECT_FALSE (figures().contains (ofAYear)) << ofAYear;

    mdlink::market::setClock (at ("2024-01-08 09:40:00"));             // what is bought at the open shows in the morning
    EXPECT_EQ (log().back()["queryDate"], "2024-01-08 09:30:00");
    EXPECT_NEAR (figures()["benchmarkReturnRate"].get<double>(), index() / indexThen - 1, 1e-9);       // over the same time
    turn (0);
    // Taken directly after the stop. The whole answer must be the same after the close of that
    // day, though prices have moved on.
    const Json then = figures(), lines = log();
    mdlink::market::setClock (at ("2024-01-08 16:00:00"));
    EXPECT_EQ (figures(), then);
    mdlink::market::setClock (at ("2024-01-25 14:00:00"));
    const Json later = figures();
    // Weeks later the results are still those of the stop. Only what is said of "today" has to go,
    // because it belonged to the day of the stop.
    for (const char* key : { "strategyTotalReturnRate", "positionValue", "floatProfit", "closePositionCount", "benchmarkReturnRate" })
        EXPECT_EQ (later[key], then[key]) << key;
    EXPECT_TRUE (then.contains ("todayReturnRate") && ! later.contains ("todayReturnRate"));
    EXPECT_EQ (log(), lines);

    mdlink::market::setClock (at ("2024-01-25 20:00:00"));             // started again in the evening, stopped on its first morning
    turn (1);
    // In the evening the quote of the index is the day's close, from which a trade started after
    // the close is measured.
    const double close = index();
    mdlink::market::setClock (at ("2024-01-26 10:00:00"));
    const double sinceClose = index() / close - 1;
    turn (0);
    // The moment of the stop, the evening of the same day and the next trading day. The benchmark
    // must stay at the value it had when the trade was stopped.
    for (const char* moment : { "2024-01-26 10:00:00", "2024-01-26 16:00:00", "2024-01-29 10:00:00" })
    {
        mdlink::market::setClock (at (moment));
        EXPECT_NEAR (figures()["benchmarkReturnRate"].get<double>(), sinceClose, 1e-9) << moment;
    }
}

// The trade is started on Friday at 10:30, after the chosen minute, and buys at once. From Monday
// on it has to wait for 10:02.
TEST_F (Strategies, ARunningTradeBuysAtTheMinuteThatWasChosen)
{
    Json rules = Json::parse (strategies()[0]["huiCeTree"].get<std::string>());
    rules["buyTime"] = "10:02";
    ask ([&] (const auto& r) { strategy_mgr::saveStrategy (user, name, "", "涨", 0, conditions ("200101"), rules.dump(), "{}", "4", "", r); });
    ask ([] (const auto& r) { tradeStrategy_mgr::addStrategy (user, name, "", "涨", 1, 1, "s3", "", r); });
    ask ([] (const auto& r) { tradeStrategy_mgr::oprStrategy (user, name, "", "t3", 1, "", r); });
    // The time of the newest line in the log, which tells when something was last bought.
    const auto latest = []
    {
        return ask ([] (const auto& r) { strategyTrade_data::getTradeLogsWithStrategy (name, "", "s3", "2024-02-01", "2024-01-01", 1, r, 1, 20000); })["data"].back()["queryDate"].get<std::string>();
    };
    // Ten seconds before the minute the newest line is still Friday's. Ten seconds after it began,
    // the purchase is there and bears the full minute, 10:02:00, not the moment of the question.
    for (const auto& [now, bought] : { std::pair ("10:01:50", "2024-01-05 10:30:00"), { "10:02:10", "2024-01-08 10:02:00" } })
    {
        mdlink::market::setClock (at (std::string ("2024-01-08 ") + now));
        EXPECT_EQ (latest(), bought) << now;
    }
}

// What was bought of the user's own list stays bought when the list changes, is renamed or goes.
TEST_F (Strategies, ARunningTradeKeepsItsPast)
{
    const std::string rules = strategies()[0]["huiCeTree"];
    ask ([&] (const auto& r) { strategy_mgr::saveStrategy (user, name, "", "自选", 0, conditions ("1004", 2, R"(,"titles":"观察")"), rules, "{}", "4", "", r); });
    ask ([] (const auto& r) { tradeStrategy_mgr::addStrategy (user, name, "", "自选", 1, 1, "s3", "", r); });
    ask ([] (const auto& r) { zxg::uploadStockList (user, "", 2, "SH600001,SZ000002", r); });            // it begins with this one
    ask ([] (const auto& r) { tradeStrategy_mgr::oprStrategy (user, name, "", "t3", 1, "", r); });
    const auto log = [] { return ask ([] (const auto& r) { strategyTrade_data::getTradeLogsWithStrategy (name, "", "s3", "2024-02-01", "2024-01-01", 1, r, 1, 20000); })["data"]; };
    mdlink::market::setClock (at ("2024-01-10 16:00:00"));
    const Json before = log();
    ASSERT_GT (before.size(), 1u);
    // Looks for the name with a blank on each side, so that a name which is part of a longer one
    // does not match.
    const auto isOf = [] (const Json& line, const char* code) { return line["logMessage"].get<std::string>().find (" " + v1::QNdata_GetCNName (code) + " ") != std::string::npos; };
    for (const auto& line : before)
        EXPECT_TRUE (isOf (line, "SH600001") || isOf (line, "SZ000002")) << line;
    // Changes the list 120 times within one moment. The last round, 119, is odd and leaves
    // SH600010, which is the share that the trade is expected to buy later on.
    for (int i = 0; i < 120; ++i)
        ask ([&] (const auto& r) { zxg::uploadStockList (user, "", 2, i % 2 == 0 ? "SH600011" : "SH600010", r); });
    EXPECT_EQ (log(), before);
    mdlink::market::setClock (at ("2024-01-25 16:00:00"));
    const Json after = log();
    ASSERT_GT (after.size(), before.size());
    // The old log must be the unchanged beginning of the new one: lines may be added but none
    // altered or dropped.
    EXPECT_TRUE (std::equal (before.begin(), before.end(), after.begin()));
    EXPECT_TRUE (std::any_of (after.begin(), after.end(), [&] (const Json& line) { return isOf (line, "SH600010"); }));
    // The list is renamed, a new one takes over its old title, the first is renamed again and
    // finally deleted. A strategy that looked its list up by title would now find the wrong one or
    // none, and its past would change.
    for (const auto& [operation, title] : { std::pair (zxg::groupChanged, "别名"), { zxg::groupAdded, "观察" }, { zxg::groupChanged, "又名" }, { zxg::groupDeleted, "" } })
    {
        // The bindings are captured under initialisers because C++17 does not let a lambda capture
        // a structured binding by its plain name.
        ask ([&, &operation = operation, &title = title] (const auto& r) { zxg::uploadGroup (user, "", operation, operation == zxg::groupAdded ? 0 : 2, title, "", r); });
        EXPECT_EQ (log(), after) << operation << title;
    }
}

// Not the one of the evening before, by which the share is judged; and nothing of it is forgotten, however often the list changes.
TEST_F (Strategies, ATradeBuysWhatIsOnTheListAtThatMoment)
{
    // Each position is held for one day and one share is bought a day, so the purchases in the log
    // show day by day which list was in force at 10:02.
    const Json document { { "buyTime", "10:02" }, { "holdingPeriod", "1" }, { "holdingLimit", 5 }, { "singleDayBuyLimit", 1 }, { "maximumPosition", 2 },
                          { "sortField", "" }, { "sort", "asc" }, { "initialCapital", 3000000 } };
    // The clock is set first, so that the change of the list is recorded at that moment.
    const auto set = [] (const std::string& moment, const char* codes)
    {
        mdlink::market::setClock (at (moment));
        ask ([&] (const auto& r) { zxg::uploadStockList (user, "", 2, codes, r); });
    };
    // Writes the purchases as one line of text, "01-05 SH600001, 01-08 SH600004, ", so that days,
    // shares and their order are compared at once. Purchases of other shares would not appear in
    // it.
    const auto bought = []
    {
        std::string found;
        const Json log = ask ([] (const auto& r) { strategyTrade_data::getTradeLogsWithStrategy (name, "", "s3", "2025-02-01", "2024-01-01", 1, r, 1, 20000); })["data"];
        for (const auto& line : log)
            for (const char* code : { "SH600001", "SH600002", "SH600004" })
                if (line["logMessage"].get<std::string>().starts_with ("买入 " + v1::QNdata_GetCNName (code) + " "))
                    found += line["queryDate"].get<std::string>().substr (5, 5) + " " + code + ", ";
        return found;
    };
    // A folder lets the state outlive a restart. The process number keeps test runs that go on
    // side by side apart.
    options.folder = testing::TempDir() + "strategies-" + std::to_string (::getpid());
    restart();
    set ("2024-01-05 09:00:00", "SH600001");
    ask ([&] (const auto& r) { strategy_mgr::saveStrategy (user, name, "", "自选", 0, conditions ("1004", 2, R"(,"titles":"观察")"), document.dump(), "{}", "4", "", r); });
    ask ([] (const auto& r) { tradeStrategy_mgr::addStrategy (user, name, "", "自选", 1, 1, "s3", "", r); });
    ask ([] (const auto& r) { tradeStrategy_mgr::oprStrategy (user, name, "", "t3", 1, "", r); });
    set ("2024-01-06 12:00:00", "SH600002");                            // a Saturday
    set ("2024-01-08 10:01:00", "SH600004");
    set ("2024-01-08 10:03:00", "SH600001");
    mdlink::market::setClock (at ("2024-01-09 16:00:00"));
    // On Friday at 10:02 the list held SH600001. On Monday it was changed to SH600004 one minute
    // before the purchase and to SH600001 one minute after it, which counts for Tuesday. SH600002
    // was on the list just over the weekend and is never bought.
    const std::string first = "01-05 SH600001, 01-08 SH600004, 01-09 SH600001, ";
    EXPECT_EQ (bought(), first);
    // Another 160 changes, from 11 January to 18 June. time is moved along with the clock so that
    // the restart below begins at the last of these moments and not back in January.
    for (int day = 10; day < 170; ++day)
        set (time = mdlink::market::timeText (at ("2024-01-01 08:00:00") + day * 86400), day % 2 == 0 ? "SH600002" : "SH600004");
    EXPECT_TRUE (bought().starts_with (first)) << bought().substr (0, 100);
    restart();
    // Once more after the restart, when the history of the list can come only from the folder.
    EXPECT_TRUE (bought().starts_with (first)) << bought().substr (0, 100);

    const auto turn = [] (unsigned on) { ask ([&] (const auto& r) { tradeStrategy_mgr::oprStrategy (user, name, "", "t3", on, "", r); }); };
    turn (0);
    set ("2024-06-20 12:00:00", "SH600002");
    turn (1);                                                           // it buys when trade goes on
    // Started during the midday break, the trade has to wait until 13:00. By then the list has
    // changed once more, and the share of that moment is bought, not the one of the start.
    set ("2024-06-20 12:30:00", "SH600001");
    mdlink::market::setClock (at ("2024-06-20 13:05:00"));
    // The earlier purchases are gone from the answer: after a new start the log begins anew.
    EXPECT_EQ (bought(), "06-20 SH600001, ");
    // The layer is ended before its folder is removed, since it works with the files in it.
    mdl_fini();
    std::filesystem::remove_all (options.folder);
}

// No night takes money away: the prices of an ex-right day count for what was bought before, too.
TEST_F (Strategies, ExRightNights)
{
    // Moves the clock and returns the total of the running trade at that moment, so calls have to
    // be made in the order of time.
    const auto total = [] (const std::string& moment)
    {
        mdlink::market::setClock (at (moment));
        return ask ([] (const auto& r) { strategyTrade_data::getStrategyTradeData (user, name, "", "s1", r); })["data"]["strategyTotalReturnRate"].get<double>();
    };
    double before = total ("2024-06-23 16:00:00");
    for (int day = 24; day <= 37; ++day)                               // June and July
    {
        // Days above 30 run on into July: 24 gives "2024-06-24" and 37 gives "2024-07-07". The two
        // digits are written one by one to keep the leading zero.
        const auto date = std::string (day > 30 ? "2024-07-" : "2024-06-") + char ('0' + (day > 30 ? day - 30 : day) / 10) + char ('0' + (day > 30 ? day - 30 : day) % 10);
        // At 09:05 nothing has been traded yet, but the ex-right events of the day are in force.
        // The total must be that of the evening before, up to a tenth of a percent.
        const double morning = total (date + " 09:05:00");
        EXPECT_NEAR (morning, before, 0.001) << date;
        before = total (date + " 16:00:00");
    }
}

// The orders of a deleted trade are not those of the next one on its strategy.
TEST_F (Strategies, OrdersGoWithTheirTrade)
{
    const auto orders = [] { return ask ([] (const auto& r) { strategyTrade_data::getOrderListWithStrategy (name, "", "s1", r); })["data"].size(); };
    EXPECT_EQ (orders(), 3u);
    ask ([] (const auto& r) { tradeStrategy_mgr::delStrategy (user, name, "", { { "t1", "s1" } }, "", r); });
    ask ([] (const auto& r) { tradeStrategy_mgr::addStrategy (user, name, "", "新交易", 1, 1, "s1", "", r); });
    EXPECT_EQ (orders(), 0u);
}

// Every trade could have been: the share traded, at that price, in such lots, and much more of it the day before; what fell to its
// limit found no buyer, and nothing is sold on the day on which it was bought.
TEST_F (Strategies, RunsTradeAsTheMarketAllows)
{
    options.stocks = 600;
    restart();
    const auto wanted = services::Conditions::read (conditions ("200102"), {});     // those that rose
    int newShares = 0;
    // The minute is an index into the chart of the day. 10:02 is 32 minutes after 09:30, and 14:55
    // is 120 minutes of the morning and 115 of the afternoon, 235. The large capital of the first
    // case makes orders that the market cannot take.
    const struct { const char* from; std::string buyTime; std::size_t minute; const char* sort; double capital; } cases[] {
        { "2022-07-01", "开盘买入", 0, "desc", 3e8 }, { "2022-07-01", "10:02", 32, "asc", 3e6 }, { "2022-01-04", "14:55", 235, "asc", 3e6 } };
    // The bars of the index serve as the calendar: it tells which days were trading days,
    // independently of a single share's suspensions.
    const auto trading = kline (request ("SH000300", 5, 600)).record.bars;
    for (const auto& [from, buyTime, minute, sort, capital] : cases)
    {
        const Json document { { "buyTime", buyTime }, { "holdingPeriod", "1" }, { "holdingLimit", 20 }, { "singleDayBuyLimit", 10 }, { "maximumPosition", 1 },
                              { "sortField", "zhangFu" }, { "sort", sort }, { "initialCapital", capital } };
        const auto run = services::simulate (builtIn, *wanted, *services::Rules::read (document.dump()), { at (from), at ("2023-12-29 15:00:00") }, false);
        // Bars are fetched once for each share and kept by day, as a share occurs in many deals.
        std::map<std::string, std::map<std::int64_t, v1::HisQuote>> bars;
        std::map<std::string, std::int64_t> bought;
        int star = 0;
        for (const auto& deal : run->deals)
        {
            SCOPED_TRACE (deal.code + " " + mdlink::market::timeText (deal.time));
            const auto day = mdlink::market::midnightOf (deal.time);
            auto& known = bars[deal.code];
            if (known.empty())
                for (const auto& bar : kline (request (deal.code, 5, 600)).record.bars)
                    known[bar.time] = bar;
            const auto bar = known.find (day);
            ASSERT_TRUE (bar != known.end()) << "suspended";
            v1::ObjInfo info;
            v1::QNdata_GetGoodsinfo (info, deal.code, 0);
            std::vector<v1::ExRight_t> rights;
            mdlink::helper::get_exright_stock (deal.code, rights);
            // Events after the day of the deal must not count, or the reference price would be
            // adjusted for something that had not happened yet.
            std::erase_if (rights, [&] (const auto& event) { return event.time > day; });
            const auto before = std::prev (bar)->second;
            // The close before, adjusted for ex-right events and rounded to whole hundredths.
            // Limits are worked out from this price, and are compared in hundredths to keep clear
            // of binary fractions.
            const double reference = std::round (100 * mdlink::helper::to_formaer_kline (rights, before.close, before.time));
            if (deal.sale)
            {
                EXPECT_EQ (deal.price, bar->second.close);
                // With a reference of 10.00 and a ratio of 0.1 the lower limit is 900 hundredths.
                // A sale at 9.00 fails, as 900 is not above 900.5, while 9.01 passes.
                EXPECT_GT (100 * deal.price, std::round (reference * (1 - info.limitRatio)) + 0.5) << "at the lower limit";
                EXPECT_LT (bought[deal.code], day);
                continue;
            }
            bought[deal.code] = day;
            const bool isStar = deal.code.starts_with ("SH688");
            // Shares whose code begins with SH688 are bought from 200 upwards in any number, the
            // others in hundreds. The counter of odd numbers such as 201 proves at the end that
            // the first rule was really used.
            EXPECT_TRUE (isStar ? deal.shares >= 200 : deal.shares % 100 == 0) << deal.shares;
            star += isStar && deal.shares % 100 != 0;
            double price = bar->second.open;
            if (minute > 0)
                mdlink::getHisMin (deal.code, day, [&, &minute = minute] (const veltra::MinChart& chart, auto) { price = mdlink::helper::to_min (chart)[minute].price; });
            // The chart may arrive later and writes into price by reference, so the comparison has
            // to wait until everything is settled.
            mdlink::market::settle();
            EXPECT_EQ (deal.price, price);
            const auto ordered = minute > 0 ? buyTime + ":00" : "09:30:00", filled = mdlink::market::timeText (deal.time).substr (11);
            // An order may take at most a tenth of what was traded on the day before, the last
            // volume known when it is placed.
            EXPECT_LE (10 * deal.shares, before.volume);
            const auto evening = std::find_if (trading.rbegin(), trading.rend(), [&] (const auto& b) { return b.time < day; });
            // The bar before must be that of the trading day just before. A share that was
            // suspended then has no fresh figures to be chosen by, and may not be bought.
            EXPECT_EQ (before.time, evening->time) << "judged by a day long ago";
            // A share counts as new during its first five bars. The first condition makes sure
            // that its bars begin within the run; otherwise the beginning might be merely where
            // the 600 fetched bars start.
            const bool isNew = known.begin()->first > at (from) && std::distance (known.begin(), bar) < 5;
            newShares += isNew;
            // Half a hundredth below the upper limit: with a reference of 10.00 the limit is 1100,
            // so 10.99 lies below 1099.5 and 11.00 does not.
            const double limit = std::round (reference * (1 + info.limitRatio)) - 0.5;
            // Below the limit the order is filled at its own minute. At the limit it is filled
            // later that day, at a moment when the price has come off the limit.
            if (isNew || 100 * price < limit)
                EXPECT_EQ (filled, ordered);
            else
                EXPECT_TRUE (filled > ordered && 100 * mdlink::market::priceAt (deal.code, deal.time, deal.time) < limit) << "nobody sold";
        }
        EXPECT_GT (run->deals.size(), 1000u);
        EXPECT_GT (star, 0);
        EXPECT_TRUE (run->tooLarge > 0 || capital < 1e8);

        // The cash must follow from the capital, the profits of closed positions and the cost of
        // the open ones, including their 0.03 % for buying.
        double cash = capital;
        for (const auto& c : run->closed)
            cash += c.profit;
        for (const auto& p : run->open)
            cash -= p.shares * p.paid * 1.0003;
        EXPECT_NEAR (run->cash, cash, 0.01);                               // with the dividends
    }
    EXPECT_GT (newShares, 0);                                              // in their first days nothing limits them
}

// What the log has told stays true: an order at the upper limit is filled later in the day, or not at all.
TEST_F (Strategies, ARunningDayTakesNothingBack)
{
    options.stocks = 600;
    restart();
    const auto document = conditions ("200103");                                   // those that rose much
    // Many small positions and hardly any limit on their number, so that lots of orders are placed
    // and some meet a share at its upper limit.
    const Json rules { { "buyTime", "14:00" }, { "holdingPeriod", 1 }, { "holdingLimit", 1000 }, { "singleDayBuyLimit", 1000 }, { "maximumPosition", 0.01 },
                       { "initialCapital", 1e9 } };
    const auto dealsOf = [&] (const services::Period& period)
    {
        return services::simulate (builtIn, *services::Conditions::read (document, {}), *services::Rules::read (rules.dump()), period, false)->deals;
    };
    // The moment at which the order for a deal was placed: 14:00 on the same day.
    const auto ordered = [] (const services::Deal& deal) { return mdlink::market::midnightOf (deal.time) + 14 * 3600; };
    const auto deals = dealsOf ({ at ("2022-07-01"), 0 });
    // The first purchase that was filled after its order time, which means that the share stood at
    // its limit at 14:00.
    const auto late = std::find_if (deals.begin(), deals.end(), [&] (const auto& deal) { return ! deal.sale && deal.time > ordered (deal); });
    ASSERT_NE (late, deals.end());
    // The same day seen one second before the filling. The run may not yet know that the order
    // will succeed.
    const auto stopped = dealsOf ({ ordered (*late), late->time - 1 });
    EXPECT_TRUE (std::none_of (stopped.begin(), stopped.end(), [&] (const auto& deal) { return deal.code == late->code; }));

    // Repeats the case with a running trade, which is started an hour before the order is due.
    mdlink::market::setClock (ordered (*late) - 3600);
    ask ([&] (const auto& r) { strategy_mgr::saveStrategy (user, name, "", "涨停", 0, document, rules.dump(), "{}", "4", "", r); });
    ask ([] (const auto& r) { tradeStrategy_mgr::addStrategy (user, name, "", "涨停", 1, 1, "s3", "", r); });
    ask ([] (const auto& r) { tradeStrategy_mgr::oprStrategy (user, name, "", "t3", 1, "", r); });
    std::set<std::string> told;
    // At the order, one second before the filling, one minute after it and two hours after it.
    for (const auto moment : { ordered (*late), late->time - 1, late->time + 60, late->time + 7200 })
    {
        mdlink::market::setClock (moment);
        const auto day = mdlink::market::dateText (moment);
        const Json lines = ask ([&] (const auto& r) { strategyTrade_data::getTradeLogsWithStrategy (name, "", "s3", day, "", 7, r, 1, 20000); })["data"];
        std::set<std::string> log;
        for (const auto& line : lines)
            log.insert (line.dump());
        // What was told at an earlier moment must be contained in each later log. The sets are
        // sorted, as std::includes requires.
        EXPECT_TRUE (std::includes (log.begin(), log.end(), told.begin(), told.end())) << moment;
        // The line with the time of the filling is absent at the first two moments and present at
        // the last two.
        EXPECT_EQ (moment > late->time, std::any_of (lines.begin(), lines.end(), [&] (const Json& line) { return line["queryDate"] == mdlink::market::timeText (late->time); }));
        told = log;
    }
}

// Twenty days of three shares, worked out by hand. A rises on the 4th day, B on the 6th and 8th, C on the 11th, A on the 18th: each is
// bought at the next open, for half of the money. A is sold after three days, B with a gain of 10 %, then with a loss of 5 %;
// a hundred shares of C cost more than half of the money.
TEST_F (Strategies, ABackTestByHand)
{
    constexpr int days = 20;
    // The n-th weekday from Monday, 4 December 2023, counted from 0. Day 7 is one week and two
    // days later, 13 December.
    const auto day = [] (int n) { return at ("2023-12-04") + (n / 5 * 7 + n % 5) * 86400; };
    // Writes a series as runs of equal closes: { 3, 10 }, { 4, 10.5 } is three days at 10 and then
    // four at 10.5. The runs of a share have to add up to the twenty days.
    const auto closes = [] (std::initializer_list<std::pair<int, double>> runs)
    {
        std::vector<double> all;
        for (const auto& [count, price] : runs)
            all.insert (all.end(), std::size_t (count), price);
        return all;
    };
    const std::map<std::string, std::vector<double>> market {
        { "SH600000", closes ({ { 3, 10 }, { 4, 10.5 }, { 10, 10.4 }, { 2, 10.6 }, { 1, 10.7 } }) },
        { "SH600001", closes ({ { 5, 20 }, { 15, 20.1 } }) },              // less than the next one on the same day: never bought
        { "SH600002", closes ({ { 5, 20 }, { 2, 21 }, { 1, 23 }, { 12, 21.9 } }) },
        { "SZ000001", closes ({ { 10, 550 }, { 10, 560 } }) },
        { "SH000300", closes ({ { 7, 4000 }, { 5, 4040 }, { 8, 4019.8 } }) } };
    // Opening prices that differ from the close of their day, mostly those at which something is
    // bought. Elsewhere a day opens at its close.
    const std::map<std::pair<std::string, int>, double> opens {
        { { "SH600000", 4 }, 10.6 }, { { "SH600002", 6 }, 20.8 }, { { "SH600002", 8 }, 23.1 }, { { "SH600000", 18 }, 10.6 } };

    mdl_fini();
    services::Options o;
    o.tradePort = -2;
    o.market.now = [] { return at ("2023-12-29 16:00:00"); };
    o.market.quote = [&] (const std::string& code)
    {
        veltra::FullQuote quote;
        quote.dyna.time = at ("2023-12-29 15:00:00");
        if (market.contains (code))
            quote.dyna.lastPrice = market.at (code).back();
        return quote;
    };
    o.market.bars = [&] (const std::string& code, int count)
    {
        std::vector<v1::HisQuote> bars;
        // Delivers the last count days, or all twenty if more are asked for, and nothing for a
        // code outside the table.
        for (int n = std::max (0, days - count); market.contains (code) && n < days; ++n)
        {
            auto& bar = bars.emplace_back();
            const auto own = opens.find ({ code, n });
            bar.time = day (n);
            bar.close = market.at (code)[std::size_t (n)];
            bar.open = own == opens.end() ? bar.close : own->second;
            bar.high = std::max (bar.open, bar.close);
            bar.low = std::min (bar.open, bar.close);
            // Large enough that the limit on the size of an order plays no part: the money here
            // buys a few thousand shares at most.
            bar.volume = 1000000;
        }
        return bars;
    };
    services::setOptions (o);
    restart();

    const Json rules { { "buyTime", "开盘买入" }, { "holdingPeriod", "3" }, { "holdingLimit", 2 }, { "singleDayBuyLimit", 1 }, { "maximumPosition", 5 },
                       { "stopProfitLossSales", true }, { "takeProfit", "10" }, { "stopLoss", "-5" }, { "sortField", "zhangFu" }, { "sort", "desc" },
                       { "initialCapital", 100000 }, { "startTime", day (0) }, { "endTime", day (days - 1) } };
    ask ([&] (const auto& r) { strategy_mgr::doBackTest (user, name, "", conditions ("200101"), rules.dump(), "", r); });
    const Json report = ask ([] (const auto& r) { xgcl::getBackTest (name, "", "b1", r); });
    // Worked out from the deals. The first purchase is 4700 shares at 10.6, as half of the money
    // pays for 4716 and these come in hundreds; its cost is 49820 and a fee of 14.946. The
    // drawdown runs from the peak on 13 December, 1.04009278, to 1.01300542 on the 28th: 2.604 %.
    // Fourteen evenings are without a position, and the share bought last is still held at the
    // end.
    const Json expected {
        { "startDate", "2023-12-04" }, { "endDate", "2023-12-29" }, { "initialCapital", 100000.0 },
        { "availableFunds", 101770.542 }, { "totalProfit", 1770.542 }, { "totalCommission", 179.458 },
        { "totalRevenue", 0.01770542 }, { "excessRevenue", 0.01275542 }, { "annualizedReturn", 0.2453060359 },
        { "maxRetreat", 0.0260432151 }, { "annualizedVolatility", 0.1710214592 }, { "sharpeRatio", 1.3174138324 },
        { "sortinoRatio", 1.3639080912 }, { "kamaRatio", 9.4191917138 }, { "treynorRatio", 0.0696451296 },
        { "profitLossRatio", 2.7134192373 }, { "pcTimes", 3 }, { "profitTimes", 1 }, { "lossTimes", 2 },
        { "dailyVolatilityRate", 0.15 }, { "winningRate", 0.3333333333 }, { "tradeDays", 20 }, { "emptyDays", 14 },
        { "riskDays", 3 }, { "fallDays", 4 }, { "maxSingleProfit", 5003.328 }, { "avgSingleProfit", 5003.328 },
        { "maxSingleLoss", -2693.79 }, { "avgSingleLoss", -1843.92 }, { "avgHoldingDays", 1.67 },
        { "avgPosition", 0.17150059 }, { "maxSinglePositionRatio", 0.4959048708 }, { "maxSingleRise", 0.0405016763 },
        { "maxSingleFall", -0.0255289341 }, { "maxRiseDays", 2 }, { "maxFallDays", 2 }, { "maxRetreatSustainDays", 11 },
        { "maxRetreatDay", 0.0255289341 }, { "maxRetreatWeek", 0.0258995164 }, { "maxRetreatMonth", 0.0260432151 },
        { "maxRetreatCycleStart", "2023-12-13" }, { "maxRetreatCycleEnd", "2023-12-28" }, { "golpeTimes", 0 }, { "shortOfMoneyTimes", 1 } };
    for (const auto& [key, value] : expected.items())
        if (value.is_string())
            EXPECT_EQ (report["analysis"][key], value) << key;
        else
            EXPECT_NEAR (report["analysis"].value (key, 1e9), value.get<double>(), 1e-8 * std::max (1.0, std::abs (value.get<double>()))) << key;
    for (const char* key : { "sealingPlateRate", "nextDayIncr" })       // nothing was bought at its limit
        EXPECT_FALSE (report["analysis"].contains (key)) << key;

    // Day 4 is -0.00484946: 4700 shares have lost 0.1 each against the opening price, 470, and the
    // fee is 14.946. On day 6 the second share adds 2300 * 0.2 less its fee of 14.352, which
    // leaves -39.298 of 100000.
    const double yields[] = {
        0.0, 0.0, 0.0, 0.0, -0.00484946, -0.00484946, -0.00039298, 0.04009278, 0.01354032, 0.01315488,
        0.01315488, 0.01315488, 0.01315488, 0.01315488, 0.01315488, 0.01315488, 0.01315488, 0.01315488, 0.01300542, 0.01770542 };
    ASSERT_EQ (report["yieldVos"].size(), std::size (yields));
    for (std::size_t n = 0; n < std::size (yields); ++n)
        EXPECT_NEAR (report["yieldVos"][n]["yield"].get<double>(), yields[n], 1e-8) << n;

    std::string trades;
    const Json closed = ask ([] (const auto& r) { xgcl::getTradeDetailHis (name, "", "b1", "sellTime", true, "", "", r, 1, 10); })["data"]["list"];
    for (const auto& t : closed)
        trades += t["secCode"].get<std::string>() + " " + t["buyTime"].get<std::string>() + " " + t["buyPrice"].dump() + " "
                  + t["sellTime"].get<std::string>() + " " + t["sellPrice"].dump() + " " + t["yield"].dump() + "\n";
    // The yields are those of the prices without fees: 10.4 / 10.6 - 1 is -1.89 %. The last sale
    // comes a day after the limit of -5 % was passed, since a share cannot be sold on the day it
    // is bought. The position that is still open is not listed.
    EXPECT_EQ (trades, "SH600000 2023-12-08 10.6 2023-12-13 10.4 -1.89\n"
                       "SH600002 2023-12-12 20.8 2023-12-13 23.0 10.58\n"
                       "SH600002 2023-12-14 23.1 2023-12-15 21.9 -5.19\n");
}

// Asked together, with back-tests beside them, they answer as they do alone.
TEST_F (Strategies, ManyRequestsAtOnce)
{
    const Json strategy = strategies()[0];
    const std::string tree = strategy["tiaoJianTree"], rules = strategy["huiCeTree"];
    const std::function<void (const mdlink::Reply&)> questions[] = {
        [] (const auto& r) { xgcl::getRevenue (name, "", { "s1", "s2" }, r); },
        [] (const auto& r) { xgcl::getBackTest (name, "", "s2", r); },
        [] (const auto& r) { strategy_factor::getStockResult (user, conditions ("200101"), r); },
        [] (const auto& r) { strategyTrade_data::getStrategyTradeData (user, name, "", "s1", r); },
        [] (const auto& r) { xgcl::getProfitReport (name, "", "s2", r); } };
    // Each answer has its own place in the vector, which has its full size from the start, so
    // answers that arrive at the same time do not touch the same string.
    std::vector<std::string> together (std::size (questions)), alone;
    // Two back-tests without a reply are set going first, so that the questions meet a busy
    // service.
    for (int n = 0; n < 2; ++n)
        strategy_mgr::doBackTest (user, name, "", tree, rules, "", nullptr);
    for (std::size_t n = 0; n < std::size (questions); ++n)
        questions[n] ([&, n] (const std::string& answer, const std::string&, mdlink::getter_indicator) { together[n] = answer; });
    mdlink::market::settle();
    // The layer is started anew before the second round, so that answers given alone cannot come
    // from results kept in the first one.
    mdl_fini();
    restart();
    for (const auto& question : questions)
        alone.push_back (text (question));
    EXPECT_EQ (together, alone);
}

// No figure waits for a back-test; nor does the end of the layer, after which nothing more is heard.
TEST_F (Strategies, DuringABackTest)
{
    mdl_fini();
    services::Options o;
    o.tradePort = -2;
    std::promise<void> begun;
    std::atomic<int> read { 0 }, late { 0 };
    o.market.bars = [&] (const std::string& code, int count)
    {
        // Counts the reads that still arrive once the end has begun. A back-test that ignored the
        // end would go on through its shares.
        late += services::Service::get().isEnding();
        // A promise can be fulfilled just once, so the counter lets only the first read of this
        // share do it.
        if (code == "SH600001" && read++ == 0)
            begun.set_value();
        // Keeps the reader for at least five seconds, unless the layer ends before. The limits of
        // four seconds below are shorter, so waiting for the back-test would fail them.
        for (int n = 0; code == "SH600001" && n < 5000 && ! services::Service::get().isEnding(); ++n)
            std::this_thread::sleep_for (std::chrono::milliseconds (1));
        return mdlink::market::dayBars (code, count);
    };
    services::setOptions (o);
    restart();
    std::vector<std::string> heard;
    xgcl::subSSE (user, "m", [&] (const std::string& event) { heard.push_back (event); });
    const Json strategy = strategies()[0];
    strategy_mgr::doBackTest (user, name, "", strategy["tiaoJianTree"], strategy["huiCeTree"], "", nullptr);
    // Goes on only when the back-test is certainly inside the held read.
    begun.get_future().wait();
    std::promise<void> answered;
    // Asked by another user, who has to get an answer while the back-test is still being held.
    strategyTrade_data::getTradeStrategyListData ("10002", "80010002", "", [&] (const std::string&, const std::string&, mdlink::getter_indicator) { answered.set_value(); });
    EXPECT_EQ (answered.get_future().wait_for (std::chrono::seconds (4)), std::future_status::ready);
    const auto start = std::chrono::steady_clock::now();
    mdl_fini();
    EXPECT_LT (std::chrono::steady_clock::now() - start, std::chrono::seconds (4));
    EXPECT_LT (late, 20);                                               // of 200 shares
    EXPECT_TRUE (heard.empty());
}

// The event comes after the reply; the same documents give the same report.
TEST_F (Strategies, BackTests)
{
    const Json strategy = strategies()[0];
    std::vector<std::string> heard;
    xgcl::subSSE (user, "m", [&] (const std::string& event) { heard.push_back (event); });
    // Puts the reply and the events into one list, so that their order is compared as well. It
    // returns after everything is settled, when the report can be read.
    const auto test = [&] (const std::string& tree, const std::string& rules)
    {
        heard.clear();
        strategy_mgr::doBackTest (user, name, "", tree, rules, "0050", [&] (const std::string& answer, const std::string&, mdlink::getter_indicator) { heard.push_back (answer); });
        mdlink::market::settle();
        return heard;
    };
    const std::string tree = strategy["tiaoJianTree"], rules = strategy["huiCeTree"];
    // The content of the event is a JSON document in a string. The "0050" of the request comes
    // back in it as "dk", as it does when a strategy is saved.
    EXPECT_EQ (test (tree, rules), (std::vector<std::string> { R"({"code":0,"data":{"backtesDocID":"b1"}})",
        R"(data:{"type":"huice","dk":"0050","content":"{\"reportId\":\"b1\",\"status\":1}"})" }));
    // A broken document, and a fixed class combined with a custom range of the same factor.
    // Neither uses up an id, so the next back-test is "b2".
    for (const auto& [broken, why] : { std::pair<std::string, std::string> { "{", "参数错误" },
                                       { conditions ("400301,400399", 2, R"(,"canMinCustom":0,"canMaxCustom":0)"), "“市盈率”的自定义范围不能与其他选项同时选择" } })
        EXPECT_EQ (test (broken, rules), std::vector<std::string> { R"({"code":1,"msg":")" + why + "\"}" });    // at once, and no event follows
    const auto report = [] (const std::string& id) { return text ([&] (const auto& r) { xgcl::getBackTest (name, "", id, r); }); };
    // A back-test with the documents of a saved strategy must give the report of that strategy, to
    // the letter.
    EXPECT_EQ (report ("b1"), report ("s1"));
    EXPECT_EQ (report ("b2"), "");
    const auto answer = Json::parse (report ("b1"));
    const Json analysis = answer["analysis"];
    EXPECT_EQ (analysis["tradeDays"], answer["yieldVos"].size());
    EXPECT_EQ (analysis["pcTimes"], analysis["profitTimes"].get<int>() + analysis["lossTimes"].get<int>());
    for (const char* key : { "sharpeRatio", "maxRetreat", "treynorRatio", "maxProfitStock", "maxRetreatCycleStart", "maxRetreatMonth" })
        EXPECT_TRUE (analysis.contains (key)) << key;
    // Pages of ten with the highest yield first. The order must also hold from the end of one page
    // to the start of the next, and a page past the end is empty but still tells the total.
    const auto page = [] (std::uint32_t n) { return ask ([&] (const auto& r) { xgcl::getTradeDetailHis (name, "", "b1", "yield", false, "", "", r, n, 10); })["data"]; };
    EXPECT_EQ (page (1)["list"].size(), 10u);
    EXPECT_GE (page (1)["list"][9]["yield"], page (2)["list"][0]["yield"]);
    EXPECT_TRUE (page (999)["list"].empty() && page (999)["total"] == page (1)["total"]);

    // A list of trades shows what was paid, whatever ex-right days came afterwards.
    Json june = Json::parse (rules);
    june["startTime"] = at ("2023-05-15");
    june["endTime"] = at ("2023-08-01");
    // Held for twenty days and without sales at a gain or loss, positions last long enough to have
    // ex-right days within them.
    june["holdingPeriod"] = "20";
    june["stopProfitLossSales"] = false;
    test (tree, june.dump());
    int adjusted = 0;
    const Json closed = ask ([&] (const auto& r) { xgcl::getTradeDetailHis (name, "", "b2", "buyTime", true, "", "", r, 1, 1000); })["data"]["list"];
    for (const auto& trade : closed)
    {
        const auto bars = kline (request (trade["secCode"], 5, 1, at (trade["buyTime"]))).record.bars;
        // Compared exactly with the opening price in the bar of the day of purchase.
        EXPECT_EQ (trade["buyPrice"].get<double>(), bars.at (0).open) << trade;
        // Counts trades whose yield differs from the plain ratio of the two prices because of
        // dividends or bonus shares in between. At least one is needed, or the case was not tried.
        adjusted += std::abs (trade["sellPrice"].get<double>() / trade["buyPrice"].get<double>() - 1 - trade["yield"].get<double>() / 100) > 0.001;
    }
    EXPECT_GT (adjusted, 0);

    // A period without a trading day still gives a report, with zero days.
    june["startTime"] = june["endTime"] = at ("2023-08-05");            // a Saturday
    test (tree, june.dump());
    EXPECT_EQ (Json::parse (report ("b3"))["analysis"]["tradeDays"], 0);

    // On one day, too, the index counts from the close before.
    june["startTime"] = june["endTime"] = at ("2023-08-01");
    test (tree, june.dump());
    // Two bars, the day before and the day itself; the part of the index in the result is the
    // ratio of their closes.
    const auto index = kline (request ("SH000300", 5, 2, at ("2023-08-01"))).record.bars;
    const Json oneDay = Json::parse (report ("b4"))["analysis"];
    EXPECT_EQ (oneDay["tradeDays"], 1);
    // A largest rise or fall is named only if there was a day of that kind, and with a single day
    // the total decides it.
    EXPECT_EQ (oneDay.contains ("maxSingleRise"), oneDay["totalRevenue"] > 0);
    EXPECT_EQ (oneDay.contains ("maxSingleFall"), oneDay["totalRevenue"] < 0);
    EXPECT_NEAR (oneDay["totalRevenue"].get<double>() - oneDay["excessRevenue"].get<double>(), index.at (1).close / index.at (0).close - 1, 1e-9);

    const auto before = report ("b1");                                  // what has happened since then changes nothing of it
    mdlink::market::setClock (at ("2024-07-31 10:30:00"));
    test (tree, rules);
    EXPECT_EQ (report ("b5"), before);
}

}
