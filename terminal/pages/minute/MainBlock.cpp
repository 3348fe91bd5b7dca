/*
 * Holds the price pane together: two axes, the price view, and the indicator and overlay blocks
 * laid over that view. Each block enters its own range with the percent axis under a key, its
 * formula name or instrument code; updateRange() then lets that axis settle on a common range,
 * makes the price axis follow, and repaints. New data, a new instrument, a resize and a changed
 * overlay all end there. The legend is gathered from the same blocks and handed to the owner
 * through onLegend.
 */
#include "pages/minute/MainBlock.h"

#include "widgets/curve/KeptPicture.h"
#include "widgets/curve/PixelFill.h"
#include "widgets/looks/Colours.h"

MainBlock::MainBlock (const Min_Data& data, const XCoordinate& x)
    : minutes (data), timeAxis (x), percentAxis (data), priceAxis (data), view (data, x, percentAxis)
{
    addAndMakeVisible (percentAxis);
    addAndMakeVisible (priceAxis);
    // Added before any indicator or overlay block, so these come to lie above it.
    addAndMakeVisible (view);
    setInterceptsMouseClicks (false, false);
    setOpaque (true);
    // The component takes ownership of the picture and deletes it.
    setCachedComponentImage (new KeptPicture (*this));
}

void MainBlock::setLite (bool lite)                  { view.setThinLine (lite); }

//======================================================================================================================
void MainBlock::instrumentChanged()
{
    // Drops the ranges of the last instrument along with those of the overlays, which is why each
    // overlay enters its own again below. The indicators do so in compute(), called from
    // dataChanged().
    percentAxis.ranges.clear();
    if (minutes.isMainIndex())
        setFormulas ({ "LINGXIAN", "DKX" });
    else if (minutes.getInfo().isIndex())
        setFormulas ({});
    else
        setFormulas ({ "AVERAGE" });
    for (auto& overlay : overlays)
    {
        overlay->follow (minutes);
        overlay->enterRange();
    }
    dataChanged (0);
}

void MainBlock::setFormulas (const juce::StringArray& names)
{
    // Blocks still wanted are kept with their state, and only missing ones are made. The range of
    // an erased block is not removed here, so the caller has to clear the ranges first.
    std::erase_if (formulas, [&] (const auto& block) { return ! names.contains (block->getFormulaName()); });
    for (const auto& name : names)
    {
        if (std::ranges::any_of (formulas, [&] (const auto& block) { return block->getFormulaName() == name; }))
            continue;
        auto block = std::make_unique<MainFormulaBlock> (minutes, timeAxis, percentAxis);
        if (! block->setFormula (name))
            continue;
        addAndMakeVisible (*block);
        // resized() reaches only blocks that exist at that time, so a new one needs its bounds
        // here.
        block->setBounds (view.getBounds());
        formulas.push_back (std::move (block));
    }
}

void MainBlock::dataChanged (std::int64_t since)
{
    // Points, indicators and overlays come before updateRange(), which would otherwise work with
    // the old ranges.
    view.rebuildPoints();
    for (auto& block : formulas)
        block->compute();
    for (auto& overlay : overlays)
        overlay->follow (minutes);
    updateRange (since);
}

void MainBlock::updateRange (std::int64_t since)
{
    const bool moved = percentAxis.update();
    priceAxis.follow (percentAxis);
    // A moved scale shifts every point, so all is painted again; otherwise only the part from
    // since on.
    view.repaintSince (moved ? 0 : since);                       // what lies over the view is painted with it
    updateLegend();
    if (moved && onScaleMoved)
        onScaleMoved();
}

//======================================================================================================================
void MainBlock::setCrossMode (bool on)
{
    crossMode = on;
    updateLegend();
}

void MainBlock::updateLegend()
{
    if (onLegend == nullptr)
        return;
    // -1 stands for the latest values. The order of the legend is indicators, overlays, then the
    // price.
    const auto moment = crossMode ? timeAxis.getCursorMoment() : -1;
    LegendItems items;
    const auto add = [&items] (const LegendItems& more)          { items.insert (items.end(), more.begin(), more.end()); };
    for (const auto& block : formulas)
        add (block->getLegend (moment));
    for (const auto& overlay : overlays)
        add (overlay->getLegend (moment));
    add (view.buildLegend (moment, withChange));
    onLegend (std::move (items));
}

