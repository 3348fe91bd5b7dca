// From the key that confirms an order to its bytes at the broker, while a full screen of stocks changes 20 times a second.

#include <algorithm>
#include <atomic>
#include <cstdlib>
#include <thread>

#include "Goals.h"
#include "data/trade/CTradeData.h"
#include "harness/BuiltInMarket.h"
#include "mdlink/trade_server.h"
#include "pages/lists/StockListComponent.h"
#include "pages/lists/install.h"
#include "pages/trade/CTradeCom.h"
#include "widgets/dialogs/CQNCommonDialog.h"
#include "widgets/looks/CLookAndFeelMgr.h"

using namespace std::chrono_literals;
using Clock = std::chrono::steady_clock;

namespace {

// The id by which the server's records are matched, both when waiting for an order and when
// looking up its arrival.
constexpr std::uint32_t entrust = 0x01010100;
// The rate is an upper bound: the sender sleeps 1000 / 20 = 50 ms between rounds, and the pushing
// itself comes on top.
constexpr int orders = 60, quotesASecond = 20;

// Runs the message loop in steps of 1 ms until the condition holds, as the replies waited for
// arrive through it. After 20 s the process ends with _Exit, which runs no destructors, so a
// sender thread that is still going does not matter.
void runUntil (const std::function<bool()>& condition)
{
    const auto end = Clock::now() + 20s;
    while (! condition())
    {
        juce::MessageManager::getInstance()->runDispatchLoopUntil (1);
        if (Clock::now() > end)
        {
            std::fputs ("gave up waiting\n", stderr);
            std::_Exit (1);
        }
    }
}

// Return in every dialog that opens, once it takes it.
struct Confirming final : juce::Timer
{
    // Runs on the message thread, the same one that reads confirmed in main, so the two need no
    // lock.
    void timerCallback() override
    {
        auto* dialog = dynamic_cast<CQNCommonDialog*> (juce::Component::getCurrentlyModalComponent());
        if (dialog == nullptr || dialog->getPeer() == nullptr) return;
        // exchange stores the current dialog and returns the former one, so the time is taken only
        // at the first sight of a dialog. With ticks 40 ms apart, the key follows about 520 ms
        // later, at the first tick that is no less than 500 ms on.
        if (dialog != std::exchange (seen, dialog)) opened = Clock::now();
        if (! dialog->isVisible() || Clock::now() - opened < 500ms) return;
        // Forgetting the dialog matters because a later one may get the same address and would
        // then inherit the old opening time.
        seen = nullptr;
        // Taken before the key is handed over, so the dialog's own handling of it is part of the
        // delay.
        confirmed = Clock::now();
        dialog->getPeer()->handleKeyPress (juce::KeyPress (juce::KeyPress::returnKey));
    }

    juce::Component* seen = nullptr;
    Clock::time_point opened, confirmed;
};

}

