#include "pages/login/CVerifyComponent.h"

#include "pages/login/InputRules.h"
#include "settings/ReadJson.h"
#include "sys/gui/WindowOrder.h"
#include "widgets/dialogs/CQNCommonDialog.h"
#include "widgets/dialogs/MessageComponents.h"
#include "widgets/looks/CImageMgr.h"
#include "widgets/looks/Fonts.h"

using juce::Colour;

static constexpr int codeWait = 120;                                    // seconds until another code may be asked for
static constexpr juce::juce_wchar hidden = 0x25cf;
static const Colour normalOutline (0xffe1e1e1), focusedOutline (0xff029df7), errorOutline (0xfffc3309), codeText (0xffec2e07), codeOutline (0xfffc3009);

CVerifyComponent::CVerifyComponent (const juce::String& titleText, const juce::String& confirmText, bool isModal)
    : sendCodeButton (titleText, juce::String (L"发送验证码"), CHvButton::horizontal), confirmButton (titleText, confirmText, CHvButton::horizontal),
      countdown (codeWait), modal (isModal)
{
    client.setListener (this);
    ImageSetMgr::setImage (&logo, pictures::logo);
    addAndMakeVisible (logo);

    title.setText (titleText, juce::dontSendNotification);
    title.setFont (makeYaHeiFont (22.0f));
    title.setColour (juce::Label::textColourId, Colour (0xff333333));
    title.setBorderSize ({});
    title.setInterceptsMouseClicks (false, false);
    addAndMakeVisible (title);

    addField (phone, L"请输入手机号", 11, "0123456789");
    addField (code, L"请输入短信验证码", 6, {});
    addField (password, L"请输入密码6-20位英文字母、数字组合", 20, {});
    password.editor.setPopupMenuEnabled (false);
    password.editor.setPasswordCharacter (hidden);
    phone.editor.onTextChange = [this] { phoneChanged(); };
    phone.editor.setExplicitFocusOrder (1);                     // the dialog opens with the keys in it
    addButtons();
    setSendCodeEnabled (false);
    setSize (530, 380);
}

CVerifyComponent::~CVerifyComponent()
{
    for (auto* field : { &phone, &code, &password })
        field->editor.setLookAndFeel (nullptr);
}

void CVerifyComponent::addField (Field& field, const juce::String& prompt, int longest, const juce::String& allowed)
{
    using Editor = juce::TextEditor;
    auto& editor = field.editor;
    editor.setLookAndFeel (&editorLook);
    editor.setFont (makeYaHeiFont (17.0f));
    editor.setIndents (4, 10);
    editor.setInputRestrictions (longest, allowed);
    editor.setTextToShowWhenEmpty (prompt, Colour (0xff808080));
    for (const auto& [id, colour] : { std::pair (Editor::backgroundColourId, juce::Colours::white), std::pair (Editor::textColourId, Colour (0xff333333)),
                                      std::pair (Editor::highlightColourId, Colour (0xff169dff)), std::pair (Editor::highlightedTextColourId, juce::Colours::white),
                                      std::pair (Editor::outlineColourId, normalOutline), std::pair (Editor::focusedOutlineColourId, focusedOutline) })
        editor.setColour (id, colour);
    editor.setColour (juce::CaretComponent::caretColourId, juce::Colours::black);
    editor.onReturnKey = [this] { confirmButton.triggerClick(); };
    editor.addMouseListener (this, true);
    addAndMakeVisible (editor);

    field.error.setFont (makeYaHeiFont (15.0f));
    field.error.setColour (juce::Label::textColourId, juce::Colours::red);
    field.error.setJustificationType (juce::Justification::centredRight);
    field.error.setInterceptsMouseClicks (false, false);
    addChildComponent (field.error);
}

