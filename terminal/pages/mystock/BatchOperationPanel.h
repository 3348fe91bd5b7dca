#pragma once

// "代码批量操作": the stocks of a list with a tick each; the ticked ones leave the list's group or join another one.
// Message thread.

#include "widgets/buttons/CHvButton.h"

class BatchOperationPanel final : public juce::Component, private juce::TableListBoxModel
{
public:
    // `ticked`: rows of the codes. `canRemove`: the codes are those of the group.
    BatchOperationPanel (const juce::StringArray& codes, const juce::Array<int>& ticked, const juce::String& groupName, bool canRemove);

    // Codes that the user wants in another group when he is done here; empty: none.
    static juce::StringArray runModal (const juce::StringArray& codes, const juce::Array<int>& ticked, const juce::String& groupName, bool canRemove);

    juce::StringArray getTickedCodes() const;
    juce::String getTitle() const;               // "代码批量操作[3/20]"
    void paint (juce::Graphics&) override;
    void resized() override;
    bool keyPressed (const juce::KeyPress&) override;

private:
    enum Command { remove, addToGroup, tickScreen, tickAll, tickNone, invert };
    void run (Command);
    void setTicks (std::function<bool (int row, bool wasTicked)>);
    void toggle (int row);
    void removeTicked();
    void showChange();
    void updateButtons();                        // some need a tick

    int getNumRows() override                    { return int (rows.size()); }
    void paintRowBackground (juce::Graphics&, int, int, int, bool selected) override;
    void paintCell (juce::Graphics&, int row, int column, int width, int height, bool selected) override;
    void cellClicked (int row, int column, const juce::MouseEvent&) override;
    void returnKeyPressed (int row) override     { toggle (row); }

    struct Row { juce::String code, name; bool ticked = false; };
    std::vector<Row> rows;
    const juce::String groupName;
    juce::TableListBox table;
    juce::OwnedArray<CHvButton> buttons;         // by command

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (BatchOperationPanel)
};
