#include "pages/kchart/price/HintInfo.h"

#include "frame/PageServices.h"
#include "widgets/looks/Colours.h"
#include "widgets/looks/Fonts.h"

static constexpr int hintWidth = 250, hintRowHeight = 25;

HintInfo::HintInfo (std::vector<K_NewsItem> news) : items (std::move (news))
{
    list.setColour (juce::ListBox::backgroundColourId, juce::Colours::transparentBlack);
    list.setRowHeight (hintRowHeight);
    list.setMouseMoveSelectsRows (true);
    addAndMakeVisible (list);
    setSize (hintWidth, hintRowHeight * int (items.size()));
    list.updateContent();
}

void HintInfo::openAt (juce::Point<int> corner)
{
    if (const auto* screen = juce::Desktop::getInstance().getDisplays().getDisplayForPoint (corner))
        corner.x = juce::jmax (screen->userArea.getX(), juce::jmin (corner.x, screen->userArea.getRight() - getWidth()));
    setAlwaysOnTop (true);
    addToDesktop (juce::ComponentPeer::windowIsTemporary);
    setTopLeftPosition (corner);
    setVisible (true);
}

void HintInfo::openItem (int row)
{
    if (! juce::isPositiveAndBelow (row, int (items.size())))
        return;
    callService ("web dialog", pageServices().showWebDialog, items[size_t (row)].url, juce::String());
    if (onFinished)
        onFinished();
}

void HintInfo::selectedRowsChanged (int lastRow)
{
    if (lastRow < 0 && onFinished)
        onFinished();
}

void HintInfo::paint (juce::Graphics& g)
{
    g.fillAll (findColour (colours::newsHint));
    g.setColour (findColour (colours::newsHintBorder));
    g.drawRect (getLocalBounds());
}

void HintInfo::paintListBoxItem (int row, juce::Graphics& g, int w, int h, bool selected)
{
    if (! juce::isPositiveAndBelow (row, int (items.size())))
        return;
    if (selected)
        g.fillAll (findColour (colours::newsHintRowOn));
    g.setColour (findColour (selected ? colours::newsHintTextOn : colours::newsHintText));
    g.setFont (makeYaHeiFont (16.0f));
    const auto& item = items[size_t (row)];
    g.drawText ((item.isAnnouncement ? L"【公告】" : L"【新闻】") + item.title, 0, 0, w, h, juce::Justification::centredLeft, true);
}
