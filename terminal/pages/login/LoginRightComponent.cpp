#include "pages/login/LoginRightComponent.h"

#include "data/account/CUserMgr.h"
#include "frame/PageServices.h"
#include "settings/Constants.h"
#include "sys/Files.h"
#include "sys/gui/WindowOrder.h"
#include "widgets/buttons/KeyFocus.h"
#include "widgets/dialogs/CQNMessageBox.h"
#include "widgets/dialogs/QNBubble.h"
#include "widgets/looks/CImageMgr.h"
#include "widgets/looks/Fonts.h"
#include "widgets/looks/Palette.h"

using juce::Colour;

static const Colour linkBlue (palette::blue);

static std::shared_ptr<CToggleButton> makeRememberButton()
{
    std::vector<juce::Image> images;
    CImageMgr::getInstance()->getImages (pictures::stationChecked, images);
    images.resize (3);
    auto button = makeCToggleButton (images[0], images[2], images[1], L"记住账号");
    button->setFont (makeYaHeiFont (18.0f));
    button->setColour (juce::ToggleButton::textColourId, Colour (0xff999999));
    button->setMouseCursor (juce::MouseCursor::PointingHandCursor);
    button->setMouseClickGrabsKeyboardFocus (false);            // a password goes on where it was begun
    return button;
}

LoginRightComponent::LoginRightComponent()
    : rememberButton (makeRememberButton()), loginButton (juce::String (L"登录")), loginingTip (L"登录中"),
      visitorButton (L"游客(独立行情)")
{
    ImageSetMgr::setButtonImages (&minimiseButton, pictures::loginMinimize);
    ImageSetMgr::setButtonImages (&closeButton, pictures::loginClose);
    ImageSetMgr::setButtonImages (&settingsButton, pictures::loginSet);
    minimiseButton.onClick = [this] { sys::gui::minimiseWithOwner (*this); };
    closeButton.onClick = [this] { if (const auto tell = onClose) tell(); };
    settingsButton.onClick = [] { callService ("site settings", pageServices().showStationDialog, false); };
    for (auto* button : { &minimiseButton, &settingsButton })
        button->setMouseClickGrabsKeyboardFocus (false);

    title.setText (juce::String (L"登录") + juce::String::fromUTF8 (sys::brokerChannel().name.c_str()) + PRODUCT_FAMILY_NAME, juce::dontSendNotification);
    title.setFont (makeYaHeiFont (30.0f, juce::Font::bold));
    title.setColour (juce::Label::textColourId, juce::Colours::black);
    title.setBorderSize ({});
    title.setMinimumHorizontalScale (0.7f);
    title.setInterceptsMouseClicks (false, false);

    reason.setComponentID ("reason");
    reason.setFont (makeYaHeiFont (15.0f));
    reason.setColour (juce::Label::textColourId, Colour (0xffd33232));
    reason.setBorderSize ({});
    reason.setMinimumHorizontalScale (0.8f);
    reason.setInterceptsMouseClicks (false, false);

    account.reasonCallback = [this] (const juce::String& text) { showReason (text); };
    account.inputsEnabledCallback = [this] (bool enabled) { setIdle (enabled); };
    account.loginDoneCallback = [this] (bool ok) { if (const auto tell = onLoginDone) tell (ok); };
    account.rememberChangedCallback = [this] (bool remember) { rememberButton->setToggleState (remember, juce::dontSendNotification); };
    account.resetCallback = [this] { codeRow.getCodeInput().generateCode (4); };

    if (const auto* first = CUserMgr::getInstance()->getFirstSavedUser())
        rememberButton->setToggleState (first->remember_psw, juce::dontSendNotification);
    rememberButton->onClick = [this] { rememberClicked(); };

    for (const auto& [id, colour] : { std::pair (colours::buttonBackground, linkBlue), std::pair (colours::buttonBackgroundOver, linkBlue.withAlpha (0.4f)),
                                      std::pair (colours::buttonBackgroundOn, linkBlue), std::pair (colours::buttonOutline, Colour()),
                                      std::pair (colours::buttonOutlineOver, Colour()), std::pair (colours::buttonText, juce::Colours::white),
                                      std::pair (colours::buttonTextOver, juce::Colours::white), std::pair (colours::buttonTextOn, juce::Colours::white) })
        loginButton.setColour (id, colour);
    loginButton.setFont (makeYaHeiFont (22.0f, juce::Font::bold));
    loginButton.setCornerSize (3.0f);
    loginButton.setMouseCursor (juce::MouseCursor::PointingHandCursor);
    loginButton.setWantsKeyboardFocus (true);
    loginButton.onClick = [this] { onLoginClicked(); };
    loginingTip.background = linkBlue;
    loginingTip.font = loginButton.getFont();

    visitorButton.setColour (colours::buttonText, Colour (0xff777777));
    visitorButton.setColour (colours::buttonTextOver, linkBlue);
    visitorButton.setColour (colours::buttonTextOn, linkBlue);
    visitorButton.setMouseCursor (juce::MouseCursor::PointingHandCursor);
    visitorButton.onClick = [this]
    {
        showReason ({});
        setIdle (false);
        if (const auto tell = onVisitorChosen)
            tell();
    };

    setTabOrder ({ &account, &codeRow, rememberButton.get(), &loginButton, &visitorButton });       // then to the buttons above
    for (auto* child : std::initializer_list<juce::Component*> { &minimiseButton, &closeButton, &settingsButton, &title, &reason, &account, &codeRow,
                                                                 rememberButton.get(), &loginButton, &visitorButton })
        addAndMakeVisible (child);
    addChildComponent (loginingTip);
}

