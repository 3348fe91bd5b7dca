/*
 * Lists the sites of one type with their delays and hands the user's pick to SiteData. SiteData
 * owns the sites; refreshRows turns them into rows of text and colour, and the table paints those
 * and reports clicks and keys through onClick, which ends in onCellClicked. The two classes share
 * conventions in the cell texts: a comma splits name from tag and host from port, an empty delay
 * means the site cannot be reached, and "1" asks for the tick. Row numbers and site numbers may
 * differ, so siteOfRow is rebuilt together with the rows and translates a click back.
 */
#include "pages/settings/SiteSelectorComponent.h"

#include "widgets/looks/CImageMgr.h"
#include "widgets/looks/Colours.h"
#include "widgets/looks/Fonts.h"
#include "widgets/looks/Palette.h"

using juce::Colour;
using juce::Justification;

// The cells of a row stand in this order, so a cell's index is its column id less one: delay is 4
// and its cell 3. Ids start at 1 because a JUCE table header answers 0 where there is no column.
enum ColumnId { status = 1, site, address, delay, choice };

static const Colour dark (0xff333333), pale (0xff999999), lines (0xffdddddd);

// Gives a null image when the set is empty, so that the constructor can fill its const member
// without a check.
static juce::Image firstImage (pictures::Id id)
{
    std::vector<juce::Image> images;
    CImageMgr::getInstance()->getImages (id, images);
    return images.empty() ? juce::Image() : images.front();
}

SiteSelectorTable::SiteSelectorTable() : CCommonTable ({}, {}, 50, 24), disconnected (firstImage (pictures::wifiDisconnect))
{
    setSortable (false);
    setHeaderColours (Colour (0xfff6f7f9), lines);
    setFonts (makeYaHeiFont (15.0f), makeYaHeiFont (17.0f));
    // A JUCE component looks for a colour in itself and then in its look and feel, and in its
    // parent only when asked to, so the header is given the same colours as the table.
    for (const auto& [id, colour] : { std::pair (colours::tableRow, juce::Colours::white), std::pair (colours::tableSelectedRow, Colour (0xffebf2fd)),
                                      std::pair (colours::tableLine, lines), std::pair (colours::tableHeaderText, Colour (0xff555555)) })
    {
        setColour (id, colour);
        getListBox().getHeader().setColour (id, colour);
    }
    auto& list = getListBox();
    list.setColour (juce::ListBox::backgroundColourId, juce::Colours::white);
    list.setColour (juce::ListBox::outlineColourId, lines);
    list.setOutlineThickness (1);
    for (auto* bar : { &list.getVerticalScrollBar(), &list.getHorizontalScrollBar() })
        bar->setColour (juce::ScrollBar::thumbColourId, Colour (0xffe1e6ec));
    setColumns ({ { Justification::centred, 43, L"状态" }, { Justification::centredLeft, 320, L"站点信息" },
                  { Justification::centredLeft, 310, L"地址与端口" }, { Justification::centredRight, 80, L"延迟（ms）" },
                  { Justification::centred, 90, L"操作" } });
    // With true the table also hears the mouse over the list's children. The rows are components
    // of their own, and without this mouseMove would not be told of moves over them.
    list.addMouseListener (this, true);
}

// The event may come from a child of the list, so its position is first converted to the list's
// coordinates. The header scrolls sideways with the rows, hence the added view position: with the
// list scrolled by 100, a pointer at 700 is over header x 800. The cursor is set on the component
// under the mouse, since that is the one JUCE asks, and just when it differs.
void SiteSelectorTable::mouseMove (const juce::MouseEvent& event)
{
    auto& list = getListBox();
    const auto at = event.getEventRelativeTo (&list).getPosition();
    const bool onChoice = list.getRowContainingPosition (at.x, at.y) >= 0
                       && list.getHeader().getColumnIdAtX (at.x + list.getViewport()->getViewPositionX()) == choice;
    const juce::MouseCursor cursor (onChoice ? juce::MouseCursor::PointingHandCursor : juce::MouseCursor::NormalCursor);
    if (event.eventComponent != nullptr && event.eventComponent->getMouseCursor() != cursor)
        event.eventComponent->setMouseCursor (cursor);
}

