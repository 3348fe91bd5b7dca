/*
 * Lets the user choose how falling and rising candles are filled and which colours limit-up and
 * limit-down bars have, and draws the choice on sample candles. The two combo boxes pass their ids
 * to the preview at each change and, on OK, leave as one packed number through endDialog. The
 * colours travel another way: a colour selector in a call-out reports to changeListenerCallback,
 * which updates swatch and preview, and the owner reads them from the getters.
 */
#include "pages/kchart/dialogs/KStyleSet.h"

#include "widgets/dialogs/CQNCommonDialog.h"
#include "widgets/looks/Fonts.h"

static const juce::Colour captionInk (0xff333333);
// These become the component name of a colour selector, by which changeListenerCallback tells
// which swatch it belongs to.
static const char* const limitUp = "ZTBrushColor";
static const char* const limitDown = "DTBrushColor";

static juce::Colour lookColour (int id)                         { return juce::LookAndFeel::getDefaultLookAndFeel().findColour (id); }

KStyleSet::KStyleSet()
{
    for (const auto& [id, colour] : { std::pair<int, juce::Colour> (juce::ComboBox::outlineColourId, juce::Colours::grey), { juce::ComboBox::buttonColourId, juce::Colours::grey },
                                      { juce::ComboBox::backgroundColourId, juce::Colours::white }, { juce::ComboBox::textColourId, captionInk },
                                      { juce::ComboBox::arrowColourId, captionInk }, { juce::PopupMenu::backgroundColourId, juce::Colour (0xfffafafa) },
                                      { juce::PopupMenu::textColourId, captionInk }, { juce::PopupMenu::highlightedBackgroundColourId, juce::Colour (0xffc2c2c2) },
                                      { juce::PopupMenu::highlightedTextColourId, juce::Colours::white } })
        boxLook.setColour (id, colour);

    const wchar_t* const texts[] { L"阴 线", L"阳 线", L"涨 停", L"跌 停" };
    for (int i = 0; i < 4; ++i)
    {
        captions[i].setText (texts[i], juce::dontSendNotification);
        captions[i].setJustificationType (juce::Justification::centred);
        captions[i].setBorderSize ({});
    }
    previewTitle.setText (L"图效预览", juce::dontSendNotification);
    for (auto* label : { captions, captions + 1, captions + 2, captions + 3, &previewTitle })
    {
        label->setFont (makeYaHeiFont (18.0f));
        label->setColour (juce::Label::textColourId, captionInk);
        addAndMakeVisible (label);
    }
    // The item ids are the CK_View style values themselves, so getStyles and setStyles need no
    // translation.
    for (auto* box : { &falling, &rising })
    {
        box->setLookAndFeel (&boxLook);
        box->addItem (L"空心线", CK_View::hollow);
        box->addItem (L"实心线", CK_View::solid);
        box->onChange = [this] { preview.setStyles (getStyles()); };
        addAndMakeVisible (box);
    }
    up.setColour (lookColour (colours::candleLimitUp));
    down.setColour (lookColour (colours::candleLimitDown));
    up.onClick = [this] { choose (up, limitUp); };
    down.onClick = [this] { choose (down, limitDown); };

    cancelButton.setColour (colours::buttonBackground, juce::Colour (0xff999999));
    cancelButton.setColour (colours::buttonBackgroundOver, juce::Colour (0xff999999).darker (0.4f));
    for (const int id : { int (colours::buttonText), int (colours::buttonTextOver) })
        cancelButton.setColour (id, juce::Colours::white);
    for (auto* button : { &okButton, &cancelButton })
    {
        button->setCornerSize (3);
        button->setFont (makeYaHeiFont (18.0f));
    }
    // Falling 2 and rising 1 would give 2 * 65536 + 1 = 131073; dividing by 65536 gives back the 2
    // and the remainder the 1. Combo box ids are never 0, so with both boxes set the result can't
    // be mistaken for the 0 of cancel.
    okButton.onClick = [this] { endDialog (*this, falling.getSelectedId() * 65536 + rising.getSelectedId()); };
    okButton.setExplicitFocusOrder (1);
    cancelButton.onClick = [this] { endDialog (*this, 0); };
    for (juce::Component* child : std::initializer_list<juce::Component*> { &up, &down, &okButton, &cancelButton, &preview })
        addAndMakeVisible (child);
    // Has to follow addItem, because a box can't select an id it doesn't have yet.
    setStyles ({ CK_View::solid, CK_View::hollow });
    setSize (500, 350);
}

KStyleSet::~KStyleSet()
{
    // The boxes don't own boxLook; they let go of it before it is destroyed.
    for (auto* box : { &falling, &rising })
        box->setLookAndFeel (nullptr);
}

// The boxes are set without notification, so their onChange doesn't run and the preview is told
// directly.
void KStyleSet::setStyles (CK_View::Styles styles)
{
    falling.setSelectedId (styles.first, juce::dontSendNotification);
    rising.setSelectedId (styles.second, juce::dontSendNotification);
    preview.setStyles (styles);
}

