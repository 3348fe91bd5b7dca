#include "pages/trade/TradeComboBoxLookAndFeel.h"

#include "pages/trade/TradeStyle.h"
#include "widgets/looks/CImageMgr.h"

juce::Font TradeComboBoxLookAndFeel::getComboBoxFont (juce::ComboBox&)     { return makeYaHeiFont (18.0f); }
juce::Font TradeComboBoxLookAndFeel::getPopupMenuFont()                    { return makeYaHeiFont (16.0f); }

void TradeComboBoxLookAndFeel::drawComboBox (juce::Graphics& g, int width, int height, bool, int x, int y, int w, int h, juce::ComboBox& box)
{
    g.fillAll (box.findColour (juce::ComboBox::backgroundColourId));
    g.setColour (box.isEnabled() && box.hasKeyboardFocus (true) ? trade::outline : box.findColour (juce::ComboBox::outlineColourId));
    g.drawRect (0, 0, width, height);

    const bool over = box.isMouseOver (true);
    std::vector<juce::Image> arrow;
    CImageMgr::getInstance()->getImages (box.isPopupActive() ? (over ? pictures::comboxNormalUp : pictures::comboxHoverUp)
                                                             : (over ? pictures::comboboxNormalDown : pictures::comboboxHoverDown), arrow);
    if (! arrow.empty())
        g.drawImageAt (arrow.front(), x + (w - arrow.front().getWidth()) / 2, y + (h - arrow.front().getHeight()) / 2);
}

void TradeComboBoxLookAndFeel::drawPopupMenuBackground (juce::Graphics& g, int width, int height)
{
    g.fillAll (juce::Colour (0xff060606));
    g.setColour (trade::outline);
    g.drawRect (0, 0, width, height);
}

void TradeComboBoxLookAndFeel::drawPopupMenuItem (juce::Graphics& g, const juce::Rectangle<int>& area, bool separator, bool active, bool highlighted, bool,
                                                  bool, const juce::String& text, const juce::String&, const juce::Drawable*, const juce::Colour*)
{
    if (separator)
    {
        const auto middle = area.reduced (5, 0).withSizeKeepingCentre (area.getWidth() - 10, 2);
        g.setColour (juce::Colour (0x33000000));
        g.fillRect (middle.withHeight (1));
        g.setColour (juce::Colour (0x66ffffff));
        g.fillRect (middle.withTrimmedTop (1));
        return;
    }
    const auto row = area.reduced (1, 0);
    g.setColour (juce::Colour (highlighted ? 0xff2a323d : 0xff060606));
    g.fillRect (row);
    g.setColour (! active ? findColour (colours::menuInactiveText) : highlighted ? trade::text : trade::caption);
    auto font = getPopupMenuFont();
    font.setHeight (juce::jmin (font.getHeight(), float (area.getHeight()) / 1.3f));
    g.setFont (font);
    g.drawFittedText (text, row.withTrimmedLeft (8).withTrimmedRight (3), juce::Justification::centredLeft, 1);
}

void setUpComboBox (juce::ComboBox& box, juce::LookAndFeel& look)
{
    using Box = juce::ComboBox;
    trade::setColours (box, { { Box::textColourId, trade::text }, { Box::backgroundColourId, juce::Colours::black }, { Box::outlineColourId, trade::outline },
                              { Box::buttonColourId, juce::Colour (0xff242424) }, { Box::arrowColourId, juce::Colour (0xff6f7680) } });
    box.setLookAndFeel (&look);
}
