/*
 * Lists the chosen conditions, with buttons to clear them and to query the stocks that meet them.
 * The buttons only call the data; the list changes when refresh() is called afterwards. That
 * builds all items anew from the data and then lays them out, as the height of each depends on the
 * width.
 */
#include "pages/builder/chosen/FilterSelectView.h"

#include "data/strategy/CreateStrategyData.h"
#include "pages/builder/BuilderStyle.h"
#include "widgets/looks/ScrollBars.h"

void FilterSelectArea::refresh (CreateStrategyData& data)
{
    items.clear();
    const auto& groups = data.getSelectedGroups();
    // Both loops run backwards, so what stands last in the data comes first. Groups with a1, a2
    // and with b1 are shown as b1, a2, a1.
    for (auto group = groups.rbegin(); group != groups.rend(); ++group)
        for (auto condition = group->items.rbegin(); condition != group->items.rend(); ++condition)
        {
            items.push_back (std::make_unique<SignalSelectItem> (data, group->key, *condition));
            addAndMakeVisible (*items.back());
        }
}

int FilterSelectArea::layoutForWidth (int width)
{
    int y = 10;
    for (auto& item : items)
    {
        const int height = item->layoutForWidth (width);
        item->setBounds (0, y, width, height);
        y += height + 8;
    }
    // Two items 40 high lie at 10 and 58 and give 106. Without items the margin does not count
    // either.
    return items.empty() ? 0 : y;
}

//==============================================================================
FilterSelectView::FilterSelectView (CreateStrategyData& strategy) : data (strategy)
{
    builder::setLabel (title, L"已选条件", juce::Colours::white, 24.0f, juce::Font::bold);
    setUpDarkScrollBar (viewport, 10);
    // False leaves the area with this class: it is a member, and the viewport must not delete it.
    viewport.setViewedComponent (&area, false);
    viewport.setWantsKeyboardFocus (false);
    emptyState.setText (L"无已选条件请从左侧筛选");

    // Ground and outline take the page's colour in each state, so the button looks like plain text
    // and shows the mouse by its text colour alone.
    for (int id : { colours::buttonBackground, colours::buttonBackgroundOver, colours::buttonBackgroundOn, colours::buttonOutline, colours::buttonOutlineOver })
        clearButton.setColour (id, builder::page);
    clearButton.setColour (colours::buttonText, builder::pageSubText);
    clearButton.setColour (colours::buttonTextOver, builder::accent);
    clearButton.setColour (colours::buttonTextOn, builder::accent);
    clearButton.setMouseCursor (juce::MouseCursor::PointingHandCursor);
    clearButton.onClick = [this] { data.clearSelectedConditions(); };

    resultButton.setColour (colours::buttonBackground, builder::accent);
    resultButton.setColour (colours::buttonBackgroundOver, builder::accentOver);
    resultButton.setColour (colours::buttonBackgroundOn, builder::accent);
    resultButton.onClick = [this] { data.queryStockResult (0); };

    for (auto* button : { &clearButton, &resultButton })
        button->setFont (makeYaHeiFont (18.0f));
    for (auto* part : std::initializer_list<juce::Component*> { &title, &viewport, &emptyState, &clearButton, &resultButton })
        addAndMakeVisible (part);
    // The data may already hold conditions when the view is made.
    refresh();
}

void FilterSelectView::refresh()
{
    const bool any = ! data.getSelectedGroups().empty();
    emptyState.setVisible (! any);
    viewport.setVisible (any);
    clearButton.setVisible (any);
    resultButton.setVisible (any);
    area.refresh (data);
    // Called directly because the view keeps its size here, so nothing else would place the new
    // items.
    resized();
}

void FilterSelectView::resized()
{
    title.setBounds (10, 16, textWidth (title.getFont(), title.getText()) + 10, 26);
    clearButton.setBounds (getWidth() - 60, title.getY() + 4, 40, 18);
    resultButton.setBounds (title.getX(), getHeight() - 42, 80, 32);

    // 52 are kept for the title and 50 for the result button. At a height of 300 the room goes
    // from 52 to 250 and the button from 258 to 290. The list and the empty text can share it, as
    // only one of them is visible.
    const auto room = getLocalBounds().withTrimmedTop (52).reduced (10, 0).withTrimmedBottom (50);
    viewport.setBounds (room);
    emptyState.setBounds (room);
    const int width = room.getWidth() - viewport.getScrollBarThickness() - 2;
    // At least as high as the room, so a short list still fills the viewport; a longer one
    // scrolls.
    area.setSize (width, juce::jmax (area.layoutForWidth (width), room.getHeight()));
}

void FilterSelectView::paint (juce::Graphics& g)
{
    g.fillAll (builder::page);
}
