#pragma once

// How the upgrade program's windows look: title bars with the program's logo, their buttons, the progress bar. Message thread.

#include <juce_gui_basics/juce_gui_basics.h>

class LookAndFeel_S1 final : public juce::LookAndFeel_V3
{
public:
    LookAndFeel_S1();

    juce::Typeface::Ptr getTypefaceForFont (const juce::Font&) override;
    void drawDocumentWindowTitleBar (juce::DocumentWindow&, juce::Graphics&, int w, int h, int titleX, int titleW,
                                     const juce::Image* icon, bool textOnLeft) override;
    juce::Button* createDocumentWindowButton (int type) override;
    void positionDocumentWindowButtons (juce::DocumentWindow&, int barX, int barY, int barW, int barH,
                                        juce::Button* minimise, juce::Button* maximise, juce::Button* close, bool onLeft) override;
    void drawResizableWindowBorder (juce::Graphics&, int, int, const juce::BorderSize<int>&, juce::ResizableWindow&) override {}
    void drawProgressBar (juce::Graphics&, juce::ProgressBar&, int w, int h, double progress, const juce::String&) override;

private:
    const juce::Image logo;
};

juce::Font yaHei (float height);
juce::Image loadPicture (const char* name);                 // from "res"; a missing one is logged and leaves its place empty
