#include "widgets/looks/LoginLooks.h"

#include "widgets/inputs/EditedLabel.h"
#include "widgets/looks/Colours.h"
#include "widgets/looks/Fonts.h"

static juce::Rectangle<float> outlineOf (int width, int height)
{
    return juce::Rectangle<int> (width, height).toFloat().reduced (0.5f);
}

void LoginLookAndFeel::drawComboBox (juce::Graphics& g, int width, int height, bool, int x, int y, int w, int h, juce::ComboBox& box)
{
    g.setColour (box.findColour (juce::ComboBox::backgroundColourId));
    g.fillRoundedRectangle (outlineOf (width, height), cornerSize);
    const bool focused = box.isEnabled() && box.hasKeyboardFocus (true);
    g.setColour (box.findColour (focused ? juce::ComboBox::buttonColourId : juce::ComboBox::outlineColourId));
    g.drawRoundedRectangle (outlineOf (width, height), cornerSize, 1.0f);
    g.setColour (juce::Colour (0xfff0f0f0));
    g.fillRect (width - 31, 1, 30, 30);

    const auto zone = juce::Rectangle<int> (x, y, w, h).toFloat();
    const auto corner = [&zone] (float across, float down) { return zone.getRelativePoint (across, down); };
    juce::Path arrow;
    if (box.isPopupActive())
        arrow.addTriangle (corner (0.7f, 0.6f), corner (0.3f, 0.6f), corner (0.5f, 0.4f));
    else
        arrow.addTriangle (corner (0.5f, 0.65f), corner (0.7f, 0.45f), corner (0.3f, 0.45f));
    g.setColour (box.findColour (juce::ComboBox::arrowColourId).withMultipliedAlpha (box.isEnabled() ? 1.0f : 0.3f));
    g.fillPath (arrow);
}

juce::Label* LoginLookAndFeel::createComboBoxTextBox (juce::ComboBox& owner)
{
    struct TextBox : EditedLabel, juce::KeyListener
    {
        TextBox (LoginLookAndFeel& l, juce::ComboBox& b) : look (l), box (b) {}
        void textWasEdited() override  { if (look.onTyped) look.onTyped(); }
        juce::TextEditor* createEditorComponent() override
        {
            auto* editor = Label::createEditorComponent();
            editor->setEscapeAndReturnKeysConsumed (false);     // Escape closes the window
            editor->setTextToShowWhenEmpty (box.getTextWhenNothingSelected(), {});
            editor->addKeyListener (this);
            return editor;
        }
        bool keyPressed (const juce::KeyPress& key, juce::Component*) override     { return key == juce::KeyPress::downKey && box.keyPressed (key); }
        using Component::keyPressed;
        LoginLookAndFeel& look;
        juce::ComboBox& box;
    };
    return new TextBox (*this, owner);
}

void LoginLookAndFeel::positionComboBoxText (juce::ComboBox& box, juce::Label& label)
{
    label.setBounds (5, 1, box.getWidth() - box.getHeight() - 5, box.getHeight() - 2);
    label.setFont (getComboBoxFont (box));
}

void LoginLookAndFeel::drawPopupMenuBackground (juce::Graphics& g, int width, int height)
{
    g.fillAll (juce::Colours::white);
    g.setColour (juce::Colour (0xffdddddd));
    g.drawRect (0, 0, width, height);
}

void LoginLookAndFeel::drawPopupMenuItem (juce::Graphics& g, const juce::Rectangle<int>& area, bool separator, bool active, bool highlighted,
                                          bool, bool hasSubMenu, const juce::String& text, const juce::String& shortcut, const juce::Drawable*,
                                          const juce::Colour* textColour)
{
    if (separator)
    {
        const auto line = area.reduced (5, 0).withHeight (1).withY (area.getCentreY());
        g.setColour (juce::Colour (0x33000000));
        g.fillRect (line);
        g.setColour (juce::Colour (0x66ffffff));
        g.fillRect (line.translated (0, 1));
        return;
    }
    if (highlighted)
    {
        g.setColour (juce::Colour (0xfff0f0f0));
        g.fillRect (area.reduced (1));
    }
    auto font = makeYaHeiFont (juce::jmin (20.0f, float (area.getHeight()) / 1.3f));
    g.setFont (font);
    g.setColour (! active ? juce::Colour (0xffa0a7b9) : textColour != nullptr ? *textColour : juce::Colour (0xff333333));
    auto rest = area;
    if (hasSubMenu)
    {
        const float size = 0.6f * font.getHeight(), middle = float (area.getCentreY());
        const auto left = float (rest.removeFromRight (int (size)).getX());
        juce::Path arrow;
        arrow.addTriangle (left, middle - size / 2, left, middle + size / 2, left + 0.6f * size, middle);
        g.fillPath (arrow);
    }
    rest.removeFromRight (3);
    rest.removeFromLeft (8);
    g.drawFittedText (text, rest, juce::Justification::centredLeft, 1);
    if (shortcut.isNotEmpty())
    {
        font.setHeight (font.getHeight() * 0.75f);
        font.setHorizontalScale (0.95f);
        g.setFont (font);
        g.drawText (shortcut, rest, juce::Justification::centredRight, true);
    }
}

void LoginLookAndFeel::drawProgressBar (juce::Graphics& g, juce::ProgressBar& bar, int width, int height, double progress, const juce::String& text)
{
    if (progress < 0.0 || progress >= 1.0)
        return LookAndFeel_S2::drawProgressBar (g, bar, width, height, progress, text);
    const auto colour = bar.findColour (juce::ProgressBar::foregroundColourId);
    g.fillAll (colour);
    g.setColour (colour.withAlpha (0.4f));
    g.fillRect (0, 0, juce::roundToInt (width * progress), height);
    g.setColour (findColour (int (0xa1000104)));
    g.setFont (makeYaHeiFont (20.0f));
    g.drawText (text, 0, 0, width, height, juce::Justification::centred, false);
}

void PasswordLookAndFeel::drawTextEditorOutline (juce::Graphics& g, int width, int height, juce::TextEditor& editor)
{
    drawHintWhileTyping (g, editor);
    const bool focused = editor.isEnabled() && editor.hasKeyboardFocus (true) && ! editor.isReadOnly();
    g.setColour (editor.findColour (focused ? juce::TextEditor::focusedOutlineColourId : juce::TextEditor::outlineColourId));
    g.drawRoundedRectangle (outlineOf (width, height), cornerSize, 1.0f);
}
