#include <gtest/gtest.h>

#include "data/account/CUserMgr.h"
#include "frame/window/MessageSwitchDlg.h"
#include "harness/BuiltInMarket.h"
#include "harness/Theme.h"
#include "harness/Window.h"
#include "mdlink/services.h"
#include "widgets/dialogs/QNBubble.h"

TEST (MessageSwitches, AreSavedWhenTheServiceAgrees)
{
    const test::Theme dark { 0 };
    const test::BuiltInMarket market;
    auto* store = MsgOptionMgr::getInstance();
    MsgOptionMgr::Options options;

    for (int i = 0; i < 7; ++i)
        options.emplace_back (std::to_string (i), "消息类型", i % 2);

    bool stored = false;
    mdlink::services::answerNext ("xxzx::setMsgOption", R"({"code":0})");
    store->setOptions (options, [&] (bool) { stored = true; });
    ASSERT_TRUE (test::waitFor ([&] { return stored; }));
    {
        MessageSwitchDlg dialog;
        test::show (dialog, 480, 334);
        ASSERT_EQ (dialog.list.getNeededHeight(), 91);
        EXPECT_FALSE (dialog.okButton.isEnabled());
        test::keepPicture (test::picture (dialog), "message-switches");

        auto* first = dialog.list.getSwitch (0);
        const juce::Point<float> handle (float (first->getWidth() - 8), float (first->getHeight()) / 2);

        for (bool differs : { true, false, true })
        {
            test::click (*first, handle);
            EXPECT_TRUE (test::waitFor ([&] { return dialog.okButton.isEnabled() == differs; })) << differs;
        }

        mdlink::services::answerNext ("xxzx::setMsgOption", R"({"code":1})");
        test::click (dialog.okButton, { 40, 15 });
        EXPECT_TRUE (test::waitFor ([&] { return dialog.okButton.isEnabled(); })) << "refused: the user may try again";
        MsgOptionMgr::Options now;
        store->getOptions (now);
        EXPECT_EQ (now, options);

        mdlink::services::answerNext ("xxzx::setMsgOption", R"({"code":0})");
        test::click (dialog.okButton, { 40, 15 });
        test::runLoop (100);
        store->getOptions (now);
        EXPECT_EQ (std::get<2> (now[0]), 1);
    }
    QNBubble::deleteInstance();
    MsgOptionMgr::releaseInstance();
    CUserMgr::releaseInstance();
}
