#pragma once

// The formula manager: all formulas by type and group, the common ones, their usage notes, a look-up. The user marks
// formulas as common and picks one. Lives for one modal run; message thread.

#include <array>

#include "data/formula/CFormulaMgr.h"
#include "frame/FormulaDialogs.h"
#include "pages/formula/CHeadLabel.h"
#include "pages/formula/CLookComponent.h"
#include "pages/formula/CTreeViewItemMain.h"
#include "pages/formula/NoteComponent.h"

class CFormulaMainComponent final : public juce::Component, private CTreeViewItemMain::CListener
{
public:
    explicit CFormulaMainComponent (FormulaMainComponentListener*, CFormulaMgr& = *CFormulaMgr::getInstance());
    ~CFormulaMainComponent() override;

    void selectFormula (const juce::String& name);               // in the shown tree; nothing where it is not

    void paint (juce::Graphics&) override;
    void resized() override;

private:
    enum Tab { all, common };
    struct View
    {
        juce::TreeView tree;
        juce::ValueTree node;
        std::unique_ptr<CTreeViewItemMain> root;
        NoteComponent note;
    };

    void itemSelected (int level) override;
    void nodeDoubleClicked (int level, juce::TreeViewItem*) override;
    void itemClosed() override;

    juce::ValueTree makeAllNodes() const;
    juce::ValueTree makeCommonNodes() const;
    void show (View&, const juce::ValueTree&);
    void setCurrentTab (int);
    void updateForSelection();
    void showNote (const FormulaPtr&);                           // null: closes it
    CTreeViewItemMain* getSelectedItem() const;
    FormulaPtr getSelectedFormula() const;
    void pick();
    void toggleCommon();
    View& current()                                              { return views[size_t (header.getCurrentTab())]; }
    const View& current() const                                  { return views[size_t (header.getCurrentTab())]; }

    FormulaMainComponentListener* listener;
    CFormulaMgr& formulas;
    const std::unique_ptr<juce::LookAndFeel> look;
    CHeadLabel header;
    std::array<View, 2> views;
    CKeepOutComponent keepOut;
    CLookComponent lookUp;
    CFormulaDrawButton commonButton { L"设为常用", CFormulaDrawButton::ownColour, 100 }, okButton { L"确 定" },
                       cancelButton { L"取 消", CFormulaDrawButton::otherButton };
    juce::Rectangle<int> content;
};

// Waits; 1 after a choice, -1 or 0 when it was closed, -2 when it is open already. Without a listener the chosen formula
// opens in the editor, and the manager comes back after it.
int showFormulaManager (FormulaMainComponentListener*);
