#include "pages/drawing/toolbar/Brush.h"

#include "pages/drawing/layer/CLine_Manager.h"
#include "widgets/looks/Colours.h"

Brush::Brush()
{
    setMouseCursor (makePenCursor());
    setBufferedToImage (true);

    if (! LineOptionMgr::getInstance()->getOption (LineOption::pen, style))
        style.Color = 0xffff0000;
    style.id = LineOption::pen;
}

void Brush::lookAndFeelChanged()                                { setMouseCursor (makePenCursor()); }

void Brush::setPenColour (juce::uint32 colour)
{
    style.Color = colour;
    LineOptionMgr::getInstance()->setOption (style);
    repaint();
}

void Brush::setPenThickness (float thickness)
{
    style.Thick = thickness;
    LineOptionMgr::getInstance()->setOption (style);
    repaint();
}

void Brush::mouseDown (const juce::MouseEvent& e)
{
    strokes.emplace_back().path.startNewSubPath (e.position);
}

void Brush::mouseDrag (const juce::MouseEvent& e)
{
    if (strokes.empty())
        return;

    auto& [path, hasLine] = strokes.back();
    const auto last = path.getCurrentPosition();
    path.lineTo (e.position);
    hasLine = true;
    repaint (juce::Rectangle<float> (last, e.position).expanded (2.0f * style.Thick + 2.0f).getSmallestIntegerContainer());
}

void Brush::mouseUp (const juce::MouseEvent&)
{
    if (! strokes.empty() && ! strokes.back().hasLine)
        strokes.pop_back();
}

void Brush::paint (juce::Graphics& g)
{
    g.setColour (juce::Colour (style.Color));
    for (const auto& stroke : strokes)
        g.strokePath (stroke.path, juce::PathStrokeType (2.0f * style.Thick));
}

//======================================================================================================================

void CLineWidthButton::paintButton (juce::Graphics& g, bool over, bool)
{
    if (over || getToggleState())
    {
        g.setColour (juce::Colour (0xff169dff));
        g.fillRoundedRectangle (getLocalBounds().toFloat(), 2.0f);
    }

    const bool isLight = findColour (colours::drawingBody) == juce::Colours::white;
    g.setColour (isLight ? juce::Colour (0xff1c2234) : juce::Colours::white);
    g.fillEllipse (juce::Rectangle<float> (float (lineWidth), float (lineWidth)).withCentre (getLocalBounds().toFloat().getCentre()));
}

CLineColourLookAndFeel::CLineColourLookAndFeel()
{
    for (int id : { juce::PopupMenu::backgroundColourId, juce::PopupMenu::textColourId, juce::PopupMenu::highlightedBackgroundColourId, juce::PopupMenu::highlightedTextColourId })
        setColour (id, juce::Colour (0x00ffffff));
}

void CLineColourLookAndFeel::drawPopupMenuItem (juce::Graphics& g, const juce::Rectangle<int>& area, bool, bool, bool, bool, bool, const juce::String& text,
                                                const juce::String&, const juce::Drawable*, const juce::Colour*)
{
    g.setColour (juce::Colour (juce::uint32 (text.getHexValue64())));
    g.fillRect (area.reduced (1));
}

void CLineColourLookAndFeel::drawComboBox (juce::Graphics& g, int width, int height, bool, int buttonX, int buttonY, int buttonW, int buttonH, juce::ComboBox& box)
{
    g.fillAll (box.findColour (juce::ComboBox::backgroundColourId));
    g.setColour (juce::Colour (juce::uint32 (box.getSelectedId())));
    g.fillRect (0, 0, buttonX - 5, height);
    g.setColour (box.findColour (box.isEnabled() && box.hasKeyboardFocus (false) ? juce::ComboBox::focusedOutlineColourId : juce::ComboBox::outlineColourId));
    g.drawRect (0, 0, width, height);
    g.setColour (juce::Colour (0xff252b33));
    g.fillRect (buttonX - 5, 0, 1, height);

    const float x = float (buttonX) - 2.0f, y = float (buttonY), w = float (buttonW), h = float (buttonH);
    juce::Path arrow;
    arrow.addTriangle (x + 0.5f * w, y + 0.7f * h, x + 0.8f * w, y + 0.4f * h, x + 0.2f * w, y + 0.4f * h);
    g.setColour (box.findColour (juce::ComboBox::arrowColourId).withMultipliedAlpha (box.isEnabled() ? 1.0f : 0.3f));
    g.fillPath (arrow);
}

//======================================================================================================================

CSetBrush::CSetBrush (Brush& brush)
{
    constexpr int radioGroup = 20181024;

    for (int i = 0; i < 3; ++i)
    {
        auto& button = *widths.emplace_back (std::make_unique<CLineWidthButton> (3 + 2 * i));
        const float thickness = float (button.getLineWidth() / 2);
        button.setClickingTogglesState (true);
        button.setRadioGroupId (radioGroup);
        button.setBounds (26 * i + 6, 9, 20, 20);
        button.setToggleState (brush.getPenThickness() == thickness, juce::dontSendNotification);
        button.onClick = [&brush, &button, thickness] { if (button.getToggleState()) brush.setPenThickness (thickness); };
        addAndMakeVisible (button);
    }

    addAndMakeVisible (colour);
    colour.setLookAndFeel (&colourLook);
    for (auto value : { 0xffffe400, 0xffff0000, 0xfffd7dfe, 0xff2367cc, 0xff00ffff, 0xffffffff })
        colour.addItem ("0x" + juce::String::toHexString (juce::int64 (value)), int (value));
    colour.setSelectedId (int (brush.getPenColour()), juce::dontSendNotification);
    colour.onChange = [this, &brush] { brush.setPenColour (juce::uint32 (colour.getSelectedId())); };
    colour.setColour (juce::ComboBox::textColourId, juce::Colour (0x00ffffff));
    colour.setColour (juce::ComboBox::arrowColourId, juce::Colour (0xff666666));
    for (int id : { juce::ComboBox::outlineColourId, juce::ComboBox::focusedOutlineColourId })
        colour.setColour (id, findColour (colours::drawingBorder));
    colour.setBounds (5, 36, 74, 20);
}

CSetBrush::~CSetBrush()                                         { colour.setLookAndFeel (nullptr); }

void CSetBrush::paint (juce::Graphics& g)
{
    g.fillAll (findColour (colours::drawingBody));
    g.setColour (findColour (colours::drawingBorder));
    g.drawRect (getLocalBounds());
}
