#include "pages/web/LostPage.h"

LostPage::LostPage()
{
    setText (L"网页已停止响应，行情和交易不受影响");
    addAndMakeVisible (reload);
    reload.onClick = [this]
    {
        if (const auto callback = onReload)
            callback();
    };
}

void LostPage::resized()
{
    reload.setBounds (getLocalBounds().withSizeKeepingCentre (96, 30).translated (0, 100));
}
