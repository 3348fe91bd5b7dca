#pragma once

// Questions and notices of the trading pages. Both wait in a loop of their own: whoever asked tests afterwards whether he and
// his page are still there. Nothing of the kind stands open while the terminal is locked. Message thread.

#include <memory>

#include "widgets/buttons/CHvButton.h"
#include "widgets/dialogs/CQNCommonDialog.h"

// 1: confirmed. A notice that the lock has closed, or that comes while it holds, shows after it. Long texts are cut.
int showTradePrompt (const juce::String& text, bool cancelShown = false, bool warning = false);

// What became of an order, cancel or transfer: also when the user has gone on to another page. It waits until the question or
// notice that stands open is answered, so that nobody takes it for the answer to that one. Returns at once.
void tellOutcome (const juce::String& text, bool warning = false);

// 1 for Return, which also calls `confirm` at once; 0 when the lock closed it.
int runTradeDialog (CQNCommonDialog&, std::function<void()> confirm = {}, bool isQuestion = true);
bool isClickOfDialog();                                         // the second of a double-click that has closed one
void closeTradeDialogs();                                       // the terminal locks
void endTradeQuestions();                                       // the account that they were about has gone
void showWaitingNotices();                                      // one after the other, when nothing else stands open

class TradeTipComponent : public juce::Component,
                          private juce::Button::Listener
{
public:
    explicit TradeTipComponent (bool warning);

    void setText (const juce::String&);
    juce::String getText() const                                { return view.getText(); }
    void setCancelVisible (bool);
    int getTextHeight() const                                   { return view.getTextHeight(); }        // in its present width

    void paint (juce::Graphics&) override;
    void resized() override;

private:
    void buttonClicked (juce::Button*) override;

    juce::TextEditor view;
    CHvButton cancelButton { juce::String (L"取消") }, confirmButton { juce::String (L"确认") };
};
