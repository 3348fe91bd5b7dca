#pragma once

// Minimise, maximise and close buttons of title bars, drawn from pictures. Made by a look, owned by the window.

#include <juce_gui_basics/juce_gui_basics.h>

class LookAndFeelBase_DocumentWindowButton : public juce::Button
{
public:
    LookAndFeelBase_DocumentWindowButton (const juce::String& name, const juce::String& imageFolder, int buttonType);

    void mouseEnter (const juce::MouseEvent&) override;
    void paintButton (juce::Graphics&, bool over, bool down) override;
    virtual void loadImages();

protected:
    // Names without a picture leave the image as it was. The toggled pair is a maximised window's.
    void load (const char* normal, const char* hover, const char* toggled = nullptr, const char* toggledHover = nullptr);

    const int buttonType;               // juce::DocumentWindow::TitleBarButtons

private:
    const juce::String folder;
    juce::Image normalImage, hoverImage, toggledImage, toggledHoverImage;
};

class LookAndFeel_S3_DocumentWindowButton : public LookAndFeelBase_DocumentWindowButton
{
public:
    LookAndFeel_S3_DocumentWindowButton (const juce::String& name, const juce::String& imageFolder, int buttonType);
    void loadImages() override;
};
