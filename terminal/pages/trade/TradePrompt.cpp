#include "pages/trade/TradePrompt.h"

#include "data/trade/CTradeData.h"
#include "pages/trade/TradeStyle.h"
#include "sys/gui/HeldKeys.h"
#include "widgets/dialogs/CallOutHelper.h"
#include "widgets/dialogs/QNBubble.h"

static constexpr float promptFont = 18.0f;
static constexpr int promptWidth = 348, promptHeight = 178, tallestPrompt = 468, longestText = 240, calmTime = 400, pauseInTyping = 2000, pauseBeforeTyping = 600;

namespace {

struct Notice { juce::String text; bool warning; };
std::vector<Notice> waiting;
struct Open { juce::Component::SafePointer<CQNCommonDialog> dialog; bool isQuestion; };
std::vector<Open> open;
juce::uint32 lastEnd = 0;

// Return confirms, wherever the focus is; a button that has it answers for itself. A key that was held down when the dialog
// came, or that is pressed again and again, belongs to what was before it: it says nothing until it has been let alone a while.
struct ReturnConfirms final : juce::KeyListener, private juce::Timer
{
    explicit ReturnConfirms (std::function<void()> f) : confirm (std::move (f))  { startTimer (calmTime); }

    bool keyPressed (const juce::KeyPress& key, juce::Component* dialog) override
    {
        if (! key.isKeyCode (juce::KeyPress::returnKey)) return false;
        if (! isReady)
        {
            startTimer (calmTime);
            return true;
        }
        if (confirm) confirm();
        dialog->exitModalState (1);
        return true;
    }

    void timerCallback() override
    {
        isReady = ! sys::gui::isReturnHeld();
        if (isReady) stopTimer();
        else         startTimer (30);
    }

    const std::function<void()> confirm;
    bool isReady = false;
};

bool isLocked()
{
    const auto* session = CTradeData::getInstance();
    return session != nullptr && session->isLocked();
}

}

int runTradeDialog (CQNCommonDialog& dialog, std::function<void()> confirm, bool isQuestion)
{
    if (isLocked()) return 0;
    const juce::Component::SafePointer<CQNCommonDialog> shown (&dialog);
    open.push_back ({ shown, isQuestion });
    ReturnConfirms returnConfirms (std::move (confirm));
    dialog.addKeyListener (&returnConfirms);
    const int result = dialog.runModal();
    dialog.removeKeyListener (&returnConfirms);
    lastEnd = juce::Time::getMillisecondCounter();
    std::erase_if (open, [&] (auto& one) { return one.dialog == nullptr || one.dialog == shown; });
    if (! waiting.empty()) juce::MessageManager::callAsync (showWaitingNotices);
    return isLocked() ? 0 : result;
}

bool isClickOfDialog()
{
    return juce::Time::getMillisecondCounter() - lastEnd < juce::uint32 (juce::MouseEvent::getDoubleClickTimeout());
}

static void closeDialogs (bool notices)
{
    for (const auto& [dialog, isQuestion] : std::vector (open))
        if (dialog != nullptr && (isQuestion || notices))
        {
            dialog->setVisible (false);
            dialog->exitModalState (0);
        }
}

void closeTradeDialogs()
{
    juce::PopupMenu::dismissAllActiveMenus();
    CallOutHelper::getInstance()->dismiss();
    closeDialogs (true);
}

// Behind the lock waits what only the account's owner may read. Signed in again, he finds it in the orders.
void endTradeQuestions()
{
    closeDialogs (false);
    if (isLocked()) waiting.clear();
}

// Somebody types the next order already, or his hand is on its way from Return to the digits: a notice would take some of them.
static bool isTyping()
{
    const auto sinceKey = sys::gui::timeWithoutKeys().count();
    const auto sinceEnd = juce::Time::getMillisecondCounter() - lastEnd;
    return sinceEnd < pauseBeforeTyping || (sinceKey < pauseInTyping && sinceKey < sinceEnd);
}

// The second click of a double-click would answer it unread. The framework's time of a click says nothing once the clock was set
// or the computer has slept.
static bool isClicking()
{
    static int known = 0;
    static juce::uint32 lastClick = 0;
    const auto now = juce::Time::getMillisecondCounter();
    const int clicks = juce::Desktop::getInstance().getMouseButtonClickCounter();
    if (std::exchange (known, clicks) != clicks) lastClick = now;
    return now - lastClick < juce::uint32 (juce::MouseEvent::getDoubleClickTimeout());
}

