/*
 * Builds a keyboard for the mouse and ties it to a password field. Clicks on its buttons and keys
 * of the real keyboard end in the same callbacks, which openKeypad fills in: text goes in at the
 * field's caret, function keys clear, delete or close. The component itself knows nothing of the
 * field; the callbacks reach it through a safe pointer. When the keypad is destroyed, its
 * destructor calls onClosed, which can hand the keys back to the field.
 */
#include "widgets/inputs/SoftKeyComponent.h"

#include <algorithm>
#include <random>

#include "sys/gui/HeldKeys.h"
#include "widgets/dialogs/CallOutHelper.h"
#include "widgets/looks/Fonts.h"
#include "widgets/looks/Palette.h"

static const juce::Colour blue (palette::blue);
static constexpr int keyWidth = 22, keyHeight = 24, functionWidth = 40;

struct CKeyBtn : juce::TextButton
{
    using TextButton::TextButton;

    void paintButton (juce::Graphics& g, bool over, bool) override
    {
        g.setColour (blue);
        g.drawRect (getLocalBounds());
        g.setColour (over ? blue : juce::Colour (0xfff0f0f0));
        g.setFont (makeYaHeiFont (17.0f));
        g.drawText (getButtonText(), getLocalBounds(), juce::Justification::centred, true);
    }
};

static std::vector<juce::String> makeShuffledRange (char first, char last)
{
    std::vector<juce::String> texts;
    for (char c = first; c <= last; ++c)
        texts.push_back (juce::String::charToString (juce::juce_wchar (c)));
    std::ranges::shuffle (texts, std::mt19937 (std::random_device()()));
    return texts;
}

SoftKeyComponent::SoftKeyComponent()
{
    addKeys (digitKeys, makeShuffledRange ('0', '9'));
    addKeys (letterKeys, makeShuffledRange ('a', 'z'));
    addKeys (symbolKeys, { "/", "[", "-", ",", "=", "\\", "`", "]", ";", ".", "'", " " });
    addKeys (functionKeys, { L"关闭", "A/a", L"清空", L"退格" });
    // The size follows from the grid: 1 + 12 * 22 + 40 + 1 = 306 wide and 1 + 4 * 24 + 1 = 98
    // high, with one pixel around it for the frame.
    setSize (306, 98);
}

void SoftKeyComponent::addKeys (Keys& keys, const std::vector<juce::String>& texts)
{
    for (const auto& text : texts)
    {
        // The reference stays good for the click handler while the vector grows, because the
        // button lives on the heap and only its pointer moves.
        auto& key = *keys.emplace_back (std::make_unique<CKeyBtn> (text));
        // A button with the focus would take Return from the real keyboard as a click on itself.
        key.setWantsKeyboardFocus (false);
        // The text is read at the time of the click, as A/a changes it on the letter keys.
        key.onClick = [this, &key] { onKeyClicked (key.getButtonText()); };
        addAndMakeVisible (key);
    }
}

void SoftKeyComponent::onKeyClicked (const juce::String& text)
{
    // Length tells the kinds apart: a character key has one character, a function key at least
    // two. A longer text on a character key would be taken for a function.
    if (text.length() < 2)
    {
        // The callback is copied before the call, so it outlives the keypad if the call destroys
        // it.
        if (const auto tell = onKeyText)
            tell (text);
        return;
    }
    if (text == "A/a")
    {
        // The backquote comes right before "a" in ASCII and after "Z", so a greater text is lower
        // case. One key is enough to ask, since the letters change together.
        const bool lower = letterKeys.front()->getButtonText() > "`";
        for (const auto& key : letterKeys)
            key->setButtonText (lower ? key->getButtonText().toUpperCase() : key->getButtonText().toLowerCase());
        return;
    }
    if (const auto tell = onFunctionKey)                // may close the keypad
        tell (text == juce::String (L"关闭") ? closeKey : text == juce::String (L"清空") ? clearKey : backspaceKey);
}

