#define JUCE_GUI_BASICS_INCLUDE_XHEADERS 1

#include "sys/gui/WindowOrder.h"

#include <X11/Xatom.h>

namespace sys::gui {

// The framework learns late which window is the active one: before that, whoever waits for an answer counts.
static juce::Component* windowInUse (const juce::Component& except)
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
        const auto now = window.getBounds();
        if (wasMoved && now.getPosition().isOrigin() && ! place.getPosition().isOrigin())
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

static void setProperty (const juce::Component& window, Atom name, Atom type, unsigned long value)
{
    auto* display = juce::XWindowSystem::getInstance()->getDisplay();
    const juce::XWindowSystemUtilities::ScopedXLock lock;
    juce::X11Symbols::getInstance()->xChangeProperty (display, (::Window) window.getWindowHandle(), name, type, 32, PropModeReplace,
                                                      reinterpret_cast<const unsigned char*> (&value), 1);
}

void leaveKeysAlone (juce::Component& window)
{
    auto* display = juce::XWindowSystem::getInstance()->getDisplay();
    if (window.getPeer() != nullptr && display != nullptr)
        setProperty (window, XInternAtom (display, "_NET_WM_USER_TIME", False), XA_CARDINAL, 0);
}

void keepAboveOwnWindows (juce::Component& window)
{
    const auto* below = windowInUse (window);
    auto* display = juce::XWindowSystem::getInstance()->getDisplay();
    if (below == nullptr || window.getPeer() == nullptr || display == nullptr)
        return;
    setProperty (window, XA_WM_TRANSIENT_FOR, XA_WINDOW, (::Window) below->getWindowHandle());
}

}
