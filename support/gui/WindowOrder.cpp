#define JUCE_GUI_BASICS_INCLUDE_XHEADERS 1

#include "sys/gui/WindowOrder.h"

#include <X11/Xatom.h>

#include "sys/gui/Display.h"
#include "sys/gui/WindowProperty.h"

namespace sys::gui {

// The framework learns late which window is the active one: before that, whoever waits for an answer counts.
juce::Component* ownerOf (const juce::Component& except)
{
    std::vector<juce::Component*> candidates;
    for (int i = 0; i < juce::Component::getNumCurrentlyModalComponents(); ++i)
        candidates.push_back (juce::Component::getCurrentlyModalComponent (i)->getTopLevelComponent());
    candidates.push_back (juce::TopLevelWindow::getActiveTopLevelWindow());
    for (int i = juce::TopLevelWindow::getNumTopLevelWindows(); --i >= 0;)
        candidates.push_back (juce::TopLevelWindow::getTopLevelWindow (i));

    for (auto* window : candidates)
        if (window != nullptr && window != &except && window->isOnDesktop() && window->isShowing()
            && dynamic_cast<juce::TopLevelWindow*> (window) != nullptr)
            return window;
    return nullptr;
}

// Lets the window alone after a moment, and ends with it.
class PlaceKeeper final : private juce::ComponentListener, private juce::Timer
{
public:
    explicit PlaceKeeper (juce::Component& w) : window (w), place (w.getBounds())
    {
        window.addComponentListener (this);
        startTimer (1500);
    }

private:
    void componentMovedOrResized (juce::Component&, bool wasMoved, bool) override
    {
        constexpr int sizeAsMade = 128;                         // the framework's, until the program has named its own
        const auto now = window.getBounds();
        const bool isAsMade = now.getWidth() == sizeAsMade && now.getHeight() == sizeAsMade;
        const bool isInCorner = now.getPosition() == displayArea (&window).getPosition()    // small, below the desktop's bar
                                && now.getWidth() < place.getWidth() && now.getHeight() < place.getHeight();
        if (isAsMade || (wasMoved && (isInCorner || now.getPosition().isOrigin()) && ! place.getPosition().isOrigin()))
            window.setBounds (place);                           // the size may have been read as nothing, too
        else
            place = now;
    }

    void componentBeingDeleted (juce::Component&) override   { end(); }
    void timerCallback() override                            { end(); }

    void end()
    {
        window.removeComponentListener (this);
        delete this;
    }

    juce::Component& window;
    juce::Rectangle<int> place;
};

void keepPlaceWhileOpening (juce::Component& window)
{
    new PlaceKeeper (window);
}

void leaveKeysAlone (juce::Component& window)
{
    if (window.getPeer() != nullptr)
        writeProperty ((::Window) window.getWindowHandle(), "_NET_WM_USER_TIME", XA_CARDINAL, { 0 });
}

void keepAboveOwnWindows (juce::Component& window)
{
    if (anyWindowOnTop())                                       // it would open below that one
        window.setAlwaysOnTop (true);
    const auto* below = ownerOf (window);
    if (below != nullptr && window.getPeer() != nullptr)
        writeProperty ((::Window) window.getWindowHandle(), "WM_TRANSIENT_FOR", XA_WINDOW, { long (below->getWindowHandle()) });
}

void raise (juce::Component& window)
{
    if (window.getPeer() != nullptr)
        XRaiseWindow (juce::XWindowSystem::getInstance()->getDisplay(), (::Window) window.getWindowHandle());
}

void leaveKeysToWindowAround (juce::Component& inside)
{
    auto* display = juce::XWindowSystem::getInstance()->getDisplay();
    const auto window = (::Window) inside.getWindowHandle();
    XWindowAttributes now;
    if (inside.getPeer() == nullptr || XGetWindowAttributes (display, window, &now) == 0)
        return;
    XSelectInput (display, window, now.your_event_mask & ~(KeyPressMask | KeyReleaseMask));
    constexpr long longAgo = 1;             // the framework asks for the keys at each click, as of this time: the display refuses
    writeProperty (window, "_NET_WM_USER_TIME", XA_CARDINAL, { longAgo });
}

void minimiseWithOwner (juce::Component& inside)
{
    auto* peer = inside.getPeer();
    if (peer == nullptr)
        return;
    const auto owner = readProperty ((::Window) peer->getNativeHandle(), "WM_TRANSIENT_FOR", XA_WINDOW);
    for (int i = juce::ComponentPeer::getNumPeers(); ! owner.empty() && --i >= 0;)
        if (auto* other = juce::ComponentPeer::getPeer (i); long (other->getNativeHandle()) == owner[0])
            peer = other;
    peer->setMinimised (true);
}

void centreOverOwner (juce::Component& window, int width, int height)
{
    const auto* owner = ownerOf (window);
    const auto area = displayArea (owner);
    window.setBounds ((owner != nullptr ? owner->getScreenBounds() : area).withSizeKeepingCentre (width, height).constrainedWithin (area));
}

}