bool SoftKeyComponent::keyPressed (const juce::KeyPress& key)
{
    const auto character = key.getTextCharacter();
    const bool isBackspace = key.isKeyCode (juce::KeyPress::backspaceKey);
    const bool isLast = key.isKeyCode (juce::KeyPress::returnKey) || key.isKeyCode (juce::KeyPress::tabKey);
    // Control characters, Delete (127) and shortcuts with Ctrl or Alt are not text. Backspace,
    // Return and Tab lie below the space, so they don't count as text either.
    const bool isText = character >= ' ' && character != 127 && ! key.getModifiers().isCtrlDown() && ! key.getModifiers().isAltDown();
    if (isBackspace && onFunctionKey != nullptr)
        onFunctionKey (backspaceKey);
    else if (isText && onKeyText != nullptr)
        onKeyText (juce::String::charToString (character));
    else if (isLast && onLastKey != nullptr)
        onLastKey (key);
    // These keys count as used even when no callback is set; others are left to the caller.
    return isBackspace || isText || isLast;
}

void SoftKeyComponent::paint (juce::Graphics& g)
{
    g.fillAll (juce::Colours::black);
    g.setColour (blue);
    g.drawRect (getLocalBounds());
}

void SoftKeyComponent::resized()
{
    const auto place = [] (Keys& keys, std::size_t first, std::size_t count, int x, int row)
    {
        for (std::size_t i = 0; i < count; ++i)
            keys[first + i]->setBounds (x + keyWidth * int (i), 1 + keyHeight * row, keyWidth, keyHeight);
    };
    // Digits take one row of 10, the 26 letters rows of 10, 9 and 7. The counts must add up to the
    // size of each list, as place indexes without a check.
    place (digitKeys, 0, 10, 1, 0);
    place (letterKeys, 0, 10, 1, 1);
    place (letterKeys, 10, 9, 1, 2);
    place (letterKeys, 19, 7, 1, 3);

    // The symbols fill each row up to the same edge.
    const int edge = 1 + 12 * keyWidth;
    std::size_t next = 0;
    int row = 0;
    // Each count fills its row up to 12 keys: 10 + 2, 10 + 2, 9 + 3, 7 + 5. In the last row the
    // symbols start at 265 - 5 * 22 = 155, just where the seven letters end.
    for (const std::size_t count : { 2, 2, 3, 5 })
    {
        place (symbolKeys, next, count, edge - keyWidth * int (count), row++);
        next += count;
    }
    for (std::size_t i = 0; i < functionKeys.size(); ++i)
        functionKeys[i]->setBounds (edge, 1 + keyHeight * int (i), functionWidth, keyHeight);
}

//==============================================================================
void openKeypad (juce::TextEditor& password)
{
    password.grabKeyboardFocus();                               // what is typed after it has closed is for this field, too
    auto* keypad = new SoftKeyComponent;
    const juce::Component::SafePointer<juce::TextEditor> field (&password);     // the keypad may outlive it
    keypad->onKeyText = [field] (const juce::String& key) { if (field != nullptr) field->insertTextAtCaret (key); };
    keypad->onFunctionKey = [field] (SoftKeyComponent::eKeyType key)
    {
        // Closing comes before the check of the field, so it works even when the field has gone.
        if (key == SoftKeyComponent::closeKey)
            CallOutHelper::getInstance()->dismiss();
        else if (field != nullptr)
            key == SoftKeyComponent::clearKey ? field->clear() : (void) field->deleteBackwards (false);
    };
    keypad->onLastKey = [field, keypad] (const juce::KeyPress& key)
    {
        keypad->getParentComponent()->exitModalState (0);      // at once: the next key is not for the keypad any more
        if (field == nullptr)
            return;
        field->grabKeyboardFocus();
        // Tab is played again through the field's window, so it leads on from the password field;
        // whatever has the focus after that is passed to returnKeys.
        if (key.isKeyCode (juce::KeyPress::tabKey))
            field->getPeer()->handleKeyPress (key);
        sys::gui::returnKeys (juce::Component::getCurrentlyFocusedComponent());
    };
    // Runs from the keypad's destructor, so it holds only the field and must not touch the keypad.
    keypad->onClosed = [field]
    {
        if (field != nullptr && juce::Component::getCurrentlyFocusedComponent() == nullptr)     // a click may have led to another field
            sys::gui::returnKeys (field);
    };
    const auto place = password.getScreenBounds();
    CallOutHelper::getInstance()->show (keypad, { place.getRight(), place.getY(), 1, place.getHeight() }, CFixDockCallOutBox::belowLeft);
}
