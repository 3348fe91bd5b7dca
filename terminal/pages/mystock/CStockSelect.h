#pragma once

// "选择股票": the user picks one stock, out of a sector or group or by typing. Runs modally; message thread.

#include "frame/bars/search/KeyboardspiritVariants.h"
#include "frame/bars/search/MyEditor.h"
#include "pages/mystock/BlockTree.h"
#include "widgets/buttons/CHvButton.h"

class CStockSelect final : public juce::Component,
                           private MyEditor::Listener,
                           private keyboardspirit::Listener
{
public:
    struct Choice
    {
        juce::String code, name;
        bool isValid() const                     { return code.isNotEmpty() && name.isNotEmpty(); }
    };

    CStockSelect();
    ~CStockSelect() override;

    // 1: chosen, with the codes of the list that it was chosen from; else both stay as they are.
    static int runModal (const juce::String& title, Choice&, std::vector<std::string>& listCodes);

    Choice getResult() const;
    void showBlock (const BlockNode&);

    void paint (juce::Graphics&) override;
    void resized() override;
    void mouseDown (const juce::MouseEvent&) override;

private:
    struct CModel                                // the stocks of the chosen sector or group, and the one the user clicked
    {
        std::vector<std::string> codes;
        int selected = -1;

        Choice choiceAt (int index) const;
    };

    class SourceItemListboxContents final : public juce::ListBoxModel        // four stocks to a row
    {
    public:
        explicit SourceItemListboxContents (CStockSelect& d) : dialog (d) {}

        int getNumRows() override                { return int (dialog.model.codes.size()) / 4 + 1; }
        void paintListBoxItem (int row, juce::Graphics&, int width, int height, bool) override;
        void listBoxItemClicked (int row, const juce::MouseEvent&) override;
        void listBoxItemDoubleClicked (int, const juce::MouseEvent&) override    { dialog.stockDoubleClicked(); }

    private:
        CStockSelect& dialog;
    };

    void stockDoubleClicked();
    void lookForAnother();
    void confirm();
    bool keyTyped (const juce::KeyPress&, const juce::String& text) override;
    void emptyBoxClicked() override;
    void spiritItemPicked (v1::ObjInfo, const juce::String&, int, int) override;

    const BlockNode blocks = makeBlockTree();
    CStockSelectTreeViewItem root;
    subTreeView tree;
    CModel model;
    SourceItemListboxContents contents { *this };
    juce::ListBox list { {}, &contents };
    CHvButton okButton { juce::String (L"确 定") }, cancelButton { juce::String (L"取 消") };
    MyEditor searchBox { true };
    multistockkeyboardspirit popup;
    Choice found;                                // by typing

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (CStockSelect)
};
