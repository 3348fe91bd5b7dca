#include "pages/message/install.h"

#include "frame/PageServices.h"
#include "pages/message/ChangNotifyComponent.h"

void installMessagePages()
{
    pageServices().showChangeNotice =
        [] (const juce::String& content, const juce::String& company, const juce::String& date, std::function<void()> closed)
    {
        // Gone with the last holder, dialog before content.
        struct Notice
        {
            std::shared_ptr<ChangNotifyComponent> panel = std::make_shared<ChangNotifyComponent>();
            std::shared_ptr<CQNCommonDialog> dialog;
        };
        auto notice = std::make_shared<Notice>();
        showChangeNotice (notice->panel, notice->dialog, content, company, date);
        notice->dialog->onHide = closed;
        notice->panel->onReportClicked = [open = std::weak_ptr<Notice> (notice), closed]
        {
            if (const auto held = open.lock())
                held->dialog->setVisible (false);
            if (closed)
                closed();
            callService ("showRiskSettingDialog", pageServices().showRiskSettingDialog);
        };
        return std::shared_ptr<void> (notice);
    };
}
