/*
 * Edits the parameters of several formulas, one tab each. Selecting a tab runs showFormula, which
 * swaps the page of parameter rows and connects its changes to the owner's callback. The restore
 * button acts on the page that shows, and the other button ends the dialog with 1.
 */
#include "pages/kchart/dialogs/CFormulaParamter.h"

#include "widgets/buttons/KeyFocus.h"
#include "widgets/dialogs/CQNCommonDialog.h"
#include "widgets/looks/Colours.h"
#include "widgets/looks/Fonts.h"

void QNViewPort::paintOverChildren (juce::Graphics& g)
{
    // Drawn after the children, because the page would cover a frame drawn in paint.
    g.setColour (juce::Colour (0xff404040));
    g.fillRect (0, 0, 1, getHeight());
    g.fillRect (0, getHeight() - 1, getWidth(), 1);
    g.fillRect (getWidth() - 1, 0, 1, getHeight());
}

CFormulaParamter::CFormulaParamter()
{
    // Must be set before setTabs, since the bar selects the first tab added to it and that
    // selection brings up the first page.
    tabs.onTabSelected = [this] (const juce::String& name) { showFormula (name); };
    viewPort.setScrollBarThickness (13);
    viewPort.setScrollBarsShown (true, false);
    viewPort.getVerticalScrollBar().setColour (juce::ScrollBar::thumbColourId, juce::Colour (0xff9c9fa9));
    hint.setText (juce::String (L"修改参数可立即查看效果"), juce::dontSendNotification);
    hint.setColour (juce::Label::textColourId, juce::Colour (0xffa0a7b9));
    hint.setFont (makeYaHeiFont (16.0f));
    hint.setJustificationType (juce::Justification::centredLeft);
    for (auto* button : { &okButton, &restoreButton })
    {
        button->setCornerSize (3);
        button->setFont (makeYaHeiFont (16.0f));
    }
    restoreButton.setColour (colours::buttonBackground, juce::Colour (0xfffafafa));
    restoreButton.setColour (colours::buttonBackgroundOver, juce::Colour (0xfffafafa).withAlpha (0.7f));
    restoreButton.setColour (colours::buttonText, juce::Colour (0xff333333));
    restoreButton.setColour (colours::buttonTextOver, juce::Colour (0xff333333));
    restoreButton.setColour (colours::buttonOutline, juce::Colour (0xffa0a0a0));
    restoreButton.setColour (colours::buttonOutlineOver, juce::Colour (0xffa0a0a0));

    okButton.onClick = [this] { endDialog (*this, 1); };
    restoreButton.onClick = [this]
    {
        if (page != nullptr)
            page->restoreDefaults();
    };
    for (juce::Component* child : std::initializer_list<juce::Component*> { &tabs, &viewPort, &hint, &okButton, &restoreButton })
        addAndMakeVisible (child);
    setTabOrder ({ &tabs, &viewPort, &okButton });
}

void CFormulaParamter::setTabs (const juce::StringArray& names)
{
    // Clearing selects no tab, which arrives in showFormula as an empty name and removes the old
    // page.
    tabs.clearTabs();
    for (const auto& name : names)
        tabs.addTab (name, juce::Colour (0xfffafafa), -1);
}

void CFormulaParamter::showFormula (const juce::String& name)
{
    // The view lets go of the old page before the assignment below destroys it. The false leaves
    // ownership with page.
    viewPort.setViewedComponent (nullptr, false);
    page = name.isEmpty() ? nullptr : makeParameterRows (name);
    if (page == nullptr)
        return;
    // The name is copied, so the page reports its own formula; the callback is looked up at each
    // change and may be set after the tabs.
    page->onChange = [this, name]
    {
        if (changed)
            changed (name);
    };
    viewPort.setViewedComponent (page.get(), false);
}

void CFormulaParamter::paint (juce::Graphics& g)     { g.fillAll (juce::Colours::white); }

void CFormulaParamter::resized()
{
    // Each cut takes from what the one before left. At 400 x 460 the rows get the rest, 360 wide
    // from y = 46 to 384.
    auto area = getLocalBounds().reduced (20);
    tabs.setBounds (area.removeFromTop (26));
    auto buttons = area.removeFromBottom (26);
    restoreButton.setBounds (buttons.removeFromLeft (100));
    okButton.setBounds (buttons.removeFromRight (70));
    hint.setBounds (area.removeFromBottom (30));
    viewPort.setBounds (area);
}
