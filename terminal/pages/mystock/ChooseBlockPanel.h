#pragma once

// "选择板块": the user's groups by name. New ones, other names and deletions hold with "确 定", and the stocks that wait
// then join the selected group. Message thread.

#include "pages/mystock/CRenameMyStockBlock.h"
#include "widgets/inputs/EditedLabel.h"

// A name that is typed in its place.
class CInputLimitLabel final : public EditedLabel
{
public:
    CInputLimitLabel();
    juce::TextEditor* createEditorComponent() override;
};

class ChooseBlockPanel final : public juce::Component, private juce::ListBoxModel
{
public:
    explicit ChooseBlockPanel (juce::StringArray waitingCodes);

    static void runModal (const juce::StringArray& waitingCodes);           // may be empty: only the groups are changed

    juce::StringArray getNames() const;
    void paint (juce::Graphics& g) override      { g.fillAll (juce::Colour (250, 250, 250)); }
    void resized() override;

private:
    struct Block { juce::String stored, name; };                            // nothing stored: made here

    void addBlock();
    void editSelected();
    void deleteSelected();
    void confirm();
    int apply();                                 // the first refusal; 0: none
    juce::String takeName (int row, const juce::String&);                   // why it is refused; empty: taken
    juce::String refusalOf (int row, const juce::String& name) const;
    juce::String freeName() const;

    int getNumRows() override                    { return int (blocks.size()); }
    void returnKeyPressed (int) override         { confirm(); }
    void paintListBoxItem (int, juce::Graphics&, int, int, bool) override;
    juce::Component* refreshComponentForRow (int row, bool selected, juce::Component* existing) override;

    std::vector<Block> blocks;
    juce::StringArray deleted;
    const juce::StringArray codes;
    juce::ListBox list { {}, this };
    juce::OwnedArray<CHvButton> buttons;

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (ChooseBlockPanel)
};
