#pragma once

// The look of the web dialog: the base colours under a red title bar.

#include "widgets/looks/LookAndFeelBase.h"

class LookAndFeel_S3 : public LookAndFeelBase
{
public:
    LookAndFeel_S3();

    void drawDocumentWindowTitleBar (juce::DocumentWindow&, juce::Graphics&, int w, int h, int titleX, int titleW,
                                     const juce::Image* icon, bool textOnLeft) override;
    juce::Button* createDocumentWindowButton (int type) override;
    void positionDocumentWindowButtons (juce::DocumentWindow&, int barX, int barY, int barW, int barH,
                                        juce::Button* minimise, juce::Button* maximise, juce::Button* close, bool onLeft) override;
};
