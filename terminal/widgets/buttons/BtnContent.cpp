/*
 * Hands the entries to a tab bar and passes the id of a chosen one on to the listener. The custom
 * button beside the bar is built anew with each setButtons.
 */
#include "widgets/buttons/BtnContent.h"

#include "widgets/looks/Fonts.h"

BtnContent::BtnContent()                             { addAndMakeVisible (tabBar); }

void BtnContent::setButtons (std::vector<TabItem> entries, bool custom)
{
    tabBar.setButtons (std::move (entries));
    customButton.reset();
    if (custom)
    {
        customButton = std::make_unique<SubHvButton> (juce::String (L"自定义"), SubHvButton::rectangle);
        customButton->setFont (makeYaHeiFont (16.0f));
        customButton->setShowArrow (true);
        // A click leaves the keyboard focus where it was.
        customButton->setWantsKeyboardFocus (false);
        customButton->onClick = [this]
        {
            // Looked up at the click, so onCustom may be set after setButtons.
            if (onCustom)
                onCustom();
        };
        addAndMakeVisible (*customButton);
    }
    // The size has not changed, so JUCE would not call this by itself.
    resized();
}

void BtnContent::tabChanged (CTabBarComponent*, const juce::String& id, int, const juce::String&)
{
    if (owner != nullptr && id.isNotEmpty())
        owner->buttonClicked (id);
}

void BtnContent::paint (juce::Graphics& g)
{
    if (! paintBackground)
        return;
    g.setColour (findColour (colours::chartTabLine));
    g.fillRect (0, getHeight() - 1, getWidth(), 1);
}

void BtnContent::resized()
{
    auto area = getLocalBounds();
    // At a width of 500 the button spans 433 to 495 and the bar ends at 426.
    if (customButton != nullptr)
        customButton->setBounds (area.removeFromRight (67).withTrimmedRight (5));
    tabBar.setBounds (area.withTrimmedRight (7));
}
