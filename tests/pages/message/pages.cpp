#include <gtest/gtest.h>

#include "data/account/CUserMgr.h"
#include "data/message/MsgOptionMgr.h"
#include "harness/Account.h"
#include "harness/Find.h"
#include "harness/FullDisk.h"
#include "harness/SignIn.h"
#include "harness/Theme.h"
#include "harness/Window.h"
#include "pages/message/AboutComponent.h"
#include "pages/message/ComplianceRestrictionsPage.h"
#include "pages/message/MessageCenterComponent.h"
#include "pages/message/MessageCenterWindow.h"
#include "pages/message/MsgSetComponent.h"
#include "pages/message/RiskSetting.h"
#include "pages/message/TradeReport.h"
#include "settings/Constants.h"
#include "sys/gui/FileChoice.h"
#include "widgets/dialogs/CQNCommonDialog.h"
#include "widgets/dialogs/QNBubble.h"

namespace {

struct MessagePages : Account
{
    MessagePages()
    {
        test::signIn();
    }

    ~MessagePages() override
    {
        MsgOptionMgr::releaseInstance();
        sys::gui::useFileChooser ({});
    }

    test::Theme theme { 0 };
};

juce::String cellText (juce::TableListBox& table, int row, int column)
{
    const auto* cell = dynamic_cast<CRecordCell*> (table.getCellComponent (column, row));
    return cell != nullptr ? cell->getText() : juce::String();
}

}

TEST_F (MessagePages, TheCenterShowsFiltersAndClears)
{
    MessageCenterComponent page (L"消息中心");
    MessageCenterWindow window (L"消息中心", &page);
    int hidden = 0;
    window.onHide = [&] { ++hidden; };
    juce::TextEditor quantity;
    test::show (quantity, 100, 30);
    quantity.grabKeyboardFocus();
    window.showNonModal (false);
    auto& table = *test::find<juce::TableListBox> (page);
    ASSERT_TRUE (test::waitFor ([&] { return cellText (table, 2, 1) == "3"; }));
    EXPECT_TRUE (quantity.hasKeyboardFocus (false) && quantity.getPeer()->isFocused()) << "whoever types an order goes on";
    test::keepPicture (test::picture (window), "message-center");

    test::find<juce::ComboBox> (page)->setSelectedId (3);
    ASSERT_TRUE (test::waitFor ([&] { return table.getNumRows() == 1 && cellText (table, 0, 3) == juce::String (L"变更报告"); }));

    const auto corner = window.getBounds().getBottomRight();
    test::drag (window, { 5, 5 }, { -95, -45 });
    EXPECT_EQ (window.getBounds().getBottomRight(), corner);
    EXPECT_GT (window.getWidth(), 780);

    auto& search = *test::find<ReportEditor> (page);
    EXPECT_TRUE (test::waitFor ([&] { search.grabKeyboardFocus(); return search.hasKeyboardFocus (false); }));
    test::press (page, juce::KeyPress (juce::KeyPress::tabKey));
    EXPECT_TRUE (table.hasKeyboardFocus (true)) << "Tab leads on";

    // The list shows one of three: all would go.
    for (const int answer : { 2, 1 })
    {
        EXPECT_EQ (table.getNumRows(), 1);
        juce::Timer::callAfterDelay (50, [answer]
        {
            auto* box = juce::Component::getCurrentlyModalComponent();
            ASSERT_NE (box, nullptr) << "it asks";
            box->exitModalState (answer);
        });
        test::findButton (page, L"清空")->triggerClick();
        test::runLoop (200);
        EXPECT_EQ (mdlink::services::calls ("zp_xxzx::clearData").size(), std::size_t (answer == 1));
    }
    EXPECT_TRUE (test::waitFor ([&] { return ! table.isVisible(); }));
    test::keepPicture (test::picture (window), "message-center-empty");

    window.startAutoClose (50);
    test::click (page, { 300, 15 });
    test::runLoop (200);
    EXPECT_EQ (hidden, 0) << "somebody reads";
    window.startAutoClose (50);
    EXPECT_TRUE (test::waitFor ([&] { return hidden == 1; }));
}

