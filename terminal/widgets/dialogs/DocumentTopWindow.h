#pragma once

// A window with a pin in its title bar that keeps it above all others. Message thread.

#include <memory>

#include <juce_gui_basics/juce_gui_basics.h>

class DocumentTopWindow : public juce::DocumentWindow,
                          public juce::Button::Listener
{
public:
    DocumentTopWindow (const juce::String& title, juce::Colour background, int requiredButtons, bool addToDesktop);
    ~DocumentTopWindow() override;

    void setPinButtonVisible (bool);
    bool isPinned() const                       { return pinned; }

    void resized() override;
    void buttonClicked (juce::Button*) override;

protected:
    void updatePinImages();

    const std::shared_ptr<juce::ImageButton> pinButton = std::make_shared<juce::ImageButton>();

private:
    bool pinned = true;

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (DocumentTopWindow)
};
