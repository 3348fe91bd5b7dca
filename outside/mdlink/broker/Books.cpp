#include "mdlink/broker/Books.h"

#include <algorithm>
#include <cmath>
#include <future>
#include <stdexcept>

#include "mdlink/broker/AccountFile.h"
#include "mdlink/broker/Cipher.h"
#include "mdlink/broker/Rows.h"
#include "mdlink/market.h"
#include "sys/Files.h"
#include "sys/Notice.h"

namespace mdlink::services::broker {
namespace {

const std::string bankPassword = "888888";
const std::string runningPlan = "s1";                   // the plan whose orders stand in the first state
constexpr auto todaysFile = ".json", pastFile = ".past";

Market complete (Market market)
{
    if (! market.exRights && ! market.quote) market.exRights = helper::get_exright_stock;
    if (! market.now)   market.now = market::now;
    if (! market.quote) market.quote = market::quote;
    if (! market.bars)  market.bars = market::dayBars;
    return market;
}

double lastPrice (const veltra::FullQuote& quote)
{
    return quote.dyna.lastPrice > 0 ? quote.dyna.lastPrice : quote.dyna.preClose;
}

struct Inquiry { Account& account; const Fields& request; const Market& market; const std::string& passwordKey; };

//==============================================================================
Answer loggedIn (Inquiry& i)
{
    return { "0", {}, { { "branchCode", "0001" }, { "tradeDate", i.account.day }, { "sysStatus", std::int64_t (1) } }, {} };
}

Answer loggedOut (Inquiry&) { return {}; }

Answer changePassword (Inquiry& i)
{
    const auto old = decipher (fieldOf (i.request, "oldPassword"), i.passwordKey);
    const auto next = decipher (fieldOf (i.request, "newPassword"), i.passwordKey);
    if (hashPassword (old, i.account.salt) != i.account.passwordHash) return { "120047", "账号或密码不正确", {}, {} };
    if (next.size() != 6 || next.find_first_not_of ("0123456789") != std::string::npos) return { "3", "新密码须为六位数字", {}, {} };
    i.account.passwordHash = hashPassword (next, i.account.salt);
    return {};
}

Answer placeOrder (Inquiry& i)   { return i.account.place (i.request, i.market.quote, i.market.now()); }
Answer cancelOrder (Inquiry& i)  { return i.account.cancel (i.request, i.market.now()); }

Answer transferMoney (Inquiry& i)
{
    const bool fits = decipher (fieldOf (i.request, "bankPassword"), i.passwordKey) == bankPassword;
    return i.account.transfer (i.request, fits, i.market.now());
}

Answer listFunds (Inquiry& i)
{
    double value = 0;
    for (const auto& [stock, position] : i.account.positions)
        if (position.held > 0) value += double (position.held) * lastPrice (i.market.quote (stock));
    return { "0", {}, {}, { fundRow (i.account, value) } };
}

Answer listPositions (Inquiry& i)
{
    Answer answer;
    for (const auto& [stock, position] : i.account.positions)
        if (position.held > 0) answer.rows.push_back (positionRow (i.account, stock, position, lastPrice (i.market.quote (stock))));
    return answer;
}

Answer listShareholders (Inquiry& i)
{
    Answer answer { "0", {}, {}, shareholderRows (i.account) };
    const auto exchange = fieldOf (i.request, "exchCode");
    std::erase_if (answer.rows, [&] (const Values& row) { return ! exchange.empty() && row.at ("exchCode") != Value (exchange); });
    return answer;
}

template <class Entry>
Answer list (Inquiry& i, const std::vector<Entry>& entries, const std::string& dateField)
{
    Answer answer;
    for (const auto& entry : entries)
        if (auto row = rowOf (i.account, entry); fits (row, i.request, dateField)) answer.rows.push_back (std::move (row));
    return answer;
}

std::vector<Transfer> pastTransfers (const Account& account)
{
    auto past = account.transfers;
    std::erase_if (past, [&] (const Transfer& t) { return t.date >= account.day; });
    return past;
}

const std::map<std::uint32_t, Answer (*) (Inquiry&)> answers {
    { 0x03010100, loggedIn },
    { 0x03020100, loggedOut },
    { 0x03030100, changePassword },
    { 0x01010100, placeOrder },
    { 0x01020100, cancelOrder },
    { 0x01030100, transferMoney },
    { 0x02010100, listFunds },
    { 0x02020100, listPositions },
    { 0x02030100, listShareholders },
    { 0x02040100, [] (Inquiry& i) { return list (i, i.account.matches, "matchDate"); } },
    { 0x02050100, [] (Inquiry& i) { return list (i, i.account.orders, "orderDate"); } },
    { 0x02060100, [] (Inquiry& i) { return Answer { "0", {}, {}, { bankRow (i.account) } }; } },
    { 0x02070100, [] (Inquiry& i) { return list (i, pastTransfers (i.account), "orderDate"); } },
    { 0x02080100, [] (Inquiry& i) { return list (i, i.account.transfers, "orderDate"); } },
    { 0x02090100, [] (Inquiry& i) { return list (i, i.account.pastOrders, "orderDate"); } },
    { 0x020A0100, [] (Inquiry& i) { return list (i, i.account.pastMatches, "matchDate"); } },
    { 0x020B0100, [] (Inquiry& i) { return list (i, pastTransfers (i.account), "orderDate"); } },
    { 0x020C0100, [] (Inquiry&) { return Answer { "0", {}, {}, { { { "branchCode", "0001" }, { "branchName", "演示营业部" } } } }; } },
    { 0x020D0100, [] (Inquiry& i) { return list (i, i.account.pastMatches, "matchDate"); } },
};

}

//==============================================================================
struct Books::File final : Kept
{
    File (std::string name, Write w, Read r, std::shared_ptr<Account> a)
        : Kept (std::move (name)), write (w), read (r), account (std::move (a)) {}
    std::string text() const override                   { return write (*account); }
    void restore (const std::string& text) override     { read (text, *account); }

