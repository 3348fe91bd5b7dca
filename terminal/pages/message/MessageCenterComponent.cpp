/*
 * Shows the user's notices, filtered by category and search text, and lets the user clear them. A
 * request first puts the list into its loading state; the data object then answers through
 * callbacks, and showMessages() fills the list from data.notices. A change of the trade lock goes
 * to showMessages() directly, so hiding or revealing fills needs no new request. The combo box
 * look at the top serves the category box alone.
 */
#include "pages/message/MessageCenterComponent.h"

#include "data/message/MessageOptions.h"
#include "pages/message/MessageCenterWindow.h"
#include "widgets/dialogs/CQNMessageBox.h"
#include "widgets/dialogs/QNBubble.h"
#include "widgets/looks/CImageMgr.h"
#include "widgets/looks/Fonts.h"
#include "widgets/looks/Palette.h"

using juce::Colour;

static const Colour blue (palette::blue), frameColour (0xffdddddd), captionColour (0xff333333);

juce::Font ComboBoxLookAndFeel::getComboBoxFont (juce::ComboBox&)   { return makeYaHeiFont (18.0f); }
juce::Font ComboBoxLookAndFeel::getPopupMenuFont()                  { return makeYaHeiFont (18.0f); }

// x is the right edge of the text label, as JUCE passes it, so the arrow follows what
// positionComboBoxText() sets.
void ComboBoxLookAndFeel::drawComboBox (juce::Graphics& g, int width, int height, bool, int x, int y, int, int, juce::ComboBox& box)
{
    g.fillAll (box.findColour (juce::ComboBox::backgroundColourId));
    g.setColour (box.findColour (box.hasKeyboardFocus (true) ? juce::ComboBox::focusedOutlineColourId : juce::ComboBox::outlineColourId));
    g.drawRect (0, 0, width, height);
    std::vector<juce::Image> arrows;
    CImageMgr::getInstance()->getImages (box.isPopupActive() ? pictures::comboxUp : pictures::comboboxDown, arrows);
    // Set after the frame is drawn: only the arrow fades when the box is disabled.
    g.setOpacity (box.isEnabled() ? 1.0f : 0.3f);
    // No picture simply means no arrow. The larger of the two values keeps a picture that is
    // taller than the box from starting above y.
    if (! arrows.empty())
        g.drawImageAt (arrows.front(), x + 4, juce::jmax (y, (height - arrows.front().getHeight()) / 2));
}

void ComboBoxLookAndFeel::positionComboBoxText (juce::ComboBox& box, juce::Label& label)
{
    // A box of 120 by 24 gets a label from 10 to 99, which puts the arrow at 103 and leaves 21
    // pixels for it.
    label.setBounds (10, 1, box.getWidth() - box.getHeight() - 7, box.getHeight() - 2);
    label.setBorderSize ({});
    label.setFont (getComboBoxFont (box));
}

void ComboBoxLookAndFeel::drawPopupMenuBackground (juce::Graphics& g, int width, int height)
{
    g.fillAll (Colour (0xfff7f7f7));
    g.setColour (frameColour);
    g.drawRect (0, 0, width, height);
}

void ComboBoxLookAndFeel::drawPopupMenuItem (juce::Graphics& g, const juce::Rectangle<int>& area, bool separator, bool active, bool highlighted, bool ticked,
                                             bool, const juce::String& text, const juce::String& shortcut, const juce::Drawable*, const juce::Colour*)
{
    // One colour for two cases: the line of a separator, or the ground of a highlighted item.
    g.setColour (separator || highlighted ? frameColour : juce::Colours::white);
    if (separator)
        return g.fillRect (area.reduced (5, 0).withSizeKeepingCentre (area.getWidth() - 10, 1));
    // One pixel is left out on both sides, so the frame drawn by drawPopupMenuBackground() stays
    // visible.
    g.fillRect (area.reduced (1, 0));
    auto inner = area.withTrimmedLeft (8).withTrimmedRight (3);
    g.setColour (active ? (ticked ? blue : captionColour) : findColour (colours::menuInactiveText));
    // Shrinks with low items: a height of 20 gives about 15.4, while from 23.4 upwards it stays at
    // 18.
    g.setFont (getPopupMenuFont().withHeight (juce::jmin (18.0f, float (area.getHeight()) / 1.3f)));
    g.drawFittedText (text, inner, juce::Justification::centred, 1);
    g.drawText (shortcut, inner, juce::Justification::centredRight);
}

//==============================================================================

