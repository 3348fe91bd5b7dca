#pragma once

// A search box with a "查找" button. Below it hangs the list of names that hold the typed text, first those that begin with it.
// Its owner knows the names and is told which one was picked. Message thread.

#include "pages/formula/CFormulaDrawButton.h"
#include "widgets/inputs/CCustomTextEditor.h"

class CLookComponent final : public juce::Component, private CSearchEditor::CListener
{
public:
    static constexpr int width = 195, height = 24;

    CLookComponent();
    ~CLookComponent() override;

    std::function<juce::StringArray (const juce::String& text)> findMatches;
    std::function<void (const juce::String& name)> itemPicked;

    void attachTo (juce::Component& owner);                      // list and message lie over the owner's other contents
    void clear();

    void paint (juce::Graphics&) override;
    void resized() override;

private:
    class CSearchSourceItemListboxContents final : public juce::ListBoxModel
    {
    public:
        int getNumRows() override                                { return items.size(); }
        void paintListBoxItem (int row, juce::Graphics&, int width, int height, bool selected) override;
        void listBoxItemClicked (int row, const juce::MouseEvent&) override   { itemChosen (items[row]); }

        std::function<void (const juce::String&)> itemChosen;
        juce::StringArray items;
        juce::String keyword;
    };

    void searchFocusLost() override;
    bool searchKeyPressed (const juce::KeyPress&) override;
    void textChanged();
    void openedOrClosed();
    void find();
    void pick (const juce::String&);
    void showNotFound (const juce::String& text);
    juce::Rectangle<int> below (int height) const;

    const std::unique_ptr<juce::LookAndFeel> look;
    CSearchEditor field;
    CFormulaDrawButton button;
    CSearchSourceItemListboxContents contents;
    juce::ListBox list;
    juce::Label message;
    juce::String lastText;
};
