#pragma once

// A field for one number, code or password: what is typed takes the place of what stood there. It is marked whole when it gets the
// keys, and by each click in its window while it has them. Who comes back from another program's window goes on typing where he was.
// Message thread.

#include <juce_gui_basics/juce_gui_basics.h>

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
    }

    void focusLost (juce::Component::FocusChangeType cause) override
    {
        Editor::focusLost (cause);
        const bool isInProgram = juce::Component::getCurrentlyFocusedComponent() != nullptr;
        if (isInProgram) this->setHighlightedRegion ({});       // it would look as if the cursor were here
        this->setSelectAllWhenFocused (isInProgram || this->isCurrentlyBlockedByAnotherModalComponent());
    }

private:
    // The framework places the caret first. A click may slip, or land beside the field.
    struct Clicks final : juce::MouseListener
    {
        explicit Clicks (Editor& marked) : field (marked)       { juce::Desktop::getInstance().addGlobalMouseListener (this); }
        ~Clicks() override                                      { juce::Desktop::getInstance().removeGlobalMouseListener (this); }

        void mouseUp (const juce::MouseEvent& event) override
        {
            if (field.hasKeyboardFocus (false) && field.getTopLevelComponent() == event.originalComponent->getTopLevelComponent()) field.selectAll();
        }
        void mouseDoubleClick (const juce::MouseEvent& event) override  { mouseUp (event); }

        Editor& field;
    };
    Clicks clicks { *this };
};

using MarkedField = Marked<juce::TextEditor>;
