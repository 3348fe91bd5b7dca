#include <gtest/gtest.h>

#include "frame/PageServices.h"
#include "harness/Theme.h"
#include "harness/Window.h"
#include "pages/message/ChangNotifyComponent.h"
#include "pages/message/install.h"

TEST (ChangeNotice, LeadsToTheRiskDialogAndClosesWithItsHolder)
{
    const test::Theme dark (0);
    installMessagePages();
    juce::TextEditor quantity;
    test::show (quantity, 100, 30);
    quantity.grabKeyboardFocus();
    int opened = 0, closed = 0;
    pageServices().showRiskSettingDialog = [&] { ++opened; };
    juce::String text;
    for (int i = 0; i < 12; ++i)
        text << juce::String (L"您的适当性匹配信息已经变更，请及时查看。");
    auto notice = pageServices().showChangeNotice (text, L"某某证券", "2024-03-15", [&] { ++closed; });

    ASSERT_EQ (juce::TopLevelWindow::getNumTopLevelWindows(), 1);
    auto* dialog = dynamic_cast<CQNCommonDialog*> (juce::TopLevelWindow::getTopLevelWindow (0));
    ASSERT_NE (dialog, nullptr);
    ChangNotifyComponent* panel = nullptr;
    juce::Array<juce::Component*> inside { dialog };
    for (int i = 0; i < inside.size(); ++i)
    {
        inside.addArray (inside[i]->getChildren());
        if (panel == nullptr)
            panel = dynamic_cast<ChangNotifyComponent*> (inside[i]);
    }
    ASSERT_NE (panel, nullptr);
    EXPECT_TRUE (test::waitFor ([&] { return dialog->isShowing(); }));
    test::runLoop (300);
    EXPECT_TRUE (quantity.hasKeyboardFocus (false) && quantity.getPeer()->isFocused()) << "nobody asked for it: the user goes on typing";
    test::keepPicture (test::picture (*dialog), "change-notice");

    panel->onReportClicked();
    EXPECT_EQ (opened, 1);
    EXPECT_FALSE (dialog->isVisible());
    EXPECT_EQ (closed, 1);

    dialog->setVisible (true);
    dialog->getCloseButton()->triggerClick();
    EXPECT_TRUE (test::waitFor ([&] { return closed == 2; })) << "its own cross tells, too";
    notice.reset();
    EXPECT_EQ (juce::TopLevelWindow::getNumTopLevelWindows(), 0);
}
