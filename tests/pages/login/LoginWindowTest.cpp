#include "pages/login/CLoginWindow.h"

#include "frame/PageServices.h"
#include "frame/page/CPageMgr.h"
#include "harness/Account.h"
#include "harness/Find.h"
#include "harness/FullDisk.h"
#include "harness/Theme.h"
#include "harness/Window.h"
#include "pages/login/CExitLoginComponent.h"
#include "sys/Writer.h"
#include "widgets/dialogs/MessageComponents.h"
#include "widgets/dialogs/QNBubble.h"

namespace {

struct LoginWindow : Account
{
    LoginWindow()
    {
        events.finished = [this] (bool ok) { finished.push_back (ok); window.reset(); };
        events.closed = [this] { ++closed; };
    }

    void open()
    {
        window = showLoginWindow ("test", events);
        ASSERT_TRUE (test::waitFor ([this]
        {
            const auto* focused = dynamic_cast<juce::TextEditor*> (juce::Component::getCurrentlyFocusedComponent());
            return window->getPeer()->isFocused() && focused != nullptr && window->isParentOf (focused);
        }));
    }

    void type (const juce::String& text)
    {
        for (const auto c : text)
            test::press (*window, juce::KeyPress (int (c), {}, c));
    }

    // As a user does: account, Tab or Return, password, the same key, the digits of the picture, Return.
    void signIn (const char* account, const char* secret, int leadsOn = juce::KeyPress::tabKey)
    {
        type (account);
        test::press (*window, juce::KeyPress (leadsOn));
        EXPECT_TRUE (test::waitFor ([]
        {
            const auto* focused = dynamic_cast<juce::TextEditor*> (juce::Component::getCurrentlyFocusedComponent());
            return focused != nullptr && focused->getPasswordCharacter() != 0 && juce::Component::getNumCurrentlyModalComponents() == 0;
        }));
        type (secret);
        test::press (*window, juce::KeyPress (leadsOn));
        type (code().getCode());
        test::keepPicture (test::picture (*window), "login-filled");
        test::press (*window, juce::KeyPress (juce::KeyPress::returnKey));
        EXPECT_TRUE (test::waitFor ([this, shown = QNBubble::getInstance()->getText()] { return isBusy() || reason().isNotEmpty() || QNBubble::getInstance()->getText() != shown; }));
    }

    getPhoneVertifyCodeComponent& code()  { return *test::find<getPhoneVertifyCodeComponent> (*window); }
    void press (const wchar_t* button)    { test::findButton (*window, button)->triggerClick(); test::runLoop (50); }
    juce::String reason()                 { return dynamic_cast<juce::Label*> (test::find<LoginRightComponent> (*window)->findChildWithID ("reason"))->getText(); }
    bool isBusy()                         { return test::find<LoginingTipComponent> (*window)->isVisible(); }

    test::Theme theme { 1 };
    LoginWindowEvents events;
    std::shared_ptr<juce::Component> window;
    std::vector<bool> finished;
    int closed = 0;
};

// What the user does to the dialog that opens next.
void next (std::function<void (juce::DocumentWindow&)> act)
{
    juce::Timer::callAfterDelay (20, [act, before = juce::Component::getNumCurrentlyModalComponents()]
    {
        if (juce::Component::getNumCurrentlyModalComponents() > before)
            act (dynamic_cast<juce::DocumentWindow&> (*juce::Component::getCurrentlyModalComponent()->getTopLevelComponent()));
        else
            next (act);
    });
}

}

TEST_F (LoginWindow, SignsInAtTheBroker)
{
    connectBroker();
    open();
    signIn ("80010001", "123456", juce::KeyPress::returnKey);
    ASSERT_TRUE (test::waitFor ([this] { return ! finished.empty(); }, 15000));
    test::runLoop (100);
    EXPECT_EQ (finished, std::vector<bool> { true });
    EXPECT_EQ (users.getUserId(), "10001");
    EXPECT_FALSE (users.getFirstSavedUser()->remember_psw);
}

