/*
 * Paints one line of text: the name in a larger font, then the phase, then the legend items in
 * their own colours. The setters store what they are given and ask for a repaint, and paint() puts
 * the line together anew each time. The toggle button only reports clicks through onToggle; its
 * picture follows setSideOpen().
 */
#include "pages/minute/M_Title_Legend.h"

#include "widgets/looks/CImageMgr.h"
#include "widgets/looks/Colours.h"
#include "widgets/looks/Fonts.h"

M_Title_Legend::M_Title_Legend()
{
    // Holds because paint() fills the whole area; what lies behind is then not drawn.
    setOpaque (true);
    setPhase (false);
    toggle.setWantsKeyboardFocus (false);
    toggle.onClick = [this]
    {
        if (onToggle)
            onToggle();
    };
    addAndMakeVisible (toggle);
    M_Title_Legend::lookAndFeelChanged();
}

void M_Title_Legend::lookAndFeelChanged()            { ImageSetMgr::setButtonImages (&toggle, sideOpen ? pictures::expandR : pictures::expandL); }

void M_Title_Legend::setPhase (bool auction)
{
    phase = auction ? juce::String (L"集合竞价") : juce::String (L"分时走势");
    repaint();
}

void M_Title_Legend::setItems (LegendItems list)
{
    // An equal list ends here without a repaint, which matters as the legend is sent again with
    // each data change and move of the range.
    if (list.size() == items.size() && std::equal (list.begin(), list.end(), items.begin(),
                                                   [] (const auto& a, const auto& b) { return a.text == b.text && a.colourId == b.colourId; }))
        return;
    items = std::move (list);
    repaint();
}

void M_Title_Legend::paint (juce::Graphics& g)
{
    g.fillAll (findColour (colours::panel));
    auto area = getLocalBounds().withTrimmedLeft (6);
    // A hidden button gives its room to the text.
    if (toggle.isVisible())
        area.removeFromRight (toggle.getWidth());
    const auto nameFont = makeYaHeiFont (17.0f);
    if (name.isNotEmpty())
    {
        drawColouredTexts (g, { { name, findColour (colours::minuteTitle) } }, nameFont, area);
        area.removeFromLeft (textWidth (nameFont, name) + 12);
    }
    std::vector<ColouredText> texts { { phase, findColour (colours::minuteLabel) } };
    // Expects label and value in turn: even items get three spaces before them, odd ones follow
    // their label directly. A source that adds an odd number of items would shift the spacing of
    // all after it.
    for (size_t i = 0; i < items.size(); ++i)                    // a label and its value belong together
        texts.push_back ({ (i % 2 == 0 ? "   " : "") + items[i].text, findColour (items[i].colourId) });
    drawColouredTexts (g, texts, makeYaHeiFont (15.0f), area);
}

void M_Title_Legend::resized()                       { toggle.setBounds (getLocalBounds().removeFromRight (25).withSizeKeepingCentre (20, 20)); }
