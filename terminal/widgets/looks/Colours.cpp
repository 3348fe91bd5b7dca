/*
 * Fills a look with the colours of one theme. Two tables share one row layout, an id with three
 * values: one for ids of the framework, one built from the program's colour list. The theme's
 * number picks the column, and applyRows copies that column into the look.
 */
#include "widgets/looks/Colours.h"

#include <array>


namespace {

// Any 32-bit value is a colour, fully transparent 0x00000000 included, so the mark for none has to
// lie outside that range. This is why the values are 64 bits wide.
constexpr std::int64_t unset = -1;

// The values stand in the order of Theme: base 0, dark 1, light 2. Reordering the enum without the
// columns would mix up the themes.
struct Row { int id; std::array<std::int64_t, 3> values; };

// The framework's ids. The base column repeats the framework's defaults of old: newer ones differ.
const Row frameworkColours[] =
{
    { juce::TextButton::textColourOnId,                 { 0xffffffff, 0xffffffff, 0xffffffff } },
    { juce::CaretComponent::caretColourId,              { 0xff000000, 0xff333333, 0xff333333 } },
    { juce::Label::backgroundColourId,                  { 0x00000000, 0x00000000, 0x00000000 } },
    { juce::ScrollBar::thumbColourId,                   { 0x21cccccc, 0xff4d556d, 0x66cacaca } },
    { juce::ScrollBar::trackColourId,                   { 0xff000000, 0xff999999, 0xff999999 } },
    { juce::PopupMenu::textColourId,                    { 0xff000000, 0xfff0f0f0, 0xff333333 } },
    { juce::PopupMenu::backgroundColourId,              { 0xffffffff, 0xff3a4053, 0xfff0f0f0 } },
    { juce::PopupMenu::highlightedTextColourId,         { 0xffffffff, 0xffffffff, 0xffffffff } },
    { juce::PopupMenu::highlightedBackgroundColourId,   { 0x991111aa, 0xff0169ff, 0xff0078ff } },
    { juce::Slider::thumbColourId,                      { 0xffddddff, 0xfff3f3f3, 0xfff3f3f3 } },
    { juce::Slider::trackColourId,                      { 0xbbffffff, 0xbbffffff, 0xff000000 } },
    { juce::Slider::rotarySliderFillColourId,           { 0x7f0000ff, 0xff00b5f6, 0xffe6e6e6 } },
    { juce::Slider::rotarySliderOutlineColourId,        { 0x66000000, 0xffffffff, 0xffffffff } },
    { juce::Slider::textBoxOutlineColourId,             { 0xb2808080, 0x00ffffff, 0x00ffffff } },
    { juce::ProgressBar::backgroundColourId,            { 0xffeeeeee, 0xffff4500, 0xff2289e7 } },
    { juce::ProgressBar::foregroundColourId,            { 0xffaaaaee, 0xffb63100, 0xff1861a5 } },
    { juce::TooltipWindow::backgroundColourId,          { 0xffeeeebb, 0xff252b34, 0xff252b34 } },
    { juce::TooltipWindow::textColourId,                { 0xff000000, 0xffffffff, 0xffffffff } },
    { juce::TooltipWindow::outlineColourId,             { 0x4c000000, 0x19000000, 0x7f000000 } },
};

// The header includes the same list to make the enum, so an entry added there gets its name and
// its row together. The macro must take the same five arguments in both places.
const Row ownColours[] =
{
#define COLOUR(name, id, base, dark, light) { colours::name, { base, dark, light } },
#include "widgets/looks/ColourTable.inc"
#undef COLOUR
};

template <size_t count> void applyRows (juce::LookAndFeel& look, const Row (&rows)[count], int column)
{
    // An unset value leaves the look's colour for that id untouched, whether inherited or set
    // before. For the caret, column 1 gives 0xff333333.
    for (const auto& row : rows)
        if (const auto value = row.values[size_t (column)]; value != unset)
            look.setColour (row.id, juce::Colour (juce::uint32 (value)));
}

}

void colours::apply (juce::LookAndFeel& look, Theme theme)
{
    // The program's rows come second, so they would win if an id stood in both tables.
    applyRows (look, frameworkColours, int (theme));
    applyRows (look, ownColours, int (theme));
}
