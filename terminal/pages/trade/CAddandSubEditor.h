#pragma once

// A number between "-" and "+", which step it within a range. Message thread.

#include "pages/trade/FormField.h"
#include "widgets/buttons/CHvButton.h"
#include "widgets/inputs/NumberText.h"

class CAddandSubEditor : public juce::Component,
                         private juce::TextEditor::Listener
{
public:
    explicit CAddandSubEditor (juce::Colour border);

    std::function<void()> onChange;                             // at once, whoever changed it
    std::function<void()> onEntered;                            // Return
    std::function<void()> onTyped;                              // what stands there, by keys
    int decimals = 2;                                           // 0: it should be whole

    void setRange (double minimum, double floor, double maximum, double step, bool singleStep);
    void setValue (double);
    double getValue() const                                     { return getText().getDoubleValue(); }
    juce::String getText() const                                { return numberIn (box); }
    void clear()                                                { show ({}); }
    void setEnabledState (bool);                                // off: "市价委托"
    void takeFocus()                                            { box.grabKeyboardFocus(); box.selectAll(); }
    juce::TextEditor& getBox()                                  { return box; }
    void settle();                                              // what was typed this moment, too
    bool isOn() const                                           { return box.isEnabled(); }
    void setEmptyText (const juce::String&);
    void stepUp();
    void stepDown();

    void paint (juce::Graphics&) override;
    void resized() override;

private:
    void show (const juce::String&);
    juce::String getCleanText() const;
    void textEditorTextChanged (juce::TextEditor&) override;

    struct Box : FormField
    {
        std::function<void()> onChanged;                        // the framework tells of a new text, too, only later
        bool keyPressed (const juce::KeyPress&) override;
        void focusLost (FocusChangeType) override;
    };

    const juce::Colour border;
    Box box;
    CHvButton minusButton { juce::String ("-") }, plusButton { juce::String ("+") };
    double minimum = 0, floor = 0, maximum = 0, step = 0;
    bool singleStep = false;
    juce::String told;                                          // the text that onChange was last called for
};
