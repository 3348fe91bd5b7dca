/*
 * Puts a title and a scrolling viewport around the catalogue list, and lays both out again
 * whenever the list reports a new height.
 */
#include "pages/builder/catalogue/ConditionComView.h"

#include "pages/builder/BuilderStyle.h"
#include "widgets/looks/ScrollBars.h"

ConditionComView::ConditionComView (CreateStrategyData& data) : list (data)
{
    builder::setLabel (title, {}, builder::pageText, 26.0f, juce::Font::bold);
    addAndMakeVisible (title);
    setUpDarkScrollBar (viewport, 12);
    // The list is a member, so the viewport must not delete it.
    viewport.setViewedComponent (&list, false);
    viewport.setWantsKeyboardFocus (false);                     // its buttons have them
    addAndMakeVisible (viewport);
    list.onHeightChanged = [this] { resized(); };
}

void ConditionComView::setKind (int kind)
{
    static const wchar_t* const titles[] = { L"筛选条件", L"买入优先级", L"" };
    list.setKind (kind);
    title.setText (titles[juce::jlimit (0, 2, kind)], juce::dontSendNotification);
}

void ConditionComView::resized()
{
    auto area = getLocalBounds();
    // Without a title the list gets the whole area.
    if (title.getText().isEmpty())
        title.setBounds ({});
    else
    {
        title.setBounds (10, 16, textWidth (title.getFont(), title.getText()) + 10, 28);
        area = area.withTrimmedLeft (10).withTrimmedTop (54);
    }
    viewport.setBounds (area);
    // Room for the scroll bar is always left free, so the rows do not shift when it appears. A
    // short list is stretched to the visible height.
    const int width = area.getWidth() - viewport.getScrollBarThickness();
    list.setSize (width, juce::jmax (list.layoutForWidth (width), area.getHeight()));
}

void ConditionComView::paint (juce::Graphics& g)
{
    g.fillAll (builder::page);
}
