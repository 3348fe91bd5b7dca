/*
 * Helps with keyboard use by framing the focused component, pressing buttons with space, ordering
 * the Tab key and scrolling a component into view. The functions keep no state and ask the
 * framework for the current focus on each call.
 */
#include "widgets/buttons/KeyFocus.h"

void paintFocusFrame (juce::Graphics& g, juce::Component& parent)
{
    const auto* focused = juce::Component::getCurrentlyFocusedComponent();
    const auto* field = dynamic_cast<const juce::TextEditor*> (focused);
    // With no focus, isParentOf() is false for null, so nothing is dereferenced below. An editable
    // text field shows a caret instead.
    if (! parent.isParentOf (focused) || (field != nullptr && ! field->isReadOnly()))
        return;
    g.setColour (juce::Colour (0xffff9a2e));
    g.drawRect (parent.getLocalArea (focused, focused->getLocalBounds()).expanded (2));
}

bool pressButton (const juce::KeyPress& key, const juce::Component& parent)
{
    auto* button = dynamic_cast<juce::Button*> (juce::Component::getCurrentlyFocusedComponent());
    // A focused component that is no button gives null and leaves the key to others. A disabled
    // button still uses up the key.
    if (key != juce::KeyPress::spaceKey || ! parent.isParentOf (button))
        return false;
    if (button->isEnabled())
        button->triggerClick();
    return true;
}

void setTabOrder (std::initializer_list<juce::Component*> parts)
{
    int place = 0;
    // Counts from 1, because 0 means no explicit order to the framework.
    for (auto* part : parts)
        part->setExplicitFocusOrder (++place);
}

void bringIntoView (juce::Component& part)
{
    auto* viewport = part.findParentComponentOfClass<juce::Viewport>();
    if (viewport == nullptr || viewport->getViewedComponent() == nullptr)
        return;
    const auto place = viewport->getViewedComponent()->getLocalArea (&part, part.getLocalBounds());
    const auto view = viewport->getViewArea();
    // With a view from 100 to 300, a part from 350 to 380 scrolls it to 180, and one starting at
    // 40 scrolls it to 40. A part already in view moves nothing. If it is taller than the view,
    // its top wins.
    viewport->setViewPosition (view.getX(), juce::jmin (place.getY(), juce::jmax (view.getY(), place.getBottom() - view.getHeight())));
}
