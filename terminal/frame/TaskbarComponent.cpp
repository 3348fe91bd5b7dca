#include "frame/TaskbarComponent.h"

#include "widgets/looks/CImageMgr.h"

TaskbarComponent::TaskbarComponent (Listener* owner) : listener (owner)
{
    std::vector<juce::Image> images;
    CImageMgr::getInstance()->getImages (92, images);

    if (images.empty())
        return;

    setIconImage (images.front(), images.front());
    setIconTooltip (juce::JUCEApplication::getInstance() != nullptr ? juce::JUCEApplication::getInstance()->getApplicationName() : juce::String());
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
