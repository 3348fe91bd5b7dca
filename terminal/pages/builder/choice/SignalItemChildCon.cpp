/*
 * Draws one factor or one rule as a flat button, with the corner and press handling of
 * CornerButton. The owner sets the toggle state, which colours the button and, together with
 * setShowMark(), brings up the mark.
 */
#include "pages/builder/choice/SignalItemChildCon.h"

#include "pages/builder/BuilderStyle.h"
#include "pictures/Pictures.h"

SignalItemChildCon::SignalItemChildCon (const st_xgFactor& shown)
    : CornerButton (pictures::chahao), factor (shown), background (builder::dialogField)
{
    setButtonText (factor.title);
}

SignalItemChildCon::SignalItemChildCon (const st_sellRule& shown)
    : CornerButton (pictures::chahao), rule (shown), background (builder::dialogField)
{
    setButtonText (rule.title);
}

int SignalItemChildCon::getWidthNeeded() const
{
    // The font has to be the one used in paintButton(), or titles would be cut; 20 leaves 10 on
    // either side.
    return textWidth (makeYaHeiFont (18.0f), getButtonText()) + 20;
}

void SignalItemChildCon::setShowMark (bool show)
{
    showMark = show;
    repaint();
}

bool SignalItemChildCon::pressCorner()
{
    // The press counts as used even without a handler, so it does not run onClick as well.
    if (const auto clicked = onMarkClicked)
        clicked();
    return true;
}

void SignalItemChildCon::paintButton (juce::Graphics& g, bool over, bool)
{
    const bool on = getToggleState();
    g.fillAll (background);
    if (on)
        g.fillAll (builder::accent.withAlpha (0.12f));
    drawCorner (g);
    g.setColour (on || over ? builder::accent : builder::dialogSubText);
    g.setFont (makeYaHeiFont (18.0f));
    g.drawText (getButtonText(), getLocalBounds(), juce::Justification::centred);
}
