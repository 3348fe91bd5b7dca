/*
 * Slides a panel between a closed rectangle and an open one, and fills it with a titled, read-only
 * text. The opened flag decides whether open or close starts a slide, so a repeated call changes
 * nothing. NoteComponent adds the editor and paints the heading beside it; CKeepOutComponent
 * paints a white area with the same line at its left.
 */
#include "pages/formula/NoteComponent.h"

#include "pages/formula/ScrollBarLooks.h"
#include "widgets/looks/Fonts.h"

static const juce::Colour paper (244, 247, 255), line (169, 176, 196);

void CAnimactionComponent::slideTo (juce::Rectangle<int> target)
{
    constexpr int milliseconds = 1000;
    animator.animateComponent (this, target, 1.0f, milliseconds, false, 0.0, 0.0);
}

void CAnimactionComponent::open (juce::Rectangle<int> target)
{
    if (! std::exchange (opened, true))
        slideTo (target);
}

void CAnimactionComponent::close()
{
    if (std::exchange (opened, false))
        slideTo (closedBounds);
}

void CAnimactionComponent::setClosedBounds (juce::Rectangle<int> bounds)
{
    closedBounds = bounds;
    // While the panel is open the rectangle is only stored, and the next close slides there.
    if (! opened)
        setBounds (bounds);
}

//==============================================================================
NoteComponent::NoteComponent()
    : look (makeScrollBarLook())
{
    text.setFont (makeYaHeiFont (16.0f));
    text.setMultiLine (true);
    text.setReadOnly (true);
    text.setScrollBarThickness (13);
    // The editor does not own the look, so the destructor takes it off again.
    text.setLookAndFeel (look.get());
    text.setColour (juce::TextEditor::textColourId, juce::Colour (68, 68, 68));
    text.setColour (juce::TextEditor::backgroundColourId, paper);
    text.setColour (juce::TextEditor::outlineColourId, juce::Colours::transparentWhite);
    addAndMakeVisible (text);
}

void NoteComponent::setNoteText (const juce::String& note)
{
    text.setText (note.replace ("\r\n", "\n"), false);
}

void NoteComponent::resized()
{
    // The 40 pixels at the top keep the editor off the heading, which paint draws from 8 to 32.
    text.setBounds (getLocalBounds().withTrimmedLeft (14).withTrimmedTop (40));
}

void NoteComponent::paint (juce::Graphics& g)
{
    g.fillAll (paper);
    g.setColour (line);
    g.fillRect (0, 0, 1, getHeight());
    g.setColour (juce::Colour (58, 72, 109));
    g.fillRect (14, 13, 5, 14);
    g.setColour (juce::Colour (51, 51, 51));
    g.setFont (makeYaHeiFont (17.0f, juce::Font::bold));
    g.drawText (L"用法注释", 25, 8, getWidth() - 25, 24, juce::Justification::centredLeft);
}

void CKeepOutComponent::paint (juce::Graphics& g)
{
    g.fillAll (juce::Colours::white);
    g.setColour (line);
    g.fillRect (0, 0, 1, getHeight());
}