void SiteSelectorTable::cellClicked (int row, int columnId, const juce::MouseEvent&)
{
    // The local copy keeps the function alive until it returns, even if onClick is replaced during
    // the call.
    if (const auto tell = onClick)
        tell (row, columnId);
}

// Return counts as a click on the row's choice column, so it passes the same checks in
// onCellClicked.
void SiteSelectorTable::returnKeyPressed (int row)
{
    if (const auto tell = onClick)
        tell (row, choice);
}

bool SiteSelectorTable::keyPressed (const juce::KeyPress& key)
{
    if (key != juce::KeyPress::spaceKey)
        return false;
    // Without a selected row this passes -1, which onCellClicked rejects.
    returnKeyPressed (getListBox().getSelectedRow());
    return true;
}

void SiteSelectorTable::paintRowBackground (juce::Graphics& g, int row, int width, int height, bool selected)
{
    const auto* time = findCell (row, delay - 1);
    if (time == nullptr)
        return;
    // Selection wins over the grey of an unreachable site. An untried site has "--" as its delay,
    // not an empty text, and so gets the normal ground.
    g.fillAll (selected ? findColour (colours::tableSelectedRow) : time->text.isEmpty() ? Colour (0xfff6f7f9) : findColour (colours::tableRow));
    g.setColour (findColour (colours::tableLine));
    g.fillRect (0, height - 1, width, 1);
}

// The name, and behind it a small tag: in use, or not reachable.
static void drawName (juce::Graphics& g, const juce::String& text, juce::Colour colour, juce::Rectangle<int> area, const juce::Font& font)
{
    // Both JUCE calls return the whole text when there is no comma, so a text without one would
    // show its name again as the tag. The caller therefore appends a comma when there is none.
    const auto name = text.upToLastOccurrenceOf (",", false, false), tag = text.fromLastOccurrenceOf (",", false, false);
    const auto tagFont = makeYaHeiFont (13.0f);
    const int tagWidth = tag.isEmpty() ? 0 : textWidth (tagFont, tag) + 10;
    // The tag and a gap of 5 are reserved first and a long name is shortened: in an area 312 wide
    // with a tag of 60, the name gets at most 247.
    const int nameWidth = juce::jmin (textWidth (font, name), area.getWidth() - tagWidth - 5);
    g.drawText (name, area.removeFromLeft (nameWidth), Justification::centredLeft, true);
    if (tag.isEmpty())
        return;
    // Trimming 16 above and below leaves a box 18 high in a row of 50.
    const auto box = area.withTrimmedLeft (5).withWidth (tagWidth).reduced (0, 16);
    g.setColour (colour.withAlpha (0.12f));
    g.fillRoundedRectangle (box.toFloat(), 3.0f);
    g.setColour (colour);
    g.setFont (tagFont);
    g.drawText (tag, box, Justification::centred, false);
}

void SiteSelectorTable::paintCell (juce::Graphics& g, int row, int columnId, int width, int height, bool)
{
    const auto* cell = findCell (row, columnId - 1);
    const auto* time = findCell (row, delay - 1);
    if (cell == nullptr || time == nullptr)
        return;
    // The delay cell decides for the whole row, whichever column is being painted.
    const bool dead = time->text.isEmpty();
    const auto colour = dead ? pale : cell->colour;
    const juce::Rectangle<int> area (width, height);
    const auto font = makeYaHeiFont (17.0f);
    g.setFont (font);
    g.setColour (colour);
    switch (columnId)
    {
        case status:
            g.fillRoundedRectangle (area.withSizeKeepingCentre (8, 8).toFloat(), 4.0f);
            break;

        case site:
            g.setColour (dead ? pale : dark);
            // The name turns grey when the site is dead, but the tag is drawn in the cell's own
            // colour, which refreshRows makes red in that case.
            drawName (g, cell->text.contains (",") ? cell->text : cell->text + ",", cell->colour, area.reduced (4, 0), font);
            break;

        case address:
        {
            auto lines = area.reduced (4, 3);
            const auto upper = lines.removeFromTop (lines.getHeight() / 2);
            // The last comma is the one refreshRows put before the port; the host goes on the
            // upper half, the port on the lower.
            g.drawText (cell->text.upToLastOccurrenceOf (",", false, false), upper, Justification::centredLeft, true);
            g.drawText ("Port:" + cell->text.fromLastOccurrenceOf (",", false, false), lines, Justification::centredLeft, true);
            break;
        }

        case delay:
        {
            auto right = area;
            const auto left = right.removeFromLeft (width / 2);
            // A dead site shows the icon, ending at the middle of the column, and the word after
            // it. A measured delay is right-aligned and ends 28 pixels before the edge, at 52 in a
            // column of 80.
            if (dead)
            {
                g.drawImageAt (disconnected, left.getRight() - disconnected.getWidth(), (height - disconnected.getHeight()) / 2);
                g.drawText (juce::String (L"断开"), right, Justification::centredLeft, false);
            }
            else
                g.drawText (cell->text, 8, 0, width - 36, height, Justification::centredRight, true);
            break;
        }

        case choice:
            if (cell->text == "1")
            {
                const auto box = area.withSizeKeepingCentre (15, 16).toFloat().reduced (1.5f);
                juce::Path tick;
                tick.startNewSubPath (box.getRelativePoint (0.0f, 0.6f));
                tick.lineTo (box.getRelativePoint (0.4f, 0.8f));
                tick.lineTo (box.getTopRight());
                g.strokePath (tick, juce::PathStrokeType (2.0f));
            }
            break;

        default:
            break;
    }
    g.setColour (lines);
    g.fillRect (width - 1, 0, 1, height);
}

