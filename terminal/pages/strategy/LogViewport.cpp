#include "pages/strategy/LogViewport.h"

#include "sys/gui/Fonts.h"
#include "widgets/looks/ScrollBars.h"

void TextEntry::layout (int newWidth)
{
    if (std::exchange (width, newWidth) == newWidth)
        return;

    lines.createLayout (sys::gui::wrapChinese (*text, float (newWidth)), float (newWidth));
    height = lines.getHeight();
}

//==============================================================================
void LogView::setEntry (const LogPage& page)
{
    entries.clear();
    entries.push_back (std::make_unique<TextEntry>());
    entries.back()->text = page;
}

void LogView::appendEntry (const LogPage& page)
{
    entries.push_back (std::make_unique<TextEntry>());
    entries.back()->text = page;
    const int height = layoutEntries (layoutWidth);
    setSize (layoutWidth, height);
}

int LogView::layoutEntries (int width)
{
    layoutWidth = width;
    int y = 0;

    for (auto& entry : entries)
    {
        entry->layout (width);
        y = int (float (y) + entryGap + entry->height);
    }

    repaint();
    return y + 10;
}

void LogView::paint (juce::Graphics& g)
{
    const auto clip = g.getClipBounds();
    int y = 0;

    for (auto& entry : entries)
    {
        const juce::Rectangle<int> area (0, y, getWidth(), int (entry->height));

        if (area.intersects (clip))
            entry->lines.draw (g, area.toFloat());

        y = int (float (y) + entryGap + entry->height);
    }
}

//==============================================================================
LogViewport::LogViewport()
{
    viewport.setViewedComponent (&view, false);
    setUpDarkScrollBar (viewport, 12);
    viewport.onMoved = [this] { showMore(); };
    addAndMakeVisible (viewport);
}

void LogViewport::setPages (std::vector<LogPage> all)
{
    if (all.empty())
        return;

    pages = std::move (all);
    nextPage = 1;
    view.setEntry (pages.front());
    viewport.setViewPosition (0, 0);
    resized();
}

void LogViewport::resized()
{
    viewport.setBounds (getLocalBounds());
    const int width = juce::jmax (0, getWidth() - 12);
    view.setBounds (view.getX(), view.getY(), width, view.layoutEntries (width));
    showMore();
}

// The viewport tells only of a change in what it shows: a new text as high as the old one is none.
void LogViewport::showMore()
{
    if (std::exchange (growing, true))
        return;

    while (nextPage < pages.size() && viewport.getHeight() > 0 && viewport.getViewArea().getBottom() >= view.getHeight())
        view.appendEntry (pages[nextPage++]);

    growing = false;
}
