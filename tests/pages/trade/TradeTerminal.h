#pragma once

// The trading terminal with a broker that does as the test says.

#include <gtest/gtest.h>

#include "frame/PageServices.h"
#include "harness/Account.h"
#include "harness/Find.h"
#include "harness/Theme.h"
#include "harness/Window.h"
#include "mdlink/trade_server.h"
#include "pages/trade/COperateSimTradeView.h"
#include "pages/trade/CTradeCom.h"
#include "pages/trade/TradePrompt.h"

using namespace std::chrono_literals;
using mdlink::services::Fault;

inline constexpr std::uint32_t entrust = 0x01010100, cancel = 0x01020100, transfer = 0x01030100, pastOrders = 0x02090100;

// What became of the orders of another test is remembered until the day ends: by the machine's clock it is a later one. An order that
// nobody is signed in for begins it, and is refused.
struct NextDay
{
    NextDay()   { CTradeData::getInstance()->entrustOrder ({}, {}); }
};

struct TradeTerminal : NextDay, Account
{
    TradeTerminal()
    {
        qntd::setTimes ({ 600ms, 10ms, 50ms, 60s });
        books.set ("80010001", "123456", 500000, { { "SH600000", 1000 }, { "SZ000001", 500 } });
        trade.makeStationText = [] (bool) { return std::string ("PC;test"); };
        trade.refreshPeriod = trade.fillTime = 100000;
        const auto answered = std::make_shared<bool>();             // also by the server that the settings name
        trade.start ([answered] (bool ok) { *answered = ok; });
        trade.connectServer ("127.0.0.1", server.start ("127.0.0.1", 0));
        EXPECT_TRUE (test::waitFor ([&] { return *answered && qntd::isConnected(); }));
        EXPECT_TRUE (signIn ("123456"));
        trade.startRefresh();
        EXPECT_TRUE (test::waitFor ([this] { return trade.getPositionRows().size() == 2 && trade.getFundRecord().cashAvailableAmt == 500000; }));
        point ({ 1599, 999 });                                      // beside the lists, wherever the last test left it
        terminal = std::make_unique<CTradeCom>();
        test::show (*terminal, 1280, 400);
        pageServices().mainContent = terminal.get();
        EXPECT_TRUE (test::waitFor ([this] { return terminal->getCurrentPage() != nullptr; }));
    }

    ~TradeTerminal() override
    {
        terminal.reset();
        trade.setLocked (false);
    }

    bool signIn (const char* password, const char* account = "80010001")
    {
        const auto answer = std::make_shared<int> (-1);             // told again after each cut line
        trade.login (account, password, [answer] (bool ok, auto, auto) { *answer = ok; });
        return test::waitFor ([&] { return *answer >= 0; }) && *answer == 1;
    }

    template <class Page> Page& open (TradeItem item)
    {
        terminal->openMenuItem (item);
        return dynamic_cast<Page&> (*terminal->getCurrentPage());
    }

    // What became of an order: it stands in the window's corner.
    static TradeTipComponent* findOutcome()
    {
        for (int i = juce::Desktop::getInstance().getNumComponents(); --i >= 0;)
            if (auto* tip = dynamic_cast<TradeTipComponent*> (juce::Desktop::getInstance().getComponent (i)); tip != nullptr && tip->isVisible()) return tip;
        return nullptr;
    }

    static juce::String outcome()
    {
        const auto* tip = findOutcome();
        return tip != nullptr ? tip->getText() : juce::String();
    }

    // The next dialogs and outcomes are answered so, once they can be; what they said stays in `said`.
    void answerDialogs (std::vector<std::pair<int, std::function<void()>>> answers)
    {
        if (answers.empty()) return;
        juce::Timer::callAfterDelay (20, [this, answers, alive = juce::Component::SafePointer<CTradeCom> (terminal.get())]
        {
            if (alive == nullptr) return;                           // the test was over before
            auto* dialog = juce::Component::getCurrentlyModalComponent();
            auto* shown = dialog != nullptr ? dialog : findOutcome();
            const bool isAsked = dialog != nullptr ? dialog->hasKeyboardFocus (true) : shown != nullptr && findOutcome()->mayConfirm();
            if (shown == nullptr || shown->getNumChildComponents() == 0 || ! isAsked) return answerDialogs (answers);
            const auto* view = test::find<juce::TextEditor> (*shown);
            said.add (view != nullptr ? view->getText() : shown->getName());
            if (view != nullptr) { EXPECT_LE (view->getTextHeight(), view->getHeight()) << "a line is cut of: " << view->getText(); }
            if (const auto& before = answers.front().second) before();
            const int result = answers.front().first;
            answerDialogs ({ answers.begin() + 1, answers.end() });
            if (result >= 0 && dialog != nullptr) dialog->exitModalState (result);
            else if (result >= 0)                 test::findButton (*shown, L"确认")->triggerClick();
        });
    }

    std::vector<std::map<std::string, std::string>> arrived (std::uint32_t id) const
    {
        std::vector<std::map<std::string, std::string>> found;
        for (const auto& one : server.seen())
            if (one.id == id) found.push_back (one.fields);
        return found;
    }

    // Fills in the form as it stands and presses its button.
    void submit (juce::Component& page, const char* quantity)
    {
        auto* amount = test::find<CAddandSubEditor> (page, [] (auto& editor) { return editor.decimals == 0; });
        auto* price = test::find<CAddandSubEditor> (page, [] (auto& editor) { return editor.decimals == 2; });
        ASSERT_TRUE (test::waitFor ([&] { return price->getValue() > 0; })) << "the first quote gives the price";
        amount->setValue (juce::String (quantity).getDoubleValue());
        test::findButton (page, L"买入")->triggerClick();
    }

    static void choosePriceType (juce::Component& page, const juce::String& name)
    {
        auto& types = *test::find<juce::ComboBox> (page);
        for (int i = 0; i < types.getNumItems(); ++i)
            if (types.getItemText (i) == name) types.setSelectedItemIndex (i, juce::sendNotificationSync);
    }

    static void point (juce::Point<int> at)                         // the display's own mouse
    {
        ASSERT_EQ (std::system (("xdotool mousemove " + std::to_string (at.x) + " " + std::to_string (at.y)).c_str()), 0);
    }

    void press (int key)                    { test::press (*terminal, juce::KeyPress (key)); }

    void type (const char* text)
    {
        for (; *text != 0; ++text) test::press (*terminal, juce::KeyPress (*text, {}, juce::juce_wchar (*text)));
        test::runLoop (20);
    }

    static CAddandSubEditor& field (juce::Component& page, int decimals)
    {
        return *test::find<CAddandSubEditor> (page, [decimals] (auto& editor) { return editor.decimals == decimals; });
    }

    const test::Theme theme { 0 };
    mdlink::services::TradeBooks books { {}, "" };
    mdlink::services::TradeServer server { {}, books, "" };
    std::unique_ptr<CTradeCom> terminal;
    juce::StringArray said;
};
