#include "pages/login/CRegister.h"

#include "harness/Account.h"
#include "harness/Find.h"
#include "harness/Theme.h"
#include "harness/Window.h"
#include "pages/login/InputRules.h"
#include "widgets/dialogs/CQNCommonDialog.h"
#include "widgets/dialogs/MessageComponents.h"

TEST (InputRules, KnowPhonesAndPasswords)
{
    for (const char* phone : { "13800000001", "19912345678" })
        EXPECT_TRUE (isValidPhoneNumber (phone)) << phone;
    for (const char* phone : { "", "12800000001", "1380000000", "138000000011", "1380000000a", "+1380000000", "23800000001" })
        EXPECT_FALSE (isValidPhoneNumber (phone)) << phone;
    for (const char* password : { "abc123", "1bcdefghijklmnopqrst" })
        EXPECT_TRUE (isValidPassword (password)) << password;
    for (const char* password : { "", "abc12", "123456", "abcdef", "abc 123", "abc12_3", "abc123中", "1bcdefghijklmnopqrstu" })
        EXPECT_FALSE (isValidPassword (password)) << password;
}

namespace {

// The dialog waits for its user: the test acts from inside its loop.
struct Registration : Account
{
    int run (std::function<void()> user)
    {
        juce::MessageManager::callAsync ([this, user]
        {
            EXPECT_TRUE (test::waitFor ([this] { return (content = test::find<CRegister> (*top())) != nullptr && content->isShowing(); }));
            user();
        });
        return showRegisterDialog (true);
    }

    static juce::Component* top()   { return juce::ModalComponentManager::getInstance()->getModalComponent (0); }

    void press (const wchar_t* button)  { test::findButton (*content, button)->triggerClick(); test::runLoop (30); }

    void write (int field, const juce::String& text)
    {
        int place = 0;
        auto* editor = test::find<juce::TextEditor> (*content, [&] (auto&) { return place++ == field; });
        editor->setText (text);
        test::runLoop (30);
    }

    // Presses a button that ends in a box, and the button of that box; what the box said.
    juce::String answerTo (const wchar_t* button)
    {
        struct User : juce::Timer
        {
            void timerCallback() override
            {
                if (auto* box = test::find<MsgComponent> (*top()); box != nullptr && top()->isShowing())
                {
                    stopTimer();
                    text = box->getText();
                    test::find<CHvButton> (*box)->triggerClick();
                }
            }
            juce::String text;
        } user;
        user.startTimer (10);
        test::findButton (*content, button)->triggerClick();
        EXPECT_TRUE (test::waitFor ([&] { return ! user.isTimerRunning() && (top() == nullptr || test::find<MsgComponent> (*top()) == nullptr); }));
        return user.text;
    }

    CRegister* content = nullptr;
    test::Theme theme { 0 };
};

}

TEST_F (Registration, IsUsedByKeys)
{
    const int result = run ([this]
    {
        auto* phone = test::find<juce::TextEditor> (*content);
        EXPECT_TRUE (test::waitFor ([&] { return phone->hasKeyboardFocus (false); }));
        for (int i = 0; i < 10; ++i)                                // round through all that take keys
        {
            test::press (*content, juce::KeyPress (juce::KeyPress::tabKey));
            const auto* focused = juce::Component::getCurrentlyFocusedComponent();
            EXPECT_TRUE (focused != nullptr && dynamic_cast<const juce::ImageButton*> (focused) == nullptr) << "none of them closes the dialog";
        }
        phone->grabKeyboardFocus();
        auto* dialog = top();
        EXPECT_EQ (std::system ("xdotool key Escape &"), 0);        // a real one: it is a button's shortcut
        if (! test::waitFor ([&] { return ! dialog->isCurrentlyModal (false); }))
            dialog->exitModalState (99);
    });
    EXPECT_EQ (result, CRegister::closed);
}

