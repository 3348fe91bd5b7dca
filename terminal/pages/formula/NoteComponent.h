#pragma once

// The usage note of the chosen formula, which slides in beside the tree of the formula manager. Message thread.

#include "widgets/inputs/CCustomTextEditor.h"

class CAnimactionComponent : public juce::Component
{
public:
    void open (juce::Rectangle<int> target);                     // nothing while it is open
    void close();
    void setClosedBounds (juce::Rectangle<int>);

private:
    void slideTo (juce::Rectangle<int>);

    juce::ComponentAnimator animator;
    juce::Rectangle<int> closedBounds;
    bool opened = false;
};

class NoteComponent final : public CAnimactionComponent
{
public:
    NoteComponent();
    ~NoteComponent() override                                    { text.setLookAndFeel (nullptr); }

    void setNoteText (const juce::String&);

    void paint (juce::Graphics&) override;
    void resized() override;

private:
    const std::unique_ptr<juce::LookAndFeel> look;
    CCustomTextEditor text;
};

// Covers the closed notes at the window's right edge.
struct CKeepOutComponent final : juce::Component
{
    void paint (juce::Graphics&) override;
};
