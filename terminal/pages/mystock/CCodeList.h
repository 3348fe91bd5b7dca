#pragma once

// Stocks found for one group: each row tells whether the group holds the stock. Return adds it at once, a click on "添加" or
// "删除" does what it says. Follows the group, wherever it changes. Message thread.

#include <set>
#include <vector>

#include <juce_gui_basics/juce_gui_basics.h>

#include "mdlink/records.h"

class CCodeList final : public juce::Component, private juce::ListBoxModel
{
public:
    explicit CCodeList (const juce::String& groupName);
    ~CCodeList() override;

    void setItems (std::vector<v1::ObjInfo>);
    void selectRow (int row)                     { list.selectRow (row); }
    int addCode (const v1::ObjInfo&);            // what the store answers; a full group is told
    std::function<void()> onActedOn;             // by the user, on a stock: the group holds it now, or no longer

    bool keyPressed (const juce::KeyPress& key) override                    { return list.keyPressed (key); }
    void resized() override                      { list.setBounds (getLocalBounds()); }

private:
    void refreshGroupCodes();
    bool holds (int row) const;
    void keep (int row, bool inGroup);

    int getNumRows() override                    { return int (items.size()); }
    void paintListBoxItem (int row, juce::Graphics&, int width, int height, bool selected) override;
    void listBoxItemClicked (int row, const juce::MouseEvent&) override;
    void listBoxItemDoubleClicked (int row, const juce::MouseEvent&) override;
    void returnKeyPressed (int row) override     { keep (row, true); }
    juce::MouseCursor getMouseCursorForRow (int) override                   { return juce::MouseCursor::PointingHandCursor; }

    juce::ListBox list { {}, this };
    std::vector<v1::ObjInfo> items;
    std::set<juce::String> groupCodes;
    const juce::String groupName;
    int listener = 0;

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (CCodeList)
};
