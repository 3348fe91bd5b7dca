#pragma once

// The parameters of one formula, a row each. What is changed holds at once, in the formula itself. Owned by the parameter panel;
// message thread.

#include <functional>
#include <memory>
#include <vector>

#include "data/formula/CFormulaMgr.h"
#include "pages/kchart/dialogs/combinButton.h"
#include "pages/kchart/dialogs/SelectButton.h"

class ParamterComponent : public juce::Component,
                          protected combinButton::Listener
{
public:
    explicit ParamterComponent (const juce::String& formulaName);

    std::function<void()> onChange;                             // the formula gives other values now
    virtual void restoreDefaults();

    void paint (juce::Graphics&) override;
    void resized() override;

protected:
    struct Row
    {
        std::unique_ptr<SelectButton> box;                      // moving averages only
        std::unique_ptr<combinButton> editor;
        juce::Label name, range;
    };

    void addRow (const juce::String& caption, const FormulaParam&, std::unique_ptr<SelectButton> box = {});
    void valueChanged (combinButton&, float value) override;
    void tell();

    const FormulaPtr formula;
    std::vector<std::unique_ptr<Row>> rows;

private:
    void fitRows();
    friend std::unique_ptr<ParamterComponent> makeParameterRows (const juce::String& formulaName);
};

// Moving averages: each row is a line that can be left out. The lines that are drawn take the first parameters, the last
// parameter says how many they are.
class MA_Paramter final : public ParamterComponent
{
public:
    explicit MA_Paramter (const juce::String& formulaName);
    void restoreDefaults() override;

private:
    void valueChanged (combinButton&, float value) override;
    void store();
};

std::unique_ptr<ParamterComponent> makeParameterRows (const juce::String& formulaName);
