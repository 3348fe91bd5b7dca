#pragma once

// The groups in the settings of the user's stocks: new ones, other names, another order. Message thread.

#include "pages/mystock/BlockListCom.h"
#include "pages/mystock/OptBtnComponent.h"

class LeftBlockSetComponent final : public juce::Component
{
public:
    LeftBlockSetComponent();
    ~LeftBlockSetComponent() override;

    std::function<void (const juce::String& group)> onGroupChosen;
    void startNewGroup();

    void paint (juce::Graphics& g) override      { g.fillAll (juce::Colours::white); }
    void resized() override;

private:
    void selectionChanged();
    void updateButtons();
    void move (eOptType);
    void rename (const juce::String& group);
    void remove (const juce::String& group);

    juce::Label title;
    CHvButton newButton { juce::String (L"+ 新建板块") };
    BlockListCom list;
    OptBtnComponent buttons { { { L"最上", toTop }, { L"上移", groupUp }, { L"下移", groupDown }, { L"最下", toBottom } } };
    int listener = 0;

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (LeftBlockSetComponent)
};

void setUpSettingsTitle (juce::Label&, const juce::String& text);
