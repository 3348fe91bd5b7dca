#pragma once

// The program's window: no frame of the system's, the main content covers it all and its menu bar is the handle. Owned by
// the application; message thread.

#include <memory>

#include "frame/window/MainContentComponent.h"
#include "frame/window/TaskbarComponent.h"

class MainWindow final : public juce::DocumentWindow, public sys::gui::CopyDataReceiver,
                         public TaskbarComponent::Listener      // the icon finds the window behind it
{
public:
    explicit MainWindow (const juce::String& name);
    ~MainWindow() override;

    MainContentComponent* getContent() const                    { return content.get(); }
    void onLoginResult (bool success, const std::string& message);
    void postConnectionNotice();

    void mouseDown (const juce::MouseEvent&) override;
    void mouseDrag (const juce::MouseEvent&) override;
    void mouseDoubleClick (const juce::MouseEvent&) override;
    bool keyPressed (const juce::KeyPress&) override;           // nobody has the focus: the content gets the keys
    void minimisationStateChanged (bool isNowMinimised) override;
    void resized() override;
    void closeButtonPressed() override;
    void maximiseButtonPressed() override;
    void handleCopyData (int code, const juce::String& text) override;
    juce::BorderSize<int> getBorderThickness() override         { return {}; }

private:
    void trayMenuItemChosen (int itemId) override;

    std::unique_ptr<MainContentComponent> content;
    std::unique_ptr<TaskbarComponent> trayIcon;
    juce::ComponentDragger dragger;

    // The content reaches to the window's edges: it is seen there, and its scroll bars have the mouse.
    struct Edges final : juce::ResizableBorderComponent
    {
        using ResizableBorderComponent::ResizableBorderComponent;
        void paint (juce::Graphics&) override                   {}
        bool hitTest (int x, int y) override;
    };
    Edges edges { this, getConstrainer() };
    bool wasMinimised = false, wasMaximised = false;

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (MainWindow)
};
