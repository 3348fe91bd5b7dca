#pragma once

// Names of sectors under their index letters, four to a line. Scrolls inside the sector chooser.

#include <map>

#include "frame/page/BaseComponent.h"
#include "widgets/buttons/CHvButton.h"

struct stBlockItem
{
    juce::String name, code, letter;             // code: the sector's id
};

using BlockClick = std::function<void (const juce::String& name, const juce::String& code)>;

class BlockRowComponent final : public juce::Component           // one letter
{
public:
    BlockRowComponent (const juce::String& letter, const std::vector<stBlockItem>&);

    BlockClick onClick;
    int layoutHeight();
    void select (const juce::String& name);
    void clearHighlights();
    juce::String getTitle() const                { return title.getText(); }
    void resized() override;

private:
    juce::Label title;
    std::vector<std::shared_ptr<CHvButton>> buttons;
    int height = 0;
};

class BlockListComponent final : public BaseComponent
{
public:
    BlockListComponent (const juce::String& name, const juce::String& second, PageState state = {});

    BlockClick onClick;
    void setData (const std::map<juce::String, std::vector<stBlockItem>>&);
    int selectItem (const juce::String& letter, const juce::String& name);       // where its row begins; 0: nowhere
    void selectItems (const std::vector<juce::String>& names);
    int rowPosition (const juce::String& letter) const;

    void paint (juce::Graphics& g) override      { g.fillAll (juce::Colours::white); }
    void resized() override;

private:
    std::vector<std::shared_ptr<BlockRowComponent>> rows;
};

std::shared_ptr<CHvButton> makeSectorButton (const juce::String& text, float fontHeight);        // text that turns blue
