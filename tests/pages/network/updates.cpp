#include <gtest/gtest.h>

#include "harness/BuiltInMarket.h"
#include "harness/Find.h"
#include "harness/Theme.h"
#include "harness/Window.h"
#include "mdlink/services.h"
#include "pages/network/CUpgrade.h"
#include "pages/network/VersionNote.h"
#include "widgets/dialogs/CQNCommonDialog.h"
#include "widgets/dialogs/MessageComponents.h"

TEST (VersionNote, BreaksAtItsMarks)
{
    const std::pair<const wchar_t*, const wchar_t*> notes[] { { L"", L"" }, { L"$$", L"" }, { L"$修复 问题$ 改进性能", L"修复问题\r\n改进性能" }, { L"a$$b$", L"a\r\n\r\nb\r\n" }, { L"a\tb", L"a\tb" } };
    for (auto& [note, shown] : notes)
        EXPECT_EQ (formatVersionNote (note), juce::String (shown));
}

TEST (UpdateOffer, ReachesTheUpgradeProgramInItsSevenFields)
{
    UpgradeReply reply;
    reply.type = UpgradeReply::optional;
    reply.version = "1.1.1.9903";
    reply.url = "https://a/p.zip?x=1";
    reply.instruction = "new? & $(x)";
    EXPECT_EQ (CUpgrade::commandLine ("/tmp/p", "/a b/Vorantis", reply),
               juce::String (L"/tmp/p?/a b/Vorantis?https://a/p.zip%3Fx=1?new？ & $(x)?1.1.1.9903?2?Vorantis.exe,ZP_Browser.exe"));
}

// The user: looks at each dialog and closes it by its title bar.
struct Reader : juce::Timer
{
    Reader()  { startTimer (20); }

    void timerCallback() override
    {
        auto* dialog = dynamic_cast<CQNCommonDialog*> (juce::TopLevelWindow::getTopLevelWindow (0));
        if (dialog == nullptr || ! dialog->isShowing() || seen.isNotEmpty())
            return;
        wasModal = dialog->isCurrentlyModal();
        auto* content = dialog->getContentComponent();
        const auto fails = [] (const juce::Label& label) { return label.getText().startsWith (juce::String (L"检查更新失败")); };
        seen = dynamic_cast<TipNewVersionComponent*> (content) != nullptr ? "offer" : dynamic_cast<CTipSuccessComponent*> (content) != nullptr ? "current"
             : test::find<juce::Label> (*content, fails) != nullptr ? "failed" : "too old";
        test::keepPicture (test::picture (*dialog), "update " + seen);
        dialog->closeButtonPressed();
    }

    juce::String seen;
    bool wasModal = false;
};

static std::string offer (int type, const char* version, const char* lowest = "1.0.0.0")
{
    return R"({"code":0,"data":{"version_low":")" + std::string (lowest) + R"(","sjb":{"version":")" + version + R"(","upgradeType":")" + std::to_string (type)
         + R"(","upgradeInstruction":"修复问题$改进性能"}}})";
}

TEST (UpdateOffer, ShowsWhatTheAnswerAsksFor)
{
    const test::BuiltInMarket market;
    const test::Theme theme { 0 };
    const std::string current = R"({"code":0,"data":{}})";
    const struct { std::string answer; bool manual, silent; const char* shown; } cases[] {
        { current, true, false, "current" }, { current, false, false, "" }, { current, true, true, "" }, { R"({"code":1,"data":{}})", true, false, "failed" }, { "no json", true, false, "failed" },
        { std::string (200000, '['), true, false, "failed" }, { "", true, false, "failed" }, { "", false, false, "" }, { "", true, true, "" },
        { R"({"code":0,"data":{"sjb":{"upgradeSwitch":"0"}}})", true, false, "" },
        { offer (2, "1.1.1.9903"), false, false, "offer" }, { offer (1, "1.1.1.9903"), true, false, "offer" }, { offer (1, "1.1.1.9903"), false, false, "" },
        { offer (2, "9.9.9.101"), true, false, "current" }, { offer (2, "1.1.1.9903", "1.1.1.9900"), true, false, "too old" } };
    juce::Component work;                                       // he is in the program
    test::show (work, 100, 100);

    for (auto& c : cases)
    {
        Reader user;
        bool answered = false;
        mdlink::services::answerNext ("upgrade::requestUpgrade", c.answer);
        CUpgrade::getInstance()->requestUpgrade (c.manual, c.silent, [&] { answered = true; });
        ASSERT_TRUE (test::waitFor ([&] { return answered; })) << c.answer;
        EXPECT_TRUE (test::waitFor ([&] { return user.seen == c.shown; })) << c.answer;
        EXPECT_EQ (user.wasModal, c.manual && *c.shown != 0) << "what nobody asked for leaves the user at his work";
    }
    CUpgrade::releaseInstance();
}

TEST (UpdateOffer, BesideTheUsersWorkHasTheKeysWhenHeAsksForUpdates)
{
    const test::BuiltInMarket market;
    const test::Theme theme { 0 };
    juce::DocumentWindow work ("work", juce::Colours::white, 0);
    work.setBounds (100, 100, 800, 600);
    work.setVisible (true);
    ASSERT_TRUE (test::waitFor ([&] { return work.getPeer()->isFocused(); }));
    mdlink::services::answerNext ("upgrade::requestUpgrade", offer (2, "1.1.1.9903"));
    CUpgrade::getInstance()->requestUpgrade (false, false, {});
    CQNCommonDialog* shown = nullptr;
    ASSERT_TRUE (test::waitFor ([&] { return (shown = dynamic_cast<CQNCommonDialog*> (juce::TopLevelWindow::getTopLevelWindow (1))) != nullptr; }));
    CUpgrade::getInstance()->requestUpgrade (true, false, {});
    EXPECT_TRUE (test::waitFor ([&] { return shown->getPeer()->isFocused() && shown->hasKeyboardFocus (true); }));
    CUpgrade::releaseInstance();
}
