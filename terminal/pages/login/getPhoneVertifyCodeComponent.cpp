/*
 * Draws random digits into a picture and compares them with what is typed in the field beside it.
 * The owner must call generateCode() first; until then the code is empty and isMatching() is
 * false. A click on the picture, or Return on a wrong entry, makes a new code and clears the
 * field.
 */
#include "pages/login/getPhoneVertifyCodeComponent.h"

#include "widgets/looks/Fonts.h"

static constexpr int pictureWidth = 60;

getPhoneVertifyCodeComponent::getPhoneVertifyCodeComponent()
{
    using Editor = juce::TextEditor;
    input.setTextToShowWhenEmpty (L"请输入", juce::Colour (0xff9a9a9a));
    // The same length as the codes made below; a longer code could not be typed in.
    input.setInputRestrictions (4, "0123456789");
    input.setPopupMenuEnabled (false);
    input.setIndents (9, 4);
    input.setEscapeAndReturnKeysConsumed (false);               // Escape closes the window
    for (const auto& [id, colour] : { std::pair (Editor::backgroundColourId, juce::Colours::white), std::pair (Editor::textColourId, juce::Colour (0xff333333)),
                                      std::pair (Editor::highlightColourId, juce::Colour (0xff169dff)), std::pair (Editor::highlightedTextColourId, juce::Colours::white),
                                      std::pair (Editor::outlineColourId, juce::Colours::white), std::pair (Editor::focusedOutlineColourId, juce::Colours::white) })
        input.setColour (id, colour);
    input.setColour (juce::CaretComponent::caretColourId, juce::Colours::black);
    input.applyFontToAllText (makeYaHeiFont (20.0f));
    input.addListener (this);
    // The picture is rendered 60 wide and at full height but shown one pixel narrower and two
    // lower, to leave the frame visible.
    picture.setImagePlacement (juce::RectanglePlacement::stretchToFit);
    picture.setMouseCursor (juce::MouseCursor::PointingHandCursor);
    addAndMakeVisible (input);
    addAndMakeVisible (picture);
    // Clicks on the picture go to that child; listening to the children too brings them to
    // mouseDown().
    addMouseListener (this, true);
}

// The digits are kept as text, so leading zeros count: 0, 4, 7, 1 gives "0471", and "471" doesn't
// match.
void getPhoneVertifyCodeComponent::generateCode (int digits)
{
    code.clear();
    for (int i = 0; i < digits; ++i)
        code << juce::Random::getSystemRandom().nextInt (10);
    input.clear();
    // Called for its side effect: it renders the picture for the new code.
    resized();
}

juce::Image getPhoneVertifyCodeComponent::renderCodeImage() const
{
    // Before the first layout there is no height, and an image needs one.
    if (getHeight() <= 0)
        return {};
    juce::Image image (juce::Image::RGB, pictureWidth, getHeight(), true);
    juce::Graphics g (image);
    g.fillAll (juce::Colours::white);
    g.setColour (juce::Colours::black);
    g.setFont (makeYaHeiFont (24.0f));
    g.drawText (code, image.getBounds(), juce::Justification::centred, false);
    g.setColour (juce::Colours::lightgrey);
    auto& random = juce::Random::getSystemRandom();
    for (int i = 0; i < 50; ++i)
        g.fillEllipse (float (random.nextInt (pictureWidth)), float (random.nextInt (getHeight())), 2.0f, 2.0f);
    return image;
}

void getPhoneVertifyCodeComponent::resized()
{
    // Each resize scatters the 50 dots anew; the code stays the same.
    picture.setImage (renderCodeImage());
    input.setBounds (1, 1, getWidth() - pictureWidth, getHeight() - 2);
    picture.setBounds (getWidth() - pictureWidth, 1, pictureWidth - 1, getHeight() - 2);
}

void getPhoneVertifyCodeComponent::mouseDown (const juce::MouseEvent& event)
{
    // Clicks in the field and on the frame arrive here as well and must not change the code.
    if (event.eventComponent == &picture)
        generateCode (4);
}

void getPhoneVertifyCodeComponent::textEditorReturnKeyPressed (juce::TextEditor&)
{
    if (! isMatching())
        generateCode (4);
}

void getPhoneVertifyCodeComponent::paint (juce::Graphics& g)
{
    g.fillAll (juce::Colours::white);
    g.setColour (juce::Colour (0xffdddddd));
    g.drawRect (getLocalBounds());
}
