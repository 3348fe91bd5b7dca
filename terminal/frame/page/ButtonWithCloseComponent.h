#pragma once

// One tab of a strip of open pages: icon, title, and a cross for every page but the home page. It only reports; the owner
// selects and closes. Message thread.

#include <memory>

#include "frame/page/CPageMgr.h"
#include "widgets/buttons/CHvButton.h"

class ButtonWithCloseComponent final : public juce::Component, private juce::Button::Listener
{
public:
    enum Command { closePage, selectPage };

    struct Listener
    {
        virtual ~Listener() = default;
        virtual juce::String getTabTitle (const OpenPageInfo&) = 0;
        virtual void tabCommand (ButtonWithCloseComponent*, int command) = 0;       // may delete the tab
    };

    ButtonWithCloseComponent (Listener*, const OpenPageInfo&);
    ~ButtonWithCloseComponent() override;

    void setSelected (bool);
    void setPageFileName (const OpenPageInfo& other)            { page.fileName = other.fileName; }
    const OpenPageInfo& getPage() const                         { return page; }

    void mouseDown (const juce::MouseEvent&) override;
    void lookAndFeelChanged() override;
    void paint (juce::Graphics&) override;
    void resized() override;

private:
    void buttonClicked (juce::Button*) override;
    void buttonStateChanged (juce::Button*) override;
    void applyLook();
    void report (int command);

    std::unique_ptr<juce::ImageButton> iconButton, closeButton;
    CHvButton captionButton;
    juce::Image closeImage, closeImageSelected;
    bool selected = false, hover = false;
    OpenPageInfo page;
    Listener* const listener;
};