TEST_F (Registration, APasswordGoesOnAfterALookAtIt)
{
    run ([this]
    {
        int place = 0;
        auto* password = test::find<juce::TextEditor> (*content, [&] (auto&) { return place++ == 2; });
        EXPECT_TRUE (test::waitFor ([&] { password->grabKeyboardFocus(); return top()->getPeer()->isFocused() && password->hasKeyboardFocus (false); }));
        const auto type = [&] (const juce::String& keys) { for (const auto key : keys) test::press (*content, juce::KeyPress (int (key), {}, key)); };
        type ("abc");
        test::click (*content, { 458, 258 });
        EXPECT_EQ (password->getPasswordCharacter(), 0u) << "the eye is elsewhere";
        type ("123");
        EXPECT_EQ (password->getText(), "abc123");
        top()->exitModalState (0);
    });
}

TEST_F (Registration, SendsACodeAndMakesAnAccount)
{
    const auto result = run ([this]
    {
        write (0, "1390000000");
        press (L"发送验证码");
        EXPECT_EQ (mdlink::services::calls ("QNdata_post").size(), 0u) << "no phone yet";
        write (0, "13900000009");
        test::click (*test::findButton (*content, L"发送验证码"), { 10, 10 });
        EXPECT_TRUE (test::waitFor ([this] { return test::findButton (*content, L"等待(120)") != nullptr; }));
        const auto hasKeys = [this] (int field)
        {
            return test::waitFor ([&]
            {
                int place = 0;
                return test::find<juce::TextEditor> (*content, [&] (auto&) { return place++ == field; })->hasKeyboardFocus (false);
            });
        };
        EXPECT_TRUE (hasKeys (1)) << "he types it next";
        test::press (*content, juce::KeyPress (juce::KeyPress::tabKey));
        EXPECT_TRUE (hasKeys (2)) << "the button says only how long to wait";
        test::keepPicture (test::picture (*top()), "register");

        const struct { const char *code, *password; const wchar_t* answer; int next; } tries[] = {
            { "", "abc123", L"请输入验证码", 1 }, { "888888", "123456", L"密码格式错误", 2 }, { "1&a=b", "abc123", L"验证码不正确", 2 } };
        for (const auto& one : tries)
        {
            write (1, one.code);
            write (2, one.password);
            EXPECT_EQ (answerTo (L"免 费 注 册"), juce::String (one.answer));
            EXPECT_TRUE (hasKeys (one.next)) << one.code;
        }

        write (1, "888888");
        EXPECT_EQ (answerTo (L"免 费 注 册"), juce::String (L"恭喜您注册成功"));
    });
    EXPECT_EQ (result, CRegister::closed);
}

// The late answer to the first request is none to the second.
TEST_F (Registration, ASilentServiceHoldsNobodyUp)
{
    const int usual = std::exchange (CHttpInterface::longestWait, 300);
    run ([this]
    {
        write (0, "13900000009");
        mdlink::market::hold (true);
        EXPECT_EQ (answerTo (L"发送验证码"), juce::String (L"网络请求异常，请稍后重试"));
        mdlink::market::hold (false);
        test::runLoop (100);
        EXPECT_EQ (test::findButton (*content, L"等待(120)"), nullptr);
        press (L"发送验证码");
        EXPECT_TRUE (test::waitFor ([this] { return test::findButton (*content, L"等待(120)") != nullptr; }));
        press (L"已有账号>>");
    });
    CHttpInterface::longestWait = usual;
}

TEST_F (Registration, AFailedCodeRequestMayBeRepeatedAndTheLinkLeadsToTheLogin)
{
    const auto result = run ([this]
    {
        write (0, "13900000009");
        mdlink::services::answerNext ("QNdata_post", "", mdlink::indicatorFailed);
        EXPECT_EQ (answerTo (L"发送验证码"), juce::String (L"网络请求异常，请稍后重试"));
        press (L"发送验证码");
        EXPECT_TRUE (test::waitFor ([this] { return test::findButton (*content, L"等待(120)") != nullptr; }));
        press (L"已有账号>>");
    });
    EXPECT_EQ (result, CRegister::toLogin);
}
