#pragma once

// The grid where a formula's parameters are declared: name, default, maximum, minimum, and for trading systems the step of
// a test. Owned by the formula editor; message thread.

#include <optional>
#include <vector>

#include "widgets/inputs/CCustomTextEditor.h"
#include "widgets/inputs/MarkedField.h"

struct ParamRow
{
    juce::String name;
    double defaultValue = 0, minimum = 0, maximum = 0, step = 0;
};

class CParamComponent final : public juce::Component, private juce::FocusChangeListener
{
public:
    static constexpr int rows = 16;

    explicit CParamComponent (int kind);
    ~CParamComponent() override;

    void setRow (int row, const ParamRow&);
    std::optional<std::vector<ParamRow>> collectParams() const;  // none: a gap, a half row or a text that is no number
    bool hasName (const juce::String&) const;                   // one of the parameters, whatever else its row lacks
    void clearAll();
    bool isEditing() const                                      { return hasKeyboardFocus (true); }

    void paint (juce::Graphics&) override;
    void resized() override;
    bool keyPressed (const juce::KeyPress&) override;

private:
    void globalFocusChanged (juce::Component*) override;
    juce::TextEditor& fieldAt (int row, int column) const       { return *fields[row * (columns - 1) + column]; }
    int columnX (int column) const;

    const int columns;                                           // with that of the row numbers
    juce::OwnedArray<Marked<CCustomTextEditor>> fields;
};

juce::String formatParamValue (double);
