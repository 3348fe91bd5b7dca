#pragma once

// The window of most dialogs: a title bar and one content component that the caller owns. Runs modally until its content
// ends it with a result, or is shown and hidden. Return is for the button that stands first in the order that the content gave to
// Tab, wherever the keys are. Message thread.

#include <functional>
#include <memory>

#include <juce_gui_basics/juce_gui_basics.h>

#include "sys/gui/CopyData.h"
#include "widgets/dialogs/QuietWindow.h"

class CQNCommonDialog : public QuietWindow,
                        private juce::FocusChangeListener,
                        public sys::gui::CopyDataReceiver
{
public:
    static constexpr juce::uint32 usualBackground = 0xffedf2f7;

    CQNCommonDialog (const juce::String& title, juce::Component* content, int requiredButtons = closeButton,
                     bool addToDesktop = true, bool noBorder = false, juce::Colour background = juce::Colour (usualBackground));
    ~CQNCommonDialog() override;

    int runModal();                             // 0: closed; else what the content gave to exitModalState
    int runModalOnTop (bool alwaysOnTop);
    void showNonModal (bool takesKeys = true);
    void centreWithSize (int width, int height);                // over the window that it belongs to
    void setDragAnywhere (bool b)               { dragAnywhere = b; }

    std::function<void()> onClose;              // in place of ending a modal dialog
    std::function<void()> onHide;               // a dialog that is not modal has hidden itself
    std::function<void()> onMaximise;
    bool escapeCloses = true;
    std::shared_ptr<juce::LookAndFeel> ownedLookAndFeel;

    void mouseDown (const juce::MouseEvent&) override;
    void mouseUp (const juce::MouseEvent&) override;
    void mouseDrag (const juce::MouseEvent&) override;
    void activeWindowStatusChanged() override;
    void resized() override;
    void handleCopyData (int code, const juce::String&) override;
    juce::BorderSize<int> getBorderThickness() override;
    void closeButtonPressed() override;
    void maximiseButtonPressed() override;
    void paintOverChildren (juce::Graphics&) override;
    bool keyPressed (const juce::KeyPress&) override;

private:
    void prepareToOpen();
    void focusField();
    void globalFocusChanged (juce::Component* now) override;

    const SafePointer<juce::Component> content;
    SafePointer<juce::Component> below;         // the window that it belongs to
    const bool noBorder;
    bool modal = true, dragAnywhere = false, showsFocus = false;
    juce::ComponentDragger dragger;

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (CQNCommonDialog)
};

// Runs the content in such a dialog, around its present size. The content stays the caller's.
int showComponentDialog (juce::Component& content, const juce::String& title);

// For contents: ends the dialog around a component with a result. Nothing happens outside of one.
void endDialog (juce::Component& inside, int result);
