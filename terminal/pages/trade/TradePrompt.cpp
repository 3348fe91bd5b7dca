#include "pages/trade/TradePrompt.h"

#include "data/trade/CTradeData.h"
#include "pages/trade/TradeStyle.h"
#include "widgets/dialogs/QNBubble.h"

static constexpr float promptFont = 18.0f;
static constexpr int promptWidth = 348, promptHeight = 178, tallestPrompt = 468, longestText = 240, calmTime = 400;

namespace {

CQNCommonDialog* open = nullptr;

// Return confirms, wherever the focus is, once the question could be read; a button that has it answers for itself. Whoever types
// anything else does not look at the dialog: no key but Escape says anything then.
struct ReturnConfirms final : juce::KeyListener, private juce::Timer
{
    explicit ReturnConfirms (std::function<bool()> f) : confirm (std::move (f))  { startTimer (calmTime); }

    bool keyPressed (const juce::KeyPress& key, juce::Component* dialog) override
    {
        const bool isAnswer = key.isKeyCode (juce::KeyPress::returnKey);
        const bool isForButtons = key.isKeyCode (juce::KeyPress::tabKey) || key.isKeyCode (juce::KeyPress::spaceKey);
        if (key.isKeyCode (juce::KeyPress::escapeKey) || (isForButtons && ! isTypedOver)) return false;
        if (! isAnswer && ! std::exchange (isTypedOver, true))
        {
            dialog->setName (dialog->getName() + L"（请点击按钮，或按 Esc 返回）");
            dialog->grabKeyboardFocus();                        // from a button, which Return would press
        }
        if (isTypedOver) return true;
        if (isTimerRunning())    startTimer (calmTime);
        else if (confirm())      dialog->exitModalState (1);
        return true;
    }

    void timerCallback() override                               { stopTimer(); }

    const std::function<bool()> confirm;
    bool isTypedOver = false;
};

}

int runTradeDialog (CQNCommonDialog& dialog, std::function<bool()> confirm)
{
    const auto* session = CTradeData::getInstance();
    const auto isLocked = [session] { return session != nullptr && session->isLocked(); };
    if (isLocked()) return 0;
    const juce::ScopedValueSetter<CQNCommonDialog*> shown (open, &dialog);
    ReturnConfirms returnConfirms (std::move (confirm));
    dialog.addKeyListener (&returnConfirms);
    if (auto* bubble = QNBubble::getInstanceWithoutCreating()) bubble->setVisible (false);         // it would cover the buttons
    const int result = dialog.runModal();
    dialog.removeKeyListener (&returnConfirms);
    return isLocked() ? -1 : result;
}

bool closeTradeDialogs()
{
    if (open == nullptr) return false;
    const bool hadKeys = open->hasKeyboardFocus (true);
    open->setVisible (false);
    open->exitModalState (-1);
    return hadKeys;
}

int showTradePrompt (const juce::String& text, bool cancelShown, bool warning)
{
    TradeTipComponent tip (warning);
    tip.setText (text);
    return showTradePrompt (tip, cancelShown);
}

int showTradePrompt (TradeTipComponent& tip, bool cancelShown)
{
    tip.setCancelVisible (cancelShown);
    tip.fitText();
    CQNCommonDialog dialog (L"提示", &tip);
    return runTradeDialog (dialog, [&] { return tip.mayConfirm(); });
}

//==============================================================================
TradeTipComponent::TradeTipComponent (bool warning) : isWarning (warning)
{
    using Editor = juce::TextEditor;
    const juce::Colour none (juce::Colours::transparentBlack), grey (0xff333333), edge (0xffcccccc);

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
    trade::setColours (view, { { Editor::backgroundColourId, none }, { Editor::highlightColourId, none }, { Editor::outlineColourId, none },
                               { Editor::focusedOutlineColourId, none }, { Editor::shadowColourId, none } });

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
    view.clear();                                               // the editor's own setText would take it back later
    addText (text, isWarning);
}

void TradeTipComponent::addText (const juce::String& text, bool warning)
{
    view.setColour (juce::TextEditor::textColourId, juce::Colour (warning ? 0xfff04848 : 0xff555555));
    view.moveCaretToEnd();
    view.insertTextAtCaret ((view.isEmpty() ? "" : "\n") + trade::shortened (text, longestText).trimEnd());       // its layout takes its length squared
    resized();
}

void TradeTipComponent::setCancelVisible (bool shown)
{
    cancelButton.setVisible (shown);
    resized();
}

void TradeTipComponent::fitText()
{
    setSize (promptWidth, juce::jlimit (promptHeight, tallestPrompt, getNeededHeight()));
}

void TradeTipComponent::buttonClicked (juce::Button* button)
{
    if (button == &cancelButton) answered (0);
    else if (mayConfirm())       answered (1);
}

void TradeTipComponent::resized()
{
    confirmButton.setBounds (getWidth() - 74, getHeight() - 38, 64, 28);
    cancelButton.setBounds (confirmButton.getX() - 72, confirmButton.getY(), 64, 28);
    view.setBounds (getLocalBounds().reduced (20).withTrimmedBottom (38));
}

void TradeTipComponent::paint (juce::Graphics& g)                { g.fillAll (juce::Colours::white); }
