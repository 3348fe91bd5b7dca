/*
 * Joins a picture button and a label, which live in the owner's component, into one radio choice.
 * A click on the label is turned into a click on the mark, so the toggle state lives in the mark
 * alone and both ways lead to onSelected. The object listens to the mouse events of both parts to
 * colour the text on hover. It holds both parts and their shared look, and takes the links apart
 * again in its destructor.
 */
#include "widgets/buttons/CRadioButton.h"

#include "widgets/looks/CImageMgr.h"
#include "widgets/looks/Fonts.h"

struct CRadioButton::CLabel : juce::Label
{
    using Label::Label;
    std::function<void()> onClick;

    void mouseUp (const juce::MouseEvent& event) override
    {
        // The base class finishes with the release first, since onClick runs the owner's code.
        Label::mouseUp (event);
        if (onClick)
            onClick();
    }
};

// Neither the mark nor the text is dimmed when disabled.
struct CRadioButton::CLabelLookAndFeel : juce::LookAndFeel_V2
{
    void drawLabel (juce::Graphics& g, juce::Label& l) override
    {
        g.fillAll (l.findColour (juce::Label::backgroundColourId));
        const auto font = getLabelFont (l);
        const auto area = getLabelBorderSize (l).subtractedFrom (l.getLocalBounds());
        g.setColour (l.findColour (juce::Label::textColourId));
        g.setFont (font);
        // Allows as many lines as fit the height, but at least one: 50 pixels with a font 20 high
        // give two lines.
        g.drawFittedText (l.getText(), area, l.getJustificationType(),
                          juce::jmax (1, int (float (area.getHeight()) / font.getHeight())), l.getMinimumHorizontalScale());
        g.setColour (l.findColour (juce::Label::outlineColourId));
        g.drawRect (l.getLocalBounds());
    }

    juce::Typeface::Ptr getTypefaceForFont (const juce::Font& font) override
    {
        // Asks the default look, so that this private one does not bring in a typeface of its own.
        return getDefaultLookAndFeel().getTypefaceForFont (font);
    }

    void drawImageButton (juce::Graphics& g, juce::Image* image, int x, int y, int w, int h, const juce::Colour& overlay,
                          float opacity, juce::ImageButton&) override
    {
        const auto toPlace = juce::RectanglePlacement (juce::RectanglePlacement::stretchToFit)
                                 .getTransformToFit (image->getBounds().toFloat(), juce::Rectangle<int> (x, y, w, h).toFloat());
        // An opaque overlay would hide the picture, so the picture is skipped; a half transparent
        // one is laid over it using the picture's alpha as the mask. The constructor passes
        // transparent overlays, so the plain picture is drawn.
        if (! overlay.isOpaque())
        {
            g.setOpacity (opacity);
            g.drawImageTransformed (*image, toPlace);
        }
        if (! overlay.isTransparent())
        {
            g.setColour (overlay);
            g.drawImageTransformed (*image, toPlace, true);
        }
    }
};

CRadioButton::CRadioButton (int group, bool initiallyOn, const juce::String& text)
    : lookAndFeel (std::make_shared<CLabelLookAndFeel>()), toggle (std::make_shared<juce::ImageButton>()),
      label (std::make_shared<CLabel> (juce::String(), text))
{
    std::vector<juce::Image> images;
    // If the pictures can't be had, both images stay null and have a width of 0: the mark then
    // takes no room and the text begins after the gap.
    if (CImageMgr::getInstance()->getImages (pictures::conditionSelectBtn, images))
    {
        offImage = images[0];
        onImage = images[1];
        // The "on" picture goes in as the down image, which a juce::ImageButton also shows while
        // it is toggled on.
        toggle->setImages (false, false, true, offImage, 1.0f, {}, offImage, 1.0f, {}, onImage, 1.0f, {});
    }
    toggle->setClickingTogglesState (true);
    // JUCE looks for the other members of a radio group among siblings, so choices exclude each
    // other only if their marks have the same parent.
    toggle->setRadioGroupId (group, juce::sendNotification);
    toggle->setToggleState (initiallyOn, juce::dontSendNotification);
    toggle->setLookAndFeel (lookAndFeel.get());
    // The mark is not a child of this component, so its mouse events arrive here only through a
    // listener.
    toggle->addMouseListener (this, true);
    toggle->onClick = [this]
    {
        // Called through a copy, so that the function stays intact if the callback replaces
        // onSelected. Nothing of this object is used after it.
        if (const auto selected = onSelected; selected && toggle->getToggleState())
            selected();
    };

    label->setBorderSize ({});
    label->setJustificationType (juce::Justification::centredLeft);
    label->setLookAndFeel (lookAndFeel.get());
    label->addMouseListener (this, true);
    // Takes the same path as a click on the mark, with the radio group and onSelected included.
    // JUCE delivers it later, from the message loop.
    label->onClick = [this] { toggle->triggerClick(); };
}

