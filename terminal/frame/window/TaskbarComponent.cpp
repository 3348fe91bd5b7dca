#include "frame/window/TaskbarComponent.h"

#include "frame/window/WindowManager.h"
#include "widgets/looks/CImageMgr.h"

TaskbarComponent::TaskbarComponent (Listener* owner) : listener (owner)
{
    std::vector<juce::Image> images;
    CImageMgr::getInstance()->getImages (92, images);

    if (images.empty())
        return;

    image = images.front();
    addToDesktop (juce::ComponentPeer::windowIsTemporary);      // else the window manager takes it away from the tray
    setIconImage (image, image);
    findTray (60);
    setIconTooltip (juce::JUCEApplication::getInstance() != nullptr ? juce::JUCEApplication::getInstance()->getApplicationName() : juce::String());
}

// The tray may start after the program, and some show the icon one pixel wide until it is announced again.
void TaskbarComponent::findTray (int times)
{
    juce::Timer::callAfterDelay (500, [icon = juce::Component::SafePointer<TaskbarComponent> (this), times]
    {
        if (icon == nullptr || times == 0)
            return;

        if (! isInTray ((unsigned long) icon->getWindowHandle()))
            icon->setIconImage (icon->image, icon->image);

        icon->findTray (times - 1);
    });
}

void TaskbarComponent::mouseDown (const juce::MouseEvent& event)
{
    if (event.mods.isRightButtonDown())
        startTimer (50);                    // the click that opened the menu would close it
}

void TaskbarComponent::mouseDoubleClick (const juce::MouseEvent& event)
{
    if (auto* window = dynamic_cast<juce::DocumentWindow*> (listener); window != nullptr && event.mods.isLeftButtonDown())
        window->toFront (true);
}

void TaskbarComponent::timerCallback()
{
    stopTimer();
    juce::PopupMenu menu;
    menu.addItem (exitItem, L"退出");

    menu.showMenuAsync ({}, [icon = juce::Component::SafePointer<TaskbarComponent> (this)] (int item)
    {
        if (item == exitItem && icon != nullptr && icon->listener != nullptr)
            icon->listener->trayMenuItemChosen (item);
    });
}
