#pragma once

// "新增交易": name, kind of account and selection strategy of a new trade. Message thread.

#include <vector>

#include "data/strategy/StrategyListMgr.h"
#include "widgets/buttons/CHvButton.h"
#include "widgets/looks/LoginLooks.h"

class CreateTradeComponent final : public juce::Component, private juce::TextEditor::Listener, private juce::ComboBox::Listener
{
public:
    CreateTradeComponent();
    ~CreateTradeComponent() override;

    juce::String getTradeName() const           { return nameEditor.getText(); }
    StrategyListMgr::IdName getSelectedPlan() const;

    void paint (juce::Graphics& g) override     { g.fillAll (juce::Colours::white); }
    void resized() override;

private:
    void buildBox (juce::ComboBox&, LoginLookAndFeel&, const wchar_t* textWhenEmpty);
    void confirm();
    void refuse (const wchar_t* reason, bool clearName);
    void updateOkState();
    void textEditorTextChanged (juce::TextEditor&) override     { updateOkState(); }
    void comboBoxChanged (juce::ComboBox*) override;

    LoginLookAndFeel looks[3];                                  // one for each box: it keeps what belongs to its box
    juce::Label labels[4];
    juce::ComboBox businessBox, pathBox, planBox;
    juce::TextEditor nameEditor;
    CHvButton okButton { L"确 定" }, cancelButton { L"取 消" };
    std::vector<StrategyListMgr::IdName> plans;
};

void showCreateTradeDialog();

bool isAllowedTradeName (const juce::String&);                  // only Chinese characters, letters and digits
