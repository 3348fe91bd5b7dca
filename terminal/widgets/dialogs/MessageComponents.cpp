/*
 * Builds the contents of the modal message boxes and runs them. The show functions create a
 * content component on the stack, hand it to runBox(), which puts it into a dialog, and return the
 * dialog's result. A button click reaches buttonClicked() of the content, which ends the dialog
 * with 1 or 2. There are two families: CMessageComponent, with a heading beside its icon and a box
 * that grows with the text, and MsgComponent, with the icon above a text broken into at most two
 * lines unless it brings its own. PromptComp has no buttons and is not run here.
 */
#include "widgets/dialogs/MessageComponents.h"

#include "widgets/dialogs/CQNCommonDialog.h"
#include "widgets/looks/CImageMgr.h"
#include "widgets/looks/Fonts.h"

CBaseMessageComponent::CBaseMessageComponent (int buttonMode, bool centre) : centreLoneButton (centre)
{
    for (auto* button : { &okButton, &cancelButton })
    {
        button->setFont (makeYaHeiFont (18.0f));
        button->setMouseCursor (juce::MouseCursor::PointingHandCursor);
        button->addListener (this);
        // Added hidden; the mode decides below which buttons appear. A mode outside the enum shows
        // neither.
        addChildComponent (button);
    }
    const juce::Colour grey (0xff999999);
    cancelButton.setColour (colours::buttonBackground, grey);
    cancelButton.setColour (colours::buttonBackgroundOver, grey.darker (0.2f));
    cancelButton.setColour (juce::TextButton::textColourOnId, juce::Colours::white);
    cancelButton.setColour (colours::buttonText, juce::Colours::white);
    okButton.setVisible (buttonMode == okOnly || buttonMode == okAndCancel);
    cancelButton.setVisible (buttonMode == okAndCancel);
    // Last, because it calls resized(), which places the OK button according to whether the cancel
    // button is visible.
    setSize (360, 200);
}

void CBaseMessageComponent::paint (juce::Graphics& g)
{
    g.fillAll (juce::Colours::white);
}

void CBaseMessageComponent::resized()
{
    // The right-hand place. At 360 by 200 it starts at x 280, y 160; with two buttons OK moves to
    // 200, and a centred lone one stands at (360 - 70) / 2 = 145.
    const juce::Rectangle<int> last (getWidth() - 80, getHeight() - 40, 70, 30);
    cancelButton.setBounds (last);
    if (cancelButton.isVisible())
        okButton.setBounds (last.translated (-80, 0));
    else
        okButton.setBounds (centreLoneButton ? last.withX ((getWidth() - 70) / 2) : last);
}

void CBaseMessageComponent::buttonClicked (juce::Button* button)
{
    if (button == &okButton || button == &cancelButton)
        endDialog (*this, button == &okButton ? 1 : 2);
}

//======================================================================================================================
static constexpr int buttonsHeight = 50;
static constexpr float textSize = 18.0f;

CMessageComponent::CMessageComponent (const juce::String& head, const juce::String& message, int iconType, int buttonMode,
                                      bool centre, float size)
    : CBaseMessageComponent (buttonMode, centre), heading (head), text (message), headingFontSize (size)
{
    // Indexed by IconType, so the order must match the enum. The first entry has no picture and,
    // like a type out of range, leaves the icon empty and the heading in its default grey.
    static constexpr struct { const char* picture; juce::uint32 colour; } icons[] = {
        { nullptr, 0xff333333 }, { "success", 0xff01d56a }, { "fail", 0xffff2d4b }, { "warn", 0xffff2d4b }, { "success", 0xff01d56a } };
    if (juce::isPositiveAndBelow (iconType, int (std::size (icons))) && icons[iconType].picture != nullptr)
    {
        icon = loadPicture (icons[iconType].picture);
        headingColour = juce::Colour (icons[iconType].colour);
    }
}