void showWaitingNotices()
{
    if (waiting.empty() || ! open.empty() || isLocked()) return;
    if (isClicking() || isTyping()) return juce::Timer::callAfterDelay (100, showWaitingNotices);
    const auto next = waiting.front();
    waiting.erase (waiting.begin());
    showTradePrompt (next.text, false, next.warning);           // its end calls for the next one
}

int showTradePrompt (const juce::String& text, bool cancelShown, bool warning)
{
    int result = 0;
    if (! isLocked())
    {
        TradeTipComponent tip (warning);
        tip.setText (text);
        tip.setCancelVisible (cancelShown);
        tip.setSize (promptWidth, juce::jlimit (promptHeight, tallestPrompt, tip.getTextHeight() + 78));
        CQNCommonDialog dialog (L"提示", &tip);
        if (auto* bubble = QNBubble::getInstanceWithoutCreating()) bubble->setVisible (false);     // it would cover the buttons
        result = runTradeDialog (dialog, {}, cancelShown);
    }
    if (isLocked() && ! cancelShown) waiting.push_back ({ text, warning });
    return result;
}

void tellOutcome (const juce::String& text, bool warning)
{
    waiting.push_back ({ text, warning });
    juce::MessageManager::callAsync (showWaitingNotices);
}

//==============================================================================
TradeTipComponent::TradeTipComponent (bool warning)
{
    using Editor = juce::TextEditor;
    const juce::Colour colour (warning ? 0xfff04848 : 0xff555555), none (juce::Colours::transparentBlack), grey (0xff333333), edge (0xffcccccc);

    view.setFont (makeYaHeiFont (promptFont));
    view.setMultiLine (true, true);
    view.setReadOnly (true);
    view.setScrollbarsShown (false);
    view.setPopupMenuEnabled (false);
    view.setIndents (0, 0);
    view.setBorder ({});
    view.setLineSpacing (1.3f);
    view.setCaretVisible (false);
    view.setInterceptsMouseClicks (false, false);
    view.setWantsKeyboardFocus (false);
    trade::setColours (view, { { Editor::textColourId, colour }, { Editor::highlightedTextColourId, colour }, { Editor::backgroundColourId, none },
                               { Editor::highlightColourId, none }, { Editor::outlineColourId, none }, { Editor::focusedOutlineColourId, none },
                               { Editor::shadowColourId, none } });

    using namespace colours;
    trade::setColours (cancelButton, { { buttonBackground, juce::Colours::white }, { buttonBackgroundOver, juce::Colour (0xfff7f7f9) },
                                       { buttonBackgroundOn, juce::Colour (0xfff7f7f9) }, { buttonOutline, edge }, { buttonOutlineOver, trade::blue },
                                       { buttonText, grey }, { buttonTextOver, grey }, { buttonTextOn, grey } });
    trade::setColours (confirmButton, { { buttonBackground, trade::blue }, { buttonBackgroundOver, juce::Colour (0xff3fa2ff) },
                                        { buttonBackgroundOn, trade::blue }, { buttonOutline, edge }, { buttonOutlineOver, trade::blue },
                                        { buttonText, juce::Colours::white }, { buttonTextOver, juce::Colours::white },
                                        { buttonTextOn, juce::Colours::white } });
    for (auto* button : { &cancelButton, &confirmButton })
    {
        button->setFont (makeYaHeiFont (promptFont));
        button->addListener (this);
        addAndMakeVisible (button);
    }
    addAndMakeVisible (view);
    setSize (promptWidth, promptHeight);
}

void TradeTipComponent::setText (const juce::String& text)
{
    view.setText (trade::shortened (text, longestText));        // the layout of a text without blanks takes its length squared
    resized();
}

void TradeTipComponent::setCancelVisible (bool shown)
{
    cancelButton.setVisible (shown);
    resized();
}

void TradeTipComponent::resized()
{
    confirmButton.setBounds (getWidth() - 74, getHeight() - 38, 64, 28);
    cancelButton.setBounds (confirmButton.getX() - 72, confirmButton.getY(), 64, 28);
    view.setBounds (getLocalBounds().reduced (20).withTrimmedBottom (38));
}

void TradeTipComponent::paint (juce::Graphics& g)                { g.fillAll (juce::Colours::white); }
void TradeTipComponent::buttonClicked (juce::Button* button)     { endDialog (*this, button == &confirmButton ? 1 : 0); }
