#pragma once

// The notice that a change report is there for the user: a letter with one button. Content of the dialog "系统通知".

#include "widgets/buttons/CHvButtonVariants.h"
#include "widgets/dialogs/CQNCommonDialog.h"

class ChangNotifyComponent : public juce::Component
{
public:
    ChangNotifyComponent();

    void setTexts (const juce::String& content, const juce::String& company, const juce::String& date);

    std::function<void()> onReportClicked;

    void paint (juce::Graphics&) override;
    void resized() override;

private:
    void buildLabels();
    void addLabel (juce::Label&, const juce::String& text, const juce::Font&, juce::Justification);

    juce::Label titleLabel, greetingLabel, companyLabel, dateLabel;
    juce::AttributedString content;
    juce::Rectangle<int> contentArea;
    CHvButtonEx reportButton;
};

void showChangeNotice (std::shared_ptr<ChangNotifyComponent>& panel, std::shared_ptr<CQNCommonDialog>& dialog,
                       const juce::String& content, const juce::String& company, const juce::String& date);
