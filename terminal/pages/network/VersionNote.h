#pragma once

// What the user reads about updates: the offer with its release note, and that there is nothing newer. Message thread.

#include <juce_gui_basics/juce_gui_basics.h>

#include "widgets/buttons/CHvButton.h"

juce::String formatVersionNote (const juce::String& note);          // comes as one line with "$" for its breaks

class CTipInfoComponent final : public juce::Component
{
public:
    CTipInfoComponent();
    void setVersionNoteText (const juce::String& note);
    void resized() override;

    juce::TextEditor text;

private:
    juce::Label heading;
};

class TipNewVersionComponent final : public juce::Component
{
public:
    enum Choice { closed, upgradeNow, upgradeLater };

    TipNewVersionComponent (const juce::String& note, bool isRequired);
    std::function<void (Choice)> onChoice;
    void paint (juce::Graphics&) override;
    void resized() override;

private:
    CTipInfoComponent info;
    CHvButton now { juce::String (L"立即升级") }, later { juce::String (L"下次更新") };
};

class CTipSuccessComponent final : public juce::Component
{
public:
    CTipSuccessComponent();
    void paint (juce::Graphics&) override;
    void resized() override;

private:
    CHvButton okButton { juce::String (L"确定") };
};

TipNewVersionComponent::Choice showOffer (const juce::String& note, bool isRequired);       // both wait for their user
void showUpToDate();

// Leaves the keys where they are, and goes with its holder.
std::shared_ptr<juce::Component> showOfferBeside (const juce::String& note, std::function<void (TipNewVersionComponent::Choice)> answer);
