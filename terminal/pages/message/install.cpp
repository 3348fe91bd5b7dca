/*
 * Connects the message pages to the program by filling entries of pageServices with functions that
 * open them. The change notice and the message center are returned as shared_ptr<void>, so the
 * caller decides how long they live without knowing their types. Their callbacks refer back weakly
 * and lock before use.
 */
#include "pages/message/install.h"

#include "data/account/CUserMgr.h"
#include "frame/PageServices.h"
#include "pages/message/AboutComponent.h"
#include "pages/message/ChangNotifyComponent.h"
#include "pages/message/MessageCenterComponent.h"
#include "pages/message/MessageCenterWindow.h"
#include "pages/message/MsgSetComponent.h"
#include "pages/message/RiskSetting.h"
#include "widgets/dialogs/QNBubble.h"

// Both are gone with their last holder, window before content.
namespace {

struct Notice
{
    // Must exist before the dialog, which showChangeNotice creates around it.
    std::shared_ptr<ChangNotifyComponent> panel = std::make_shared<ChangNotifyComponent>();
    std::shared_ptr<CQNCommonDialog> dialog;
};

struct MessageCenter
{
    MessageCenterComponent page { L"消息中心" };
    MessageCenterWindow window { L"消息中心", &page };
};

}

static std::shared_ptr<void> openChangeNotice (const juce::String& content, const juce::String& company, const juce::String& date, std::function<void()> closed)
{
    auto notice = std::make_shared<Notice>();
    showChangeNotice (notice->panel, notice->dialog, content, company, date);
    // Has to follow showChangeNotice, as dialog is null until then.
    notice->dialog->onHide = closed;
    // A strong pointer here would form a ring, notice to panel to callback to notice, and the
    // notice would never be freed.
    notice->panel->onReportClicked = [open = std::weak_ptr<Notice> (notice), closed]
    {
        if (const auto held = open.lock())
            held->dialog->setVisible (false);
        if (closed)
            closed();
        callService ("showRiskSettingDialog", pageServices().showRiskSettingDialog);
    };
    return notice;
}

static std::shared_ptr<void> openMessageCenter (bool isAskedFor, int autoCloseMs, std::function<void()> closed)
{
    auto center = std::make_shared<MessageCenter>();
    center->window.onHide = closed;
    center->page.onClose = [open = std::weak_ptr<MessageCenter> (center)]
    {
        if (const auto held = open.lock())
            held->window.closeButtonPressed();
    };
    // Takes a copy of onClose, which therefore has to be assigned before this line.
    center->page.onSettings = [close = center->page.onClose, page = &center->page]
    {
        if (CUserMgr::getInstance()->isVisitor())               // the service keeps none for him
            return QNBubble::showTipOver (page, L"请先登录", QNBubble::bad);
        close();
        // Posted to the message loop so that this click handler returns first; the lambda captures
        // nothing and does not depend on the center still existing.
        juce::MessageManager::callAsync ([] { showMessageSettingsDialog(); });
    };
    center->window.showNonModal (isAskedFor);
    if (autoCloseMs > 0)
        center->window.startAutoClose (autoCloseMs);
    return center;
}

void installMessagePages()
{
    auto& services = pageServices();
    services.showChangeNotice = openChangeNotice;
    services.openMessageCenter = openMessageCenter;
    services.showRiskSettingDialog = [] { showRiskSettingDialog(); };
    services.showAboutDialog = showAboutDialog;
}
