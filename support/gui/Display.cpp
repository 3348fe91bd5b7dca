#define JUCE_GUI_BASICS_INCLUDE_XHEADERS 1

#include "sys/gui/Display.h"

#include <X11/Xatom.h>

#include "sys/gui/DisplayEvents.h"
#include "sys/gui/WindowManager.h"
#include "sys/gui/WindowProperty.h"

namespace sys::gui {

using Area = juce::Rectangle<int>;
static constexpr double usualDpi = 96;

static std::vector<Area> areasOf (const std::vector<long>& numbers)
{
    std::vector<Area> areas;
    for (std::size_t i = 0; i + 4 <= numbers.size(); i += 4)
        areas.push_back ({ int (numbers[i]), int (numbers[i + 1]), int (numbers[i + 2]), int (numbers[i + 3]) });
    return areas;
}

// In the screen's own pixels. All managers name the free part of the whole desktop, some that of each screen, too: after a change for a
// while those of the screens before, which reach beyond the new ones.
static Area freePartOf (Area screen)
{
    for (const auto& area : areasOf (readProperty (0, "_GTK_WORKAREAS_D0", XA_CARDINAL)))
        if (! area.isEmpty() && screen.contains (area))
            return area;
    for (const auto& area : areasOf (readProperty (0, "_NET_WORKAREA", XA_CARDINAL)))
        if (const auto shared = area.getIntersection (screen); ! shared.isEmpty())
            return shared;
    return screen;
}

static std::vector<Area> findScreens()
{
    std::vector<Area> screens;
    auto* display = juce::XWindowSystem::getInstance()->getDisplay();
    const juce::XWindowSystemUtilities::ScopedXLock lock;
    int count = 0;
    if (auto* found = juce::X11Symbols::getInstance()->xineramaQueryScreens (display, &count))
    {
        for (int i = 0; i < count; ++i)
            screens.push_back ({ found[i].x_org, found[i].y_org, found[i].width, found[i].height });
        XFree (found);
    }
    return screens;
}

// The framework takes a whole monitor for usable, and knows nothing of one that shows two screens side by side.
static void correctScreens()
{
    auto& known = const_cast<juce::Displays&> (juce::Desktop::getInstance().getDisplays());
    const auto logical = [&] (Area area) { return (known.physicalToLogical (area).toDouble() / juce::Desktop::getInstance().getGlobalScaleFactor()).toNearestInt(); };
    juce::Array<juce::Displays::Display> screens;
    for (const auto& screen : findScreens())
        if (const auto* monitor = known.getDisplayForRect (screen, true))
        {
            auto one = *monitor;
            one.isMain = monitor->isMain && std::none_of (screens.begin(), screens.end(), [] (auto& s) { return s.isMain; });
            one.totalArea = logical (screen);
            one.userArea = logical (freePartOf (screen));
            one.topLeftPhysical = screen.getPosition();
            screens.insert (one.isMain ? 0 : -1, one);
        }
    if (! screens.isEmpty())
        known.displays.swapWith (screens);
}

static constexpr int smallestWidth = 1280, smallestHeight = 768;       // of the main window

double scaleFor (double dpi, juce::Rectangle<int> screen)
{
    auto scale = std::floor (2 * dpi / usualDpi) / 2;
    while (scale > 1 && (screen.getWidth() < smallestWidth * scale || screen.getHeight() < smallestHeight * scale))
        scale -= 0.5;
    return juce::jmax (1.0, scale);
}

// Without a settings service the desktop names its scale only here; 0: it does not.
static double resourceDpi()
{
    auto* window = juce::XWindowSystem::getInstance();
    const char* text = window->getXSettings() == nullptr ? XGetDefault (window->getDisplay(), "Xft", "dpi") : nullptr;
    const auto dpi = text != nullptr ? juce::String (text).getDoubleValue() : 0.0;
    return dpi <= 4 * usualDpi ? dpi : 0.0;
}

double textScale()
{
    const auto dpi = resourceDpi();
    return dpi > 0 ? juce::Desktop::getInstance().getGlobalScaleFactor() * usualDpi / dpi : 1.0;
}

void followScreens()
{
    auto* display = juce::XWindowSystem::getInstance()->getDisplay();
    if (display == nullptr)
        return;

    correctScreens();
    if (const auto dpi = resourceDpi(); dpi > 0)
        juce::Desktop::getInstance().setGlobalScaleFactor (float (scaleFor (dpi, displayArea())));
    const auto root = DefaultRootWindow (display);
    const auto usable = XInternAtom (display, "_NET_WORKAREA", False);
    XWindowAttributes watched;
    XGetWindowAttributes (display, root, &watched);
    XSelectInput (display, root, watched.your_event_mask | PropertyChangeMask | StructureNotifyMask);
    watchEvents ([=] (const XEvent& event)
    {
        const bool isResized = event.type == ConfigureNotify && event.xconfigure.window == root;
        if (isResized || (event.type == PropertyNotify && event.xproperty.window == root && event.xproperty.atom == usable))
            juce::MessageManager::callAsync ([isResized]
            {
                if (isResized)
                    const_cast<juce::Displays&> (juce::Desktop::getInstance().getDisplays()).refresh();
                correctScreens();
                fitScreens (isResized);
            });
    });
    correctScreens();
}

//==============================================================================
bool anyWindowOnTop()
{
    const auto& desktop = juce::Desktop::getInstance();
    for (int i = 0; i < desktop.getNumComponents(); ++i)
        if (const auto* window = desktop.getComponent (i); window->isAlwaysOnTop() && window->isShowing())
            return true;
    return false;
}

juce::Rectangle<int> displayArea (const juce::Component* at)
{
    const auto& displays = juce::Desktop::getInstance().getDisplays();
    const auto* display = at != nullptr ? displays.getDisplayForRect (at->getScreenBounds()) : nullptr;
    if (display == nullptr)
        display = displays.getPrimaryDisplay();
    return display != nullptr ? display->userArea : juce::Rectangle<int> (smallestWidth, smallestHeight);
}

}
