#pragma once

// Changes a formula of the store: name, description, place, parameters, text. Works on a copy until "确 定". Lives for one
// modal run; message thread.

#include "data/formula/CFormulaMgr.h"
#include "frame/FormulaDialogs.h"
#include "pages/formula/CCheckBox.h"
#include "pages/formula/CCodeEditorCtrl.h"
#include "pages/formula/CFormulaDrawButton.h"
#include "pages/formula/CModifiableTipDlg.h"
#include "pages/formula/CParamComponent.h"
#include "pages/formula/EditorLabels.h"

class CFormulaEditorComponent final : public juce::Component, public CModifiableTipDlg::CListener, private juce::CodeDocument::Listener
{
public:
    using Listener = FormulaEditorListener;

    // `kind` is the formula's, or 20 for the maker's indicators. Without a listener nobody can show a preview.
    CFormulaEditorComponent (int kind, FormulaPtr stored, Listener*, CFormulaMgr& = *CFormulaMgr::getInstance());
    ~CFormulaEditorComponent() override;

    void confirm() override;
    bool hasInput() override                                     { return differsFrom (*stored); }
    void cancel() override;
    bool testCompile (bool checkName);
    const FormulaPtr& getStored() const                          { return stored; }

    void paint (juce::Graphics&) override;
    void resized() override;
    void focusOfChildComponentChanged (FocusChangeType) override    { repaint(); }

private:
    class CComboBoxLookAndFeel;

    void setUpFields();
    void setUpBoxes();
    void setUpButtons();
    void fill (const CFormula&);
    bool differsFrom (const CFormula&);
    void nameChanged();
    void descriptionChanged();
    void signalChanged();
    juce::String faultOfName() const;
    juce::String faultOfParams();                                // takes them over when there is none
    bool saveFormula();
    bool store (const std::string& newName);
    bool isIndicator() const                                    { return kind == CFormula::indicator; }
    bool isTrader() const                                       { return kind == CFormula::trader; }
    void codeDocumentTextInserted (const juce::String&, int) override    { resultLabel.clear(); }
    void codeDocumentTextDeleted (int, int) override                     { resultLabel.clear(); }

    const int kind;
    FormulaPtr stored;
    const FormulaPtr working;
    Listener* const listener;
    CFormulaMgr& formulas;

    CCustomTextEditor nameField, shortcutField, descriptionField;
    CInputTipLabel remainingLabel;
    CInputTipBox nameTip;
    juce::ComboBox chartBox, signalBox, priceBox;
    CCheckBox hideKLineBox { "formula_edit_checked", "formula_edit_hang", "formula_edit_uncheck" };
    juce::CodeDocument document;
    CCodeEditorTokeniser tokeniser { document };
    CCodeEditorCtrl codeEditor { document, tokeniser };
    CTestFormulaLabel resultLabel;
    CParamComponent params;
    std::array<int, 4> signalPrices {};
    std::unique_ptr<juce::LookAndFeel> scrollBarLook, comboLook;
    CFormulaDrawButton okButton { L"确 定" }, cancelButton { L"取 消", CFormulaDrawButton::otherButton };
    CFormulaDrawButton previewButton, insertButton, importButton, restoreButton, testButton;
    juce::Rectangle<int> descriptionFrame;
};

// Waits until the editor is closed. What it has stored may be another formula: the system's own keep their names.
FormulaPtr showFormulaEditor (int kind, const FormulaPtr&, FormulaEditorListener*);
bool isFormulaUnsaved();                                         // in the one that is open
