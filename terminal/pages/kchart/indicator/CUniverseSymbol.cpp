/*
 * Turns the bits set at each bar into columns of signs and shows one column in full under the
 * mouse. setSymbols builds the columns, layoutSymbols places them from the bottom up, and paint
 * draws the lowest sign of each. mouseMove copies a column into the strip, a child that draws it
 * unfolded. The left edge of a column is its key, and stripColumn holds the key of the opened one.
 */
#include "pages/kchart/indicator/CUniverseSymbol.h"

#include "widgets/looks/Fonts.h"

// The order is the stacking order, from the lowest sign up. Bits 0x5 give the first sign with the
// third above it.
static constexpr struct { int bit; const wchar_t* text; juce::uint32 colour; } signs[] = {
    { 0x1,  L"公", 0xFFFCA64F }, { 0x2,  L"私", 0xFF0064FF }, { 0x4,   L"外", 0xFFFF35FF }, { 0x8,   L"社", 0xFFFFFE00 },
    { 0x10, L"保", 0xFF6CB7FC }, { 0x20, L"北", 0xFFCC6699 }, { 0x40,  L"龙", 0xFFCC99FF }, { 0x80,  L"主", 0xFFFF8000 },
    { 0x100, L"高", 0xFFFF0000 }, { 0x200, L"融", 0xFFFF5264 }, { 0x400, L"精", 0xFFFFDCA5 }
};
static constexpr float gap = 5;

void ChartSymbol::paint (juce::Graphics& g) const
{
    g.setColour (colour);
    g.setFont (makeYaHeiFont (bounds.getWidth()));
    g.drawText (text, bounds, juce::Justification::centred, false);
    g.drawRect (bounds, 1.5f);
}

void CSymbolComponent::setSymbols (std::vector<ChartSymbol> given)
{
    symbols = std::move (given);
    // The last sign is the topmost. It moves to 1, 1 and the others keep their distance below it;
    // the margin matches the expanded area in mouseMove.
    const float top = symbols.empty() ? 0.0f : symbols.back().bounds.getY();
    for (auto& one : symbols)
        one.bounds.setPosition (1, one.bounds.getY() - top + 1);
    repaint();
}

void CSymbolComponent::paint (juce::Graphics& g)
{
    for (const auto& one : symbols)
        one.paint (g);
}

//======================================================================================================================
CUniverseSymbol::CUniverseSymbol()
{
    setInterceptsMouseClicks (false, true);
    addChildComponent (strip);
}

void CUniverseSymbol::setSymbols (int wanted, const std::map<float, int>& bars)
{
    size = float (juce::jlimit (16, 26, wanted));
    columns.clear();
    // A column arises with its first known bit, so none is ever empty and front can be used
    // without a test. A middle of 100 with size 26 gives the key 87.
    for (const auto& [x, bits] : bars)
        for (const auto& sign : signs)
            if ((bits & sign.bit) != 0)
                columns[x - size / 2].push_back ({ sign.text, juce::Colour (sign.colour), {} });
    layoutSymbols();
    repaint();
}

void CUniverseSymbol::layoutSymbols()
{
    for (auto& [x, column] : columns)
    {
        // At height 200 and size 26 the first sign ends at 199 and the next at 168.
        float bottom = float (getHeight() - 1);
        for (auto& one : column)
        {
            one.bounds = { std::trunc (x), bottom - size, size, size };
            bottom -= size + gap;
        }
    }
    // After new signs or a new size the opened column may have gone.
    if (columns.find (stripColumn) == columns.end())
        hideStrip();
}

void CUniverseSymbol::paint (juce::Graphics& g)
{
    for (const auto& [x, column] : columns)
    {
        const auto& lowest = column.front();
        lowest.paint (g);
        if (column.size() < 2 || (strip.isVisible() && x == stripColumn))
            continue;
        const auto b = lowest.bounds;
        // The roof takes the colour that the lowest sign has just set.
        juce::Path roof;
        roof.startNewSubPath (b.getX() + 1, b.getY());
        roof.lineTo (b.getCentreX(), b.getY() - b.getWidth() / 4);
        roof.lineTo (b.getRight() - 1, b.getY());
        g.strokePath (roof, juce::PathStrokeType (1.5f));
    }
}

void CUniverseSymbol::mouseMove (const juce::MouseEvent& event)
{
    const auto mouse = event.getEventRelativeTo (this).position;
    // The open strip stays while the mouse is anywhere on it, also above the lowest sign.
    if (strip.isVisible() && strip.getBounds().toFloat().contains (mouse))
        return;
    hideStrip();
    for (const auto& [x, column] : columns)
    {
        if (column.size() < 2 || ! column.front().bounds.contains (mouse))
            continue;
        const auto area = column.back().bounds.getUnion (column.front().bounds).expanded (1).toNearestInt();
        stripColumn = x;
        strip.setSymbols (column);
        strip.setBounds (area);
        strip.setVisible (true);
        if (! animator.isAnimating (&strip))
            animator.animateComponent (&strip, area, 1.0f, 300, false, 0, 0);
        break;
    }
    // The roof of a column goes when it opens and returns when it closes.
    repaint();
}
