#pragma once

// The strip along the top of the main window: modules at the left, functions and window buttons at the right. It opens
// nothing but its own two lists; every click is reported as a command. Owned by the main content; message thread.

#include <juce_gui_basics/juce_gui_basics.h>

#include "pictures/Pictures.h"

class MainMenuComponent final : public juce::Component, private juce::Button::Listener
{
public:
    enum Command { otherModule, logo, user, module1, trade = 7, system, notices, settings, minimise, maximise, close };

    struct Listener
    {
        virtual ~Listener() = default;
        virtual void menuCommand (int command, juce::Button*) = 0;      // a module's button carries its title as text
    };

    MainMenuComponent();
    Listener* listener = nullptr;

    void refresh();                                                     // the menu model has changed
    void selectModule (const juce::String& title);                      // unknown: the first one
    void updateMaximiseButton (bool aboutToChange);                     // the picture of what a click does
    void setUserName (juce::String name);                               // of the signed-in user, kept in its record
    void setUserPhoto (juce::String name);

    void paint (juce::Graphics&) override;
    void resized() override;
    void lookAndFeelChanged() override                                  { refresh(); }

private:
    void buttonClicked (juce::Button*) override;
    void rebuildModuleButtons();
    void addButton (juce::ImageButton&, const juce::String& text, pictures::Id);
    void showSystemList();
    void showSettingsList();
    void showList (juce::PopupMenu, juce::Button&, int command, std::function<void (int)> choose);
    void report (int command, juce::Button*);

    juce::OwnedArray<juce::ImageButton> moduleButtons;
    juce::ImageButton logoButton, userButton, tradeButton, systemButton, noticeButton, settingsButton;
    juce::ImageButton minimiseButton, maximiseButton, closeButton;

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (MainMenuComponent)
};