TEST_F (LoginWindow, TellsWhatIsWrongAndCanBeUsedAgain)
{
    connectBroker();
    login->startVisitorLogin();
    open();
    press (L"登录");
    EXPECT_NE (QNBubble::getInstance()->getText(), juce::String (L"验证码输入有误，请重试")) << "the account is missing first";
    EXPECT_TRUE (test::find<juce::ComboBox> (*window)->hasKeyboardFocus (true)) << "and can be typed at once";
    EXPECT_FALSE (isBusy());

    signIn ("80010001", "wrong1");
    ASSERT_TRUE (test::waitFor ([this] { return ! isBusy(); }, 15000));
    EXPECT_EQ (reason(), juce::String (L"账号或密码不正确"));
    auto* password = dynamic_cast<juce::TextEditor*> (juce::Component::getCurrentlyFocusedComponent());
    ASSERT_NE (password, nullptr);
    EXPECT_EQ (password->getHighlightedText().length(), 6);     // what is typed takes its place
    EXPECT_FALSE (code().isMatching());                 // a new one
    EXPECT_TRUE (users.isVisitor());
    EXPECT_TRUE (finished.empty());
    test::keepPicture (test::picture (*window), "login-refused");
    press (L"登录");
    EXPECT_EQ (QNBubble::getInstance()->getText(), juce::String (L"验证码输入有误，请重试"));
    EXPECT_EQ (reason(), juce::String()) << "the last refusal no longer holds";
    EXPECT_FALSE (isBusy());

    EXPECT_EQ (std::system ("xdotool key Escape &"), 0);        // a real one: it is a button's shortcut
    EXPECT_TRUE (test::waitFor ([this] { return closed == 1; }));
}

TEST_F (LoginWindow, EndsWithinSecondsWhenTheBrokerIsDown)
{
    open();
    mdl_fini();
    signIn ("80010001", "123456");
    ASSERT_TRUE (test::waitFor ([this] { return ! isBusy(); }, 20000));
    EXPECT_EQ (reason(), juce::String (L"登录接口异常"));
    EXPECT_EQ (users.getLoginType(), CUserMgr::nobody);
}

TEST_F (LoginWindow, StaysAboveTheMainWindowWhenThatIsClicked)
{
    juce::DocumentWindow main ("main", juce::Colours::grey, 0, true);
    main.setBounds (100, 100, 1000, 600);
    main.setVisible (true);
    ASSERT_TRUE (test::waitFor ([&] { return main.getPeer()->isFocused(); }));   // else it may take the focus from the login window
    open();
    bool wasInFront = false;
    for (int n = 0; n < 10 && ! wasInFront; ++n)                            // a new window may take the focus once more
    {
        main.toFront (true);
        wasInFront = test::waitFor ([&] { return main.getPeer()->isFocused(); }, 500);
    }
    ASSERT_TRUE (wasInFront);
    EXPECT_TRUE (test::isAbove (*window, main));
}

// He has looked at a notice meanwhile: the main window has the keys.
TEST_F (LoginWindow, WhatWasHalfTypedGoesOnThere)
{
    juce::Component main;
    main.setWantsKeyboardFocus (true);
    test::show (main, 300, 200);
    open();
    const auto typeHalves = [&]
    {
        type ("8001");
        test::runLoop (20);                             // the framework tells only then who has the keys
        ASSERT_TRUE (test::waitFor ([&] { main.grabKeyboardFocus(); return main.hasKeyboardFocus (false); }));
        test::runLoop (50);
        for (int i = 0; i < 4; ++i) EXPECT_TRUE (typeIntoForm (juce::KeyPress ('7', {}, '7')));
        EXPECT_TRUE (test::waitFor ([&] { return window->hasKeyboardFocus (true); }));
    };
    typeHalves();
    test::press (*window, juce::KeyPress (juce::KeyPress::returnKey));
    auto& account = *test::find<AccountComponent> (*window);
    auto& password = account.getPassword();
    ASSERT_TRUE (test::waitFor ([&] { return password.hasKeyboardFocus (false); }));
    EXPECT_EQ (account.getAccountText(), "80017777");
    typeHalves();
    EXPECT_EQ (password.getText(), "80017777");
}

