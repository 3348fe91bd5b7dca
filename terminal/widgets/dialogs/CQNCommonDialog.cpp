#include "widgets/dialogs/CQNCommonDialog.h"

#include "sys/gui/HeldKeys.h"
#include "sys/gui/WindowManager.h"
#include "sys/gui/WindowOrder.h"
#include "widgets/buttons/KeyFocus.h"

static juce::Component* findFirstField (juce::Component& parent)
{
    for (auto* child : parent.getChildren())
    {
        if (child->getExplicitFocusOrder() == 1 && (dynamic_cast<juce::TextEditor*> (child) != nullptr || dynamic_cast<juce::Button*> (child) != nullptr))
            return child;
        if (auto* field = findFirstField (*child))
            return field;
    }
    return nullptr;
}

// The first one in the order that Tab was given. One that ticks something is no answer.
static juce::Button* findDefaultButton (juce::Component& parent)
{
    juce::Button* first = nullptr;
    for (auto* child : parent.getChildren())
    {
        auto* button = dynamic_cast<juce::Button*> (child);
        if (button == nullptr)
            button = findDefaultButton (*child);
        else if (button->getExplicitFocusOrder() == 0 || button->getClickingTogglesState())
            continue;
        if (button != nullptr && (first == nullptr || button->getExplicitFocusOrder() < first->getExplicitFocusOrder()))
            first = button;
    }
    return first;
}

CQNCommonDialog::CQNCommonDialog (const juce::String& title, juce::Component* shown, int requiredButtons,
                                  bool addToDesktop, bool withoutBorder, juce::Colour background)
    : QuietWindow (title, background, requiredButtons, addToDesktop), content (shown), noBorder (withoutBorder)
{
    setTitleBarHeight (30);
    setContentNonOwned (shown, true);
    setDropShadowEnabled (false);
    setTitleBarTextCentred (false);
    addMouseListener (this, true);
    juce::Desktop::getInstance().addFocusChangeListener (this);
    centreWithSize (getWidth(), getHeight());
    CQNCommonDialog::activeWindowStatusChanged();
}

CQNCommonDialog::~CQNCommonDialog()
{
    if (ownedLookAndFeel != nullptr)
        setLookAndFeel (nullptr);
    removeMouseListener (this);
    juce::Desktop::getInstance().removeFocusChangeListener (this);
}

int CQNCommonDialog::runModal()
{
    return runModalOnTop (false);
}

int CQNCommonDialog::runModalOnTop (bool alwaysOnTop)
{
    modal = true;
    resized();                                                  // escapeCloses may have changed
    setAlwaysOnTop (alwaysOnTop);
    prepareToOpen();
    const SafePointer<juce::Component> before (sys::gui::lendKeys());
    enterModalState (true);
    const int result = runModalLoop();
    sys::gui::returnKeys (before);
    return result;
}

void CQNCommonDialog::showNonModal (bool takesKeys)
{
    modal = false;
    prepareToOpen();
    if (takesKeys)
        sys::gui::lendKeys();
    open (takesKeys);
}

void CQNCommonDialog::prepareToOpen()
{
    below = sys::gui::ownerOf (*this);
    sys::gui::keepAboveOwnWindows (*this);
    sys::gui::keepPlaceWhileOpening (*this);
}

void CQNCommonDialog::centreWithSize (int width, int height)
{
    sys::gui::centreOverOwner (*this, width, height);
}

void CQNCommonDialog::mouseDown (const juce::MouseEvent& event)
{
    showsFocus = false;                         // whoever clicks knows where he is
    repaint();
    if (event.mods.isAnyMouseButtonDown())
        dragger.startDraggingComponent (this, event.getEventRelativeTo (this));
}

void CQNCommonDialog::mouseUp (const juce::MouseEvent&)
{
    focusField();                               // a button that had the keys before the click keeps them
}

void CQNCommonDialog::mouseDrag (const juce::MouseEvent& event)
{
    auto* under = event.eventComponent;
    if (content != nullptr && ! content->isParentOf (under) && (under == this || dragAnywhere))
        dragger.dragComponent (this, event.getEventRelativeTo (this), nullptr);
}

void CQNCommonDialog::resized()
{
    DocumentWindow::resized();
    const juce::KeyPress escape (juce::KeyPress::escapeKey);
    auto* button = getCloseButton();
    if (button != nullptr && ! escapeCloses)
        button->clearShortcuts();
    else if (button != nullptr && ! button->isRegisteredForShortcut (escape))
        button->addShortcut (escape);
}

