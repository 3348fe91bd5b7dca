#include "pages/formula/CModifiableTipDlg.h"

#include "pages/formula/CTipDialog.h"

CModifiableTipDlg::CModifiableTipDlg (const juce::String& promptTitle, const juce::String& title, juce::Component* content, CListener& listener)
    : CQNCommonDialog (title, content, maximiseButton | closeButton)
{
    onClose = [promptTitle, &listener]
    {
        const int answer = listener.hasInput()
                               ? showTipDialog (promptTitle, CTipDialog::question, {}, L"当前未保存，是否保存？") : -1;
        if (answer == 1)
            listener.confirm();
        else if (answer == -1)
            listener.cancel();
    };
}

// The dialog listens to itself and to its children, so a double click on its title arrives twice.
void CModifiableTipDlg::mouseDoubleClick (const juce::MouseEvent& event)
{
    if (event.eventComponent != this)
        return;
    if (isSecondCall)
        CQNCommonDialog::mouseDoubleClick (event);
    isSecondCall = ! isSecondCall;
}
