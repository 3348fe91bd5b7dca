/*
 * Puts the scrolled content above the footer of the dialog and guards its "确定" button. The button
 * is enabled by each change of the selection and, when pressed, confirm() first has the typed
 * ranges checked. A fault is shown as a tip and leaves the dialog as it is.
 */
#include "pages/builder/choice/ConditionCommonDialogView.h"

#include "widgets/dialogs/QNBubble.h"

ConditionCommonDialogView::ConditionCommonDialogView (const st_xgFactor& factor) : ChoiceDialog (factor.hasAndOrShow), content (factor)
{
    init();
}

ConditionCommonDialogView::ConditionCommonDialogView (const st_sellRule& rule) : ChoiceDialog (false), content (rule)
{
    init();
}

void ConditionCommonDialogView::init()
{
    builder::setDialogScrollBar (viewport);
    viewport.setViewedComponent (&content, false);
    addAndMakeVisible (viewport);
    content.onHeightChanged = [this] { resized(); };
    // Either kind of choice will do: at least one option of a condition, or a rule with an id.
    content.onSelectionChanged = [this]
    { okButton.setEnabled (! content.getSelectedFactors().empty() || content.getSellRuleChoice().id.isNotEmpty()); };
}

// An empty text counts as 0: a maximum of 5 alone passes, a minimum of 5 alone fails because 0 is
// not above it. 10000000 itself is still allowed.
static juce::String faultOf (const st_xgFactor& range)
{
    constexpr double largest = 10000000;
    const double minimum = range.minInputValue.getDoubleValue(), maximum = range.maxInputValue.getDoubleValue();
    if (minimum > largest)
        return L"您输入的最小值不能大于10000000";
    if (maximum > largest)
        return L"您输入的最大值不能大于10000000";
    return maximum <= minimum ? L"输入的最小值不能大于等于最大值" : L"";
}

juce::String ConditionCommonDialogView::findRangeFault() const
{
    for (auto& option : content.getSelectedFactors())
    {
        // Ranges occur on two levels. For one among an option's values the title goes in front, to
        // tell which option is meant.
        if (option.isCustomRange())
            if (const auto fault = faultOf (option); fault.isNotEmpty())
                return fault;
        for (auto& value : option.children)
            if (value.isCustomRange())
                if (const auto fault = faultOf (value); fault.isNotEmpty())
                    return option.title + ":" + fault;
    }
    return {};
}

void ConditionCommonDialogView::confirm()
{
    if (const auto fault = findRangeFault(); fault.isNotEmpty())
        QNBubble::showTipOver (this, fault);
    else
        ChoiceDialog::confirm();
}

void ConditionCommonDialogView::resized()
{
    const auto area = layoutFooter();
    viewport.setBounds (area);
    // Room for the scroll bar is set aside even while it is hidden, so the text does not wrap anew
    // when it appears.
    const int width = area.getWidth() - viewport.getScrollBarThickness();
    content.setSize (width, juce::jmax (content.layoutForWidth (width), area.getHeight()));
}

int runConditionDialog (const juce::String& title, ConditionCommonDialogView& view)
{
    return view.run (title, 400, 480);
}
