#include "pages/login/AccountComponent.h"

#include "data/account/CUserMgr.h"
#include "widgets/inputs/SoftKeyComponent.h"
#include "widgets/looks/CImageMgr.h"
#include "widgets/looks/Colours.h"
#include "widgets/looks/Fonts.h"

using juce::Colour;

static const Colour blue (0xff3399ff);

static void setUpLabel (juce::Label& label, const juce::String& text)
{
    label.setText (text, juce::dontSendNotification);
    label.setFont (makeYaHeiFont (20.0f));
    label.setColour (juce::Label::textColourId, Colour (0xff555555));
    label.setBorderSize ({});
}

AccountComponent::AccountComponent()
{
    setUpLabel (accountLabel, L"资金账号");
    setUpLabel (passwordLabel, L"交易密码");

    accountLook.onTyped = [this] { showPassword(); };
    accountBox.setLookAndFeel (&accountLook);
    accountBox.setEditableText (true);
    accountBox.setTextWhenNothingSelected (L"请输入资金账号");
    accountBox.setTextWhenNoChoicesAvailable (L"(空)");
    accountBox.setWantsKeyboardFocus (true);
    accountBox.addListener (this);
    for (const auto& [id, colour] : { std::pair (int (juce::ComboBox::backgroundColourId), Colour()), std::pair (int (juce::ComboBox::outlineColourId), Colour (0xffdddddd)),
                                      std::pair (int (juce::ComboBox::focusedOutlineColourId), Colour (0xffdddddd)), std::pair (int (juce::ComboBox::textColourId), Colour (0xff333333)),
                                      std::pair (int (juce::ComboBox::arrowColourId), Colour (0xff999999)), std::pair (int (juce::ComboBox::buttonColourId), blue),
                                      std::pair (int (juce::TextEditor::highlightColourId), blue.withAlpha (0.8f)),
                                      std::pair (int (juce::CaretComponent::caretColourId), juce::Colours::black) })
        accountBox.setColour (id, colour);

    filter.asciiOnly = true;
    password.setLookAndFeel (&passwordLook);
    password.setPasswordCharacter (0x25cf);
    password.setInputFilter (&filter, false);
    password.setTextToShowWhenEmpty (L"请输入交易密码", Colour (0xffabaeb0));
    password.setFont (makeYaHeiFont (20.0f));
    password.setPopupMenuEnabled (false);
    password.setIndents (9, 4);
    password.setEscapeAndReturnKeysConsumed (false);    // Escape closes the window
    password.addKeyListener (this);
    for (const auto& [id, colour] : { std::pair (int (juce::TextEditor::backgroundColourId), Colour()), std::pair (int (juce::TextEditor::textColourId), Colour (0xff333333)),
                                      std::pair (int (juce::TextEditor::highlightColourId), blue.withAlpha (0.8f)), std::pair (int (juce::TextEditor::outlineColourId), Colour (0xffe1e1e1)),
                                      std::pair (int (juce::TextEditor::focusedOutlineColourId), blue), std::pair (int (juce::CaretComponent::caretColourId), juce::Colours::black) })
        password.setColour (id, colour);

    ImageSetMgr::setButtonImages (&keypadButton, pictures::softKey);
    keypadButton.setWantsKeyboardFocus (false);
    keypadButton.onClick = [this] { openKeypad (password); };
    tip.setColour (colours::tip, Colour (0xff555555));
    tip.setColour (colours::tipText, juce::Colours::white);

    for (auto* child : std::initializer_list<juce::Component*> { &accountLabel, &passwordLabel, &accountBox, &password, &keypadButton })
        addAndMakeVisible (child);
    addMouseListener (this, true);
    refillAccounts();
    forgottenCallback = CUserMgr::getInstance()->onPasswordsForgotten.add ([this] { password.clear(); });
}

AccountComponent::~AccountComponent()
{
    CUserMgr::getInstance()->onPasswordsForgotten.remove (forgottenCallback);
    accountBox.setLookAndFeel (nullptr);
    password.setLookAndFeel (nullptr);
}

//==============================================================================
// Remembered accounts

void AccountComponent::refillAccounts()
{
    auto* users = CUserMgr::getInstance();
    accountBox.clear (juce::dontSendNotification);
    password.clear();
    for (unsigned i = 0; const auto* user = users->getSavedUser (i); ++i)
        if (user->name.isNotEmpty())
            accountBox.addItem (user->name, int (i) + 1);
    accountBox.setSelectedId (1, juce::dontSendNotification);
    shownAccount = accountBox.getText();
    if (const auto* first = users->getFirstSavedUser())
    {
        if (first->remember_psw)
            password.setText (juce::String::fromUTF8 (first->password.c_str()));
        if (rememberChangedCallback)
            rememberChangedCallback (first->remember_psw);
    }
}

