#include "pages/login/CLoginWindow.h"

#include "analytics/Analytics.h"
#include "data/Answer.h"
#include "data/account/CUserMgr.h"
#include "settings/Constants.h"
#include "sys/Files.h"

loginComponent::loginComponent (const juce::String& source, bool visitorShown)
{
    sys::analytics::track ("Login_LoginPageView", { { "source_page", source.toStdString() } });
    addAndMakeVisible (left);
    addAndMakeVisible (right);
    left.setInterceptsMouseClicks (false, false);               // the window, which has no title bar, is moved by it
    right.setInterceptsMouseClicks (false, true);
    right.setVisitorButtonShown (visitorShown);
    right.onVisitorChosen = [this] { loginData->startVisitorLogin(); };
    right.onLoginDone = [this] (bool ok) { onLoginDone (ok); };
    right.onClose = [this] { if (const auto tell = onClose) tell(); };
    setSize (700, 400);                                         // the window is never made small: a late word of that could bring it back
}

void loginComponent::onLoginDone (bool ok)
{
    CUserMgr::getInstance()->saveCurrentUser();
    if (const auto tell = onFinished)
        tell (ok);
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

CLoginWindow::CLoginWindow (std::unique_ptr<loginComponent> shown, bool visitorShown)
    : CQNCommonDialog (juce::String::fromUTF8 (sys::brokerChannel().name.c_str()) + PRODUCT_FAMILY_NAME, shown.get(), closeButton, true, false,
                       juce::Colours::white),
      content (std::move (shown))
{
    content->onClose = [this] { closeButtonPressed(); };
    escapeCloses = ! visitorShown;                              // nobody slips into the program without an account: he chooses it
    setTitleBarHeight (0);
    setDragAnywhere (true);
    centreWithSize (700, 400);
}

// The desktop gives the keys to the window, some time after it has appeared: they are for the user's account. Not at once: a
// field that is being typed into counts as a modal window of its own. This one may be about to become modal, and a button that is
// pressed would not hear that it is let go.
static void leadToAccount (juce::Component::SafePointer<CLoginWindow> window)
{
    juce::Timer::callAfterDelay (20, [window]
    {
        if (window == nullptr || ! window->hasKeyboardFocus (false))
            return;
        if (juce::Component::isMouseButtonDownAnywhere())
            return leadToAccount (window);
        window->content->focusFirstField();
    });
}

void CLoginWindow::focusGained (FocusChangeType cause)
{
    if (cause != focusChangedByMouseClick)
        leadToAccount (this);
}

int runLoginWindowModal (const juce::String& source, bool visitorShown)
{
    CLoginWindow window (std::make_unique<loginComponent> (source, visitorShown), visitorShown);
    window.content->onFinished = [&] (bool ok) { window.exitModalState (ok ? 1 : 0); };
    return window.runModal();
}

std::shared_ptr<juce::Component> showLoginWindow (const juce::String& source, LoginWindowEvents events)
{
    const auto window = std::make_shared<CLoginWindow> (std::make_unique<loginComponent> (source, false), false);
    window->onHide = events.closed;
    window->content->onFinished = [tell = events.finished, owned = std::weak_ptr (window)] (bool ok)
    {
        callOwner (owned, [=] { tell (ok); });                  // the owner lets it go: not before the sign-in's own callbacks have returned
    };
    window->showNonModal();
    return window;
}
