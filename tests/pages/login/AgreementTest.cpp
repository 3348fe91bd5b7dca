#include "pages/login/UserAgreementComponent.h"

#include "harness/Account.h"
#include "harness/Find.h"
#include "harness/Theme.h"
#include "harness/Window.h"
#include "widgets/dialogs/QNBubble.h"

namespace {

struct Agreements : Account
{
    Agreements()
    {
        UserInfo user;
        user.name = "80010001";
        user.id = "10001";
        user.loginType = CUserMgr::accountUser;
        user.level = 2;
        users.setCurrentUser (user);
        service->onLoaded = [this] (bool ok) { loaded.push_back (ok); };
    }

    void fetch()
    {
        const auto before = loaded.size();
        service->requestAgreements();
        ASSERT_TRUE (test::waitFor ([&] { return loaded.size() > before; }));
    }

    static juce::Component* top()   { return juce::ModalComponentManager::getInstance()->getModalComponent (0); }

    // The service's dialog, with what its user does in it.
    int show (std::function<void (juce::Component&)> user)
    {
        juce::MessageManager::callAsync ([user] { EXPECT_TRUE (test::waitFor ([] { return top() != nullptr && top()->isShowing(); })); user (*top()); });
        return service->showDialog();
    }

    std::unique_ptr<AgreementService> service = makeAgreements();
    std::vector<bool> loaded;
    test::Theme theme { 0 };
};

}

TEST_F (Agreements, AreSignedOnlyWhenTheServiceSaysSo)
{
    fetch();
    EXPECT_FALSE (service->isAllSigned());
    const auto result = show ([this] (juce::Component& dialog)
    {
        auto* sign = test::findButton (dialog, L"确认签署");
        EXPECT_FALSE (sign->isEnabled());
        EXPECT_TRUE (test::waitFor ([&] { return test::findButton (dialog, L"我已阅读并同意本协议")->hasKeyboardFocus (false); }));
        test::press (dialog, juce::KeyPress (juce::KeyPress::returnKey));
        test::press (dialog, juce::KeyPress (juce::KeyPress::spaceKey));
        EXPECT_TRUE (test::waitFor ([&] { return sign->isEnabled(); })) << "Space has ticked it, Return has not; the other one is signed";
        test::keepPicture (test::picture (dialog), "agreements");

        service->requestAgreements();                           // every notice of the user asks again: not while he reads
        mdlink::services::answerNext ("zp_agreement::signAgreement", R"({"code":500,"msg":"服务繁忙"})");
        sign->triggerClick();
        EXPECT_TRUE (test::waitFor ([&] { return QNBubble::getInstance()->getText() == juce::String (L"服务繁忙"); }));
        EXPECT_TRUE (dialog.isCurrentlyModal());
        EXPECT_TRUE (sign->isEnabled());
        test::press (dialog, juce::KeyPress (juce::KeyPress::returnKey));
    });
    EXPECT_EQ (result, 1);
    EXPECT_EQ (loaded.size(), 1u);
    EXPECT_TRUE (service->isAllSigned());
    fetch();
    EXPECT_TRUE (service->isAllSigned());
}

TEST (LongText, ScrollsByPages)
{
    const test::Theme theme { 0 };
    LongText text { juce::Colours::black, juce::Colours::grey };
    test::show (text, 300, 200);
    text.setText (juce::String::repeatedString ("line\n", 100));
    const auto& bar = test::find<juce::Viewport> (text)->getVerticalScrollBar();
    double before = bar.getCurrentRangeStart();
    for (const int key : { juce::KeyPress::pageDownKey, juce::KeyPress::pageDownKey, juce::KeyPress::pageUpKey })
    {
        test::press (text, juce::KeyPress (key));
        EXPECT_EQ (key == juce::KeyPress::pageDownKey, bar.getCurrentRangeStart() > before);
        before = bar.getCurrentRangeStart();
    }
}

// Else nobody could trade before the next start of the program.
TEST_F (Agreements, MayBeSignedAgainWhenTheServiceWasSilent)
{
    fetch();
    const int usual = std::exchange (UserAgreementComponent::longestWait, 300);
    const auto result = show ([] (juce::Component& dialog)
    {
        auto* sign = test::findButton (dialog, L"确认签署");
        test::findButton (dialog, L"我已阅读并同意本协议")->triggerClick();
        EXPECT_TRUE (test::waitFor ([&] { return sign->isEnabled(); }));
        mdlink::market::hold (true);
        sign->triggerClick();
        EXPECT_TRUE (test::waitFor ([&] { return ! sign->isEnabled(); }));
        EXPECT_TRUE (test::waitFor ([&] { return sign->isEnabled(); }));
        sign->triggerClick();
        EXPECT_TRUE (test::waitFor ([&] { return ! sign->isEnabled(); }));
        dialog.exitModalState (0);
    });
    EXPECT_EQ (result, 0);
    mdlink::market::hold (false);
    UserAgreementComponent::longestWait = usual;
}

TEST_F (Agreements, ALongListIsTickedToItsEndByKeysAlone)
{
    constexpr int many = 40;
    juce::StringArray list;
    for (int i = 0; i < many; ++i)
        list.add (R"({"agreementTitle":"T)" + juce::String (i) + R"(","selectStatus":0})");
    mdlink::services::answerNext ("zp_agreement::getAgreement", (R"({"data":{"customerAgreementVOList":[)" + list.joinIntoString (",") + "]}}").toStdString());
    fetch();
    show ([] (juce::Component& dialog)
    {
        const auto press = [&] (int key) { test::press (dialog, juce::KeyPress (key)); };
        auto* read = test::findButton (dialog, L"我已阅读并同意本协议");
        auto* titles = test::find<ClickableListComponent> (dialog);
        EXPECT_TRUE (test::waitFor ([&] { return read->hasKeyboardFocus (false); }));
        for (int i = 0; i < many; ++i)
        {
            press (juce::KeyPress::spaceKey);
            EXPECT_TRUE (test::waitFor ([&] { return read->getToggleState(); })) << i;
            for (int tabs = 0; tabs < 5 && ! titles->hasKeyboardFocus (false); ++tabs) press (juce::KeyPress::tabKey);
            press (juce::KeyPress::downKey);
            for (int tabs = 0; tabs < 5 && ! read->hasKeyboardFocus (false); ++tabs) press (juce::KeyPress::tabKey);
        }
        EXPECT_TRUE (test::findButton (dialog, L"确认签署")->isEnabled());
        EXPECT_LT (titles->getY(), 0) << "the last one is in sight";
        test::keepPicture (test::picture (dialog), "agreements-many");
        dialog.exitModalState (0);
    });
}

TEST_F (Agreements, WithoutAnyNothingIsLeftToSign)
{
    const struct { const char* text; bool ok; } answers[] = { { R"({"data":{"customerAgreementVOList":[]}})", true }, { "no answer", false }, { "", false } };
    for (const auto& answer : answers)
    {
        mdlink::services::answerNext ("zp_agreement::getAgreement", answer.text);
        fetch();
        EXPECT_EQ (loaded.back(), answer.ok) << answer.text;
        EXPECT_TRUE (service->isAllSigned());
    }
}