    const Write write;
    const Read read;
    const std::shared_ptr<Account> account;
};

// Orders of earlier days have a file of their own, which an order neither makes nor writes.
struct Books::Book
{
    Book (const std::string& name, Account a) : account (std::make_shared<Account> (std::move (a)))
    {
        past = std::make_shared<File> (name.empty() ? name : name + pastFile, writePast, readPast, account);
        today = std::make_shared<File> (name.empty() ? name : name + todaysFile, writeAccount, readAccount, account);
        today->before = past;
        past->settle();
        today->settle();
    }

    const std::shared_ptr<Account> account;
    std::shared_ptr<File> past, today;
};

Books::Books (const Market& m, const std::string& f, Keeper* shared)
    : market (complete (m)), folder (f), own (shared == nullptr ? std::make_unique<Keeper>() : nullptr), keeper (own != nullptr ? *own : *shared)
{
    if (own != nullptr) own->start();
}

Answer Books::answer (std::uint32_t id, const Fields& request, Session& session, const std::string& passwordKey)
{
    Answer result;
    const Values command { { "orderReffCode", fieldOf (request, "orderReffCode") }, { "origOrderNo", fieldOf (request, "orderNo") } };
    std::promise<std::string> kept;
    try
    {
        const std::lock_guard guard (keeper.state);
        result = carryOut (id, request, session, passwordKey);
        keeper.answer ([&] (const std::string& refusal) { kept.set_value (refusal); });
    }
    catch (const std::exception& why)
    {
        return { "5", why.what(), command, {} };    // a refusal, too, says which command it is about
    }
    if (const auto refusal = kept.get_future().get(); ! refusal.empty()) return { "5", refusal, command, {} };
    result.fields.insert (command.begin(), command.end());
    return result;
}

Answer Books::carryOut (std::uint32_t id, const Fields& request, Session& session, const std::string& passwordKey)
{
    if (id == 0x03010100) session.counterSystem = fieldOf (request, "brokerVersionCode");
    if (auto refused = checkHead (request, session, passwordKey); refused.errorCode != "0") return refused;

    auto& account = *find (session.account);
    if (const auto fund = request.find ("fundAcctCode"); fund != request.end() && fund->second != account.code)
        return { "2", "资金账号不正确", {}, {} };

    today (account);
    Inquiry inquiry { account, request, market, passwordKey };
    auto result = answers.at (id) (inquiry);
    if (result.errorCode == "0") result.fields.insert ({ "fundAcctCode", account.code });
    if (id == 0x03030100) session.cipher.clear();
    if (id >> 24 == 1 || id == 0x03030100) change (account.code);
    return result;
}

Answer Books::checkHead (const Fields& request, Session& session, const std::string& passwordKey)
{
    const auto code = fieldOf (request, "head.operatorCode"), cipher = fieldOf (request, "head.operatorPassword");
    if (code.empty()) return { "1", "未登录", {}, {} };
    if (code == session.account && cipher == session.cipher) return {};

    auto* account = find (code);
    const auto password = decipher (cipher, passwordKey);
    const bool isKnown = account != nullptr && account->accepted == cipher + account->passwordHash;
    if (account == nullptr || password.empty() || (! isKnown && hashPassword (password, account->salt) != account->passwordHash))
    {
        const auto& system = session.counterSystem;
        return { system == "jzunix" ? "107001" : system == "ufx" ? "1001" : "120047", "账号或密码不正确", {}, {} };
    }
    account->accepted = cipher + account->passwordHash;
    session.account = code;
    session.cipher = cipher;
    return {};
}

void Books::match()
{
    std::vector<std::pair<std::string, std::string>> notices;
    keeper.whenQuiet ([&]
    {
        for (auto& [code, book] : accounts)
        {
            today (*book->account);
            for (const auto& match : book->account->match (market.quote, market.now()))
            {
                char text[200];
                std::snprintf (text, sizeof text, "%s %s %lld股，成交价%.2f", match.isSale ? "卖出" : "买入", match.name.c_str(),
                               static_cast<long long> (match.quantity), double (match.price) / 100);
                notices.push_back ({ code, text });
                change (code);
            }
        }
    });
    for (const auto& [account, notice] : notices)
        if (onMatch) onMatch (account, notice);
}

void Books::today (Account& account)
{
    const auto day = dayText (market.quote ("SH000001").dyna.time);
    if (day == account.day) return;
    if (market.exRights) account.takeRights (market.exRights, day);
    account.startDay (day);
    change (account.code);
    keeper.touched (accounts.at (account.code)->past);
}

//==============================================================================
std::string Books::fileOf (const std::string& account) const
{
    return folder.empty() ? folder : folder + "/account/" + sys::pathPart (account);
}

// False: there is no such file, or it was damaged and put aside.
bool Books::read (Account& account, const char* file, Read reader) const
{
    if (folder.empty()) return false;
    const auto path = fileOf (account.code) + file;
    const std::string what = reader == readPast ? "历史委托" : "账户数据";
    std::error_code why;
    const auto text = sys::readFile (path, &why);
    if (why) throw std::runtime_error (what + "无法读取：" + sys::reasonText (why) + "：" + path);
    if (! text || reader (*text, account)) return text.has_value();

    if (! sys::setAside (path)) throw std::runtime_error (what + "已损坏：" + path);
    sys::tellUser (what + (reader == readPast ? "已损坏，" : "已损坏，资金、持仓和委托") + "已恢复为初始状态；\n原文件已改名保留。");
    return false;
}

Account* Books::find (const std::string& code)
{
    if (const auto found = accounts.find (code); found != accounts.end()) return found->second->account.get();
    Account account;
    account.code = code;
    if (read (account, todaysFile, readAccount))
    {
        const bool hasPast = read (account, pastFile, readPast);        // none beside an older file, which holds all
        auto& added = add (std::move (account));
        accounts.at (code)->today->isWritten = true;
        accounts.at (code)->past->isWritten = hasPast;
        return &added;
    }
    return code == "80010001" || code == "80010002" ? &add (firstState (code)) : nullptr;
}

Account& Books::add (Account account)
{
    const auto code = account.code;
    const auto& book = accounts[code] = std::make_shared<Book> (fileOf (code), std::move (account));
    keeper.touched (book->past);
    keeper.touched (book->today);
    return *book->account;
}

Account* Books::change (const std::string& code)
{
    auto* account = find (code);
    if (account != nullptr) keeper.touched (accounts.at (code)->today);
    return account;
}

Account Books::make (const std::string& code, const std::string& password, Money cash,
                     const std::map<std::string, std::int64_t>& shares)
{
    Account account;
    account.code = code;
    account.salt = newSalt();
    account.passwordHash = hashPassword (password, account.salt);
    account.cash = cash;
    account.startDay (dayText (market.quote ("SH000001").dyna.time));
    for (const auto& [stock, quantity] : shares)
    {
        const auto bars = market.bars (stock, 21);
        const double price = bars.empty() ? lastPrice (market.quote (stock)) : bars.front().close;
        account.positions[stock] = { quantity, 0, std::llround (price * 100) * quantity };
    }
    return account;
}

Account Books::firstState (const std::string& code)
{
    // Where only the account was damaged, its past is still there, with numbers that are not used again.
    const auto hasPast = [this] (Account& account)
    {
        if (! read (account, pastFile, readPast)) return false;
        for (const auto& order : account.pastOrders)
            account.lastNumber = std::max<std::int64_t> (account.lastNumber, std::atoll (order.number.c_str()));
        return true;
    };
    if (code == "80010002")
    {
        auto account = make (code, "654321", 500'000'00, {});
        account.mayTradeStar = false;
        hasPast (account);
        return account;
    }

    auto account = make (code, "123456", 500'000'00,
                         { { "SH600000", 1000 }, { "SZ000001", 2000 }, { "SZ300001", 300 }, { "SH688001", 250 } });
    if (! hasPast (account)) addPast (account, 35, false);

    // Three orders of the plan that runs: filled at the open, open at the lower limit, cancelled.
    const auto quote = market.quote ("SH600000");
    const auto open = std::llround (quote.dyna.openPrice * 100), lower = std::llround (quote.dyna.limitDownPrice * 100);
    const auto now = market.now();
    const auto notAfterNow = [&] (const char* time) { return account.day == dayText (now) ? std::min<std::string> (time, clockText (now)) : time; };
    const auto add = [&] (char status, Money price, const char* time)
    {
        Order order;
        order.number = account.nextNumber();
        order.date = account.day;
        order.time = notAfterNow (time);
        order.reference = "RKZ" + order.number;
        order.code = "SH600000";
        order.name = quote.dyna.name;
        order.priceType = "0";
        order.mark = runningPlan;
        order.status = status;
        order.price = order.reservedPrice = price;
        order.quantity = 100;
        if (status == '6') { order.withdrawn = 100; order.withdrawTime = notAfterNow ("09:40:00"); }
        if (status == '8')
        {
            order.matched = 100;
            order.amount = price * 100;
            order.matches = 1;
            account.matches.push_back ({ order.number + "01", order.number, order.reference, order.code, order.name, order.date, order.date,
                                         notAfterNow ("09:30:00"), false, price, 100 });
            auto& position = account.positions[order.code];
            position.held += 100;
            position.boughtToday += 100;
            position.cost += order.amount;
            account.cash -= order.amount;
        }
        account.orders.push_back (order);
    };
    if (open > 0) add ('8', open, "09:29:00");
    add ('2', lower, "09:29:10");
    add ('6', lower, "09:29:20");
    return account;
}

void Books::addPast (Account& account, int count, bool allFilled)
{
    std::vector<std::string> stocks;
    for (const auto& [stock, position] : account.positions) stocks.push_back (stock);
    if (stocks.empty()) stocks.push_back ("SH600000");

    std::map<std::string, std::vector<v1::HisQuote>> bars;
    for (const auto& stock : stocks)
    {
        auto& days = bars[stock] = market.bars (stock, 21);
        std::erase_if (days, [&] (const v1::HisQuote& bar) { return dayText (bar.time) >= account.day; });
        if (days.size() > 20) days.erase (days.begin(), days.end() - 20);
    }

    for (int i = 0; i < count; ++i)
    {
        const auto& stock = stocks[std::size_t (i) % stocks.size()];
        const auto& days = bars[stock];
        if (days.empty()) continue;
        const auto& bar = days[std::size_t (i) * days.size() / std::size_t (count)];

        Order order;
        order.number = account.nextNumber();
        order.date = dayText (bar.time);
        const auto minute = 30 + 115 * (std::size_t (i) * days.size() % std::size_t (count)) / std::size_t (count);
        char time[40];
        std::snprintf (time, sizeof time, "%02d:%02d:%02d", 9 + int (minute / 60), int (minute % 60), i % 60);
        order.time = time;
        order.reference = "RKZ" + order.number;
        order.code = stock;
        order.name = market.quote (stock).dyna.name;
        order.priceType = "0";
        order.isSale = i % 3 == 2;
        order.price = order.reservedPrice = std::llround (bar.close * 100);
        order.quantity = isStar (stock) ? 200 : 100 * (1 + i % 5);
        order.status = allFilled ? '8' : i % 12 == 7 ? '6' : i == 20 ? '9' : '8';
        if (order.status == '9') order.remark = "可用资金不足";
        if (order.status == '6') { order.withdrawn = order.quantity; order.withdrawTime = order.time; }
        if (order.status == '8')
        {
            order.matched = order.quantity;
            order.amount = order.price * order.quantity;
            order.matches = 1;
            account.pastMatches.push_back ({ order.number + "01", order.number, order.reference, stock, order.name, order.date, order.date,
                                             order.time, order.isSale, order.price, order.quantity });
        }
        account.pastOrders.push_back (order);
        if (! allFilled && i % 9 == 0)
            account.transfers.push_back ({ account.nextNumber(), order.date, order.time, i % 2 == 1, 50'000'00, account.cash });
    }
}

//==============================================================================
void Books::set (const std::string& code, const std::string& password, double cash, const std::map<std::string, std::int64_t>& shares)
{
    auto account = make (code, password, std::llround (cash * 100), shares);
    keeper.whenQuiet ([&] { add (std::move (account)); });
}

void Books::addPast (const std::string& code, int orders)
{
    keeper.whenQuiet ([&]
    {
        if (auto* account = change (code))
        {
            addPast (*account, orders, true);
            keeper.touched (accounts.at (code)->past);
        }
    });
}

bool Books::fits (const std::string& code, const std::string& password)
{
    const std::lock_guard guard (keeper.state);
    const auto* account = find (code);
    return account != nullptr && hashPassword (password, account->salt) == account->passwordHash;
}

void Books::setPassword (const std::string& code, const std::string& password)
{
    const std::lock_guard guard (keeper.state);
    if (auto* account = change (code)) account->passwordHash = hashPassword (password, account->salt);
}

std::vector<std::pair<std::string, std::string>> Books::marked (const std::string& code, const std::string& mark)
{
    const std::lock_guard guard (keeper.state);
    std::vector<std::pair<std::string, std::string>> result;
    if (auto* account = find (code))
        for (const auto* orders : { &account->pastOrders, &account->orders })
            for (const auto& order : *orders)
                if (! mark.empty() && order.mark == mark && ! order.isCancelEntry) result.push_back ({ order.number, order.date });
    return result;
}

void Books::cancelMarked (const std::string& code, const std::string& mark)
{
    const std::lock_guard guard (keeper.state);
    if (auto* account = mark.empty() ? nullptr : change (code)) account->cancelMarked (mark, market.now());
}

void Books::passMark (const std::string& code, const std::string& from, const std::string& to)
{
    const std::lock_guard guard (keeper.state);
    if (auto* account = from.empty() ? nullptr : change (code))
    {
        for (auto* orders : { &account->pastOrders, &account->orders })
            for (auto& order : *orders)
                if (order.mark == from) order.mark = to;
        keeper.touched (accounts.at (code)->past);
    }
}

}
