/*
 * Shows rows of values and keeps the value chosen in each. A pressed button makes its row pass up
 * a copy of its figure with that value as the only child; the area enters it in chosenRows and
 * reports the change. The press marks no button: that takes a setSelection() from the owner, which
 * also replaces chosenRows and reports nothing.
 */
#include "pages/builder/choice/ThreeConditionArea.h"

#include "pages/builder/BuilderStyle.h"

ThreeSingalItem::ThreeSingalItem (const st_xgFactor& shown) : factor (shown)
{
    builder::setLabel (caption, factor.title + ":", builder::dialogSubText, 18.0f);
    addAndMakeVisible (caption);
    for (auto& value : factor.children)
    {
        auto option = std::make_unique<SignalItemChildCon> (value);
        option->setLightStyle();
        option->onClick = [this, value]
        {
            auto chosen = factor;
            chosen.children = { value };
            if (onValueChosen)
                onValueChosen (chosen);
        };
        addAndMakeVisible (*option);
        options.push_back (std::move (option));
    }
}

void ThreeSingalItem::setSelection (const st_xgFactor& value)
{
    for (auto& option : options)
        option->setToggleState (isSameEntry (option->getFactor(), value), juce::dontSendNotification);
}

void ThreeSingalItem::resized()
{
    caption.setBounds (10, 5, textWidth (caption.getFont(), caption.getText()) + 10, 20);
    int x = getWidth() - 10;
    // Placed from the right, last value first. At a width of 300 two buttons stand at 218 and 136;
    // where room runs out they stop at 0.
    for (auto option = options.rbegin(); option != options.rend(); ++option)
        (*option)->setBounds (x = juce::jmax (0, x - 72), 0, 72, 30), x -= 10;
}

//==============================================================================
void ThreeConditionArea::setRows (const std::vector<st_xgFactor>& factors)
{
    rows.clear();
    chosenRows.clear();
    for (auto& factor : factors)
    {
        auto row = std::make_unique<ThreeSingalItem> (factor);
        row->onValueChosen = [this] (const st_xgFactor& chosen)
        {
            putEntry (chosenRows, chosen);
            if (onChosenChanged)
                onChosenChanged();
        };
        addAndMakeVisible (*row);
        rows.push_back (std::move (row));
    }
}

void ThreeConditionArea::setSelection (const std::vector<st_xgFactor>& chosen)
{
    chosenRows = chosen;
    for (auto& row : rows)
    {
        // A row without a chosen value is still updated, with an empty one; if it were skipped,
        // the mark of an earlier choice would stay. Should several entries match, the last counts.
        st_xgFactor value;
        for (auto& entry : chosen)
            if (isSameEntry (entry, row->getFactor()) && ! entry.children.empty())
                value = entry.children.front();
        row->setSelection (value);
    }
}

int ThreeConditionArea::layoutForWidth (int width)
{
    // The first row starts below the arrow, at 15. Two rows end at 45 and 83, which makes the
    // height 93.
    int y = arrowHeight + 5;
    for (auto& row : rows)
    {
        row->setBounds (0, y, width, 30);
        y = row->getBottom() + 8;
    }
    return y + 2;
}
