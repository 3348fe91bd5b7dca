#include "pages/mystock/CustomizeBlockComponent.h"

#include "widgets/dialogs/CQNCommonDialog.h"

CustomizeBlockComponent::CustomizeBlockComponent()
{
    left.onGroupChosen = [this] (const juce::String& group) { right.setGroup (group); };
    addAndMakeVisible (left);
    addAndMakeVisible (right);
    setSize (900, 570);
}

void CustomizeBlockComponent::resized()
{
    auto area = getLocalBounds();
    left.setBounds (area.removeFromLeft (280));
    right.setBounds (area);
}

void showCustomizeBlockDialog (bool startNewGroup)
{
    CustomizeBlockComponent content;
    if (startNewGroup)
        juce::MessageManager::callAsync ([panel = juce::Component::SafePointer<CustomizeBlockComponent> (&content)]
        {
            if (panel != nullptr)
                panel->startNewGroup();
        });
    showComponentDialog (content, L"自定义板块设置");
}
