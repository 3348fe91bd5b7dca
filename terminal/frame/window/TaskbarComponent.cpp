#include "frame/window/TaskbarComponent.h"

#include "sys/gui/HeldKeys.h"
#include "sys/gui/Tray.h"
#include "widgets/looks/CImageMgr.h"

TaskbarComponent::TaskbarComponent (Listener* owner) : listener (owner)
{
    std::vector<juce::Image> images;
    CImageMgr::getInstance()->getImages (pictures::logo16, images);

    if (images.empty())
        return;

    image = images.front();
    addToDesktop (juce::ComponentPeer::windowIsTemporary);      // else the window manager takes it away from the tray
    sys::gui::watchTray ((unsigned long) getWindowHandle(), [icon = SafePointer<TaskbarComponent> (this)] (sys::gui::TrayNews news)
    {
        if (icon != nullptr && news == sys::gui::TrayNews::started)
            icon->setIconImage (icon->image, icon->image);
        else if (icon != nullptr)
            icon->setInTray (news == sys::gui::TrayNews::hasIcon);
    });
    setIconImage (image, image);
    setIconTooltip (juce::JUCEApplication::getInstance() != nullptr ? juce::JUCEApplication::getInstance()->getApplicationName() : juce::String());
}

void TaskbarComponent::setVisible (bool shown)
{
    SystemTrayIconComponent::setVisible (shown && isInTray);
}

// Some trays show the icon one pixel wide until it is announced again.
void TaskbarComponent::setInTray (bool isNow)
{
    isInTray = isNow;
    setVisible (isNow);

    if (isNow)
        juce::Timer::callAfterDelay (1000, [icon = SafePointer<TaskbarComponent> (this)]
        {
            if (icon != nullptr && icon->isInTray && icon->getWidth() <= 1)
                icon->setIconImage (icon->image, icon->image);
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
        sys::gui::raiseWithDialogs (*window);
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
