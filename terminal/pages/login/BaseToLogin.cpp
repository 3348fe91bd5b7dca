#include "pages/login/BaseToLogin.h"

#include "widgets/dialogs/QNBubble.h"

void BaseToLogin::loginFinished (bool ok, const std::string& message)
{
    if (ok)
        return onLoginDone (true);
    onLoginFailed();
    resetInputs();
    if (! message.empty())
        showReason (juce::String::fromUTF8 (message.c_str()));
}

void BaseToLogin::showReason (const juce::String& reason)
{
    QNBubble::showTip (reason, QNBubble::bad);
}
