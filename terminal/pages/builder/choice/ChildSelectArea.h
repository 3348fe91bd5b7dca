#pragma once

// What is chosen in a dialog, once more as chips. A press takes a chip back. Message thread.

#include <functional>
#include <memory>
#include <vector>

#include "data/strategy/StrategyFactors.h"
#include "pages/builder/BuilderStyle.h"

class SingleSelectItem final : public juce::Component           // one chip
{
public:
    explicit SingleSelectItem (const st_xgFactor&);

    std::function<void()> onRemove;

    int getPreferredWidth() const                               { return textWidth (font, text) + 35; }
    void mouseDown (const juce::MouseEvent&) override;
    void paint (juce::Graphics&) override;

private:
    const juce::Font font { makeYaHeiFont (16.0f) };
    const juce::String text;
};

class ChildSelectArea final : public juce::Component
{
public:
    ChildSelectArea();

    std::function<void (st_xgFactor)> onItemRemoved;            // its owner answers with the new list

    void setItems (const std::vector<st_xgFactor>&);
    int layoutForWidth (int);
    void paint (juce::Graphics& g) override                     { g.fillAll (builder::dialog); }

private:
    juce::Label header;
    std::vector<std::unique_ptr<SingleSelectItem>> items;
};

class ChildSelectView final : public juce::Component            // scrolled
{
public:
    ChildSelectView();

    ChildSelectArea area;
    void resized() override;

private:
    juce::Viewport viewport;
};
