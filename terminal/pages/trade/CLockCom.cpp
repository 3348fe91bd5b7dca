#include "pages/trade/CLockCom.h"

#include "data/trade/CTradeData.h"
#include "data/trade/TradePassword.h"
#include "widgets/dialogs/QNBubble.h"
#include "widgets/inputs/SoftKeyComponent.h"
#include "widgets/looks/CImageMgr.h"

static constexpr float fontHeight = 19.0f;
static const juce::Colour focusBlue (0xff3399ff), clear (juce::Colours::transparentBlack);

CLockCom::CLockCom()
{
    trade::setUpLabel (label, L"交易密码", trade::caption, fontHeight);
    filter.asciiOnly = true;

    using Editor = juce::TextEditor;
    password.setPopupMenuEnabled (false);
    password.setFont (makeYaHeiFont (fontHeight));
    trade::setColours (password, { { Editor::backgroundColourId, clear }, { Editor::textColourId, trade::text }, { Editor::highlightColourId, focusBlue.withAlpha (0.8f) },
                                   { Editor::outlineColourId, trade::caption }, { Editor::focusedOutlineColourId, focusBlue },
                                   { juce::CaretComponent::caretColourId, juce::Colours::red } });
    password.setPasswordCharacter (0x25cf);
    password.setInputFilter (&filter, false);
    password.setTextToShowWhenEmpty (L"请输入交易密码", juce::Colour (0xff808080).withAlpha (0.4f));
    password.setLookAndFeel (&passwordLook);
    password.addKeyListener (this);
    password.setIndents (9, 4);

    ImageSetMgr::setButtonImages (&keypadButton, pictures::softKeyDark);
    keypadButton.setWantsKeyboardFocus (false);
    keypadButton.onClick = [this] { openKeypad (password); };

    trade::setUpBlueButton (okButton, fontHeight);
    okButton.onClick = [this] { checkPassword(); };
    cancelButton.setFont (makeYaHeiFont (fontHeight));
    trade::setColours (cancelButton, { { colours::buttonText, trade::caption }, { colours::buttonTextOver, juce::Colours::white },
                                       { colours::buttonBackground, clear }, { colours::buttonBackgroundOver, clear },
                                       { colours::buttonOutline, trade::caption }, { colours::buttonOutlineOver, trade::caption } });
    cancelButton.onClick = [this]
    {
        password.clear();                                       // for the next who comes along
        if (const auto cancel = onCancel) cancel();
    };

    for (auto* child : std::initializer_list<juce::Component*> { &label, &password, &keypadButton, &okButton, &cancelButton })
        addAndMakeVisible (child);
    setFocusContainerType (FocusContainerType::keyboardFocusContainer);
}

CLockCom::~CLockCom()
{
    password.removeKeyListener (this);
    password.setLookAndFeel (nullptr);
}

bool CLockCom::keyPressed (const juce::KeyPress& key, juce::Component*)
{
    if (! key.isKeyCode (juce::KeyPress::returnKey)) return false;
    checkPassword();
    return true;
}

void CLockCom::checkPassword()
{
    const auto typed = password.getText();
    const auto* session = CTradeData::getInstance();
    if (session != nullptr && typed.isNotEmpty() && encryptTradePassword (typed.toStdString()) == session->getOperatorInfo().operatorPassword)
    {
        if (const auto unlock = onUnlock) unlock();
    }
    else
    {
        password.selectAll();                                   // the next one takes its place
        QNBubble::showTipOver (this, L"密码输入有误，请重试");
    }
}

void CLockCom::paint (juce::Graphics& g)
{
    g.fillAll (trade::ground);
    const auto font = makeYaHeiFont (fontHeight);
    juce::AttributedString message;
    message.setJustification (juce::Justification::centredBottom);
    message.append (L"交易界面已锁定，请输入主账号 ", font, trade::caption);
    message.append (L"（" + (accountTextProvider ? accountTextProvider() : juce::String()) + L"）", font, trade::text);
    message.append (L" 的密码解锁", font, trade::caption);
    message.draw (g, getLocalBounds().withHeight (int (float (getHeight()) * 0.3f)).toFloat());
}

void CLockCom::resized()
{
    label.setBounds (getWidth() / 2 - 165, int (float (getHeight()) * 0.3f) + 25, 78, 22);
    password.setBounds (label.getRight(), label.getY() - 5, 250, 32);
    const auto picture = keypadButton.getNormalImage().getBounds();
    keypadButton.setBounds (password.getRight() - picture.getWidth() - 2, password.getY() + 1, picture.getWidth(), picture.getHeight());
    cancelButton.setBounds (label.getX() + 45, label.getY() + 63, 100, 28);
    okButton.setBounds (cancelButton.getRight() + 8, cancelButton.getY(), 100, 28);
}
