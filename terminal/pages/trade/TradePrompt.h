#pragma once

// Questions and notices that the user has asked for: they take the keys, and wait in a loop of their own. Whoever opened one tests
// afterwards whether he and his page are still there. None stands open while the terminal is locked. Message thread.

#include <memory>

#include "widgets/buttons/CHvButton.h"
#include "widgets/dialogs/CQNCommonDialog.h"

class TradeTipComponent;

// 1: confirmed; 0: not; -1: the lock has closed it, or the account has gone. Long texts are cut.
int showTradePrompt (const juce::String& text, bool cancelShown = false, bool warning = false);
int showTradePrompt (TradeTipComponent&, bool cancelShown);
int runTradeDialog (CQNCommonDialog&, std::function<bool()> confirm);   // the same; called at once by Return. False: it stays open
bool closeTradeDialogs();                                       // the terminal locks, or the account has gone. True: they had the keys

class TradeTipComponent : public juce::Component,
                          private juce::Button::Listener
{
public:
    explicit TradeTipComponent (bool warning = false);

    void setText (const juce::String&);
    void addText (const juce::String&, bool warning);           // below what stands there
    juce::String getText() const                                { return view.getText(); }
    void setCancelVisible (bool);
    int getNeededHeight() const                                 { return view.getTextHeight() + 78; }    // in its present width
    void fitText();
    virtual bool mayConfirm() const                             { return true; }

    void paint (juce::Graphics&) override;
    void resized() override;

protected:
    virtual void answered (int result)                          { endDialog (*this, result); }

    CHvButton cancelButton { juce::String (L"取消") }, confirmButton { juce::String (L"确认") };

private:
    void buttonClicked (juce::Button*) override;

    const bool isWarning;
    juce::TextEditor view;
};