// The remembered password of the account in the box, or none.
void AccountComponent::showPassword()
{
    if (const auto name = accountBox.getText().trim(); name != shownAccount)
    {
        shownAccount = name;
        const auto* user = CUserMgr::getInstance()->findSavedUser (name.toStdString());
        password.setText (user != nullptr && user->remember_psw ? juce::String::fromUTF8 (user->password.c_str()) : juce::String());
        if (user != nullptr && rememberChangedCallback)
            rememberChangedCallback (user->remember_psw);
    }
}

void AccountComponent::comboBoxChanged (juce::ComboBox*)
{
    showPassword();
    const bool isChosen = accountBox.getSelectedId() != 0;      // else half of it may stand there, and he looks at another window
    if (isChosen && (getCurrentlyFocusedComponent() == nullptr || accountBox.hasKeyboardFocus (true)))
        focusPassword();                                // unless the user has gone on already
}

void AccountComponent::focusFirstField()
{
    if (accountBox.getText().isEmpty()) focusAccount();
    else                                password.grabKeyboardFocus();
}

// What is typed next takes the place of what stands there.
void AccountComponent::focusPassword()
{
    password.selectAll();
    if (password.isShowing())
        password.grabKeyboardFocus();
}

//==============================================================================
// Sign-in

bool AccountComponent::checkAccount()
{
    if (accountBox.getText().trim().isNotEmpty())
        return true;
    focusAccount();
    tip.showUnder (&accountBox, L"请输入资金账号", 1500);
    return false;
}

bool AccountComponent::checkPassword()
{
    if (! password.isEmpty())
        return true;
    focusPassword();
    tip.showUnder (&password, L"请输入密码", 1500);
    return false;
}

void AccountComponent::startLogin()
{
    const auto account = accountBox.getText().trim();
    const auto* known = CUserMgr::getInstance()->findSavedUser (account.toStdString());
    auto user = known != nullptr ? *known : UserInfo();
    user.name = account;
    user.password = password.getText().toStdString();
    user.remember_psw = rememberAccount;
    user.loginType = CUserMgr::accountUser;
    setInputsEnabled (false);
    loginData->setPendingUser (user);
    loginData->loginTradeAccount (loginData->getPendingUser(), true);
}

void AccountComponent::setInputsEnabled (bool enabled)
{
    accountBox.setEnabled (enabled);
    password.setEnabled (enabled);
    keypadButton.setEnabled (enabled);
    if (inputsEnabledCallback)
        inputsEnabledCallback (enabled);
}

void AccountComponent::onLoginFailed()
{
    setInputsEnabled (true);
    focusPassword();
}

void AccountComponent::showReason (const juce::String& reason)
{
    if (reasonCallback)
        reasonCallback (reason);
}

void AccountComponent::resetInputs()
{
    if (resetCallback)
        resetCallback();
}

void AccountComponent::onLoginDone (bool ok)
{
    if (const auto tell = loginDoneCallback)
        tell (ok);
}

//==============================================================================
// Mouse, keys, layout

void AccountComponent::mouseDown (const juce::MouseEvent&)
{
    // Once for each visit to the password while there is no account yet.
    if (accountBox.hasKeyboardFocus (true) || ! password.hasKeyboardFocus (true))
        warned = false;
    else if (! std::exchange (warned, true) && accountBox.getText().isEmpty())
        tip.showUnder (&accountBox, L"资金账号不能为空!", 1500);
}

void AccountComponent::mouseDrag (const juce::MouseEvent&)
{
    tip.followTarget();
}

bool AccountComponent::AccountBox::keyPressed (const juce::KeyPress& key)
{
    if (key == juce::KeyPress::downKey)
    {
        showPopup();
        return true;
    }
    if (hasKeyboardFocus (false) && key.getTextCharacter() > ' ')       // after a choice, or a click beside the fields
    {
        findParentComponentOfClass<AccountComponent>()->focusFirstField();
        return getCurrentlyFocusedComponent()->keyPressed (key);
    }
    if (key != juce::KeyPress (juce::KeyPress::returnKey) || hasKeyboardFocus (false))
        return ComboBox::keyPressed (key);
    getCurrentlyFocusedComponent()->moveKeyboardFocusToSibling (true);
    return true;
}

// Return leads from the password to the digits, as Tab does.
bool AccountComponent::keyPressed (const juce::KeyPress& key, juce::Component*)
{
    if (key != juce::KeyPress (juce::KeyPress::returnKey))
        return false;
    password.moveKeyboardFocusToSibling (true);
    return true;
}

void AccountComponent::resized()
{
    static constexpr int rowHeight = 32, labelHeight = 20;
    const int left = textWidth (accountLabel.getFont(), accountLabel.getText()) + 15;
    accountLabel.setBounds (0, 6, left, labelHeight);
    accountBox.setBounds (left, 0, getWidth() - left, rowHeight);
    passwordLabel.setBounds (0, accountBox.getBottom() + 16, left, labelHeight);
    password.setBounds (left, accountBox.getBottom() + 10, getWidth() - left, rowHeight);
    keypadButton.setBounds (password.getRight() - 31, password.getY() + 1, 30, 30);
}
