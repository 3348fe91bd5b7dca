/*
 * Builds one row for a chosen condition from its title and the text of describeCondition. Clicking
 * the cross removes the condition from the strategy data by group key and condition.
 * layoutForWidth places the three parts and returns the row's height, at least 24.
 */
#include "pages/builder/chosen/SignalSelectItem.h"

#include "data/strategy/CreateStrategyData.h"
#include "pages/builder/BuilderStyle.h"
#include "pages/builder/choice/ConditionText.h"
#include "widgets/looks/CImageMgr.h"

SignalSelectItem::SignalSelectItem (CreateStrategyData& data, const juce::String& groupKey, const st_xgFactor& condition)
    : description (builder::page, builder::pageText, 20.0f)
{
    builder::setLabel (title, condition.title, builder::pageSubText, 20.0f);
    description.setText (describeCondition (condition));
    ImageSetMgr::setButtonImages (&removeButton, pictures::selectDelete);
    removeButton.setMouseCursor (juce::MouseCursor::PointingHandCursor);
    removeButton.setTitle (juce::String (L"删除") + condition.title);
    removeButton.onClick = [this, &data, groupKey, condition]
    {
        const auto key = groupKey;                              // copies: this goes with its condition
        const auto removed = condition;
        data.removeSelectedCondition (key, removed);
    };
    addAndMakeVisible (title);
    addAndMakeVisible (description);
    addAndMakeVisible (removeButton);
}

int SignalSelectItem::layoutForWidth (int width)
{
    title.setBounds (0, 0, textWidth (title.getFont(), title.getText()) + 10, 24);
    // The description starts at 100 or further right, so short titles line up. With a width of 300
    // and a title ending at 70, x is 100 and the text gets 160; it never gets less than 40.
    const int x = juce::jmax (title.getRight() + 10, 100), textRoom = juce::jmax (40, width - x - 40);
    description.setBounds (x, 2, textRoom, description.layoutForWidth (textRoom));
    removeButton.setBounds (width - 20, 4, 16, 16);
    return juce::jmax (24, description.getBottom());
}
