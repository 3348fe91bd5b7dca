/*
 * Lays out pages of text as they are needed and draws them one below the other. LogViewport keeps
 * all pages and the index of the next one, LogView an entry for each page already laid out.
 * setPages starts again with the first page, then restores the reader's place if it can. showMore
 * appends pages while the visible area reaches the end of the view.
 */
#include "pages/strategy/LogViewport.h"

#include <algorithm>

#include "sys/gui/Fonts.h"
#include "widgets/looks/ScrollBars.h"

void TextEntry::layout (int newWidth)
{
    // The width is remembered, so a second layout at the same width costs nothing. It also means
    // that the text must be set before the first call.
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
    // Earlier entries have this width already and return at once, so only the new page is laid
    // out.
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
        // Cut to whole pixels at each step. getLineTops and paint repeat this very sum; if one
        // differed, lines and scroll positions would drift apart.
        y = int (float (y) + entryGap + entry->height);
    }

    repaint();
    // Entries 100 and 50 high end at 120 and 190, so the view becomes 200 high.
    return y + 10;
}

std::vector<int> LogView::getLineTops() const
{
    std::vector<int> tops;
    int y = 0;

    for (auto& entry : entries)
    {
        for (auto& line : entry->lines)
            tops.push_back (y + int (line.getLineBoundsY().getStart()));

        y = int (float (y) + entryGap + entry->height);
    }

    return tops;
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

juce::String textOf (const std::vector<LogPage>& pages)
{
    juce::String text;

    for (auto& page : pages)
        text << page->getText();

    return text;
}

// That the first characters of a text take.
static size_t countLines (const std::vector<LogPage>& pages, int characters, int width)
{
    size_t lines = 0;

    for (auto page = pages.begin(); page != pages.end() && characters > 0; ++page)
    {
        const auto text = (*page)->getText();
        TextEntry part;
        // A copy, because setText would otherwise cut the page that others share.
        part.text = std::make_shared<juce::AttributedString> (**page);
        part.text->setText (text.substring (0, characters));
        part.layout (width);
        lines += size_t (part.lines.getNumLines());
        characters -= text.length();
    }

    return lines;
}

void LogViewport::setPages (std::vector<LogPage> all)
{
    if (all.empty())
        return;

    const int top = viewport.getViewPositionY();
    // The place of the old first page in the new text is the number of characters added above it.
    // It is -1 at the top or if that page is not found, and the view then starts at the top.
    const int newOnTop = top > 0 ? textOf (all).indexOf (pages.front()->getText()) : -1;
    const auto tops = view.getLineTops();
    // With line tops 0, 18, 36 and the view at 20, the search ends at index 2; the line in sight
    // is 1, with 2 pixels hidden.
    auto line = size_t (std::upper_bound (tops.begin(), tops.end(), top) - tops.begin());
    const int hidden = line > 0 ? top - tops[--line] : 0;       // of the first line in sight

    pages = std::move (all);
    nextPage = 1;
    view.setEntry (pages.front());
    viewport.setViewPosition (0, 0);
    resized();

    if (newOnTop < 0)
        return;

    line += countLines (pages, newOnTop, view.getWidth());
    const auto getPlace = [&]
    {
        const auto now = view.getLineTops();
        // A line not yet laid out counts as the end of the view, which keeps the loop below
        // appending.
        return line < now.size() ? now[line] + hidden : view.getHeight();
    };

    while (nextPage < pages.size() && getPlace() + viewport.getHeight() > view.getHeight())
        view.appendEntry (pages[nextPage++]);

    viewport.setViewPosition (0, getPlace());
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
    // Appending resizes the view, which calls back into this method; the outer loop carries on
    // instead.
    if (std::exchange (growing, true))
        return;

    while (nextPage < pages.size() && viewport.getHeight() > 0 && viewport.getViewArea().getBottom() >= view.getHeight())
        view.appendEntry (pages[nextPage++]);

    growing = false;
}