TEST_F (MessagePages, TheCenterTellsOfNoFillWhileTheAccountIsLocked)
{
    connectBroker();
    login->setPendingUser (user ("80010001", "123456"));
    login->loginTradeAccount (login->getPendingUser(), true);
    ASSERT_TRUE (result().first);
    MessageCenterComponent page (L"消息中心");
    test::show (page, 780, 270);
    auto& table = *test::find<juce::TableListBox> (page);
    const auto tellsFill = [&]
    {
        for (int row = 0; row < table.getNumRows(); ++row)
            if (cellText (table, row, 4).startsWith (juce::String (L"买入")))
                return true;
        return false;
    };
    ASSERT_TRUE (test::waitFor (tellsFill));
    trade.setLocked (true);
    test::runLoop (50);
    EXPECT_FALSE (tellsFill());
    page.requestMessages();
    test::runLoop (200);
    EXPECT_FALSE (tellsFill());
    test::keepPicture (test::picture (page), "message-center-locked");
    trade.setLocked (false);
    EXPECT_TRUE (test::waitFor (tellsFill));
}

// "None" would be read as a fact.
TEST_F (MessagePages, WhatCouldNotBeReadIsNotCalledEmpty)
{
    const auto saysSo = [] (juce::Component& page) { return test::find<Network_Error> (page, [] (auto& e) { return e.isVisible(); }) != nullptr; };
    mdlink::services::answerNext ("zp_xxzx::requestXxzxData", "", mdlink::indicatorFailed);
    MessageCenterComponent center (L"消息中心");
    test::show (center, 780, 270);
    EXPECT_TRUE (test::waitFor ([&] { return saysSo (center); }));
    test::keepPicture (test::picture (center), "message-center-failed");
    center.requestMessages();
    EXPECT_TRUE (test::waitFor ([&] { return cellText (*test::find<juce::TableListBox> (center), 2, 1) == "3"; }));
    EXPECT_FALSE (saysSo (center));

    mdlink::services::answerNext ("hgfk::queryRiskRule", "", mdlink::indicatorFailed);
    ComplianceRestrictionsPage rules;
    test::show (rules, 385, 510);
    EXPECT_TRUE (test::waitFor ([&] { return saysSo (rules); }));
    test::keepPicture (test::picture (rules), "compliance-rules-failed");
}

// More kinds than rows fit: cells are handed on from row to row.
TEST_F (MessagePages, SettingsKeepEachRowsOwnValuesWhileScrolling)
{
    MsgOptionMgr::Options many;
    for (int i = 0; i < 20; ++i)
        many.emplace_back (std::to_string (i), "类型" + std::to_string (i), i % 2);
    bool done = false;
    mdlink::services::answerNext ("xxzx::setMsgOption", R"({"code":0})", mdlink::indicatorDone, 10);
    MsgOptionMgr::getInstance()->setOptions (many, [&] (bool) { done = true; });
    ASSERT_TRUE (test::waitFor ([&] { return done; }));

    MsgSetComponent page;
    test::show (page, 400, 270);
    auto& table = *test::find<juce::TableListBox> (page);
    const auto ticked = [&] (int row) { return test::find<juce::ToggleButton> (*table.getCellComponent (3, row))->getToggleState(); };
    for (const int row : { 0, 7, 12, 19, 4 })
    {
        table.scrollToEnsureRowIsOnscreen (row);
        ASSERT_TRUE (test::waitFor ([&] { return table.getCellComponent (3, row) != nullptr; }));
        EXPECT_EQ (ticked (row), row % 2 == 1) << row;
    }

    test::keepPicture (test::picture (page), "message-settings");
    test::find<juce::ToggleButton> (*table.getCellComponent (3, 4))->triggerClick();
    EXPECT_TRUE (test::waitFor ([] { return getMessageOptions()[4].receive; }));

    table.scrollToEnsureRowIsOnscreen (3);
    ASSERT_TRUE (test::waitFor ([&] { return table.getCellComponent (5, 3) != nullptr; }));
    EXPECT_EQ (test::find<juce::ToggleButton> (*table.getCellComponent (4, 4)), nullptr) << "only reports come up by themselves";
    EXPECT_EQ (test::find<juce::TextEditor> (*table.getCellComponent (5, 4)), nullptr);
    auto& seconds = *test::find<juce::TextEditor> (*table.getCellComponent (5, 3));
    seconds.setText ("12");
    EXPECT_TRUE (test::waitFor ([&] { return seconds.getText() == "10"; }));
    for (const auto& [typed, kept] : { std::pair ("0", "5"), std::pair ("", "5"), std::pair ("7", "7") })
    {
        seconds.setText (typed);
        seconds.onReturnKey();
        EXPECT_EQ (getMessageOptions()[3].stayTime, juce::String (kept)) << typed;
    }

    test::findButton (page, L"恢复默认")->triggerClick();
    EXPECT_TRUE (test::waitFor ([&] { return ticked (4) && getMessageOptions()[0].receive && getMessageOptions()[3].stayTime == "5"; }));

    juce::Timer::callAfterDelay (50, []                         // he types and closes the dialog
    {
        auto* dialog = dynamic_cast<CQNCommonDialog*> (juce::Component::getCurrentlyModalComponent());
        ASSERT_NE (dialog, nullptr);
        auto& field = *test::find<juce::TextEditor> (*dialog);
        ASSERT_TRUE (test::waitFor ([&] { field.grabKeyboardFocus(); return field.hasKeyboardFocus (true); }));
        field.setText ("8");
        dialog->closeButtonPressed();
    });
    showMessageSettingsDialog();
    EXPECT_EQ (getMessageOptions()[3].stayTime, "8");
}