LoginRightComponent::~LoginRightComponent() = default;

void LoginRightComponent::setVisitorButtonShown (bool asked)
{
    visitorButton.setVisible (asked || CUserMgr::getInstance()->isAccountUser());
}

void LoginRightComponent::setIdle (bool idle)
{
    busy = ! idle;
    loginingTip.show (busy);
    loginButton.setVisible (idle);
    visitorButton.setEnabled (idle);
}

void LoginRightComponent::showReason (const juce::String& text)
{
    reason.setText (text, juce::dontSendNotification);
}

void LoginRightComponent::onLoginClicked()
{
    if (busy)
        return;
    showReason ({});
    if (! account.checkAccount() || ! account.checkPassword())
        return;
    if (! codeRow.isCodeValid())
    {
        codeRow.focusCodeInput();
        return QNBubble::showTipOver (this, L"验证码输入有误，请重试", QNBubble::bad, 2000);
    }
    setIdle (false);
    account.setRememberAccount (rememberButton->getToggleState());
    account.startLogin();
}

void LoginRightComponent::rememberClicked()
{
    const auto name = account.getAccountText().trim();
    if (rememberButton->getToggleState() || CUserMgr::getInstance()->findSavedUser (name.toStdString()) == nullptr)
        return;
    const SafePointer<LoginRightComponent> alive (this);
    const bool confirmed = showMessageBox (L"提示", L"取消【记住账号】将清除已保存的账号，确定清除吗？", CQNMessageBox::ok | CQNMessageBox::cancel, 350) == 1;
    if (alive == nullptr)
        return;
    if (! confirmed)
        return rememberButton->setToggleState (true, juce::dontSendNotification);
    CUserMgr::getInstance()->removeSavedUser (name);
    CUserMgr::getInstance()->saveUsers();
    account.refillAccounts();
}

void LoginRightComponent::resized()
{
    auto area = getLocalBounds();
    auto top = area.removeFromTop (30);
    for (auto* button : { &closeButton, &minimiseButton, &settingsButton })
        button->setBounds (top.removeFromRight (30));

    area.reduce (18, 0);
    area.removeFromTop (32);
    title.setBounds (area.removeFromTop (32));
    reason.setBounds (area.removeFromTop (44).reduced (0, 3));
    account.setBounds (area.removeFromTop (74));
    area.removeFromTop (10);
    codeRow.setBounds (area.removeFromTop (32));
    area.removeFromTop (10);
    rememberButton->setBounds (area.removeFromTop (20).withWidth (110));
    area.removeFromTop (30);
    loginButton.setBounds (area.removeFromTop (32));
    loginingTip.setBounds (loginButton.getBounds());
    area.removeFromTop (14);
    visitorButton.setBounds (area.removeFromTop (24).withSizeKeepingCentre (visitorButton.getIdealWidth(), 24));
}
