#pragma once

// The program's icon in the tray, with one menu item that ends it. Owned by the main window; message thread.

#include <juce_gui_extra/juce_gui_extra.h>

class TaskbarComponent final : public juce::SystemTrayIconComponent, private juce::Timer
{
public:
    static constexpr int exitItem = 2;

    struct Listener
    {
        virtual ~Listener() = default;
        virtual void trayMenuItemChosen (int itemId) = 0;
    };

    explicit TaskbarComponent (Listener*);

    void mouseDown (const juce::MouseEvent&) override;
    void mouseDoubleClick (const juce::MouseEvent&) override;
    void setVisible (bool) override;                        // outside of a tray it stays hidden

private:
    void timerCallback() override;
    void setInTray (bool);

    Listener* const listener;
    juce::Image image;
    bool isInTray = false;
};
