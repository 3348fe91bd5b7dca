#include "sys/gui/Display.h"

namespace sys::gui {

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
    return display != nullptr ? display->userArea : juce::Rectangle<int> (0, 0, 1280, 768);
}

}
