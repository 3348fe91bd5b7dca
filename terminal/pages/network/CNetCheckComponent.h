#pragma once

// Shows a network diagnosis while it is written, for its user to copy and send. Message thread.

#include <memory>

#include <juce_gui_basics/juce_gui_basics.h>

#include "pages/network/NetDiagnosis.h"
#include "widgets/buttons/CHvButton.h"

class CNetCheckComponent final : public juce::Component
{
public:
    explicit CNetCheckComponent (NetDiagnosis::Options = NetDiagnosis::Options::fromSettings());
    ~CNetCheckComponent() override;

    void startDiagnosis();
    void paint (juce::Graphics&) override;
    void resized() override;

    juce::TextEditor text;
    CHvButton copyButton { juce::String (L"复制诊断结果") };

private:
    void addLine (const juce::String&, bool finished);

    std::shared_ptr<void> alive = std::make_shared<int>();
    NetDiagnosis diagnosis;

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (CNetCheckComponent)
};
