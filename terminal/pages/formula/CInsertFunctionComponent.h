#pragma once

// Picks a function of the language: categories at the left, their functions with a caption, the usage of the chosen one
// below. Lives for one modal run; message thread.

#include "pages/formula/CLookComponent.h"
#include "pages/formula/FunctionList.h"

class CInsertFunctionComponent final : public juce::Component
{
public:
    CInsertFunctionComponent();
    ~CInsertFunctionComponent() override;

    std::function<void (const juce::String& name)> functionSelected;

    void paint (juce::Graphics&) override;
    void resized() override;

private:
    void refillFunctionTable();
    void insert();
    juce::StringArray findMatches (const juce::String&) const;
    void show (const juce::String& name);

    const std::vector<FunctionCategoryGroup> groups = loadFunctionTable();
    FunctionOrder order;
    const std::unique_ptr<juce::LookAndFeel> look;
    CListBoxDataModel categories { groups };
    CTableListBoxDataModel functions;
    juce::ListBox categoryList;
    juce::TableListBox functionTable;
    CCustomTextEditor helpField;
    CFormulaDrawButton insertButton { L"确 认" }, cancelButton { L"取 消", CFormulaDrawButton::otherButton };
    CLookComponent lookUp;
};

// Waits; the function hears the chosen name, if one was chosen.
void showInsertFunctionDialog (std::function<void (const juce::String& name)>);
