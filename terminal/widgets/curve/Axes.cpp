/*
 * Makes the labels of the two axes of a chart. The x axis places dates by their index among the
 * points and hides those that come too close to the ends. The y axis takes a range as fractions,
 * picks a step in percent that gives few labels and always includes zero. Both store positions
 * when the labels are made, and resized() only applies them, so an axis needs its size before
 * setDates or setRange, and these again after a change of size.
 */
#include "widgets/curve/Axes.h"

#include "widgets/looks/Fonts.h"

static constexpr int labelHeight = 21;

static std::shared_ptr<juce::Label> makeLabel (juce::Component& axis, const juce::String& text,
                                               juce::BorderSize<int> border, juce::Justification justification)
{
    auto label = std::make_shared<juce::Label> (juce::String(), text);
    label->setBorderSize (border);
    label->setFont (makeYaHeiFont (18.0f));
    label->setColour (juce::Label::textColourId, juce::Colour (0xffabaeb0));
    label->setColour (juce::Label::backgroundColourId, juce::Colour (0x00ffffff));
    label->setJustificationType (justification);
    // Keeps JUCE from squeezing the text to fit.
    label->setMinimumHorizontalScale (1.0f);
    axis.addAndMakeVisible (*label);
    return label;
}

double CXAxis::positionOf (int index, int count, int labelCount, double width)
{
    // A single point would otherwise divide by zero below.
    if (count <= 1)
        return 0.0;
    // Few points don't stretch over the whole width: at 600 with labelCount 6, the last of 5
    // points lies at 400, but the last of 101 at 600.
    return width * index / (count <= labelCount ? labelCount : count - 1);
}

void CXAxis::setDates (const std::vector<returns::DateLabel>& dates, int count, int labelCount)
{
    labels.clear();
    for (auto& [seconds, index] : dates)
    {
        auto label = makeLabel (*this, returns::dayText (seconds), { 5, 0, 0, 0 }, juce::Justification::centredLeft);
        const auto width = juce::jmax (80, textWidth (label->getFont(), label->getText()) + 1);
        label->setSize (width, 24);
        labels.push_back ({ std::move (label), positionOf (index, count, labelCount, getWidth()) });
    }
    resized();
}

void CXAxis::resized()
{
    for (size_t i = 0; i < labels.size(); ++i)
    {
        auto& [label, x] = labels[i];
        const auto width = label->getWidth();
        // The first label starts at its point and the last ends there, so that neither leaves the
        // axis; the others are centred. A width of 80 at x 300 starts at 260.
        const auto left = i == 0 ? x : i + 1 == labels.size() ? x - width : x - width / 2;
        label->setTopLeftPosition ((int) left, 0);
    }
    // The first and the last date always show; their neighbours give way.
    if (labels.size() >= 2)
    {
        const auto apart = [this] (size_t a, size_t b)
        { return labels[b].label->getX() >= labels[a].label->getRight() + 5; };
        const auto last = labels.size() - 1;
        labels[last - 1].label->setVisible (apart (last - 1, last));
        // With three labels this is the one just tested against the last, so that result has to be
        // kept.
        labels[1].label->setVisible (labels[1].label->isVisible() && apart (0, 1));
    }
}

//==============================================================================
CYAxis::CYAxis (bool right, bool seven)
    : rightAligned (right), allowSeven (seven)
{
}

// Takes the span in whole percent. 23 gives part 4 and step 5; 25 gives part 5, which is no longer
// below 5, and so step 10. From 400 on the step is 200.
static int stepFor (int span)
{
    const auto part = span / 5;
    for (const auto step : { 5, 10, 20, 40, 80 })
        if (part < step)
            return span < 1 ? 1 : step;
    return 200;
}

void CYAxis::makeLabels (double max, double min, double step)
{
    maxLabel = minLabel = 0.0;
    // The small tolerance keeps a rounding error in max * 100 from adding a whole step. A max of
    // 0.23 with step 10 ends at 30.
    if (max > std::numeric_limits<double>::epsilon())
        while (maxLabel < max * 100.0 - 1.0e-9)
            maxLabel += step;
    if (min < -std::numeric_limits<double>::epsilon())
        while (minLabel > min * 100.0 + 1.0e-9)
            minLabel -= step;

    labels.clear();
    // Starts at or below zero and ends at or above it, in rising order. The y and the label itself
    // are filled in by setRange.
    for (auto value = minLabel; value <= maxLabel; value += step)
        labels.push_back ({ value, 0.0, nullptr });
}

void CYAxis::setRange (double max, double min)
{
    static constexpr double furthest = 1.0e5;                       // nobody reads more than ten million percent
    // The labels of the previous range stay.
    if (! std::isfinite (max) || ! std::isfinite (min))
        return;
    max = juce::jmin (max, furthest);
    min = juce::jmax (min, -furthest);
    // A range on one side of zero is measured from zero, because the labels reach it anyway.
    const auto span = max < 0.0 ? -min : min > 0.0 ? max : max - min;
    double step = stepFor ((int) (span * 100.0 + 1.0e-9));
    // Limits the number of labels before any are made.
    while (span * 100.0 / step > 100.0)
        step *= 2.0;
    // Rebuilds the labels after each doubling. 0.12 and -0.11 start with step 5 and seven labels
    // from -15 to 15; if only six are allowed, step 10 leaves five from -20 to 20.
    for (makeLabels (max, min, step); (int) labels.size() > (allowSeven ? 7 : 6); makeLabels (max, min, step))
        step *= 2.0;

    for (auto& [value, y, label] : labels)
    {
        const auto text = value == 0.0 ? juce::String ("0") : juce::String ((int) value) + "%";
        y = valueToY (value);
        label = makeLabel (*this, text,
                           rightAligned ? juce::BorderSize<int> (0, 0, 0, 5) : juce::BorderSize<int> (0, 5, 0, 0),
                           rightAligned ? juce::Justification::centredRight : juce::Justification::centredLeft);
    }
    resized();
}

double CYAxis::valueToY (double percent) const
{
    const auto span = maxLabel - minLabel;
    if (span < std::numeric_limits<double>::epsilon())
        return 0.0;
    // A label hangs down from its y, so the lowest one needs its own height left free. At a height
    // of 221 and labels from -10 to 30, zero lies at 150.
    const auto height = (double) (getHeight() - labelHeight);
    const auto y = (maxLabel - percent) / span * height;
    // Moves the lowest position up by one pixel, in the example from 200 to 199.
    return y >= height ? y - 1.0 : y;
}

void CYAxis::getTickPositions (std::vector<double>& positions) const
{
    // Appends without clearing. The lowest value comes first, so the positions run from the bottom
    // up, in the same order as getTexts().
    for (auto& label : labels)
        positions.push_back (label.y);
}

juce::StringArray CYAxis::getTexts() const
{
    juce::StringArray texts;
    for (auto& label : labels)
        texts.add (label.label->getText());
    return texts;
}

void CYAxis::resized()
{
    for (auto& [value, y, label] : labels)
        if (label != nullptr)
            label->setBounds (0, (int) y, getWidth(), labelHeight);
}