MessageCenterComponent::MessageCenterComponent (const juce::String& title) : clearButton (juce::String (L"清空"))
{
    titleLabel.setText (title, juce::dontSendNotification);
    buildControls();
    // All callbacks are set before the first request at the end, so that no answer can be missed.
    data.onNoticesChanged = [this] { showMessages(); };
    data.onRequestFailed = [this] { listView.showFailure(); };
    data.onCleared = [this] { listView.setRows ({}); };
    data.onClearRefused = [this] (const juce::String& message)
    {
        // The service's own words come first; the fixed text is only for an empty message. The
        // list is then requested again, to show what is still there.
        QNBubble::showTipOver (this, message.isEmpty() ? juce::String (L"清空失败，请稍后重试") : message, QNBubble::bad);
        requestMessages();
    };
    setWantsKeyboardFocus (true);
    requestMessages();
}

MessageCenterComponent::~MessageCenterComponent()
{
    // JUCE asserts in debug builds if a look and feel is destroyed while a component still uses
    // it.
    categoryBox.setLookAndFeel (nullptr);
}

void MessageCenterComponent::buildControls()
{
    const auto addLabel = [this] (juce::Label& label, float height, Colour colour)
    {
        label.setFont (makeYaHeiFont (height));
        label.setColour (juce::Label::textColourId, colour);
        label.setBorderSize ({});
        // The title begins at x = 10 and so covers part of the corner that resizes the window.
        // Letting the mouse through keeps mouseMove() working there.
        label.setInterceptsMouseClicks (false, false);
        addAndMakeVisible (label);
    };
    addLabel (titleLabel, 20.0f, captionColour);
    categoryLabel.setText (L"类别", juce::dontSendNotification);
    addLabel (categoryLabel, 18.0f, Colour (0xff555555));

    ImageSetMgr::setButtonImages (&closeButton, pictures::close);
    ImageSetMgr::setButtonImages (&settingsButton, pictures::messageSet);
    // Calls a copy: closing may delete this component, and onClose with it, while the function is
    // still running.
    closeButton.onClick = [this] { if (const auto tell = onClose) tell(); };
    settingsButton.onClick = [this] { if (const auto tell = onSettings) tell(); };
    settingsButton.setTooltip (L"消息设置");

    using Box = juce::ComboBox;
    for (const auto& [id, colour] : { std::pair<int, Colour> (Box::textColourId, captionColour), std::pair<int, Colour> (Box::backgroundColourId, juce::Colours::white),
                                      std::pair<int, Colour> (Box::outlineColourId, frameColour), std::pair<int, Colour> (Box::focusedOutlineColourId, blue),
                                      std::pair<int, Colour> (Box::arrowColourId, juce::Colours::black), std::pair<int, Colour> (Box::buttonColourId, frameColour) })
        categoryBox.setColour (id, colour);
    categoryBox.setLookAndFeel (&categoryLookAndFeel);
    // The ids run from 1, because JUCE keeps 0 for "nothing selected". The order must match the
    // kinds in requestMessages(), which go by index.
    for (const auto* name : { L"全部", L"合规风控", L"变更报告" })
        categoryBox.addItem (name, categoryBox.getNumItems() + 1);
    categoryBox.setTextWhenNothingSelected (L"请选择");
    // Silent, as the constructor makes the first request itself.
    categoryBox.setSelectedId (1, juce::dontSendNotification);
    categoryBox.onChange = [this] { requestMessages(); };

    using Editor = juce::TextEditor;
    for (const auto& [id, colour] : { std::pair<int, Colour> (Editor::backgroundColourId, juce::Colours::white), std::pair<int, Colour> (Editor::outlineColourId, frameColour),
                                      std::pair<int, Colour> (Editor::focusedOutlineColourId, blue), std::pair<int, Colour> (Editor::highlightColourId, Colour (0xff169dff)),
                                      std::pair<int, Colour> (Editor::textColourId, captionColour), std::pair<int, Colour> (Editor::highlightedTextColourId, juce::Colours::white) })
        searchEditor.setColour (id, colour);
    searchEditor.setColour (juce::CaretComponent::caretColourId, Colour (0xff999999));
    searchEditor.setFont (makeYaHeiFont (17.0f));
    searchEditor.setTextToShowWhenEmpty (L"请输入搜索关键字", Colour (0xffabaeb0));
    searchEditor.setIndents (8, 4);
    searchEditor.setEscapeAndReturnKeysConsumed (false);          // Escape closes the window
    searchEditor.setListener (this);

    for (const auto& [id, colour] : { std::pair (colours::buttonBackground, blue), std::pair (colours::buttonBackgroundOver, Colour (0xff3fa2ff)), std::pair (colours::buttonBackgroundOn, blue),
                                      std::pair (colours::buttonText, juce::Colours::white), std::pair (colours::buttonTextOver, juce::Colours::white), std::pair (colours::buttonTextOn, juce::Colours::white) })
        clearButton.setColour (id, colour);
    clearButton.setFont (makeYaHeiFont (18.0f));
    clearButton.onClick = [this] { clearMessages(); };

    for (auto* child : std::initializer_list<juce::Component*> { &settingsButton, &closeButton, &categoryBox, &searchEditor, &clearButton, &listView })
        addAndMakeVisible (child);
}