// The lambdas hold a bare this and the parts point to a look owned here, so these links must be
// cut before the members go.
CRadioButton::~CRadioButton()
{
    toggle->onClick = {};
    label->onClick = {};
    for (auto* item : { static_cast<juce::Component*> (toggle.get()), static_cast<juce::Component*> (label.get()) })
    {
        item->setLookAndFeel (nullptr);
        item->removeMouseListener (this);
    }
}

void CRadioButton::addToParent (juce::Component* parent)
{
    if (parent == nullptr)
        return;
    parent->addAndMakeVisible (*toggle);
    parent->addAndMakeVisible (*label);
}

// Centres the mark, taken to be square, and gives the text the rest. For an area at (10, 20) of
// 200 x 30 with a mark of 16 and a gap of 2, the mark goes to (10, 27) and the label starts at x =
// 28 with a width of 182.
void CRadioButton::setItemBounds (juce::Rectangle<int> area)
{
    const int mark = onImage.getWidth();
    toggle->setBounds (area.getX(), area.getY() + (area.getHeight() - mark) / 2, mark, mark);
    label->setBounds (area.withTrimmedLeft (mark + textGap));
}

juce::Rectangle<int> CRadioButton::getItemBounds() const
{
    return { toggle->getX(), toggle->getY(), toggle->getWidth() + textGap + label->getWidth(), label->getHeight() };
}

int CRadioButton::getPreferredWidth() const
{
    // Depends on the current font and gap, so set these before asking.
    return onImage.getWidth() + textGap + textWidth (label->getFont(), label->getText());
}

void CRadioButton::setTextColour (juce::Colour colour)
{
    // Kept besides being set on the label, because mouseExit needs it to undo the hover colour.
    ownTextColour = colour;
    hasOwnTextColour = true;
    label->setColour (juce::Label::textColourId, colour);
}

void CRadioButton::setToggleState (bool on, juce::NotificationType notify)  { toggle->setToggleState (on, notify); }
bool CRadioButton::getToggleState() const                                   { return toggle->getToggleState(); }
void CRadioButton::setFont (const juce::Font& font)                         { label->setFont (font); }
juce::String CRadioButton::getText() const                                  { return label->getText(); }

void CRadioButton::setItemsEnabled (bool takeFocus)
{
    toggle->setMouseClickGrabsKeyboardFocus (takeFocus);
    label->setMouseClickGrabsKeyboardFocus (takeFocus);
}

bool CRadioButton::isItem (const juce::MouseEvent& event) const
{
    // The handlers also receive events of this component itself, which must not colour the text. A
    // disabled label does not react to hover.
    return label->isEnabled() && (event.eventComponent == toggle.get() || event.eventComponent == label.get());
}

void CRadioButton::mouseEnter (const juce::MouseEvent& event)
{
    if (isItem (event))
        label->setColour (juce::Label::textColourId, juce::Colour (0xff169dff));
}

void CRadioButton::mouseExit (const juce::MouseEvent& event)
{
    // A colour set by the owner comes first; otherwise clickable decides between white and dark
    // grey.
    if (isItem (event))
        label->setColour (juce::Label::textColourId, hasOwnTextColour ? ownTextColour
                                                     : clickable      ? juce::Colours::white
                                                                      : juce::Colour (0xff333333));
}
