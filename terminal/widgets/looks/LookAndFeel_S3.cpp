/*
 * Paints a red title bar with the window's name and sets its buttons into it. The constructor
 * stores the bar's colours in the look, and the painting reads them back through findColour, so
 * they can be changed there without touching the drawing.
 */
#include "widgets/looks/LookAndFeel_S3.h"

#include "widgets/looks/Fonts.h"
#include "widgets/looks/LookAndFeelBase_DocumentWindowButton.h"

LookAndFeel_S3::LookAndFeel_S3()
{
    setColour (colours::titleBar, juce::Colour (0xffcc0000));
    setColour (colours::titleBarText, juce::Colour (0xfff2f2f2));
    setColour (juce::ScrollBar::trackColourId, juce::Colour (0xffe1e1e1));
    setColour (colours::windowBorder, juce::Colour (0xff3a486d));
}

void LookAndFeel_S3::drawDocumentWindowTitleBar (juce::DocumentWindow& window, juce::Graphics& g, int w, int h,
                                                 int, int titleW, const juce::Image*, bool textOnLeft)
{
    constexpr int margin = 20;
    if (w * h == 0)
        return;
    g.fillAll (findColour (colours::titleBar));
    const auto font = makeYaHeiFont (22.0f);
    const int textW = juce::jmin (titleW, textWidth (font, window.getName()));
    // With w 400, titleW 300 and a text 280 wide, centring gives 60. The text would end at 340,
    // beyond 320, so x moves back to 40.
    int x = textOnLeft ? margin : juce::jmax (margin, (w - textW) / 2);
    if (x + textW > titleW + margin)
        x = titleW - textW + margin;
    g.setFont (font);
    g.setColour (findColour (colours::titleBarText));
    g.drawText (window.getName(), x + 2, 0, textW, h, juce::Justification::centredLeft, true);
}

juce::Button* LookAndFeel_S3::createDocumentWindowButton (int type)
{
    // The caller owns the button. DocumentWindow keeps it and deletes it.
    return new LookAndFeel_S3_DocumentWindowButton ({}, imageFolder, type);
}

void LookAndFeel_S3::positionDocumentWindowButtons (juce::DocumentWindow& window, int barX, int barY, int barW, int barH,
                                                    juce::Button* minimise, juce::Button* maximise, juce::Button* close, bool onLeft)
{
    // A bar 40 high gets buttons of 30 placed 5 lower; one 24 high gets 24 and no shift.
    const int size = juce::jmin (30, barH);
    LookAndFeelBase::positionDocumentWindowButtons (window, barX, barY + (barH - size) / 2, barW, size,
                                                    minimise, maximise, close, onLeft);
}