// Opens a selector beside the swatch and returns at once; the call-out box takes ownership of it.
// The current colour is set silently and before the listener is added, so that opening the
// selector doesn't count as a choice. Without a parent component the call-out goes on the desktop,
// which is why the bounds are those on the screen.
void KStyleSet::choose (ColorButton& swatch, const juce::String& name)
{
    using Selector = juce::ColourSelector;
    auto selector = std::make_unique<Selector> (Selector::showColourAtTop | Selector::showSliders | Selector::showColourspace | Selector::showAlphaChannel, 4, 7);
    selector->setName (name);
    selector->setCurrentColour (swatch.getColour(), juce::dontSendNotification);
    selector->setColour (Selector::backgroundColourId, juce::Colours::transparentBlack);
    selector->setColour (Selector::labelTextColourId, juce::Colours::white);
    selector->addChangeListener (this);
    selector->setSize (200, 250);
    juce::CallOutBox::launchAsynchronously (std::move (selector), swatch.getScreenBounds(), nullptr);
}

void KStyleSet::changeListenerCallback (juce::ChangeBroadcaster* source)
{
    const auto* selector = dynamic_cast<juce::ColourSelector*> (source);
    if (selector == nullptr)
        return;
    (selector->getName() == limitUp ? up : down).setColour (selector->getCurrentColour());
    // Set with the first change in a selector and not taken back, even if the user returns to the
    // old colour.
    coloursChosen = true;
    preview.setColours (up.getColour(), down.getColour());
}

void KStyleSet::resized()
{
    auto area = getLocalBounds().reduced (15);
    auto left = area.removeFromLeft (280);
    previewTitle.setBounds (left.removeFromTop (30));
    preview.setBounds (left);
    area.removeFromLeft (10);
    auto last = area.removeFromBottom (30);
    // Same order as the texts in the constructor, as captions[i] stands before controls[i].
    juce::Component* const controls[] { &falling, &rising, &up, &down };
    for (int i = 0; i < 4; ++i)
    {
        // Four rows of 30 + 30 take 240 of the 290 pixels left above the buttons in a dialog 350
        // high.
        area.removeFromTop (30);
        auto row = area.removeFromTop (30);
        captions[i].setBounds (row.removeFromLeft (50));
        controls[i]->setBounds (row.reduced (0, 3));
    }
    cancelButton.setBounds (last.removeFromRight (70));
    last.removeFromRight (10);
    okButton.setBounds (last.removeFromRight (70));
}

//======================================================================================================================
// The samples stay the same while the user tries styles, so that he sees what a choice changes.
KStyleSet::Preview::Preview() : up (lookColour (colours::candleLimitUp)), down (lookColour (colours::candleLimitDown))
{
    // paint fills the whole area, so JUCE needn't draw what lies behind.
    setOpaque (true);
    auto& random = juce::Random::getSystemRandom();
    for (int i = 0; i < 20; ++i)
        candles.emplace_back (random.nextFloat(), random.nextFloat());
}

void KStyleSet::Preview::setColours (juce::Colour limitUpColour, juce::Colour limitDownColour)
{
    up = limitUpColour;
    down = limitDownColour;
    repaint();
}

// In the dialog the preview is 280 x 290, so area is 260 x 260 and x runs from 6 to 258 in steps
// of 18. That makes 15 candles, fewer than the 20 samples; a wider preview would start them over.
void KStyleSet::Preview::paint (juce::Graphics& g)
{
    static constexpr int step = 18, body = 12, wick = 12;
    g.fillAll (lookColour (colours::panel));
    const auto area = getLocalBounds().reduced (10, 15);
    size_t next = 0;
    for (int x = 6; x < area.getWidth(); x += step)
    {
        const auto& [open, close] = candles[next++ % candles.size()];
        // With a width of 260 this holds for x between 224 and 242, which is the candle at 240.
        // The limit-down candle is the one before it, at 222, and an ordinary one follows at 258.
        const bool isLimitUp = x > area.getWidth() - 2 * step && x < area.getWidth() - step;
        const bool isLimitDown = x > area.getWidth() - 3 * step && x < area.getWidth() - 2 * step;
        // The two limit candles have a fixed direction whatever their sample says, so limit-up
        // takes the rising style and limit-down the falling one.
        const bool rises = isLimitUp || (! isLimitDown && close >= open);
        // The 100 pixels taken off leave room for the offset of 30 and the wicks. With a height of
        // 260 the range is 160: a sample of 0.25 and 0.75 gives a body from 45 + 40 = 85, 80
        // pixels high. Equal values still give one pixel.
        const float range = float (area.getHeight() - 100), low = juce::jmin (open, close), high = juce::jmax (open, close);
        const juce::Rectangle<int> box (x, area.getY() + 30 + int (low * range), body, juce::jmax (1, int ((high - low) * range)));

        g.setColour (isLimitUp ? up : isLimitDown ? down : lookColour (rises ? colours::candleRise : colours::candleFall));
        if ((rises ? styles.second : styles.first) == CK_View::solid)
            g.fillRect (box);
        else
            g.drawRect (box);
        g.fillRect (x + body / 2, box.getY() - wick, 1, wick);
        g.fillRect (x + body / 2, box.getBottom(), 1, wick);
    }
    g.setColour (juce::Colours::grey);
    g.drawRect (getLocalBounds());
}
