#include "pages/trade/AccountTrade.h"

#include "data/trade/CTradeData.h"
#include "data/trade/TradePassword.h"
#include "pages/trade/TradeOutcomes.h"
#include "pages/trade/TradePrompt.h"
#include "pages/trade/TradeRows.h"
#include "pages/trade/TradeStyle.h"
#include "widgets/dialogs/QNBubble.h"
#include "widgets/inputs/NumberText.h"
#include "widgets/inputs/SoftKeyComponent.h"
#include "widgets/looks/CImageMgr.h"

static constexpr int decimals = 2, passwordLength = 6, fieldWidth = 216;

AccountTrade::AccountTrade()
{
    const wchar_t* const texts[] = { L"转账方式", L"银行", L"币种", L"最大可转", L"转账金额", L"银行密码" };
    for (std::size_t i = 0; i < captionCount; ++i) trade::setUpLabel (captions[i], texts[i], trade::caption);
    for (auto* value : { &bankName, &currency, &most }) trade::setUpLabel (*value, {}, trade::text);
    trade::setUpLabel (unit, L"元", trade::text);
    unit.setJustificationType (juce::Justification::centred);
    unit.setColour (juce::Label::outlineColourId, trade::outline);

    setUpComboBox (directionBox, comboLook);
    directionBox.addItem (L"银行转证券（转入）", 1);
    directionBox.addItem (L"证券转银行（转出）", 2);
    directionBox.setSelectedId (1, juce::dontSendNotification);
    directionBox.onChange = [this] { setDirection (directionBox.getSelectedId() == 1); };

    for (auto* editor : { &amount, &password })
    {
        trade::setUpEditor (*editor, 19.0f);
        editor->setTextToShowWhenEmpty (L"请输入", juce::Colour (0xff777777));
        editor->setIndents (8, 5);
    }
    takeNumbers (amount, 15);
    amount.addListener (this);
    password.setInputRestrictions (passwordLength, "0123456789");
    password.setPasswordCharacter (0x25cf);
    password.setColour (juce::CaretComponent::caretColourId, juce::Colours::red);
    // Not from an empty one: what is typed next is for it.
    amount.onEntered = [this] { if (! amount.isEmpty()) password.grabKeyboardFocus(); };
    password.onEntered = [this] { if (! password.isEmpty() && transferButton.isEnabled()) transferButton.grabKeyboardFocus(); };

    ImageSetMgr::setButtonImages (&keypadButton, pictures::softKeyDark);
    keypadButton.setWantsKeyboardFocus (false);
    keypadButton.onClick = [this] { openKeypad (password); };
    trade::setUpBlueButton (transferButton, 19.0f);
    transferButton.onClick = [this] { transfer(); };

    for (auto& caption : captions) addAndMakeVisible (caption);
    for (auto* child : std::initializer_list<juce::Component*> { &bankName, &currency, &most, &directionBox, &amount, &unit, &password, &keypadButton, &transferButton })
        addAndMakeVisible (child);
    setDirection (true);
}

AccountTrade::~AccountTrade()  { directionBox.setLookAndFeel (nullptr); }

void AccountTrade::setDirection (bool in)
{
    toBroker = in;
    captions[mostText].setVisible (! in);
    most.setVisible (! in);
    captions[passwordText].setText (in ? L"银行密码" : L"资金密码", juce::dontSendNotification);
    captions[passwordText].setColour (juce::Label::textColourId, in ? trade::blue : trade::buy);
    password.clear();                                           // it is another one; the amount stays
    resized();
}

void AccountTrade::setBankAccounts (const std::vector<BankAcctInfo>& accounts)
{
    const auto shown = std::ranges::find (accounts, bank.bankNo, &BankAcctInfo::bankNo);
    bank = shown != accounts.end() ? *shown : accounts.front();
    bankName.setText (juce::String (bank.bankName), juce::dontSendNotification);
    resized();
}

void AccountTrade::setFundTexts (const juce::String& currencyName, const juce::String& available)
{
    currency.setText (currencyName, juce::dontSendNotification);
    most.setText (available, juce::dontSendNotification);
    resized();
}

void AccountTrade::setWaiting (bool isWaiting)
{
    transferButton.setEnabled (! isWaiting);
    transferButton.setButtonText (isWaiting ? L"转账处理中…" : L"转账");
}

//==============================================================================
void AccountTrade::textEditorTextChanged (juce::TextEditor&)      { replaceTyped (amount, cleanNumber (amount.getText(), decimals)); }

// The password is typed anew: after the lock, Returns too many would send what stood here.
void AccountTrade::takeFocus()
{
    password.clear();
    auto& next = *fieldAfter (transferButton);
    next.grabKeyboardFocus();
    next.selectAll();
}

