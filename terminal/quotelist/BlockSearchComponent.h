#pragma once

// Chooser of a sector: all of them by the first letter of their name. Shown in a call-out box or a dialog.

#include "frame/page/BaseScrollPage.h"
#include "mdlink/records.h"
#include "quotelist/BlockListComponent.h"

class LetterIndexComponent final : public juce::Component
{
public:
    LetterIndexComponent();

    std::function<void (const juce::String& letter)> onLetter;
    void resized() override;

private:
    std::vector<std::shared_ptr<CHvButton>> buttons;
};

class BlockSearchComponent final : public juce::Component
{
public:
    BlockSearchComponent (const std::vector<v1::stBlock>& sectors, const juce::String& preselected);
    ~BlockSearchComponent() override             { if (onClosed) onClosed(); }

    BlockClick onPicked;
    std::function<void()> onClosed;              // with or without a choice
    void select (const juce::String& name);
    void selectNames (const std::vector<juce::String>& names, bool scroll = false);

    void paint (juce::Graphics& g) override      { g.fillAll (juce::Colours::white); }
    void resized() override;

private:
    bool findGroup (const juce::String& name, juce::String& letter) const;

    std::map<juce::String, std::vector<stBlockItem>> groups;
    BaseScrollPage<BlockListComponent> page { "BlockSearchComponent", {} };
    LetterIndexComponent letterIndex;
};
