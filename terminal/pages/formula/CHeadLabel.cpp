/*
 * Draws two tabs side by side and turns mouse positions into tab numbers, with -1 for none. A
 * release on the other tab changes current before tabChosen runs, so a callback that asks
 * getCurrentTab() gets the new number.
 */
#include "pages/formula/CHeadLabel.h"

#include "widgets/looks/Colours.h"
#include "widgets/looks/Fonts.h"

void CHeadLabel::paint (juce::Graphics& g)
{
    const juce::Colour line (169, 176, 196);
    g.fillAll (findColour (colours::formulaHeader));
    g.setColour (line);
    g.fillRect (0, getHeight() - 1, getWidth(), 1);
    // One pixel higher than the component, so the frame's lower edge is clipped away and the line
    // above serves as the bottom.
    g.drawRect (0, 0, 2 * tabWidth, getHeight() + 1);
    g.setFont (makeYaHeiFont (16.0f));
    const juce::String titles[] = { L"全部", L"常用" };
    for (int tab = 0; tab < 2; ++tab)
    {
        const juce::Rectangle<int> area (tab * tabWidth, 0, tabWidth, getHeight());
        if (tab == current)
        {
            g.setColour (juce::Colour (34, 137, 231));
            g.fillRect (area);
        }
        g.setColour (tab == current ? juce::Colours::white : tab == hovered ? juce::Colour (22, 157, 255) : juce::Colour (58, 72, 109));
        g.drawText (titles[tab], area, juce::Justification::centred);
    }
}

void CHeadLabel::mouseUp (const juce::MouseEvent& event)
{
    const int tab = tabAt (event.getPosition());
    // tabAt() looks at x only; contains() also rejects a release above or below the tabs.
    if (tab < 0 || tab == current || ! contains (event.getPosition()))
        return;
    current = tab;
    repaint();
    tabChosen (tab);
}

void CHeadLabel::mouseMove (const juce::MouseEvent& event)
{
    setHovered (tabAt (event.getPosition()));
}

void CHeadLabel::setHovered (int tab)
{
    if (std::exchange (hovered, tab) != tab)
        repaint();
}
