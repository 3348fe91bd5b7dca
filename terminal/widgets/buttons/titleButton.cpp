/*
 * Paints a black button whose content depends on its name first and its text second, and whose
 * colours depend on the mouse and the on-state. The pictures for "+" and "-" are loaded ahead of
 * painting, and again whenever the look changes.
 */
#include "widgets/buttons/titleButton.h"

#include "widgets/looks/CImageMgr.h"
#include "widgets/looks/CLookAndFeelMgr.h"
#include "widgets/looks/Colours.h"
#include "widgets/looks/Palette.h"

titleButton::titleButton (const juce::String& name) : juce::Button (name)
{
    // Loads the pictures before the first paint. A virtual call from a constructor wouldn't reach
    // a derived class, hence the explicit class name.
    titleButton::lookAndFeelChanged();
}

void titleButton::lookAndFeelChanged()
{
    const int theme = CLookAndFeelMgr::getInstance()->getStyleIndex();
    plus = getBuiltinImage (theme, pictures::Builtin::plus);
    plusOver = getBuiltinImage (theme, pictures::Builtin::plusHover);
    minus = getBuiltinImage (theme, pictures::Builtin::minus);
    minusOver = getBuiltinImage (theme, pictures::Builtin::minusHover);
}

void titleButton::paintButton (juce::Graphics& g, bool over, bool down)
{
    const juce::Colour lit (palette::blue), normal (0xffabaeb0);
    const bool isLit = over || down;
    const auto area = getLocalBounds();
    const auto text = getButtonText();
    g.fillAll (juce::Colours::black);
    g.setColour (juce::Colour (0xff282828));
    g.drawRoundedRectangle (area.toFloat().translated (1.0f, 0.0f), 1.0f, 2.0f);

    g.setFont (makeYaHeiFont (16.0f));
    if (getName() == "zixuan")
    {
        g.setColour (isLit ? lit : normal);
        // The text decides which mark follows the fixed caption. The two marks are Chinese
        // characters that look like a plus and a minus.
        const bool adds = text == juce::String (L"加自选");
        g.drawText (juce::String (L"自选"), area.withTrimmedLeft (5).withWidth (area.getWidth() * 2 / 3), juce::Justification::centredLeft);
        g.setFont (makeYaHeiFont (12.0f));
        g.drawText (juce::String (adds ? L"十" : L"一"), area.withTrimmedLeft (area.getWidth() * 2 / 3).withTrimmedRight (5),
                    juce::Justification::centredRight);
    }
    else if (text == "+" || text == "-")
    {
        const auto& image = text == "+" ? (isLit ? plusOver : plus) : (isLit ? minusOver : minus);
        g.drawImage (image, area.reduced (8, 3).toFloat());
    }
    else
    {
        // While on, the mouse makes no difference: styleFlags 1 gives the lit colour, 4 the normal
        // one. While off, the mouse lights the text.
        g.setColour (getToggleState() ? ((styleFlags & 3) != 0 ? lit : normal) : isLit ? lit : normal);
        g.drawText (text, area, juce::Justification::centred);
    }
    // Drawn last, so that the frame lies over the content.
    g.setColour (getToggleState() ? lit : findColour (colours::titleButtonToggle));
    g.drawRect (area);
}