void CMessageComponent::paint (juce::Graphics& g)
{
    CBaseMessageComponent::paint (g);
    const int w = getWidth(), h = getHeight(), iconW = icon.getWidth(), iconH = icon.getHeight();
    const juce::Font headingFont = makeYaHeiFont (headingFontSize);
    const int headingW = heading.isEmpty() ? 0 : textWidth (headingFont, heading);
    // With a text below, the heading starts higher. textTop() repeats the h / 5, the height of the
    // icon or heading and a gap of 10, so a change here belongs there too.
    const int top = text.isEmpty() ? h / 3 : h / 5;

    if (icon.isValid())
        g.drawImageAt (icon, (w - iconW - headingW) / 2, top);
    if (heading.isNotEmpty())
    {
        // Icon and heading are centred as a pair; the heading starts where the icon ends, plus a
        // gap of 10.
        const int x = (w - headingW - iconW) / 2 + (icon.isValid() ? iconW + 10 : 0);
        g.setColour (headingColour);
        g.setFont (headingFont);
        g.drawText (heading, x, top, w - x, icon.isValid() ? iconH : int (headingFontSize), juce::Justification::centredLeft, true);
    }
    if (text.isEmpty())
        return;

    // Down to the buttons. Dialogs grow with their text; where this one could not, the text gives way.
    const bool alone = heading.isEmpty() && ! icon.isValid();
    const auto area = getLocalBounds().reduced (20, 0).withTop (alone ? 0 : textTop()).withBottom (h - buttonsHeight);
    float size = textSize;
    // Tries 18, 17 and so on until the wrapped text fits. At 10 it stops, whether the text fits or
    // not.
    while (size > 10.0f && wrappedTextHeight (text, makeYaHeiFont (size), area.getWidth()) > area.getHeight())
        size -= 1.0f;
    drawWrappedText (g, text, makeYaHeiFont (size), juce::Colours::black, area,
                     alone ? juce::Justification::centred : juce::Justification::centredTop);
}

int CMessageComponent::textTop() const
{
    return getHeight() / 5 + (icon.isValid() ? icon.getHeight() : int (headingFontSize)) + 10;
}

int CMessageComponent::missingHeight() const
{
    // The same test for a text standing alone as in paint(), and the same 40 pixels of side
    // margin, so that the measured wrapping is the painted one.
    const bool alone = heading.isEmpty() && ! icon.isValid();
    const int room = getHeight() - buttonsHeight - (alone ? 0 : textTop()), needed = wrappedTextHeight (text, makeYaHeiFont (textSize), getWidth() - 40);
    // A fifth of any added height goes to the space above the heading, so only four fifths reach
    // the text. With room 52 and needed 92, 40 * 5 / 4 + 4 = 54 pixels are added. A text standing
    // alone starts at 0 and gains all of it: 40 + 4. The 4 covers rounding.
    return text.isEmpty() || needed <= room ? 0 : (needed - room) * (alone ? 4 : 5) / 4 + 4;     // the heading moves down with the height
}

//======================================================================================================================
static constexpr int maxTextWidth = 380;

static juce::Image iconOf (int type)
{
    // In the order of MsgComponent::Type. A type out of range gives an empty image, which the
    // paint methods skip.
    static constexpr const char* pictures[] = { "popup_icon_ok", "popup_icon_warning_red", "popup_icon_warning" };
    return juce::isPositiveAndBelow (type, int (std::size (pictures))) ? loadPicture (pictures[type]) : juce::Image();
}

// At most one break; the second line is the shortest end of the text that is wider than the limit. A word, such as the name of
// a file, stays whole: on whichever line leaves the text narrower. A text with lines of its own keeps them.
static juce::String breakOnce (const juce::String& text, const juce::Font& font)
{
    if (text.containsChar ('\n') || textWidth (font, text) <= maxTextWidth)
        return text;
    int place = text.length();
    // Walks back from the end, adding up widths. With 30 characters of 16 pixels, 24 of them make
    // 384, the first sum above 380, so the break falls at 6. Stopping at 1 leaves at least one
    // character for the first line.
    for (float width = 0.0f; place > 1 && width <= float (maxTextWidth);)
    {
        --place;
        width += font.getStringWidthFloat (text.substring (place, place + 1));
    }

    // A word here is a run of visible ASCII characters and curly quotes. Chinese text has no such
    // runs and may break between any two characters.
    const auto isOfWord = [&] (int i) { return (text[i] > ' ' && text[i] < 127) || text[i] == L'“' || text[i] == L'”'; };
    const auto isInWord = [&] (int i) { return i > 0 && i < text.length() && isOfWord (i - 1) && isOfWord (i); };
    // The two nearest breaks that split no word: one before the word at the break, one behind it.
    // If the break is not inside a word, both stay equal to place.
    int before = place, behind = place;
    while (isInWord (before)) --before;
    while (isInWord (behind)) ++behind;
    const auto widest = [&] (int i) { return juce::jmax (textWidth (font, text.substring (0, i)), textWidth (font, text.substring (i))); };
    // False only when the whole text is one word; then it is split at place after all. Otherwise
    // the break with the narrower widest line wins, and a tie goes to the earlier one.
    if (before > 0 || behind < text.length())
        place = widest (before) <= widest (behind) ? before : behind;
    return text.substring (0, place) + "\n" + text.substring (place);
}