//==============================================================================

SiteSelectorComponent::SiteSelectorComponent (int type) : siteType (type)
{
    addAndMakeVisible (table);
    table.onClick = [this] (int row, int columnId) { onCellClicked (row, columnId); };
    // The listener is in place before the request, so an answer that comes at once is not missed.
    // It ignores the event number and rebuilds the rows for any event; the call below shows what
    // SiteData holds already.
    listenerId = SiteData::getInstance()->addListener ([this] (int) { refreshRows(); });
    SiteData::getInstance()->requestSiteList (siteType, false);
    refreshRows();
    setSize (860, 325);
}

SiteSelectorComponent::~SiteSelectorComponent()
{
    // The listener has captured this and must not outlive it.
    SiteData::getInstance()->removeListener (listenerId);
}

// Up to 29 ms is green, 30 to 59 orange, from 60 on red. An empty delay stays dark; refreshRows
// replaces that colour in the name of a dead site.
static Colour delayColour (const std::string& delay)
{
    if (delay.empty())
        return dark;
    const int milliseconds = std::atoi (delay.c_str());
    return Colour (milliseconds <= 29 ? 0xff22a875 : milliseconds < 60 ? 0xffff7700 : 0xffd33232);
}

void SiteSelectorComponent::refreshRows()
{
    std::vector<CGenericTable::Row> rows;
    siteOfRow.clear();
    const auto& sites = SiteData::getInstance()->getSites (siteType);
    for (std::size_t i = 0; i < sites.size(); ++i)
    {
        const auto& one = sites[i];
        // The skipped site still uses up its index. If the second of three sites has no host,
        // siteOfRow becomes 0, 2 and a click on row 1 chooses site 2.
        if (one.host.empty())
            continue;
        const auto colour = delayColour (one.delay);
        const auto name = juce::String::fromUTF8 (one.name.c_str());
        // No delay counts as a failure once the site has been tried; before that the row shows
        // "--".
        const bool dead = one.delay.empty() && ! one.untried;
        const juce::String tag (dead ? L",已断开" : one.best ? L",当前站点" : L"");
        rows.push_back ({ { {}, colour, {} }, { name + tag, dead ? Colour (0xfff04848) : colour, {} },
                          { juce::String (one.host + "," + one.port), dark, {} }, { one.untried ? "--" : juce::String (one.delay), colour, {} },
                          { ! dead && one.best ? "1" : "0", Colour (palette::blue), {} } });
        rows.back().id = one.host + ":" + one.port;             // stays selected when it is measured anew
        siteOfRow.push_back (int (i));
    }
    table.setRows (rows);
}

void SiteSelectorComponent::onCellClicked (int row, int columnId)
{
    // With automatic selection on, a click changes nothing. The range check also catches the -1 of
    // a key press without a selection.
    if (columnId == choice && row >= 0 && row < int (siteOfRow.size()) && ! SiteData::getInstance()->isAutoSelect())
        SiteData::getInstance()->chooseSite (siteType, siteOfRow[std::size_t (row)]);
}
