/*
 * Shows the figures of the chips and a bar on which the 70 percent range lies inside the 90
 * percent range. setStatus decides whether the view shows and calls update, which reads the
 * calculator, fills values and labels and settles cleared. Only then may resized and paint use the
 * ranges, because both divide by the width of the 90 percent one.
 */
#include "pages/kchart/chips/ChipDataView.h"

#include <cmath>
#include <limits>

#include "data/quotes/Numbers.h"
#include "widgets/looks/Colours.h"
#include "widgets/looks/Fonts.h"

static constexpr int barLeft = 12, barTop = 99, barWidth = 271, shareHeight = 6, chipTextHeight = 19;
static const juce::uint32 captionColour = 0xff999999, colour70 = 0xffffe400;

ChipDataView::ChipDataView()
{
    for (auto& label : labels)
    {
        label.setFont (makeYaHeiFont (16.0f));
        label.setBorderSize ({});
        label.setJustificationType (juce::Justification::centredLeft);
        addAndMakeVisible (label);
    }
    // This already runs resized; cleared is still true then, so it returns before dividing by an
    // empty range.
    setSize (fullWidth, fullHeight);
    update (false);
}

juce::String ChipDataView::formatValue (double value)
{
    return ! hasValue (value) || value < 0 ? juce::String ("--") : formatDecimals (value, 2);
}

void ChipDataView::setStatus (ChipStatus status)
{
    // A data error keeps the view in place with "--" in its figures.
    setVisible (status == ChipStatus::available || status == ChipStatus::dataError);
    update (status == ChipStatus::available);
}

void ChipDataView::update (bool known)
{
    const auto* calculator = CChipCalc::getInstance();
    const auto& chips = calculator->getChips();
    // What is not filled in below stays not a number, which formatValue turns into "--".
    std::fill (std::begin (values), std::end (values), std::numeric_limits<double>::quiet_NaN());
    if (known)
    {
        // The call also delivers the upper and lower price through its last two arguments.
        values[concentration90] = chips.concentration (90, values[high90], values[low90]);
        values[concentration70] = chips.concentration (70, values[high70], values[low70]);
        values[average] = chips.averageCost();
        values[profit] = calculator->profitPercentAt (-1);
    }
    // Written as a negated "greater than" on purpose: a comparison with not-a-number is false, so
    // unknown prices count as cleared too. A plain "less or equal" would let them through.
    cleared = ! (values[high90] - values[low90] > std::numeric_limits<double>::epsilon()
                 && values[high70] - values[low70] > std::numeric_limits<double>::epsilon());

    for (int i = profit; i < labelCount; ++i)
    {
        const auto text = formatValue (values[i]);
        const bool isPercent = i == profit || i == concentration90 || i == concentration70;
        labels[i].setText (isPercent && text != "--" ? text + "%" : text, juce::dontSendNotification);
        labels[i].setColour (juce::Label::textColourId, findColour (colours::chartText));
    }
    labels[date].setText (calculator->targetDateText(), juce::dontSendNotification);
    labels[date].setColour (juce::Label::textColourId, findColour (colours::chartText));
    for (const int i : { low70, high70 })
        labels[i].setVisible (! cleared);
    // Called by hand, since the label widths depend on the new texts while the size of the view
    // stays the same.
    resized();
    repaint();
}

void ChipDataView::paint (juce::Graphics& g)
{
    // The positions go with those in resized: the first caption ends at 8 + 42 = 50, where the
    // date label starts.
    static const struct { const wchar_t* text; int x, y, width; } captions[] = {
        { L"时间:", 8, 10, 42 }, { L"获利比例", 8, 37, 64 }, { L"平均成本", 159, 37, 64 }, { L"表示90%筹码", 27, 138, 100 },
        { L"表示70%筹码", 174, 138, 100 }, { L"集中度:", 9, 161, 56 }, { L"集中度:", 156, 161, 56 } };

    const auto text = findColour (colours::chartText);
    g.fillAll (findColour (colours::panel));
    g.setColour (juce::Colour (captionColour));
    g.setFont (makeYaHeiFont (16.0f));
    g.fillRect (0, 0, getWidth(), 1);
    for (const auto& one : captions)
        g.drawText (juce::String (one.text), one.x, one.y, one.width, chipTextHeight, juce::Justification::centredLeft, true);

    g.setColour (text);
    g.fillRoundedRectangle (barLeft, barTop, barWidth, shareHeight, 3);
    g.fillRect (12, 143, 10, 10);
    g.setColour (juce::Colour (colour70));
    g.fillRect (159, 143, 10, 10);
    if (! cleared)
    {
        // Pixels per unit of price. With 90 percent between 10 and 12 and 70 percent between 10.5
        // and 11.5, the scale is 135.5, so the inner part starts at 12 + 67.75 and is 135.5 wide.
        const double scale = barWidth / (values[high90] - values[low90]);
        const auto left = float (barLeft + (values[low70] - values[low90]) * scale);
        g.fillRoundedRectangle (left, barTop, juce::jmax (2.0f, float ((values[high70] - values[low70]) * scale)), shareHeight, 3);
    }
}

// The 70 percent stand under their part of the bar, kept apart from each other and inside.
void ChipDataView::resized()
{
    const auto width = [this] (int i) { return textWidth (labels[i].getFont(), labels[i].getText()) + 4; };
    const auto place = [&] (int i, int x, int y) { labels[i].setBounds (x, y, width (i), chipTextHeight); };
    place (date, 50, 10);
    place (profit, 76, 37);
    place (average, 227, 37);
    place (low90, barLeft, 76);
    place (high90, barLeft + barWidth - width (high90), 76);
    place (concentration90, 65, 161);
    place (concentration70, 212, 161);
    if (cleared)
        return;

    const double scale = barWidth / (values[high90] - values[low90]);
    const int right = barLeft + barWidth - width (high70);
    // The lower price starts where its part of the bar starts; the upper one ends where that part
    // ends.
    int left = barLeft + int ((values[low70] - values[low90]) * scale);
    int other = barLeft + int ((values[high70] - values[low90]) * scale) - width (high70);
    if (other < left + width (low70) + 6)
    {
        // Too close together, they move apart around their common middle. Two labels 40 wide under
        // a part from 100 to 140 get the middle 120 and stand at 77 and 123, 6 pixels apart.
        const int middle = (left + other + width (high70)) / 2;
        left = middle - width (low70) - 3;
        other = middle + 3;
    }
    // The upper price is limited first and leaves room for the lower one at the left edge; the
    // lower one is then limited against its final place.
    other = juce::jlimit (barLeft + width (low70) + 6, right, other);
    place (low70, juce::jlimit (barLeft, other - width (low70) - 6, left), 109);
    place (high70, other, 109);
}