void CVerifyComponent::addButtons()
{
    ImageSetMgr::setButtonImages (&minimiseButton, pictures::loginMinimize);
    ImageSetMgr::setButtonImages (&closeButton, pictures::loginClose);
    CImageMgr::getInstance()->getImages (pictures::passwordHide, eyes);
    minimiseButton.onClick = [this] { sys::gui::minimiseWithOwner (*this); };
    closeButton.onClick = [this] { close(); };
    eyeButton.onClick = [this] { togglePassword(); };
    for (auto* button : { &minimiseButton, &closeButton, &eyeButton })
    {
        button->setWantsKeyboardFocus (false);
        button->setMouseClickGrabsKeyboardFocus (false);        // a password goes on where it was begun
    }
    eyes.resize (2);
    password.editor.setPasswordCharacter (0);
    togglePassword();

    sendCodeButton.setFont (makeYaHeiFont (17.0f));
    sendCodeButton.setCornerSize (3.0f);
    for (const auto id : { colours::buttonBackground, colours::buttonBackgroundOver, colours::buttonBackgroundOn })
        sendCodeButton.setColour (id, juce::Colours::transparentBlack);
    sendCodeButton.setColour (colours::buttonOutlineOver, codeOutline);
    sendCodeButton.setWantsKeyboardFocus (true);
    sendCodeButton.onClick = [this] { sendCode(); };

    const auto pair = [] (auto change) { return GradientHvButton::Pair { change (Colour (0xfffc2b05)), change (Colour (0xfffe733c)) }; };
    confirmButton.setGradientColours (pair ([] (Colour c) { return c; }), pair ([] (Colour c) { return c.interpolatedWith (juce::Colours::black, 0.2f); }),
                                      pair ([] (Colour c) { return c.darker (0.4f); }));
    confirmButton.setFont (makeYaHeiFont (24.0f));
    confirmButton.setCornerSize (3.0f);
    confirmButton.onClick = [this] { confirm(); };

    for (auto* button : std::initializer_list<juce::Component*> { &closeButton, &eyeButton, &sendCodeButton, &confirmButton })
        addAndMakeVisible (button);
    addChildComponent (minimiseButton);
    minimiseButton.setVisible (! modal);
}

void CVerifyComponent::resized()
{
    logo.setBounds (25, 20, logo.getImage().getWidth(), logo.getImage().getHeight());
    title.setBounds (65, 26, 200, 26);
    minimiseButton.setBounds (getWidth() - 60, 0, 30, 30);
    closeButton.setBounds (getWidth() - 30, 0, 30, 30);

    const auto place = [] (Field& field, int y, int width, int errorWidth)
    {
        field.editor.setBounds (120, y, width, 40);
        field.error.setBounds (field.editor.getBounds().removeFromRight (errorWidth).reduced (4, 2));
    };
    place (phone, 127, 360, 130);
    place (code, 183, 194, 110);
    place (password, 239, 360, 130);
    sendCodeButton.setBounds (code.editor.getRight() + 16, 183, 150, 40);
    eyeButton.setBounds (449, 251, eyes[0].getWidth(), eyes[0].getHeight());
    confirmButton.setBounds (120, 327, 360, 46);
}

//==============================================================================
// Fields

void CVerifyComponent::complain (Field& field, const juce::String& error)
{
    field.editor.setColour (juce::TextEditor::outlineColourId, error.isEmpty() ? normalOutline : errorOutline);
    field.editor.repaint();
    field.error.setText (error, juce::dontSendNotification);
    field.error.setVisible (error.isNotEmpty());
}

bool CVerifyComponent::checkPhone()
{
    const auto text = phoneText();
    complain (phone, text.empty() ? juce::String (L"手机号码不能为空") : isValidPhoneNumber (text) ? juce::String() : juce::String (L"手机号码格式错误"));
    return isValidPhoneNumber (text);
}

bool CVerifyComponent::checkCode()
{
    const bool isEmpty = code.editor.isEmpty();
    complain (code, isEmpty ? juce::String (L"验证码不能为空") : juce::String());
    code.editor.setTextToShowWhenEmpty (isEmpty ? juce::String() : juce::String (L"请输入短信验证码"), Colour (0xff808080));
    return ! isEmpty;
}

// Whoever goes on to the next field hears what is wrong with those before it.
void CVerifyComponent::mouseDown (const juce::MouseEvent& event)
{
    const auto isIn = [&] (Field& field) { return &field.editor == event.eventComponent || field.editor.isParentOf (event.eventComponent); };
    for (auto* field : { &phone, &code, &password })
        if (isIn (*field))
            field->error.setVisible (false);
    if (isIn (code) || isIn (password))
        if (checkPhone() && isIn (password))
            checkCode();
}

// The window has no title bar to move it by.
void CVerifyComponent::mouseDrag (const juce::MouseEvent& event)
{
    if (auto* window = getTopLevelComponent(); event.eventComponent == this && window != this)
        window->mouseDrag (event.getEventRelativeTo (window));
}

void CVerifyComponent::phoneChanged()
{
    if (! isValidPhoneNumber (phoneText()))
        setSendCodeEnabled (false);
    else if (idle)
        setSendCodeEnabled (true);
}

