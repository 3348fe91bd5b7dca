#include "pages/login/CLoginWindow.h"

#include "analytics/Analytics.h"
#include "data/account/CUserMgr.h"
#include "settings/Constants.h"
#include "sys/Files.h"
#include "sys/gui/WindowOrder.h"

loginComponent::loginComponent (const juce::String& source, bool visitorShown)
{
    sys::analytics::track ("Login_LoginPageView", { { "source_page", source.toStdString() } });
    addAndMakeVisible (left);
    addAndMakeVisible (right);
    left.addMouseListener (this, true);
    right.addMouseListener (this, false);                       // its free area
    right.setVisitorButtonShown (visitorShown);
    right.onVisitorChosen = [this] { loginData->startVisitorLogin(); };
    right.onLoginDone = [this] (bool ok) { onLoginDone (ok); };
    right.onClose = [this] { if (const auto tell = onClose) tell(); };
}

void loginComponent::onLoginDone (bool ok)
{
    CUserMgr::getInstance()->saveCurrentUser();
    if (const auto tell = onFinished)
        tell (ok);
}

// The window has no title bar to move it by.
void loginComponent::mouseDown (const juce::MouseEvent& event)
{
    dragger.startDraggingComponent (getTopLevelComponent(), event.getEventRelativeTo (getTopLevelComponent()));
}

void loginComponent::mouseDrag (const juce::MouseEvent& event)
{
    dragger.dragComponent (getTopLevelComponent(), event.getEventRelativeTo (getTopLevelComponent()), nullptr);
}

void loginComponent::resized()
{
    auto area = getLocalBounds();
    left.setBounds (area.removeFromLeft (380));
    right.setBounds (area);
}

// Without a title bar nothing else parts it from a white page behind it.
void loginComponent::paintOverChildren (juce::Graphics& g)
{
    g.setColour (juce::Colour (0xffb4bac6));
    g.drawRect (getLocalBounds());
}

//==============================================================================

CLoginWindow::CLoginWindow (const juce::String& source, bool visitorShown, LoginWindowEvents e)
    : DocumentWindow (juce::String::fromUTF8 (sys::brokerChannel().name.c_str()) + PRODUCT_FAMILY_NAME, juce::Colours::white, closeButton, true),
      events (std::move (e)), escapeCloses (! visitorShown), content (source, visitorShown)
{
    content.onFinished = [this] (bool ok) { finish (ok); };
    content.onClose = [this] { leave (events.closed); };
    setTitleBarHeight (0);
    setContentNonOwned (&content, false);
    sys::gui::centreOverOwner (*this, 700, 400);
}

// The desktop gives the keys to the window, some time after it has appeared: they are for the user's account. Not at once: a
// field that is being typed into counts as a modal window of its own, and this one may be about to become modal.
void CLoginWindow::focusGained (FocusChangeType cause)
{
    if (cause != focusChangedByMouseClick)
        juce::MessageManager::callAsync ([alive = SafePointer<CLoginWindow> (this)]
        {
            if (alive != nullptr && alive->hasKeyboardFocus (false))
                alive->content.focusFirstField();
        });
}

bool CLoginWindow::keyPressed (const juce::KeyPress& key)
{
    if (! escapeCloses || key != juce::KeyPress (juce::KeyPress::escapeKey))
        return DocumentWindow::keyPressed (key);
    leave (events.closed);
    return true;
}

// The owner deletes the window when it hears of this: not before the sign-in's own callbacks have returned.
void CLoginWindow::finish (bool ok)
{
    if (isCurrentlyModal (false))
        return exitModalState (ok ? 1 : 0);
    juce::MessageManager::callAsync ([alive = SafePointer<CLoginWindow> (this), ok]
    {
        if (alive == nullptr)
            return;
        alive->setVisible (false);
        if (const auto tell = alive->events.finished)
            tell (ok);
    });
}

void CLoginWindow::leave (const std::function<void()>& tell)
{
    if (isCurrentlyModal (false))
        return exitModalState (0);
    setVisible (false);
    if (const auto owner = tell)                                // it may delete the window
        owner();
}

int runLoginWindowModal (const juce::String& source, bool visitorShown)
{
    CLoginWindow window (source, visitorShown, {});
    sys::gui::keepAboveOwnWindows (window);
    sys::gui::keepPlaceWhileOpening (window);
    window.setVisible (true);
    window.enterModalState (true);
    return window.runModalLoop();
}

std::shared_ptr<juce::Component> showLoginWindow (const juce::String& source, LoginWindowEvents events)
{
    auto window = std::make_shared<CLoginWindow> (source, false, std::move (events));
    sys::gui::keepAboveOwnWindows (*window);
    sys::gui::keepPlaceWhileOpening (*window);
    window->setVisible (true);
    window->toFront (true);
    return window;
}