MsgComponent::MsgComponent (int type, const juce::String& message, const juce::String& okText, const juce::String& cancelText)
    : icon (iconOf (type)), text (breakOnce (message, makeYaHeiFont (16.0f)))
{
    const auto add = [this] (CHvButton& button, const juce::String& caption, juce::uint32 normal, juce::uint32 lit)
    {
        button.setButtonText (caption);
        button.setColour (colours::buttonBackground, juce::Colour (normal));
        // Zero leaves the button's own colours for the lit states.
        if (lit != 0)
        {
            button.setColour (colours::buttonBackgroundOver, juce::Colour (lit));
            button.setColour (colours::buttonBackgroundOn, juce::Colour (lit));
        }
        button.addListener (this);
        addChildComponent (button);
        // An empty caption hides the button, and resized() then lays out for a single one.
        button.setVisible (caption.isNotEmpty());
    };
    add (*okButton, okText, 0xff2289e7, 0);
    add (*cancelButton, cancelText, 0xff999999, 0xff898989);

    textLabel.setFont (makeYaHeiFont (16.0f));
    textLabel.setJustificationType (juce::Justification::centred);
    textLabel.setColour (juce::Label::textColourId, juce::Colours::black);
    textLabel.setText (text, juce::dontSendNotification);
    // Lets clicks on the text fall through to the component behind it.
    textLabel.setInterceptsMouseClicks (false, false);
    addAndMakeVisible (textLabel);
    setWantsKeyboardFocus (true);
    // Runs MsgComponent::resized() even for a CResizableMsgComponent, whose own layout cannot be
    // called until its construction is done. That layout comes with a later change of size.
    setSize (500, 360);
}

void MsgComponent::resized()
{
    const int w = getWidth(), y = getHeight() - 76;
    if (cancelButton->isVisible())
    {
        // At a width of 500, cancel covers 40 to 240 and OK 260 to 460. A lone OK is 260 wide and
        // starts at 120.
        cancelButton->setBounds ((w - 420) / 2, y, 200, 36);
        okButton->setBounds (w - (w - 420) / 2 - 200, y, 200, 36);
    }
    else
    {
        okButton->setBounds ((w - 260) / 2, y, 260, 36);
    }
    textLabel.setBounds (0, getHeight() / 2 + 10, w, 60);
}

void MsgComponent::paint (juce::Graphics& g)
{
    g.fillAll (juce::Colours::white);
    const juce::Rectangle<int> place ((getWidth() - icon.getWidth()) / 2, 60, 80, 80);
    if (icon.isValid())
        g.drawImageAt (icon, place.getCentreX() - icon.getWidth() / 2, place.getCentreY() - icon.getHeight() / 2);
}

bool MsgComponent::keyPressed (const juce::KeyPress& key)
{
    if (! key.isKeyCode (juce::KeyPress::returnKey))
        return false;
    // Takes the same way as a mouse click, so the result is again 1. The click is posted as a
    // message and arrives after this method has returned.
    okButton->triggerClick();
    return true;
}

void MsgComponent::buttonClicked (juce::Button* button)
{
    endDialog (*this, button == okButton.get() ? 1 : 2);
}

//======================================================================================================================
void CResizableMsgComponent::resized()
{
    const int w = getWidth(), y = getHeight() - 30 - 20;
    okButton->setBounds (cancelButton->isVisible() ? w - 80 - 50 : (w - 80) / 2, y, 80, 30);
    cancelButton->setBounds (50, y, 80, 30);
    // The label is as high as its lines and ends 20 above the buttons, so more lines grow upwards.
    // With height 200 and two lines of 16, y is 150 and the label starts at 98.
    const int lines = juce::StringArray::fromLines (text).size();
    const int height = int (textLabel.getFont().getHeight()) * lines;
    textLabel.setBounds (0, y - height - 20, w, height);
}

