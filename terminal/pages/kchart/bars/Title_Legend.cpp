/*
 * Builds a single row of text items and paints it, with hover and close handling for the formula
 * names. Setters store a name, a pointer or a list, and then refresh rebuilds every item with its
 * colour, kind and position. paint, closableAt and crossOf read those stored positions, so drawing
 * and mouse handling agree. A click on a cross only tells the listener the kind; the name stays
 * until removeFormula is called.
 */
#include "pages/kchart/bars/Title_Legend.h"

#include <cmath>

#include "data/quotes/Numbers.h"
#include "widgets/looks/CImageMgr.h"
#include "widgets/looks/CLookAndFeelMgr.h"
#include "widgets/looks/Colours.h"

static constexpr int crossSize = 15;
static constexpr float nameHeight = 17.0f, textHeight = 15.0f;

Title_Legend::Title_Legend()
{
    sideButton.setWantsKeyboardFocus (false);
    sideButton.onClick = [this]
    {
        if (sideCallback)
            sideCallback();
    };
    addAndMakeVisible (sideButton);
    // Loads the cross and the button images and builds the first list, so it needs sideButton to
    // be set up already.
    Title_Legend::lookAndFeelChanged();
}

void Title_Legend::setLiteMode (bool should)
{
    // In lite mode closableAt finds nothing, so names neither light up nor close.
    lite = should;
    sideButton.setVisible (! lite);
    refresh();
}

void Title_Legend::setSideImages()
{
    ImageSetMgr::setButtonImages (&sideButton, sideOpen ? pictures::expandR : pictures::expandL);
}

void Title_Legend::lookAndFeelChanged()
{
    // The items hold resolved colours, not ids, so a new look needs a rebuilt list as well as new
    // pictures.
    cross = getBuiltinImage (CLookAndFeelMgr::getInstance()->getStyleIndex(), pictures::Builtin::labelClose);
    setSideImages();
    refresh();
}

void Title_Legend::setFormula (CFormula_Data* data)
{
    if (data == nullptr || data->getFormula() == nullptr)
        return;
    const auto name = juce::String::fromUTF8 (data->getFormulaName().c_str());
    // Of a trader or selector only the name is copied. For the rest the pointer is kept and read
    // again at each refresh, so it has to be removed before the data goes.
    switch (data->getFormula()->getKind())
    {
        case CFormula::trader:    traderName = name; break;
        case CFormula::selector:  selectorName = name; break;
        default:                  main = data;
    }
    refresh();
}

void Title_Legend::removeFormula (int kind)
{
    switch (kind)
    {
        case CFormula::trader:    traderName.clear(); break;
        case CFormula::selector:  selectorName.clear(); break;
        default:                  main = nullptr;
    }
    refresh();
}

void Title_Legend::setOverlayEntries (std::vector<CK_MainBlock::OverlayEntry> entries)
{
    overlays = std::move (entries);
    refresh();
}

//======================================================================================================================
static juce::String titleOf (const CFormula& formula)
{
    auto title = juce::String::fromUTF8 (formula.getName().c_str());
    // refresh drops an empty title, so only the values of the lines are shown, and there is no
    // cross to close them.
    if (CFormulaMgr::getInstance()->isShippedAverage (formula))
        return {};                                   // its lines carry their own names
    juce::StringArray values;
    // Whole parameters lose their decimals: 5 and 2.5 give "name(5,2.5)".
    for (const auto& param : formula.getParams())
        values.add (param.getValue() == std::floor (param.getValue()) ? juce::String (int (param.getValue())) : juce::String (param.getValue()));
    return values.isEmpty() ? title : title + "(" + values.joinIntoString (",") + ")";
}

// Amounts of money, whatever the formula itself says.
static bool showsMoney (const CFormula& formula)
{
    const auto name = juce::String::fromUTF8 (formula.getName().c_str());
    return (formula.getFlags() & CFormula::usesVolume) != 0 || name.contains (juce::String (L"主力资金")) || name.contains (juce::String (L"DDE决策"))
           || name == juce::String (L"资金博弈") || name == juce::String (L"资金雷达");
}

void Title_Legend::addValues()
{
    std::vector<std::string> names;
    main->getLineNames (names);
    // The mark counts from the first visible bar: first index 200 and offset 15 read bar 215. A
    // negative offset means no mark, and the last visible bar is read.
    const int bar = main->getMarkOffset() >= 0 ? main->getFirstIndex() + main->getMarkOffset() : main->getLastIndex();
    const bool inUnits = showsMoney (*main->getFormula());
    // Prices get at least the decimals of the instrument: 2 for the formula and 3 for the owner
    // give 3. Amounts keep the formula's own.
    const int decimals = inUnits ? main->getDecimals() : juce::jmax (main->getDecimals(), main->getOwner().getDecimals());
    for (int line = 0; line < int (names.size()) && main->getVisibleBarCount() > 0; ++line)
    {
        const double value = main->getOutputValue (line, bar, "LFormulaData"), colour = main->getOutputValue (line, bar, "LColor");
        // A line without a value at this bar still keeps its place in the row, as "--".
        const auto text = ! CGraphBasicData::isValue (value) ? juce::String ("--")
                          : inUnits ? formatAmountText (value, decimals, false) : formatDecimals (value, decimals);
        const auto name = juce::String::fromUTF8 (names[size_t (line)].c_str());
        // A colour computed for this bar wins over the default one. Kind and gap keep their
        // defaults of -1 and 10, so values can't be closed.
        items.push_back ({ name.isEmpty() ? text : name + ":" + text,
                           CGraphBasicData::isValue (colour) ? juce::Colour (juce::uint32 (colour)) : findColour (colours::chartName) });
    }
}

