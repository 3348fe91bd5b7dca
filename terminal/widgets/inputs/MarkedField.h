#pragma once

// A field for one number, code or password: what is typed takes the place of what stood there. It is marked whole when it gets the
// keys, and by each click in its window while it has them, but for those that leave the keys alone. Who comes back from another
// program's window, or from the keypad, goes on typing where he was. Message thread.

#include <optional>

#include "widgets/inputs/SoftKeyComponent.h"

template <class Editor>
class Marked : public Editor
{
public:
    template <class... Options>
    explicit Marked (Options... options) : Editor (options...)  { this->setSelectAllWhenFocused (true); }

    void focusGained (juce::Component::FocusChangeType cause) override
    {
        if (cause != juce::Component::focusChangedDirectly) this->setSelectAllWhenFocused (true);
        Editor::focusGained (cause);
        if (! isKeypadOpen()) clicks.emplace (*this);           // else this click closes it
    }

    void focusLost (juce::Component::FocusChangeType cause) override
    {
        clicks.reset();
        Editor::focusLost (cause);
        const bool isInProgram = juce::Component::getCurrentlyFocusedComponent() != nullptr || this->isCurrentlyBlockedByAnotherModalComponent();
        const bool isLeft = isInProgram && ! isKeypadOpen();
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
            const auto* clicked = event.originalComponent;
            if (clicked->getMouseClickGrabsKeyboardFocus() && field.getTopLevelComponent()->isParentOf (clicked) && ! isKeypadOpen()) field.selectAll();
        }
        void mouseDoubleClick (const juce::MouseEvent& event) override  { mouseUp (event); }

        Editor& field;
    };
    std::optional<Clicks> clicks;                               // while it has the keys
};

using MarkedField = Marked<juce::TextEditor>;