TEST_F (MessagePages, AReportReplacesNothingUnaskedAndARefusedOneIsUndone)
{
    const auto folder = juce::File::getCurrentWorkingDirectory().getChildFile ("reports");
    folder.deleteRecursively();
    folder.createDirectory();
    const auto users = folder.getChildFile ("report.xls"), target = folder.getChildFile ("mine.xls");
    users.replaceWithText ("the user's own");
    juce::File answer = target;
    int asked = 0;
    sys::gui::useFileChooser ([&] (bool, auto&, auto&, auto&) { ++asked; return answer; });
    std::vector<juce::File> opened;
    const auto usual = std::exchange (TradeReport::openReport, [&] (const juce::File& file) { opened.push_back (file); return true; });

    RiskSetting dialog;
    test::show (dialog, 500, 510);
    const auto button = [&] (const wchar_t* text) { return test::findButton (dialog, text); };
    ASSERT_TRUE (test::waitFor ([&] { return button (L"查看报告") != nullptr; }));
    button (L"查看报告")->onClick();                            // the service is slow, its user is not
    button (L"查看报告")->onClick();
    ASSERT_TRUE (test::waitFor ([&] { return ! opened.empty(); }));
    EXPECT_EQ (asked, 1);
    EXPECT_EQ (opened.front(), target);
    EXPECT_GT (target.getSize(), 0);
    EXPECT_EQ (users.loadFileAsString(), "the user's own");

    // What the service offers is no report: it is neither kept nor opened.
    mdlink::services::answerNext ("hgfk::getDownloadAddress", R"({"success":true,"data":"https://reports.invalid/run.sh?a=/b.xls"})");
    mdlink::services::answerNext ("QNdata_download", "");
    button (L"查看报告")->triggerClick();
    EXPECT_TRUE (test::waitFor ([] { return QNBubble::getInstance()->getText() == juce::String (L"文件下载失败"); }));
    EXPECT_EQ (opened.size(), 1u);

    answer = folder.getChildFile ("report.exe");                // it could never be shown again
    button (L"上传变更报告")->triggerClick();
    EXPECT_TRUE (test::waitFor ([] { return QNBubble::getInstance()->getText().endsWith (juce::String (L"xls、xlsx、csv、pdf、doc、docx")); }));
    EXPECT_TRUE (button (L"上传变更报告")->isEnabled());
    EXPECT_TRUE (mdlink::services::calls ("hgfk::uploadFileReport").empty());
    answer = target;

    // The disk is full once the report has come: the older one, which he agreed to replace, stays.
    target.replaceWithText ("older");
    std::optional<test::FullDisk> disk;
    sys::gui::useFileChooser ([&] (bool, auto&, auto&, auto&) { juce::MessageManager::callAsync ([&] { disk.emplace(); }); return answer; });
    button (L"查看报告")->onClick();
    EXPECT_TRUE (test::waitFor ([] { return QNBubble::getInstance()->getText() == juce::String (L"文件下载失败"); }));
    disk.reset();
    EXPECT_EQ (target.loadFileAsString(), "older");
    EXPECT_EQ (opened.size(), 1u);
    sys::gui::useFileChooser ([&] (bool, auto&, auto&, auto&) { return answer; });

    mdlink::services::answerNext ("hgfk::uploadFileReport", R"({"success":false,"msg":"格式不符"})");       // as if it were done
    button (L"上传变更报告")->triggerClick();
    EXPECT_TRUE (test::waitFor ([] { return QNBubble::getInstance()->getText() == juce::String (L"格式不符"); }));
    EXPECT_TRUE (test::waitFor ([&] { return button (L"上传变更报告")->isEnabled(); }));
    button (L"上传变更报告")->triggerClick();
    EXPECT_TRUE (test::waitFor ([&] { return button (L"报告审核中") != nullptr && ! button (L"上传变更报告")->isEnabled(); }));
    test::keepPicture (test::picture (dialog), "report-under-review");

    mdlink::market::setClock (test::marketTime ("2024-01-05 10:30:40"));        // reviewed by now
    MessageCenterComponent center (L"消息中心");
    test::show (center, 780, 270);
    auto& table = *test::find<juce::TableListBox> (center);
    EXPECT_TRUE (test::waitFor ([&] { center.requestMessages(); test::runLoop (50); return cellText (table, 0, 4) == juce::String (L"变更报告已审核通过"); }));

    test::findButton (dialog, L"合规限制")->triggerClick();
    test::runLoop (300);
    test::keepPicture (test::picture (dialog), "compliance-rules");
    EXPECT_EQ (button (L"上传变更报告"), nullptr);
    TradeReport::openReport = usual;

    mdlink::services::answerNext ("hgfk::getUploadReportStatus", "", mdlink::indicatorFailed);
    test::findButton (dialog, L"程序化交易报备")->triggerClick();
    ASSERT_TRUE (test::waitFor ([&] { return button (L"重新加载") != nullptr; }));
    EXPECT_FALSE (button (L"上传变更报告")->isEnabled());
    test::keepPicture (test::picture (dialog), "report-state-unknown");
    button (L"重新加载")->triggerClick();
    EXPECT_TRUE (test::waitFor ([&] { return button (L"查看报告") != nullptr && button (L"上传变更报告")->isEnabled(); }));

    login->startVisitorLogin();                                                 // the service has none of his
    ASSERT_TRUE (test::waitFor ([] { return CUserMgr::getInstance()->isVisitor(); }));
    TradeReport report;
    for (auto* text : { L"查看报告", L"上传变更报告" })
        EXPECT_FALSE (test::findButton (report, text)->isEnabled());
}

TEST (TradeReport, TakesTheNameBeforeTheQuery)
{
    for (const auto& [address, name] : { std::pair ("https://x/r/report.xls?t=1", "report.xls"), std::pair ("https://x/report.xls?p=/a/b.xls", "report.xls"),
                                         std::pair ("report.xls", "report.xls"), std::pair ("https://x/", "") })
        EXPECT_EQ (TradeReport::fileNameFromUrl (address), juce::String (name)) << address;
}

TEST_F (MessagePages, AboutCopiesElevenLines)
{
    AboutComponent about;
    test::show (about, 500, 520);
    test::keepPicture (test::picture (about), "about");
    test::findButton (about, L"复制")->triggerClick();
    juce::StringArray lines;
    EXPECT_TRUE (test::waitFor ([&] { lines = juce::StringArray::fromLines (juce::SystemClipboard::getTextFromClipboard()); return lines.size() == 11; }));
    EXPECT_EQ (lines[0], juce::String (L"程序版本:") + PROGRAM_VERSION);
}
