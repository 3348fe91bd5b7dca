#include "pages/login/CRegister.h"

#include "pages/login/CLoginWindow.h"
#include "pages/login/ProtocolComponent.h"
#include "widgets/dialogs/CQNCommonDialog.h"
#include "widgets/dialogs/MessageComponents.h"
#include "widgets/looks/Fonts.h"

CRegister::CRegister (bool isModal)
    : form (L"账号注册", L"免 费 注 册", isModal), licenceLink (L"《用户许可协议》", {}), loginLink (L"已有账号>>", {}), modal (isModal)
{
    client.setListener (this);
    form.setListener (this);
    addAndMakeVisible (form);

    licenceLabel.setText (L"注册表示您已同意", juce::dontSendNotification);
    licenceLabel.setFont (makeYaHeiFont (19.0f));
    licenceLabel.setColour (juce::Label::textColourId, juce::Colour (0xff999999));
    licenceLabel.setBorderSize ({});
    addAndMakeVisible (licenceLabel);

    licenceLink.setFont (makeYaHeiFont (19.0f, juce::Font::underlined), false, juce::Justification::centredLeft);
    licenceLink.setColour (juce::HyperlinkButton::textColourId, juce::Colour (0xff029df7));
    licenceLink.onClick = [] { showProtocolDialog (true); };
    loginLink.setFont (makeYaHeiFont (19.0f), false, juce::Justification::horizontallyCentred);
    loginLink.setColour (juce::HyperlinkButton::textColourId, juce::Colour (0xfffc2c06));
    loginLink.onClick = [this] { goToLogin(); };
    for (auto* link : { &licenceLink, &loginLink })
    {
        link->setTooltip ({});
        addAndMakeVisible (link);
    }
    setSize (600, 460);
}

void CRegister::resized()
{
    form.setBounds (0, 0, getWidth(), 380);
    const int textLength = textWidth (licenceLabel.getFont(), licenceLabel.getText()) + 2;
    const int linkLength = textWidth (makeYaHeiFont (19.0f), licenceLink.getButtonText()) + 4;
    licenceLabel.setBounds ((getWidth() - textLength - linkLength) / 2, 383, textLength, 24);
    licenceLink.setBounds (licenceLabel.getRight(), 383, linkLength, 24);
    loginLink.setBounds (getWidth() / 2 - 60, 415, 120, 24);
}

void CRegister::goToLogin()
{
    if (modal)
        return endDialog (*this, toLogin);
    const SafePointer<juce::Component> window (findParentComponentOfClass<juce::DocumentWindow>());
    if (const auto tell = onClosed)
        tell();
    if (window != nullptr)
        window->setVisible (false);
}

bool CRegister::submitVerification (CHttpInterface& sender, const VerifyForm& entered, const std::string& code)
{
    UserInfo account;
    account.phone = entered.phone;
    account.password = entered.password;
    return sender.sendAccountCodeRequest (account, code);
}

void CRegister::requestSmsCode (const juce::String& phone)
{
    form.setSendCodeEnabled (false);
    client.requestLoginCode (phone.toStdString());
}

void CRegister::verificationSucceeded()
{
    const SafePointer<CRegister> alive (this);
    if (showSizedMessageDialog (L"恭喜您注册成功", MsgComponent::good, L"登录", 500, 360) == 1 && alive != nullptr)
        endDialog (*this, closed);
}

int showRegisterDialog (bool fromLogin)
{
    int result;
    {
        CRegister content (true);
        CQNCommonDialog dialog (L"账号注册", &content);
        dialog.setTitleBarHeight (0);
        dialog.setDragAnywhere (true);
        dialog.centreWithSize (600, 460);
        result = dialog.runModal();
    }
    if (result == CRegister::toLogin && ! fromLogin)
        runLoginWindowModal (L"注册框", true);
    return result;
}
