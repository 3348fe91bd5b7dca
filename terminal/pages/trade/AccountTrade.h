#pragma once

// The form for moving money between the bank and the broker. What the user confirmed is what is sent. Message thread.

#include "pages/trade/FormField.h"
#include "pages/trade/TradeComboBoxLookAndFeel.h"
#include "qntd/qntd.h"
#include "widgets/buttons/CHvButton.h"

class AccountTrade : public TypedForm,
                     private juce::TextEditor::Listener
{
public:
    AccountTrade();
    ~AccountTrade() override;

    void setDirection (bool toBroker);
    void setBankAccounts (const std::vector<BankAcctInfo>&);    // one at least: the one that is shown stays, wherever it stands now
    void setNoBank (const juce::String& why)                    { noBank = why; }       // empty: the broker has not answered yet
    void setFundTexts (const juce::String& currency, const juce::String& most);
    void takeFocus();
    FormField* fieldAfter (juce::Component&) override           { return amount.isEmpty() ? &amount : &password; }     // nobody should read that one
    void setWaiting (bool isWaiting);                           // for a transfer's answer

    static constexpr int neededHeight = 190, roomyHeight = 284;
    void resized() override;

private:
    void transfer();
    void takeBack (const juce::String& refusedAmount, bool wasIn);
    void textEditorTextChanged (juce::TextEditor&) override;

    enum { directionText, bankText, currencyText, mostText, amountText, passwordText, captionCount };
    juce::Label captions[captionCount], bankName, currency, most, unit;
    TradeComboBoxLookAndFeel comboLook;
    juce::ComboBox directionBox;
    FormField amount, password;
    juce::ImageButton keypadButton;
    CHvButton transferButton { juce::String (L"转账") };
    BankAcctInfo bank;
    juce::String noBank;
    bool toBroker = true;
};
