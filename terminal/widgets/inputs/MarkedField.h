#pragma once

// A field for one number, code or password: what is typed takes the place of what stood there. It is marked whole when it gets the
// keys, by Return, and by each click in its window while it has them, but for those that leave the keys alone. Who comes back from
// another window, or from the keypad, goes on typing where he was; so does who has typed half a password, from anywhere. Message thread.

#include <functional>
#include <optional>

#include "sys/gui/HeldKeys.h"
#include "widgets/inputs/SoftKeyComponent.h"

template <class Editor>
class Marked : public Editor
{
public:
    template <class... Options>
    explicit Marked (Options... options) : Editor (options...)  { this->setSelectAllWhenFocused (true); }

    std::function<void (int up)> onStep;                        // Up and Down, where there are steps: 1 or -1

    bool keyPressed (const juce::KeyPress& key) override
    {
        using juce::KeyPress;
        const int up = key.isKeyCode (KeyPress::upKey) - key.isKeyCode (KeyPress::downKey);
        const bool leadsToOtherLine = up != 0 || key.isKeyCode (KeyPress::pageUpKey) || key.isKeyCode (KeyPress::pageDownKey);
        const bool isStep = up != 0 && onStep != nullptr;
        if (isStep || key == KeyPress::returnKey) this->selectAll();
        if (isStep) onStep (up);
        return leadsToOtherLine || Editor::keyPressed (key);    // the framework would put the next digit in front of the others
    }

    void focusGained (juce::Component::FocusChangeType cause) override
    {
        if (cause != juce::Component::focusChangedDirectly) this->setSelectAllWhenFocused (true);
        Editor::focusGained (cause);
        if (! clicks) clicks.emplace (*this);
    }

    void focusLost (juce::Component::FocusChangeType cause) override
    {
        clicks.reset();
        Editor::focusLost (cause);
        const bool isHalfSecret = this->getPasswordCharacter() != 0 && this->getHighlightedRegion().isEmpty();      // nobody reads what stands there
        const bool isInWindow = this->getTopLevelComponent()->isParentOf (juce::Component::getCurrentlyFocusedComponent());
        const bool isLeft = (isInWindow || this->isCurrentlyBlockedByAnotherModalComponent()) && ! isHalfSecret && ! isKeypadOpen();
        if (isLeft) this->setHighlightedRegion ({});            // it would look as if the cursor were here
        this->setSelectAllWhenFocused (isLeft);
    }

private:
    static bool isKeypadOpen()
    {
        const auto* open = juce::Component::getCurrentlyModalComponent();
        return open != nullptr && dynamic_cast<SoftKeyComponent*> (open->getChildComponent (0)) != nullptr;
    }

    // The framework places the caret first. A click may slip, or land beside the field. One on the window's title or buttons says
    // nothing about it, nor does the one that closes the keypad.
    struct Clicks final : juce::MouseListener
    {
        explicit Clicks (Editor& marked) : field (marked)       { juce::Desktop::getInstance().addGlobalMouseListener (this); }
        ~Clicks() override                                      { juce::Desktop::getInstance().removeGlobalMouseListener (this); }

        void mouseUp (const juce::MouseEvent& event) override
        {
            const auto* clicked = event.originalComponent;
            if (isKeypadOpen() || std::exchange (closesKeypad, false)) return;
            if (clicked->getMouseClickGrabsKeyboardFocus() && clicked->getTopLevelComponent() == field.getTopLevelComponent()) field.selectAll();
        }
        void mouseDoubleClick (const juce::MouseEvent& event) override  { mouseUp (event); }

        Editor& field;
        bool closesKeypad = isKeypadOpen();                     // has brought the keys back
    };
    std::optional<Clicks> clicks;                               // while it has the keys
};

using MarkedField = Marked<juce::TextEditor>;

// What is typed now takes the place of what stands there. A dialog that has just gone would give the keys to whoever had them.
inline void mend (juce::TextEditor& field)
{
    if (! field.isShowing()) return;
    sys::gui::moveKeysTo (field);
    field.selectAll();
}