int main()
{
    juce::JUCEApplicationBase::createInstance = [] () -> juce::JUCEApplicationBase* { return nullptr; };    // X errors don't end the process
    juce::ScopedJuceInitialiser_GUI messageThread;
    const test::BuiltInMarket market ("2024-01-05 10:30:00", 5000);
    CLookAndFeelMgr::getInstance();
    installLists();

    mdlink::services::TradeBooks books ({}, "");
    books.set ("80010001", "123456", 50000000, { { "SH600000", 1000 } });
    mdlink::services::TradeServer server ({}, books, "");
    auto& session = *CTradeData::getInstance();
    session.makeStationText = [] (bool) { return std::string ("PC;bench"); };
    bool connected = false, signedIn = false;
    session.start ([&] (bool ok) { connected = ok; });
    // Port 0 lets the system choose a free port; the session connects to the one start returns.
    session.connectServer ("127.0.0.1", server.start ("127.0.0.1", 0));
    runUntil ([&] { return connected; });
    session.login ("80010001", "123456", [&] (bool ok, auto, auto) { signedIn = ok; });
    runUntil ([&] { return signedIn; });
    // Login, refresh and positions depend on one another, so each step is waited for before the
    // next. The orders below need the account data this brings.
    session.startRefresh();
    runUntil ([&] { return ! session.getPositionRows().empty(); });

    auto list = std::make_unique<StockListComponent> ("ReportList", "");
    list->setPageProperties (juce::JSON::parse (R"({"defaultBlock":"HS_A","QuotationViewType":40})"));
    list->setSize (1920, 50 * 25 + 40);
    list->addToDesktop (0);
    list->setVisible (true);
    auto terminal = std::make_unique<CTradeCom>();
    terminal->setSize (1280, 400);
    terminal->addToDesktop (0);
    terminal->setVisible (true);
    // Two seconds of message loop let the list fill before its visible codes are copied.
    const auto ready = Clock::now() + 2s;
    runUntil ([&] { return Clock::now() > ready; });
    terminal->openMenuItem (TradeItem::buy);

    std::vector<std::string> visible;
    list->getQuotationData()->copyVisibleCodes (visible);
    std::vector<veltra::FullQuote> quotes;
    for (const auto& code : visible) quotes.push_back (mdlink::market::quote (code));
    std::atomic<bool> going { true };
    // From here until the join, quotes belongs to this thread and visible is not changed by
    // anyone; going is atomic because main clears it while the thread reads it.
    std::thread sender ([&]
    {
        for (int round = 0; going; ++round)
        {
            for (std::size_t i = 0; i < quotes.size(); ++i)
            {
                // Up a cent in even rounds and down in odd ones, so the price changes every time
                // but never drifts away. The volume keeps growing.
                quotes[i].dyna.lastPrice += round % 2 == 0 ? 0.01 : -0.01;
                quotes[i].dyna.volume += 100;
                mdlink::market::push<mdlink::FetchFullQuote> (visible[i], quotes[i]);
            }
            std::this_thread::sleep_for (std::chrono::milliseconds (1000 / quotesASecond));
        }
    });

    Confirming key;
    key.startTimer (40);
    std::vector<double> delays;
    for (int number = 0; number < orders; ++number)
    {
        qntd::EntrustOrderInfo order;
        order.operatorInfo = session.getOperatorInfo();
        order.orderReffCode = "B" + std::to_string (number);
        order.exchCode = "SSE";
        order.secuCode = "600000";
        order.secuAcctCode = session.findShareholderAccount ("SH600000").secuAcctCode;
        order.buySellFlagCode = order.openCloseFlagCode = order.hedgeFlagCode = "1";
        order.bizSubTypeCode = "S1";
        order.orderPriceTypeCode = "0";
        order.orderNetPrice = mdlink::market::quote ("SH600000").dyna.limitDownPrice;
        order.orderQty = 100;
        terminal->confirmOrder (order, EOperateSimTradeType::buy, "600000");
        // The server's count runs over the whole session, so order 0 waits for one record, order 1
        // for two.
        if (! server.waitFor (entrust, number + 1, 5000))
        {
            std::fputs ("an order did not arrive\n", stderr);
            std::_Exit (1);
        }
        const auto seen = server.seen();
        // Searched from the back for the newest order, as other messages may have come after it.
        // The wait above has made sure that there is one, so the result can be dereferenced.
        const auto arrived = std::find_if (seen.rbegin(), seen.rend(), [] (auto& one) { return one.id == entrust; })->at;
        delays.push_back (std::chrono::duration<double, std::milli> (arrived - key.confirmed).count());
        // The next order starts only when the session has finished with this one, so the delays do
        // not overlap.
        runUntil ([&] { return ! session.isOrderUnderWay(); });
    }
    // The thread must be joined before anything it uses goes away; it may first sleep out its last
    // 50 ms.
    going = false;
    sender.join();

    // Sorted for both figures: of 60 delays, index 30 is the upper median, and index 54 has nine
    // tenths of them before it.
    std::sort (delays.begin(), delays.end());
    std::printf ("%d orders beside %d changing rows: median %.2f ms, nine of ten within %.2f ms\n", orders, int (visible.size()), delays[delays.size() / 2],
                 delays[delays.size() * 9 / 10]);
    goalAtMost ("order.key-to-broker", delays[delays.size() / 2], "ms", 5);
    // _Exit does not flush the output buffers, so without this the results could be lost when the
    // output goes to a file or pipe.
    std::fflush (stdout);
    std::_Exit (0);                                                 // threads of the broker still wait
}
