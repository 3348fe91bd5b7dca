#pragma once

// The user's groups with their numbers of stocks; all but the first can be renamed and deleted in place. Message thread.

#include "widgets/table/CRecordCell.h"

class BlockListCom final : public juce::Component, private juce::ListBoxModel
{
public:
    BlockListCom();

    std::function<void()> onSelection;           // another group than before
    std::function<void (const juce::String& group)> onRename, onDelete;

    void reload (const juce::String& toSelect);  // the first one where it is not there
    const juce::String& getSelectedName() const  { return selectedName; }
    void select (const juce::String& group);
    int getSelectedRow() const                   { return list.getSelectedRow(); }
    void resized() override                      { list.setBounds (getLocalBounds()); }

private:
    class Row;

    int getNumRows() override                    { return int (rows.size()); }
    void paintListBoxItem (int, juce::Graphics&, int, int, bool) override;
    juce::Component* refreshComponentForRow (int row, bool selected, juce::Component* existing) override;
    void selectedRowsChanged (int row) override;
    void returnKeyPressed (int row) override     { if (row > 0) onRename (juce::String (selectedName)); }
    void deleteKeyPressed (int row) override     { if (row > 0) onDelete (juce::String (selectedName)); }
    void hover (int row);

    struct Group { juce::String name; int stocks; };
    std::vector<Group> rows;
    juce::ListBox list { {}, this };
    juce::String selectedName;
    int hovered = -1;

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (BlockListCom)
};
