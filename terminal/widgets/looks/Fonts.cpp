#include "widgets/looks/Fonts.h"

juce::Font makeYaHeiFont (float height, int styleFlags)
{
    static const juce::String name (L"微软雅黑");
    return { name, height, styleFlags };
}

int textWidth (const juce::Font& font, const juce::String& text)
{
    return int (std::ceil (font.getStringWidthFloat (text)));   // rounded down, a text would not fit its own width
}
