/*
 * Shows a title bar with help text wrapped below it, beside a line of code. The constructor only
 * prepares the text; layoutAt() builds the layout and sets the bounds, so it has to run before
 * paint() has a body to draw.
 */
#include "pages/formula/CKeyWordTip.h"

#include "sys/gui/Fonts.h"
#include "widgets/looks/Colours.h"
#include "widgets/looks/Fonts.h"

static constexpr int titleHeight = 20, margin = 6;

CKeyWordTip::CKeyWordTip (const KeywordInfo& info)
    : title (info.name + " " + info.caption)
{
    help.append (info.help.replace ("\r\n", "\n"), makeYaHeiFont (16.0f), juce::Colour (51, 51, 51));
    // The mouse reaches what lies under the tip.
    setInterceptsMouseClicks (false, false);
}

void CKeyWordTip::layoutAt (int x, juce::Rectangle<int> line, int parentWidth, int middleY)
{
    // Takes off both margins and a one pixel border at each side: a parent 400 wide leaves 386.
    const auto room = float (parentWidth - 2 * margin - 2);
    body.createLayout (sys::gui::wrapChinese (help, room), room);
    int widest = textWidth (makeYaHeiFont (16.0f), title);
    for (const auto& one : body)
        widest = juce::jmax (widest, int (std::ceil (one.getLineBoundsX().getEnd())));

    const int width = widest + 2 * margin + 2, height = titleHeight + int (std::ceil (body.getHeight())) + margin;
    // With a parent 400 wide and a tip of 150, x 300 becomes 246. A tip too wide for the parent
    // starts at 0.
    x = juce::jmax (0, juce::jmin (x, parentWidth - width - 4));
    setBounds (x, line.getY() > middleY ? line.getY() - height - 1 : line.getBottom() + 1, width, height);
}

void CKeyWordTip::paint (juce::Graphics& g)
{
    g.fillAll (findColour (colours::formulaTipBorder));
    g.setColour (findColour (colours::formulaEditor));
    g.fillRect (getLocalBounds().withTrimmedTop (titleHeight).reduced (1, 0).withTrimmedBottom (1));
    g.setColour (findColour (colours::formulaTipTitle));
    g.setFont (makeYaHeiFont (16.0f));
    g.drawText (title, 0, 0, getWidth(), titleHeight, juce::Justification::centred);
    body.draw (g, getLocalBounds().withTrimmedTop (titleHeight + 1).reduced (margin, 0).toFloat());
}