void AccountTrade::transfer()
{
    if (isCurrentlyBlockedByAnotherModalComponent()) return;    // pressed twice before the question was there: it would go out twice
    const SafePointer<AccountTrade> alive (this);
    const bool goesOn = readWhatIsOpen (false);                 // the last one may have arrived after all
    if (alive == nullptr) return;
    if (! goesOn) return mend (*fieldAfter (transferButton));   // mostly the password is typed next, without a look
    const auto amountNow = cleanNumber (numberIn (amount), decimals), passwordNow = password.getText();
    if (amountNow.getDoubleValue() <= 0)
    {
        QNBubble::showTipOver (this, L"请输入转账金额");
        return mend (amount);
    }
    if (passwordNow.isEmpty() && ! toBroker)
    {
        QNBubble::showTipOver (this, L"请输入资金密码");
        return mend (password);
    }
    if (bank.bankNo.empty())
    {
        if (noBank.isEmpty()) QNBubble::showTipOver (this, L"正在查询银行账户，请稍候");
        else                  showTradePrompt (noBank, false, true);
        if (alive != nullptr) mend (amount);
        return;
    }

    // All of it from before the question: the form goes on changing while that is open.
    auto* session = CTradeData::getInstance();
    qntd::BankTransferReq request;
    request.operatorInfo = session->getOperatorInfo();
    request.bankNo = bank.bankNo;
    request.transferDirection = toBroker ? '1' : '2';
    request.occurAmt = amountNow.getDoubleValue();
    const auto cipher = encryptTradePassword (passwordNow.toStdString());
    if (toBroker) request.bankPassword = cipher;

    const juce::String direction (toBroker ? L"转入" : L"转出"), name = direction + amountNow + L"元";
    const bool isConfirmed = showTradePrompt (L"你确定要" + name + L"吗？\n银行：" + juce::String (bank.bankName), true) == 1;
    if (alive == nullptr) return;
    if (! isConfirmed) return mend (amount);
    if (session->getOperatorInfo().operatorCode != request.operatorInfo.operatorCode) return;
    if (request.transferDirection == "2" && cipher != request.operatorInfo.operatorPassword)
    {
        showTradePrompt (L"密码输入错误，请重试");
        if (alive != nullptr) mend (password);
        return;
    }
    amount.clear();                                             // now: the next one may be typed before the answer comes
    password.clear();
    mend (amount);
    session->bankTransfer (request, [alive, amountNow, isIn = request.transferDirection == "1", direction, name] (bool success, const std::string& message, const BankTransferResp& answer)
    {
        if (! success && ! answer.unknown && alive != nullptr) alive->takeBack (amountNow, isIn);
        if (success)
            tellOutcome (name + L"\n转账请求已提交！\n请在转账流水中查看转账结果！\n");
        else if (answer.unknown)
            tellOutcome (name + "\n" + juce::String (message), true);
        else                                                    // without the amount: a password may have been typed there
            tellOutcome (direction + L"\n转账提交失败！\n原因： " + trade::refusalReason (message, answer), true);
    });
}

// After a refusal mostly the password is typed next: in the amount anybody could read it. The amount comes back together with the keys,
// which may be in another window; not once the next one was begun.
void AccountTrade::takeBack (const juce::String& refusedAmount, bool wasIn)
{
    if (! amount.isEmpty() || toBroker != wasIn) return;
    if (! hasKeyboardFocus (true))
        return juce::Timer::callAfterDelay (50, [alive = SafePointer<AccountTrade> (this), refusedAmount, wasIn]
        {
            if (alive != nullptr) alive->takeBack (refusedAmount, wasIn);
        });
    amount.setText (refusedAmount, false);
    sys::gui::moveKeysTo (password);
}

//==============================================================================
void AccountTrade::resized()
{
    const auto widthOf = [] (const juce::Label& label) { return textWidth (label.getFont(), label.getText()) + 2; };
    const bool roomy = getHeight() >= roomyHeight;
    const int fieldHeight = roomy ? 32 : 26, textHeight = roomy ? 22 : 20;
    const auto area = getLocalBounds().reduced (10, roomy ? 10 : 4);
    const int left = area.getX(), fieldLeft = left + widthOf (captions[directionText]) + 8;
    int y = area.getY();
    const auto next = [&] (juce::Label& caption, int height)
    {
        caption.setBounds (left, y, widthOf (caption), height);
        return juce::Rectangle<int> (fieldLeft, std::exchange (y, y + height + (! roomy ? 2 : height == fieldHeight ? 10 : 6)), fieldWidth - 8, height);
    };
    directionBox.setBounds (next (captions[directionText], fieldHeight));
    bankName.setBounds (next (captions[bankText], textHeight));
    currency.setBounds (next (captions[currencyText], textHeight));
    if (! toBroker) most.setBounds (next (captions[mostText], textHeight));
    auto row = next (captions[amountText], fieldHeight);
    unit.setBounds (row.removeFromRight (32));
    amount.setBounds (row.withWidth (row.getWidth() + 1));
    password.setBounds (next (captions[passwordText], fieldHeight));
    const auto picture = keypadButton.getNormalImage().getBounds();
    keypadButton.setBounds (password.getRight() - picture.getWidth() - 1, password.getBounds().getCentreY() - picture.getHeight() / 2,
                            picture.getWidth(), picture.getHeight());
    transferButton.setBounds (left, y + (roomy ? 6 : 2), fieldLeft + fieldWidth - 8 - left, fieldHeight);
}
