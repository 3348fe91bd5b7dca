#pragma once

// A field for one number, code or password: what is typed takes the place of what stood there. It is marked whole when it gets the
// keys, by Return, and by each click in the program while it has them, but for those that leave the keys alone. Who comes back from
// another program's window, or from the keypad, goes on typing where he was; so does who has typed half a password, from anywhere.
// Message thread.

#include <functional>
#include <optional>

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
        if (! isKeypadOpen()) clicks.emplace (*this);           // else this click closes it
    }

    void focusLost (juce::Component::FocusChangeType cause) override
    {
        Editor::focusLost (cause);
        const bool isHalfSecret = this->getPasswordCharacter() != 0 && this->getHighlightedRegion().isEmpty();      // nobody reads what stands there
        const bool isInProgram = juce::Component::getCurrentlyFocusedComponent() != nullptr || this->isCurrentlyBlockedByAnotherModalComponent();
        if (isInProgram || isHalfSecret) clicks.reset();        // else the next click may close a window that hid the field
        const bool isLeft = isInProgram && ! isHalfSecret && ! isKeypadOpen();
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
    // nothing about it.
    struct Clicks final : juce::MouseListener
    {
        explicit Clicks (Editor& marked) : field (marked)       { juce::Desktop::getInstance().addGlobalMouseListener (this); }
        ~Clicks() override                                      { juce::Desktop::getInstance().removeGlobalMouseListener (this); }

        void mouseUp (const juce::MouseEvent& event) override
        {
            if (event.originalComponent->getMouseClickGrabsKeyboardFocus() && ! isKeypadOpen()) field.selectAll();
        }
        void mouseDoubleClick (const juce::MouseEvent& event) override  { mouseUp (event); }

        Editor& field;
    };
    std::optional<Clicks> clicks;                               // while no other field has the keys
};

using MarkedField = Marked<juce::TextEditor>;