void MessageCenterComponent::requestMessages()
{
    // The third entry has index 2 and asks for "3". With nothing selected the index is -1, which
    // is raised to 0 and asks for all kinds.
    static constexpr const char* kinds[] = { "", "1", "3" };    // as the box lists them
    // Before the request: an answer that came at once would otherwise be covered by the loading
    // state.
    listView.showLoading();
    data.requestNotices (kinds[juce::jmax (0, categoryBox.getSelectedItemIndex())], searchEditor.getText());
}

// What the lock hides is the same whatever is searched for: else a search could find out what was traded.
void MessageCenterComponent::showMessages()
{
    // A copy, so that the fills left out here are still in data.notices when the lock opens.
    auto shown = data.notices;
    if (tradeLock.isLocked())
    {
        std::erase_if (shown, [] (auto& notice) { return notice.kind == MessageKinds::fill; });
        // Added even if no fill was found, so the row does not tell whether there are any. With
        // two fills among five notices, a locked list of all categories has four rows: three
        // notices and this one. The other categories get no such row.
        if (categoryBox.getSelectedItemIndex() == 0)
            shown.push_back ({ MessageKinds::fill, {}, L"成交消息", L"解锁交易后可查看" });
    }
    listView.setRows (shown);
}

// The service keeps none of them, whatever the list shows.
void MessageCenterComponent::clearMessages()
{
    // The message box waits for an answer, and this component may be deleted meanwhile.
    const SafePointer<MessageCenterComponent> alive (this);
    // Asks only if the list may hide something: fills under the lock, other categories, or what
    // the search left out. If it shows everything, the notices are cleared without a question.
    const bool isPart = tradeLock.isLocked() || categoryBox.getSelectedItemIndex() > 0 || ! searchEditor.isEmpty();
    // Any answer but 1 leaves the notices alone, also when the box is closed in another way.
    if (isPart && showMessageBox (L"提示", L"将清空全部消息（包括未显示的消息），是否继续？", CQNMessageBox::ok | CQNMessageBox::cancel, 400) != 1)
        return;
    if (alive != nullptr)
        data.clearNotices();
}

void MessageCenterComponent::paint (juce::Graphics& g)
{
    g.fillAll (juce::Colours::white);
    g.setColour (Colour (0xffedf2f7));
    g.fillRect (0, 0, getWidth(), 30);
    g.setColour (frameColour);
    g.drawRect (getLocalBounds());
}

// Each control is placed from its neighbour's new bounds, so the order matters. In 780 by 270 the
// box and the editor end at 68; the list starts at 78, is 178 high and ends at 256, which leaves
// 14 pixels below it.
void MessageCenterComponent::resized()
{
    titleLabel.setBounds (10, 0, textWidth (titleLabel.getFont(), titleLabel.getText()) + 10, 30);
    closeButton.setBounds (getWidth() - 30, 0, 30, 30);
    settingsButton.setBounds (closeButton.getX() - 30, 0, 30, 30);
    categoryLabel.setBounds (18, titleLabel.getBottom() + 14, textWidth (categoryLabel.getFont(), categoryLabel.getText()) + 10, 22);
    categoryBox.setBounds (categoryLabel.getRight() + 8, categoryLabel.getY(), 120, 24);
    searchEditor.setBounds (categoryBox.getRight() + 20, categoryBox.getY(), 200, 24);
    clearButton.setBounds (getWidth() - 100, 40, 80, 28);
    listView.setBounds (18, searchEditor.getBottom() + 10, getWidth() - 36, getHeight() - 92);
}

// The window is made larger by this corner.
void MessageCenterComponent::mouseMove (const juce::MouseEvent& event)
{
    // The window tests the press against its own coordinates, so cursor and press agree only while
    // this component fills the window from its upper left corner.
    setMouseCursor (MessageCenterWindow::isInCorner (event.getPosition()) ? juce::MouseCursor::TopLeftCornerResizeCursor : juce::MouseCursor::NormalCursor);
}
