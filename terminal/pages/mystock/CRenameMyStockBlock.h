#pragma once

// The small dialog that asks for the name of a stock group. Message thread.

#include <functional>
#include <optional>

#include "widgets/buttons/CHvButton.h"
#include "widgets/tips/TipComponent.h"

// What a group's name may be typed as: nine characters, no spaces.
struct CInputMyStockBlockFilter final : juce::TextEditor::InputFilter
{
    juce::String filterNewText (juce::TextEditor&, const juce::String& newInput) override;
};

class CRenameMyStockBlock final : public juce::Component
{
public:
    using IsTaken = std::function<bool (const juce::String& name)>;

    CRenameMyStockBlock (const juce::String& currentName, IsTaken);

    juce::String getName() const                 { return nameBox.getText(); }
    void paint (juce::Graphics& g) override      { g.fillAll (juce::Colours::white); }
    void resized() override;

private:
    void confirm();

    CHvButton okButton { juce::String (L"确 定") }, cancelButton { juce::String (L"取 消") };
    juce::Label caption;
    juce::TextEditor nameBox;
    TipComponent tip { {} };
    const IsTaken isTaken;

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (CRenameMyStockBlock)
};

// Runs it modally. Nothing: the user changed his mind.
std::optional<juce::String> askForGroupName (const juce::String& title, const juce::String& currentName, CRenameMyStockBlock::IsTaken);

// Asks for another name and gives it to the group; says why where that is refused. 0: renamed.
int renameGroupWithMessage (const juce::String& oldName, const juce::String& newName);
juce::String textOfGroupResult (int result);     // why a change of the groups was refused
