#pragma once

// The second row of menus: back, and the pages of the chosen module. Hidden for a module that is a page itself. Owned by
// the main content; message thread.

#include "frame/bars/menu/SingleMenuButton.h"
#include "pictures/Pictures.h"

class SecondMenuComponent final : public juce::Component, private juce::Button::Listener
{
public:
    struct Listener
    {
        virtual ~Listener() = default;
        virtual void userClicked() {}                                   // before the next one, when it is not the program that opens a page
        virtual bool itemClicked (const juce::String& title) = 0;       // true: the page was opened
    };

    SecondMenuComponent();
    Listener* listener = nullptr;

    void showMenu (const juce::String& menuTitle, const juce::String& entryTitle, bool notify);
    void setMenu (const juce::String& menuTitle);
    void selectItem (const juce::String& title, bool notify);           // notify: as if it had been clicked

    void paint (juce::Graphics&) override;
    void resized() override;
    void lookAndFeelChanged() override;

private:
    void buttonClicked (juce::Button*) override;
    void open (juce::Button*);
    void addButton (SingleMenuButton&, pictures::Id);

    juce::OwnedArray<SingleMenuButton> itemButtons;
    SingleMenuButton backButton;

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (SecondMenuComponent)
};
