#include "pages/kchart/chart/PaneLayout.h"

static constexpr int border = 2;

std::vector<juce::Rectangle<int>> splitPanes (juce::Rectangle<int> area, int indicators)
{
    static constexpr struct { int each, total; } shares[] = {
        { 0, 1 }, { 3, 10 }, { 1, 5 }, { 1, 5 }, { 3, 20 }, { 3, 25 }, { 1, 9 }, { 1, 10 }, { 1, 11 }, { 1, 12 } };

    const auto& share = shares[juce::jlimit (0, int (std::size (shares)) - 1, indicators)];
    const int height = area.getHeight() / share.total * share.each;
    std::vector<juce::Rectangle<int>> panes (size_t (indicators) + 1);
    for (int i = indicators; i > 0; --i)
        panes[size_t (i)] = area.removeFromBottom (height).withTrimmedTop (border);
    panes[0] = area;
    return panes;
}
