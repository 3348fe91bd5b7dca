#include "pages/mystock/DialogButtons.h"

#include "widgets/looks/Fonts.h"
#include "widgets/looks/Palette.h"

static void colour (CHvButton& button, std::initializer_list<std::pair<int, juce::uint32>> table)
{
    for (const auto& [id, value] : table)
        button.setColour (id, juce::Colour (value));
}

void makeBlueButton (CHvButton& button, float fontHeight)
{
    button.setFont (makeYaHeiFont (fontHeight));
    button.setCornerSize (3.0f);
    colour (button, { { colours::buttonBackground, palette::blue },   { colours::buttonText, 0xffffffff },
                      { colours::buttonBackgroundOver, 0xff3fa2ff },  { colours::buttonTextOver, 0xffffffff },
                      { colours::buttonBackgroundOn, palette::blue }, { colours::buttonTextOn, 0xffffffff } });
}

void makeWhiteButton (CHvButton& button, float fontHeight)
{
    button.setFont (makeYaHeiFont (fontHeight));
    button.setCornerSize (3.0f);
    colour (button, { { colours::buttonBackground, 0xffffffff },     { colours::buttonText, 0xff333333 },
                      { colours::buttonBackgroundOver, 0xfff7f7f9 }, { colours::buttonTextOver, 0xff333333 },
                      { colours::buttonBackgroundOn, 0xfff7f7f9 },   { colours::buttonTextOn, 0xff333333 },
                      { colours::buttonOutline, 0xffcccccc },        { colours::buttonOutlineOver, 0xffcccccc },
                      { colours::buttonBackgroundDisabled, 0xffffffff }, { colours::buttonTextDisabled, 0xff999999 } });
}
