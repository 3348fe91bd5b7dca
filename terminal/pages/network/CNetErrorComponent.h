#pragma once

// Repairs the network settings: a picture turns meanwhile, then the user reads how it went. After a repair the program ends, for
// it has to start anew. Message thread.

#include <functional>
#include <memory>

#include <juce_gui_basics/juce_gui_basics.h>

#include "widgets/dialogs/CQNCommonDialog.h"
#include "widgets/dialogs/Loading_Component.h"
#include "widgets/dialogs/MessageComponents.h"

class CNetErrorComponent final : public juce::Component
{
public:
    CNetErrorComponent();

    void startRepair();
    void onRepairFinished (bool success);
    void showCancelPrompt (std::function<void()> declined);     // "暂不修复" writes the old servers back

    void paint (juce::Graphics&) override;
    void resized() override;

    std::function<void()> endProgram;                           // in the normal way

    // The question whether to go on, with its two buttons.
    class InfoComponent final : public MsgComponent
    {
    public:
        explicit InfoComponent (std::function<void (int choice)>);
        void buttonClicked (juce::Button*) override;

    private:
        const std::function<void (int)> choose;
    };

private:
    void hidePrompt();

    Loading_Component loading { 1 };
    bool repairing = false;
    std::unique_ptr<InfoComponent> promptContent;
    std::unique_ptr<CQNCommonDialog> prompt;

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (CNetErrorComponent)
};
