/*
 * Stacks an optional remark, the options and the list of what is chosen, and keeps the last two in
 * step. A choice in the options and a removal from the chosen list both end in refreshSelection(),
 * which copies the selection over, reports it and lays out again. The owner passes a width down
 * through layoutForWidth(); a changed height goes back up through onHeightChanged.
 */
#include "pages/builder/choice/ConditionCommonDialog.h"

ConditionCommonDialog::ConditionCommonDialog (const st_xgFactor& factor)
    : remarks (builder::dialog, juce::Colour (0xff777777), 18.0f), options (factor.children, factor.childHasMultipleChoices)
{
    remarks.setText (factor.remarks);
    addAndMakeVisible (remarks);
    init();
}

ConditionCommonDialog::ConditionCommonDialog (const st_sellRule& rule)
    : remarks (builder::dialog, juce::Colour (0xff777777), 18.0f), options (rule.children)
{
    init();
}

void ConditionCommonDialog::init()
{
    addAndMakeVisible (options);
    addChildComponent (chosen);
    options.onChosenChanged = [this] { refreshSelection(); };
    options.onHeightChanged = [this] { resized(); };
    chosen.onItemRemoved = [this] (const st_xgFactor& option)
    {
        // The options hold the selection and the chosen list shows a copy, so the removal is made
        // there first.
        options.removeChild (option);
        refreshSelection();
    };
}

void ConditionCommonDialog::setSelectedFactors (const std::vector<st_xgFactor>& factors)
{
    options.setChosenChildren (factors);
    refreshSelection();
}

void ConditionCommonDialog::setSellRuleChoice (const st_sellRule& rule)
{
    options.setChosenItem (rule);
    refreshSelection();
}

void ConditionCommonDialog::refreshSelection()
{
    chosen.setItems (getSelectedFactors());
    chosen.setVisible (! getSelectedFactors().empty());
    if (onSelectionChanged)
        onSelectionChanged();
    resized();
}

int ConditionCommonDialog::layoutForWidth (int newWidth)
{
    width = newWidth;
    resized();
    return contentHeight;
}

void ConditionCommonDialog::resized()
{
    // Goes by the width from layoutForWidth(), not getWidth(), as the owner asks for the height
    // before it sets the size.
    juce::Rectangle<int> next (10, 15, juce::jmax (0, width - 20), 0);
    const auto place = [&] (juce::Component& part, int height, int gap)
    {
        part.setBounds (next.withHeight (height));
        next.setY (part.getBottom() + gap);
    };
    if (remarks.getText().isNotEmpty())
        place (remarks, remarks.layoutForWidth (next.getWidth()), 20);
    place (options, options.layoutForWidth (next.getWidth()), 20);
    if (chosen.isVisible())
        place (chosen, chosen.layoutForWidth (next.getWidth()), 10);

    // The new height is stored before the owner is told, so when it answers with another layout at
    // the same width, the heights match and the calls end.
    if (std::exchange (contentHeight, next.getY()) != next.getY() && onHeightChanged)
        onHeightChanged();
}
