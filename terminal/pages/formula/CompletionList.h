#pragma once

// The keywords that begin with what is being typed. Hangs below the word, over whatever lies there; owned by the code
// editor. Message thread.

#include <functional>

#include <juce_gui_basics/juce_gui_basics.h>

class CodeEditorSourceItemListboxContents final : public juce::ListBoxModel
{
public:
    void setItems (const juce::StringArray& newItems)           { items = newItems; }
    juce::String getItem (int row) const                        { return items[row]; }

    std::function<void (int row)> suggestionChosen;

    int getNumRows() override                                   { return items.size(); }
    void paintListBoxItem (int row, juce::Graphics&, int width, int height, bool selected) override;
    void listBoxItemDoubleClicked (int row, const juce::MouseEvent&) override   { suggestionChosen (row); }
    void returnKeyPressed (int row) override                    { suggestionChosen (row); }

private:
    juce::StringArray items;
};

class CompletionList final : public juce::ListBox
{
public:
    CompletionList();

    CodeEditorSourceItemListboxContents contents;

    // `word` is where the typed letters stand, in the parent's coordinates.
    void showFor (const juce::StringArray& rows, juce::Rectangle<int> word);
    void moveSelection (int rows);                              // around the ends

private:
    static constexpr int rowHeight = 16, shownRows = 7;
};