void Title_Legend::refresh()
{
    items.clear();
    // Empty texts add no item, so a cleared name leaves no hole in the row.
    const auto add = [this] (const juce::String& text, int colourId, int kind, int gap)
    {
        if (text.isNotEmpty())
            items.push_back ({ text, findColour (colourId), kind, gap });
    };
    add (instrument, colours::chartName, -1, 15);
    add (period, colours::chartPeriod, -1, 10);
    add (traderName, colours::chartLabel, CFormula::trader, 15);
    add (selectorName, colours::chartLabel, CFormula::selector, 15);
    if (main != nullptr && main->getFormula() != nullptr && valuesVisible)
    {
        add (titleOf (*main->getFormula()), colours::chartName, CFormula::indicator, 15);
        addValues();
    }
    for (const auto& entry : overlays)
        add (entry.name, entry.colourId, -1, 10);

    // With a width of 40 and a gap of 15, an item at 5 puts the next one at 60.
    int x = 5;
    for (auto& item : items)
    {
        item.x = x;
        // The first item is the instrument only if that name isn't empty. paint repeats this test;
        // if the two differ, widths no longer fit the font.
        item.width = textWidth (makeYaHeiFont (&item == items.data() && instrument.isNotEmpty() ? nameHeight : textHeight), item.text);
        x += item.width + item.gap;
    }
    repaint();
}

juce::StringArray Title_Legend::getTexts() const
{
    juce::StringArray texts;
    for (const auto& item : items)
        texts.add (item.text);
    return texts;
}

void Title_Legend::paint (juce::Graphics& g)
{
    g.fillAll (findColour (colours::panel));
    // Items that start at or beyond the side button are not painted, and one that reaches it is
    // cut to the space left.
    const int end = sideButton.isVisible() ? sideButton.getX() : getWidth();
    for (const auto& item : items)
    {
        if (item.x >= end)
            break;
        const bool hovered = item.kind >= 0 && item.kind == hoveredKind;
        g.setFont (makeYaHeiFont (&item == items.data() && instrument.isNotEmpty() ? nameHeight : textHeight));
        g.setColour (hovered ? findColour (colours::chartLabelOver) : item.colour);
        g.drawText (item.text, item.x, 0, juce::jmin (item.width + 2, end - item.x), getHeight(), juce::Justification::centredLeft);
        if (hovered)
            g.drawImageWithin (cross, crossOf (item).getX(), crossOf (item).getY(), crossSize, crossSize, juce::RectanglePlacement::centred);
    }
}

void Title_Legend::resized()                         { sideButton.setBounds (getLocalBounds().removeFromRight (25).withHeight (24)); }

//======================================================================================================================
juce::Rectangle<int> Title_Legend::crossOf (const Item& item) const
{
    // The cross lies in the gap after the name, which is why closable items have a gap of 15. In a
    // height of 24 its top is at 4.
    return { item.x + item.width + 1, (getHeight() - crossSize) / 2, crossSize, crossSize };
}

const Title_Legend::Item* Title_Legend::closableAt (int x) const
{
    // The gap counts as part of the item, so the hover survives the way from the name to its
    // cross. The pointer leads into items and is valid until the next refresh.
    for (const auto& item : items)
        if (! lite && item.kind >= 0 && x >= item.x && x < item.x + item.width + item.gap)
            return &item;
    return nullptr;
}

void Title_Legend::mouseMove (const juce::MouseEvent& event)
{
    const auto* item = closableAt (event.x);
    const int kind = item != nullptr ? item->kind : -1;
    // Repaints only when another name, or none, is under the mouse.
    if (std::exchange (hoveredKind, kind) != kind)
        repaint();
}

void Title_Legend::mouseExit (const juce::MouseEvent&)
{
    if (std::exchange (hoveredKind, -1) != -1)
        repaint();
}

void Title_Legend::mouseDown (const juce::MouseEvent& event)
{
    const auto* item = closableAt (event.x);
    // The target is a little larger than the picture, 17 by 23 pixels. The listener may call
    // removeFormula at once, which rebuilds items, so item must not be used after this call.
    if (item != nullptr && listener != nullptr && event.mods.isLeftButtonDown() && crossOf (*item).expanded (1, 4).contains (event.getPosition()))
        listener->onFormulaLabelClosed (item->kind);
}