void CVerifyComponent::togglePassword()
{
    const bool isShown = password.editor.getPasswordCharacter() == 0;
    password.editor.setPasswordCharacter (isShown ? hidden : 0);
    const auto& image = eyes[isShown ? 0 : 1];
    eyeButton.setImages (false, true, true, image, 1.0f, {}, {}, 1.0f, {}, {}, 1.0f, {});
}

//==============================================================================
// Requests

// Looks disabled, too: its clicks are ignored meanwhile, and Tab leads past it.
void CVerifyComponent::setSendCodeEnabled (bool enabled)
{
    canSendCode = enabled;
    sendCodeButton.setWantsKeyboardFocus (enabled);
    const float alpha = enabled ? 1.0f : 0.5f;
    for (const auto id : { colours::buttonText, colours::buttonTextOver, colours::buttonTextOn })
        sendCodeButton.setColour (id, codeText.withAlpha (alpha));
    sendCodeButton.setColour (colours::buttonOutline, codeOutline.withAlpha (alpha));
}

void CVerifyComponent::sendCode()
{
    if (! canSendCode || ! isValidPhoneNumber (phoneText()))
        return;
    codePhone = phone.editor.getText();
    code.editor.grabKeyboardFocus();
    if (listener != nullptr)
        listener->requestSmsCode (codePhone);
}

void CVerifyComponent::confirm()
{
    const auto number = phoneText(), sent = code.editor.getText().toStdString(), secret = password.editor.getText().toStdString();
    const struct { bool isWrong; const wchar_t* told; Field& where; } faults[] = {
        { ! isValidPhoneNumber (number),         L"请输入正确的手机号",                   phone },
        { sent.empty(),                          L"请输入验证码",                         code },
        { phone.editor.getText() != codePhone,   L"手机号与验证码不匹配，请重新获取验证码", code },
        { ! isValidPassword (secret),            L"密码格式错误",                         password } };
    for (const auto& fault : faults)
        if (fault.isWrong)
        {
            const SafePointer<juce::TextEditor> field (&fault.where.editor);
            showWarningMessage (fault.told);
            if (field != nullptr)
                mend (*field);
            return;
        }
    if (listener != nullptr && listener->submitVerification (client, { codePhone, secret }, sent))
        confirmButton.setEnabled (false);
}

void CVerifyComponent::close()
{
    if (modal)
        return endDialog (*this, 0);
    const SafePointer<juce::Component> window (findParentComponentOfClass<juce::DocumentWindow>());
    if (listener != nullptr)
        listener->verificationCancelled();
    if (window != nullptr)
        window->setVisible (false);
}

void CVerifyComponent::startCountdown()
{
    countdown = codeWait;
    idle = false;
    startTimer (1000);
}

void CVerifyComponent::timerCallback()
{
    if (countdown > 0)
        return sendCodeButton.setButtonText (juce::String (L"等待(") + juce::String (countdown--) + ")");
    stopTimer();
    idle = true;
    sendCodeButton.setButtonText (L"重新获取验证码");
    phoneChanged();                                                     // it may have been changed meanwhile
}

void CVerifyComponent::onReply (int kind, bool ok, const std::string& text)
{
    struct Answer { int kind; const wchar_t* unreadable; bool isCode; };
    static constexpr Answer answers[] = { { AccountRequest::registration,     L"注册数据解析失败！",       false },
                                          { AccountRequest::passwordReset,    L"修改密码数据解析失败！",   false },
                                          { AccountRequest::phoneCode,        L"获取验证码数据解析失败！", true },
                                          { AccountRequest::registrationCode, L"获取验证码数据解析失败！", true } };

    const auto answer = std::find_if (std::begin (answers), std::end (answers), [kind] (auto& a) { return a.kind == kind; });
    if (answer == std::end (answers))
        return;

    const auto reply = parseJson (juce::String::fromUTF8 (text.c_str()));
    const bool accepted = ok && int (reply["code"]) == 10000;
    if (answer->isCode && accepted)
        return startCountdown();
    if (accepted)
        return onRequestSucceeded();
    if (answer->isCode)
        phoneChanged();                                                 // nothing was sent: it may be tried again
    onRequestFailed (! ok ? juce::String::fromUTF8 (text.c_str()) : reply.isObject() ? reply["msg"].toString() : juce::String (answer->unreadable));
}

void CVerifyComponent::onRequestFailed (const juce::String& message)
{
    confirmButton.setEnabled (true);
    if (message.isNotEmpty())
        showWarningMessage (message);
}

void CVerifyComponent::onRequestSucceeded()
{
    confirmButton.setEnabled (true);
    code.editor.clear();
    password.editor.clear();
    if (listener != nullptr)
        listener->verificationSucceeded();
}