void MainBlock::showCursorValue (double y)
{
    priceAxis.showCursorValue (y);
    percentAxis.showCursorValue (y);
}

void MainBlock::hideCursorValue()
{
    priceAxis.hideCursorValue();
    percentAxis.hideCursorValue();
}

//======================================================================================================================
bool MainBlock::hasOverlay (const juce::String& code) const
{
    return std::ranges::any_of (overlays, [&] (const auto& overlay) { return overlay->getCode() == code; });
}

bool MainBlock::addOverlay (const juce::String& code)
{
    if (code.isEmpty() || getOverlayCount() >= mostOverlays || hasOverlay (code))
        return false;
    // Takes the first free colour: if the second of three overlays was removed, the next one gets
    // the second colour again. The limit checked above leaves at least one of the three free, so
    // the loop stays within them.
    int colour = colours::minuteOverlay1;
    while (std::ranges::any_of (overlays, [colour] (const auto& overlay) { return overlay->colourId == colour; }))
        ++colour;                                                // the three of them follow each other
    overlays.push_back (std::make_unique<MinAddBlock> (timeAxis, percentAxis, colour));
    auto& overlay = *overlays.back();
    addAndMakeVisible (overlay);
    overlay.setBounds (view.getBounds());
    // Set before load(), so that a change reported from within it would already reach the range.
    overlay.onChange = [this] { updateRange (0); };
    overlay.load (code, minutes);
    updateLegend();
    return true;
}

void MainBlock::removeOverlay (int item)
{
    if (item < 0 || item > getOverlayCount())
        return;
    // Item 0 spans the whole list, while item 2 gives the single entry at index 1.
    const auto first = overlays.begin() + juce::jmax (0, item - 1), last = item == 0 ? overlays.end() : first + 1;
    // The keys come from the blocks themselves, so the ranges have to go before the blocks are
    // erased. A range left behind would go on stretching the axis.
    for (auto i = first; i != last; ++i)
        percentAxis.ranges.remove ((*i)->getCode().toStdString());
    overlays.erase (first, last);
    updateRange (0);
    updateLegend();
}

void MainBlock::fillOverlayMenu (juce::PopupMenu& menu) const
{
    if (overlays.empty())
        return;
    if (overlays.size() == 1)
    {
        // The same id as for removing all, which comes to the same with one overlay. In the longer
        // menu 701 is the first overlay, so an id less overlayItems is what removeOverlay() takes.
        menu.addItem (overlayItems, juce::String (L"删除叠加品种"));
        return;
    }
    juce::PopupMenu each;
    each.addItem (overlayItems, juce::String (L"删除全部品种"));
    each.addSeparator();
    for (size_t i = 0; i < overlays.size(); ++i)
        each.addItem (overlayItems + 1 + int (i), overlays[i]->getName());
    menu.addSubMenu (juce::String (L"删除叠加品种"), each);
}

//======================================================================================================================
void MainBlock::paint (juce::Graphics& g)            { PixelFill (g).all (findColour (colours::panel)); }

// Drawn after the children, as the lines in the view would otherwise cover the frame.
void MainBlock::paintOverChildren (juce::Graphics& g)
{
    PixelFill (g).frame (view.getBounds(), findColour (colours::minuteFrame));
}

void MainBlock::resized()
{
    auto area = getLocalBounds();
    priceAxis.setBounds (area.removeFromLeft (BasicXCoordinate::margin));
    percentAxis.setBounds (area.removeFromRight (BasicXCoordinate::margin));
    view.setBounds (area);
    for (auto& block : formulas)
        block->setBounds (area);
    for (auto& overlay : overlays)
        overlay->setBounds (area);
    // Levels and line positions depend on the height, so the range is worked out again once all
    // children have their new bounds.
    updateRange (0);
}
