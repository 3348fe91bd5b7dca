#pragma once

// What the formula manager and the formula editor tell whoever opened them. Both run modally and are opened through
// `showFormulaManager` and `showFormulaEditor` of the page services. Message thread.

#include <memory>

#include <juce_core/juce_core.h>

class CFormula;
using FormulaPtr = std::shared_ptr<CFormula>;

struct FormulaMainComponentListener
{
    virtual ~FormulaMainComponentListener() = default;

    virtual void managerClosing() {}                                    // closed without a choice
    virtual void commonChanged (const FormulaPtr&, bool /*isCommon*/) {}
    virtual void formulaChosen (const juce::String& /*name*/) {}        // the last call: the manager closes
};

// An editor that was opened ends with formulaRenamed and formulaChangedByEditor (the stored formula has changed), or with
// editorClosedUnsaved (it has not: what a preview showed is void).
struct FormulaEditorListener
{
    virtual ~FormulaEditorListener() = default;

    virtual bool hasNodeNamed (const juce::String& name) = 0;           // a name that is taken besides those of the store
    virtual juce::String getSelectedText() = 0;                         // the name that the formula may keep
    virtual void previewFormula (const FormulaPtr& copy) = 0;           // the receiver's own
    virtual void formulaRenamed (const juce::String& name) = 0;         // stored under this name, be it the old one
    virtual void formulaChangedByEditor() {}
    virtual void editorClosedUnsaved() {}
};
