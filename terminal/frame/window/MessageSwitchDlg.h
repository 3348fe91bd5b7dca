#pragma once

// The dialog "消息设置": one switch for each kind of message that may pop up. Message thread.

#include <memory>

#include "data/message/MsgOptionMgr.h"
#include "widgets/buttons/CHvButton.h"
#include "widgets/buttons/COnOffBtn.h"

class MessageList final : public juce::Component
{
public:
    std::function<void (bool differs)> onChanged;               // from what was loaded

    void load();
    bool collectChanges();                                      // true: the switches say something else than was loaded
    const MsgOptionMgr::Options& getOptions() const             { return currentOptions; }
    COnOffTextBtn* getSwitch (int index) const                  { return switches[index]; }
    int getNeededHeight() const;

    void paint (juce::Graphics& g) override                     { g.fillAll (juce::Colours::white); }
    void resized() override;

private:
    MsgOptionMgr::Options options, currentOptions;
    juce::OwnedArray<COnOffTextBtn> switches;
};

class MessageSwitchDlg final : public juce::Component, private juce::Button::Listener
{
public:
    MessageSwitchDlg();
    ~MessageSwitchDlg() override;

    void paint (juce::Graphics&) override;
    void resized() override;

    MessageList list;
    CHvButton okButton { juce::String (L"确定") }, cancelButton { juce::String (L"取消") };

private:
    void buttonClicked (juce::Button*) override;
    void showResult (bool accepted);

    juce::Label hintLabel;
    juce::Viewport viewport;
};

void showMessageSwitchDialog();
