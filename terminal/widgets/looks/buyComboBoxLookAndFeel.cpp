/*
 * Paints combo boxes and their popup lists flat and dark, with one font for both. The closed box
 * takes its colours from the component, so a page can recolour a single box. The list uses the
 * constants below, apart from the text of inactive items, which comes from the look.
 */
#include "widgets/looks/buyComboBoxLookAndFeel.h"

#include "widgets/looks/Fonts.h"

static const juce::Colour outline (0xff363636), text (0xfff0f0f0), highlight (0xff2a323d);

juce::Font buyComboBoxLookAndFeel::getComboBoxFont (juce::ComboBox&)  { return makeYaHeiFont (20.0f); }
juce::Font buyComboBoxLookAndFeel::getPopupMenuFont()                 { return makeYaHeiFont (20.0f); }

void buyComboBoxLookAndFeel::drawComboBox (juce::Graphics& g, int width, int height, bool, int buttonX, int buttonY, int buttonW, int buttonH,
                                           juce::ComboBox& box)
{
    g.fillAll (box.findColour (juce::ComboBox::backgroundColourId));
    // The argument false leaves out focus held by a child, such as the label while its text is
    // edited.
    const bool focused = box.isEnabled() && box.hasKeyboardFocus (false);
    g.setColour (box.findColour (focused ? juce::ComboBox::focusedOutlineColourId : juce::ComboBox::outlineColourId));
    g.drawRect (0, 0, width, height);

    const float x = float (buttonX), y = float (buttonY), w = float (buttonW), h = float (buttonH);
    // The two heights swap when the list opens. With h 20 the tip lies at 13 and the base at 9, so
    // the arrow points down; open, they are 9 and 13 and it points up.
    const float tip = box.isPopupActive() ? 0.45f : 0.65f, base = 1.1f - tip;
    juce::Path arrow;
    arrow.addTriangle (x + 0.5f * w, y + tip * h, x + 0.7f * w, y + base * h, x + 0.3f * w, y + base * h);
    g.setColour (box.findColour (juce::ComboBox::arrowColourId).withMultipliedAlpha (box.isEnabled() ? 1.0f : 0.3f));
    g.fillPath (arrow);
}

// It stands for a choice of its own here, not for a missing one.
void buyComboBoxLookAndFeel::drawComboBoxTextWhenNothingSelected (juce::Graphics& g, juce::ComboBox& box, juce::Label& label)
{
    // Taking the label's own border off its bounds lines this text up with that of a selected
    // item.
    g.setFont (getComboBoxFont (box));
    g.setColour (box.findColour (juce::ComboBox::textColourId));
    g.drawFittedText (box.getTextWhenNothingSelected(), getLabelBorderSize (label).subtractedFrom (label.getBounds()), label.getJustificationType(), 1);
}

void buyComboBoxLookAndFeel::drawPopupMenuBackground (juce::Graphics& g, int width, int height)
{
    g.fillAll (juce::Colours::black);
    g.setColour (outline);
    g.drawRect (0, 0, width, height);
}

void buyComboBoxLookAndFeel::drawPopupMenuItem (juce::Graphics& g, const juce::Rectangle<int>& area, bool, bool active, bool highlighted, bool, bool,
                                                const juce::String& itemText, const juce::String& shortcut, const juce::Drawable*, const juce::Colour*)
{
    // One pixel stays free at each side so that items don't paint over the frame of the menu
    // background.
    auto item = area.reduced (1, 0);
    g.setColour (highlighted ? highlight : juce::Colours::black);
    g.fillRect (item);
    g.setColour (active ? text : findColour (colours::menuInactiveText));
    auto font = getPopupMenuFont();
    // The font shrinks to fit low items: an area 13 high allows at most 10.
    font.setHeight (juce::jmin (font.getHeight(), float (area.getHeight()) / 1.3f));
    g.setFont (font);
    item = item.withTrimmedLeft (15).withTrimmedRight (3);
    g.drawFittedText (itemText, item, juce::Justification::centredLeft, 1);
    if (shortcut.isNotEmpty())
        g.drawText (shortcut, item.withTrimmedRight (5), juce::Justification::centredRight, true);
}