void CResizableMsgComponent::paint (juce::Graphics& g)
{
    g.fillAll (juce::Colours::white);
    if (icon.isValid())
        g.drawImageAt (icon, (getWidth() - icon.getWidth()) / 2, 20);
}

PromptComp::PromptComp (const juce::String& t) : text (t), icon (loadPicture ("popup_icon_warning"))
{
    setSize (420, 260);
}

void PromptComp::paint (juce::Graphics& g)
{
    g.fillAll (juce::Colours::white);
    const int x = getWidth() / 2;
    // Picture and text are centred at 40 and 70 percent of the height, so they keep their
    // proportions in whatever size a page gives: 104 and 182 at a height of 260.
    if (icon.isValid())
        g.drawImageAt (icon, x - icon.getWidth() / 2, int (float (getHeight()) * 0.4f) - icon.getHeight() / 2);

    const auto font = makeYaHeiFont (16.0f);
    // As wide as the text itself plus 2 on each side; the text is drawn on one line and not
    // wrapped.
    const auto box = juce::Rectangle<int> (textWidth (font, text), int (font.getHeight())).expanded (2);
    g.setFont (font);
    g.setColour (juce::Colour (0xff333333));
    g.drawText (text, box.withCentre ({ x, int (float (getHeight()) * 0.7f) }), juce::Justification::centred, true);
}

//======================================================================================================================
static const juce::String& hintTitle()
{
    // Created at the first call, not at program start, and valid from then on as a reference.
    static const juce::String title (L"提示");
    return title;
}

static int runBox (juce::Component& content, const juce::String& title, int buttons, int width = 0, int height = 0)
{
    // The dialog gets only a pointer. The content belongs to the caller's stack frame and must
    // live until runModal() has returned.
    CQNCommonDialog dialog (title, &content, buttons);
    dialog.setWantsKeyboardFocus (false);
    // A width of 0 keeps the size the dialog has given itself; the height is then ignored.
    if (width > 0)
        dialog.centreWithSize (width, height);
    return dialog.runModal();
}

int showMessageComponentDialog (const juce::String& title, const juce::String& heading, const juce::String& text, int iconType,
                                int buttonMode, int titleBarButtons, bool centreLoneButton, float headingFontSize)
{
    CMessageComponent content (heading, text, iconType, buttonMode, centreLoneButton, headingFontSize);
    constexpr int titleBar = 30;
    // Before missingHeight(), which measures against the current size: the box of 200 less its
    // title bar.
    content.setSize (360, 200 - titleBar);
    return runBox (content, title, titleBarButtons, 360, 200 + content.missingHeight());
}

int showMsgComponentDialog (int type, const juce::String& title, const juce::String& text, const juce::String& okText, const juce::String& cancelText)
{
    MsgComponent content (type, text, okText, cancelText);
    return runBox (content, title, juce::DocumentWindow::closeButton);
}

int showSizedMessageDialog (const juce::String& text, int type, const juce::String& okText, int width, int height)
{
    MsgComponent content (type, text, okText);
    return runBox (content, hintTitle(), juce::DocumentWindow::closeButton, width, height);
}

int showResizableMessageDialog (const juce::String& text, int type, const juce::String& okText, const juce::String& cancelText,
                                int width, int height, float fontSize, juce::Colour textColour)
{
    CResizableMsgComponent content (type, text, okText, cancelText);
    // Before runBox(): the layout reads the label's font, and a later change of font would not by
    // itself place the label anew.
    content.textLabel.setFont (makeYaHeiFont (fontSize));
    content.textLabel.setColour (juce::Label::textColourId, textColour);
    return runBox (content, hintTitle(), juce::DocumentWindow::closeButton, width, height);
}

// One button only, and the result is dropped: there is nothing to choose.
static void tell (int type, const juce::String& text)   { showMsgComponentDialog (type, hintTitle(), text, juce::String (L"确定")); }

void showSuccessMessage (const juce::String& text)      { tell (MsgComponent::good, text); }
void showErrorMessage (const juce::String& text)        { tell (MsgComponent::seriousWarning, text); }
void showWarningMessage (const juce::String& text)      { tell (MsgComponent::warning, text); }