// The framework gives the keys to the window itself, and after a click to a button: Return would press it, though nobody sees that it has
// them. They are for the field or button whose focus order is 1, else for the content if it wants them, else for the dialog.
void CQNCommonDialog::focusField()
{
    auto* focused = getCurrentlyFocusedComponent();
    const bool isUnseen = ! showsFocus && isParentOf (dynamic_cast<juce::Button*> (focused));
    if (content == nullptr || (focused != this && ! isUnseen))
        return;
    auto* field = findFirstField (*content);
    if (field == nullptr)
        field = content->getWantsKeyboardFocus() ? content.getComponent() : this;
    if (field != focused)
        field->grabKeyboardFocus();
}

// The framework learns late, on a busy desktop never, that the window is the active one: it can be closed all the same.
void CQNCommonDialog::activeWindowStatusChanged()
{
    DocumentWindow::activeWindowStatusChanged();
    if (auto* button = getCloseButton())
        button->setEnabled (true);
    focusField();
}

void CQNCommonDialog::globalFocusChanged (juce::Component* now)
{
    if (isCurrentlyModal() && now != nullptr && now->isCurrentlyBlockedByAnotherModalComponent())
        toFront (true);                                         // a click on a web page, which is not ours, gave them to it
    focusField();                                               // a busy desktop gives the dialog its keys long after it has opened
    if (showsFocus)
    {
        repaint();                                              // a click or another key than Tab has moved it
        if (isParentOf (now))
            bringIntoView (*now);
    }

    // Escape closes the dialog from every field. A name that is edited in a list's row is modal itself, and has it first.
    if (auto* field = dynamic_cast<juce::TextEditor*> (now); isParentOf (field) && ! isCurrentlyBlockedByAnotherModalComponent())
        field->setEscapeAndReturnKeysConsumed (false);
}

void CQNCommonDialog::handleCopyData (int code, const juce::String& text)
{
    if (auto* receiver = dynamic_cast<CopyDataReceiver*> (content.getComponent()))
        receiver->handleCopyData (code, text);
}

juce::BorderSize<int> CQNCommonDialog::getBorderThickness()
{
    return noBorder ? juce::BorderSize<int>() : DocumentWindow::getBorderThickness();
}

void CQNCommonDialog::closeButtonPressed()
{
    // Copies: what is called may delete this dialog.
    if (modal)
    {
        if (const auto close = onClose)
            close();
        else
            exitModalState (0);
        return;
    }
    const bool hasKeys = getPeer() != nullptr && getPeer()->isFocused();
    setVisible (false);
    if (hasKeys && below != nullptr)
        sys::gui::giveKeysTo (*below);                          // some managers give them to another dialog that waits on it
    if (const auto hidden = onHide)
        hidden();
}

void CQNCommonDialog::maximiseButtonPressed()
{
    if (const auto maximise = onMaximise)
        maximise();
    else
        sys::gui::setMaximised (*this, ! isFullScreen());
}

// Shows which button the next key presses, but only to those who use the keyboard.
void CQNCommonDialog::paintOverChildren (juce::Graphics& g)
{
    if (showsFocus && getCurrentlyFocusedComponent() != content)
        paintFocusFrame (g, *this);
}

bool CQNCommonDialog::keyPressed (const juce::KeyPress& key)
{
    if (key.isKeyCode (juce::KeyPress::tabKey))
    {
        showsFocus = true;                      // the focus moves after this
        repaint();
        const auto* focused = getCurrentlyFocusedComponent();
        const bool isNowhere = focused == nullptr || focused == this || ! focused->isEnabled();     // a control that was disabled loses them
        if (isNowhere && content != nullptr)
        {
            content->grabKeyboardFocus();       // the framework finds no way from there into it
            return true;
        }
    }
    if (key == juce::KeyPress::returnKey && content != nullptr)         // what has the keys had no use for it
        if (auto* button = findDefaultButton (*content); button != nullptr && button->isShowing())
            button->triggerClick();
    return pressButton (key, *this) || DocumentWindow::keyPressed (key);
}

int showComponentDialog (juce::Component& content, const juce::String& title)
{
    CQNCommonDialog dialog (title, &content);
    dialog.centreWithSize (content.getWidth() + 2, content.getHeight() + 32);
    return dialog.runModal();
}

void endDialog (juce::Component& inside, int result)
{
    if (auto* dialog = inside.findParentComponentOfClass<juce::DocumentWindow>())
        dialog->exitModalState (result);
}
