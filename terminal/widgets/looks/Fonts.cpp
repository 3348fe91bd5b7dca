#include "widgets/looks/Fonts.h"

#include "sys/gui/Fonts.h"

juce::Font makeYaHeiFont (float height, int styleFlags)
{
    static const juce::String name (L"微软雅黑");
    return { name, height, styleFlags };
}

int textWidth (const juce::Font& font, const juce::String& text)
{
    return int (std::ceil (font.getStringWidthFloat (text)));   // rounded down, a text would not fit its own width
}

int wrappedTextHeight (const juce::String& text, const juce::Font& font, int width)
{
    juce::AttributedString string;
    string.append (text, font);
    juce::TextLayout layout;
    layout.createLayout (sys::gui::wrapChinese (string, float (width)), float (width));
    return int (std::ceil (layout.getHeight()));
}

void drawWrappedText (juce::Graphics& g, const juce::String& text, const juce::Font& font, juce::Colour colour,
                      juce::Rectangle<int> area, juce::Justification justification)
{
    juce::AttributedString string;
    string.append (text, font, colour);
    string.setJustification (justification);
    const float width = float (area.getWidth());
    juce::TextLayout layout;
    layout.createLayout (sys::gui::wrapChinese (string, width), width);
    layout.draw (g, area.toFloat());
}