TEST_F (LoginWindow, LeavesTheKeysToAnotherProgramAndGoesOnWhereHeWas)
{
    next ([this] (auto& login)
    {
        auto& account = *test::find<AccountComponent> (login);
        const auto typeHere = [&] (const juce::String& text) { for (const auto c : text) test::press (login, juce::KeyPress (int (c), {}, c)); };
        const auto hasKeys = [&] { return login.getPeer()->isFocused() && login.hasKeyboardFocus (true); };
        ASSERT_TRUE (test::waitFor (hasKeys));
        account.focusAccount();
        typeHere ("8001");
        juce::ChildProcess other;
        ASSERT_TRUE (other.start ("xmessage -name other -timeout 20 other"));
        test::useDisplay ("search --sync --onlyvisible --classname other windowfocus --sync");
        test::runLoop (300);
        EXPECT_FALSE (login.getPeer()->isFocused());
        other.kill();
        ASSERT_TRUE (test::waitFor ([&] { login.getPeer()->grabFocus(); return hasKeys(); }));
        typeHere ("0001");
        test::press (login, juce::KeyPress (juce::KeyPress::returnKey));
        EXPECT_TRUE (test::waitFor ([&] { return account.getAccountText() == "80010001"; })) << account.getAccountText();
        EXPECT_TRUE (account.getPassword().isEmpty());
        login.closeButtonPressed();
    });
    runLoginWindowModal ("test", false);
}

TEST_F (LoginWindow, ClosedBeforeTheAnswerNothingHappens)
{
    connectBroker();
    open();
    signIn ("80010001", "123456");
    EXPECT_TRUE (isBusy()) << QNBubble::getInstance()->getText();
    window.reset();
    test::runLoop (1000);
    EXPECT_TRUE (finished.empty());
    EXPECT_EQ (users.getLoginType(), CUserMgr::nobody);
}

TEST_F (LoginWindow, ModalItGivesTheResult)
{
    const auto run = [] (std::function<void (juce::DocumentWindow&)> act)
    {
        next (std::move (act));
        return runLoginWindowModal ("test", true);
    };
    EXPECT_EQ (run ([] (auto& w) { w.closeButtonPressed(); }), 0);
    EXPECT_EQ (run ([] (auto& w) { test::findButton (w, L"游客(独立行情)")->triggerClick(); }), 1);
    EXPECT_TRUE (users.isVisitor());
}

// The broker ends the session while a question is open.
TEST_F (LoginWindow, HasTheKeysOverAQuestionWhoseNoticeWasRead)
{
    const auto hasKeys = [] (juce::Component& window) { return test::waitFor ([&] { return window.getPeer()->isFocused() && window.hasKeyboardFocus (true); }, 500); };
    bool isUsable = false;
    next ([&] (auto& question)
    {
        EXPECT_TRUE (hasKeys (question));
        next ([&] (auto& notice) { EXPECT_TRUE (hasKeys (notice)); notice.closeButtonPressed(); });
        showWarningMessage ("test");
        next ([&] (auto& login) { isUsable = hasKeys (login); login.closeButtonPressed(); });
        runLoginWindowModal ("test", false);
        EXPECT_TRUE (hasKeys (question));
        question.closeButtonPressed();
    });
    showExitLoginDialog ("test");
    EXPECT_TRUE (isUsable);
}

