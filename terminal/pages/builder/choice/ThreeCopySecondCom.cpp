/*
 * Offers the values of one option as buttons, with a row for a typed range where one of them is a
 * custom range. Presses and valid ranges leave through onValueChosen. The marks follow only when
 * the owner calls setSelection(), and after setValues() the owner has to lay out again, as new
 * parts have no bounds yet.
 */
#include "pages/builder/choice/ThreeCopySecondCom.h"

#include "pages/builder/BuilderStyle.h"

ThreeCopySecondCom::ThreeCopySecondCom() : remarks (builder::dialogField, builder::dialogSubText, 18.0f)
{
    addAndMakeVisible (remarks);
}

void ThreeCopySecondCom::setValues (const juce::String& text, const std::vector<st_xgFactor>& values)
{
    remarks.setText (text);
    items.clear();
    customRow = nullptr;
    for (auto& value : values)
    {
        // There is one row for typing: a second custom range among the values would replace the
        // first.
        if (value.isCustomRange())
        {
            customRow = std::make_unique<CanCustomComponent> (value, builder::dialogField);
            customRow->onChanged = [this] (bool valid)
            {
                // A range that is not valid is reported without its values, so the owner can drop
                // an earlier choice.
                if (! valid && onRangeInvalid)
                    onRangeInvalid();
                if (valid && onValueChosen)
                    onValueChosen (customRow->getCondition());
            };
            addAndMakeVisible (*customRow);
            continue;
        }
        auto item = std::make_unique<SignalItemChildCon> (value);
        item->setLightStyle();                                  // else it is as grey as the panel, and no button
        item->onClick = [this, value]
        {
            if (onValueChosen)
                onValueChosen (value);
        };
        addAndMakeVisible (*item);
        items.push_back (std::move (item));
    }
}

// A ready-made value empties the typed range, since only one of them can be chosen. A selection
// without an id leaves the row alone, or an unfinished range would vanish during typing.
void ThreeCopySecondCom::setSelection (const st_xgFactor& chosen)
{
    for (auto& item : items)
        item->setToggleState (isSameEntry (item->getFactor(), chosen), juce::dontSendNotification);
    if (customRow == nullptr)
        return;
    if (chosen.isCustomRange())
        customRow->setValues (chosen);
    else if (chosen.id.isNotEmpty())                            // else it may just be typed
        customRow->resetRange();
}

int ThreeCopySecondCom::layoutForWidth (int width)
{
    // Stays 0 when there is neither a remark nor a value, which tells the owner that there is
    // nothing to show.
    int bottom = 0;
    if (remarks.getText().isNotEmpty())
    {
        remarks.setBounds (10, 20, width - 20, remarks.layoutForWidth (width - 20));
        bottom = remarks.getBottom() + 5;
    }
    if (! items.empty())
    {
        builder::Rows rows (10, width - 10, 30, juce::jmax (bottom, arrowHeight) + 5);
        for (auto& item : items)
        {
            item->setBounds (rows.next (item->getWidthNeeded()));
            bottom = item->getBottom() + 5;
        }
    }
    if (customRow != nullptr)
    {
        // Alone, the row lies just below the arrow, from 15 to 45, and the height is 50. Below
        // buttons that end at 45 it goes from 55 to 85, and the height is 90.
        customRow->setBounds (0, juce::jmax (bottom, arrowHeight) + 5, width, 30);
        bottom = customRow->getBottom() + 5;
    }
    return bottom;
}
