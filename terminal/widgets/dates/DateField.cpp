/*
 * Draws the field that the date bars share and opens their pop-ups. paint works from the values a
 * bar has set in the field and from the bar's size and enabled state, so a bar has to repaint
 * itself after a change. open finds the place for the box, gives the content away and returns the
 * box for the bar to dismiss later.
 */
#include "widgets/dates/DateField.h"

#include "widgets/dialogs/CFixDockCallOutBox.h"
#include "widgets/looks/CImageMgr.h"
#include "widgets/looks/Fonts.h"
#include "widgets/looks/Palette.h"

DateField::DateField()
    : font (makeYaHeiFont (18.0f))
{
    std::vector<juce::Image> images;
    // Without the pictures icon stays invalid; paint then leaves it out and gives its room to the
    // text.
    if (CImageMgr::getInstance()->getImages (pictures::date, images) && images.size() >= 2)
        icon = images[0];
}

void DateField::paint (juce::Graphics& g, const juce::Component& bar, const juce::String& text) const
{
    const auto enabled = bar.isEnabled();
    const auto area = bar.getLocalBounds();
    g.setColour (enabled ? background : juce::Colour (0xff242424));
    g.fillRoundedRectangle (area.toFloat(), cornerSize);
    g.setColour (juce::Colour (hover && enabled ? palette::blue : 0xff363636));
    // The inset of half a pixel centres the one-pixel outline on the edge pixels, which keeps it
    // inside the bar.
    if (cornerSize > 0.0f)
        g.drawRoundedRectangle (area.toFloat().reduced (0.5f), cornerSize, 1.0f);
    else
        g.drawRect (area, 1);

    if (icon.isValid())
        g.drawImageAt (icon, area.getWidth() - 25, (area.getHeight() - icon.getHeight()) / 2);
    g.setFont (font);
    g.setColour (enabled ? textColour : juce::Colour (0xff555555));
    g.drawText (text, area.withTrimmedLeft (10).withTrimmedRight (icon.isValid() ? 27 : 0),
                juce::Justification::centredLeft, true);
}

CFixDockCallOutBox* DateField::open (juce::Component& bar, std::unique_ptr<juce::Component> content, int position)
{
    auto target = bar.getScreenBounds().translated (0, 5);
    if (const auto* window = bar.findParentComponentOfClass<juce::DocumentWindow>())
    {
        const auto frame = window->getScreenBounds();
        const auto beyond = target.getX() + content->getWidth() - frame.getRight();
        // A target at x 1500 with content 560 wide and a window ending at 1920 is 140 beyond. It
        // moves left by 145 to 1355, provided the window starts left of 1360.
        if (beyond > 0 && frame.getX() < target.getX() - beyond)
            target.translate (-beyond - 5, 0);
    }
    using Box = CFixDockCallOutBox;
    const auto* display = juce::Desktop::getInstance().getDisplays().getDisplayForRect (target);
    if (display != nullptr && target.getBottom() + content->getHeight() > display->userArea.getBottom()
        && (position == Box::belowLeft || position == Box::belowRight))
    {
        position = position == Box::belowLeft ? Box::aboveLeft : Box::aboveRight;
        // Turns the gap of 5 below the bar into a gap of 5 above it.
        target.translate (0, -10);
    }
    // The content's size is read above, because release empties the pointer.
    auto* box = CFixDockCallOutBox::launchAsynchronously (
        content.release(), target, position, juce::Colour (0xffadd8e6), juce::Colours::white, nullptr, 0.0f);
    box->setBubbleShape (0.0f, 0.0f, {});
    return box;
}