TEST_F (LoginWindow, RemembersAnAccountUntilToldOtherwise)
{
    auto known = user ("80010001", "123456");
    users.addSavedUser (known, true);
    known = user ("80010002", "654321");
    known.remember_psw = false;
    users.addSavedUser (known, false);
    open();
    auto& account = *test::find<AccountComponent> (*window);
    auto& password = *test::find<juce::TextEditor> (account, [] (auto& editor) { return editor.getPasswordCharacter() != 0; });
    test::keepPicture (test::picture (*window), "login-remembered");
    EXPECT_EQ (account.getAccountText(), "80010001");
    EXPECT_EQ (password.getText(), "123456");
    EXPECT_TRUE (password.hasKeyboardFocus (false)) << "typed into the account, it could be read";
    test::click (password, { 100, 10 });
    type ("6");
    EXPECT_EQ (password.getText(), "6") << "in place of what was remembered";

    account.focusAccount();
    test::press (*window, juce::KeyPress (juce::KeyPress::downKey));
    ASSERT_TRUE (test::waitFor ([&] { return test::find<juce::ComboBox> (account)->isPopupActive(); }));
    for (const int key : { juce::KeyPress::downKey, juce::KeyPress::returnKey })
        test::press (*window, juce::KeyPress (key));
    EXPECT_TRUE (test::waitFor ([&] { return account.getAccountText() == "80010002" && password.isEmpty(); }));

    account.focusAccount();
    test::click (*window, { 520, 78 });                         // the title
    type ("12");
    EXPECT_EQ (password.getText(), "12");

    account.focusAccount();
    auto* remember = test::findButton (*window, L"记住账号");
    for (int tabs = 0; tabs < 3; ++tabs)                        // past the password and the digits
        test::press (*window, juce::KeyPress (juce::KeyPress::tabKey));
    test::press (*window, juce::KeyPress (juce::KeyPress::spaceKey));
    EXPECT_TRUE (test::waitFor ([&] { return remember->getToggleState(); }));
    EXPECT_TRUE (remember->hasKeyboardFocus (false));
    test::press (*window, juce::KeyPress (juce::KeyPress::returnKey));
    EXPECT_TRUE (test::waitFor ([&] { return ! remember->hasKeyboardFocus (false); })) << "Return signs in: the digits are missing";
    EXPECT_TRUE (remember->getToggleState());

    password.setText ("123456");
    users.forgetPasswords();                                    // the terminal locks
    EXPECT_TRUE (password.isEmpty());
}

TEST_F (LoginWindow, WhoeverLeavesHearsOfAnOrderUnderWayAndOfWhatIsNotSaved)
{
    const auto question = []
    {
        CExitLoginComponent exit ("test");
        return test::find<juce::Label> (exit)->getText();
    };
    juce::Image shown;
    {
        const test::FullDisk disk;
        sys::writeLater ("a change", "1");
        sys::finishWriting();
        EXPECT_TRUE (question().contains (juce::String (L"磁盘已满")));
        trade.cancelOrder ("1", "SSE", {});
        EXPECT_TRUE (question().contains (juce::String (L"磁盘已满")) && question().contains (juce::String (L"交易请求")));
        const auto leaveStrategy = [] (const char* state) { CPageMgr::getInstance()->savePageState ("createStrategy.json", juce::JSON::parse (state)); };
        CPageMgr::getInstance()->openPage ("createStrategy.json", {});
        leaveStrategy (R"({"unsaved":true})");
        EXPECT_TRUE (question().contains (juce::String (L"策略尚未保存")));
        const juce::ScopedValueSetter<std::function<bool()>> editor (pageServices().isFormulaUnsaved, [] { return true; }, {});
        EXPECT_TRUE (question().contains (juce::String (L"公式尚未保存")));
        CExitLoginComponent exit ("test");
        shown = test::picture (exit);
        leaveStrategy (R"({"unsaved":false})");
    }
    test::keepPicture (shown, "login-exit");
    sys::finishWriting();
    EXPECT_NE (question(), "test");
    EXPECT_TRUE (test::waitFor ([&] { return question() == "test"; }));
    CPageMgr::releaseInstance();
}

TEST (UserInput, TakesOnlyWhatAFieldMayHold)
{
    juce::TextEditor editor;
    UserInputFilter filter;
    const juce::String text (L"a中 b，");
    EXPECT_EQ (filter.filterNewText (editor, L"a中b"), juce::String (L"a中b"));
    EXPECT_EQ (filter.filterNewText (editor, text), juce::String (L"a中"));
    filter.asciiOnly = true;
    EXPECT_EQ (filter.filterNewText (editor, text), "a");
    editor.setText ("123456789012345678");
    EXPECT_EQ (filter.filterNewText (editor, "abcd"), "ab");
}
