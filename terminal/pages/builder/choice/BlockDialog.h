#pragma once

// The dialog in which sectors are chosen: industries, concepts or regions. Those of concepts can be joined by 且 or 或.
// Message thread.

#include "pages/builder/choice/ChildSelectArea.h"
#include "pages/builder/choice/ChoiceDialog.h"
#include "quotelist/BlockSearchComponent.h"

class CreateStrategyData;

class BlockDialog final : public ChoiceDialog
{
public:
    BlockDialog (int blockType, const CreateStrategyData&);     // 1 industries, 2 concepts, 3 regions

    static int showModal (const juce::String& title, BlockDialog&);                         // 1: the choice holds

    void setSelection (const juce::StringArray& codes);
    const juce::StringArray& getSelectedCodes() const           { return selectedCodes; }     // in the order of their choice

    void resized() override;
    bool keyPressed (const juce::KeyPress&) override;           // Delete takes back the sector that has the keys

private:
    void refreshSelection();

    const int blockType;
    const std::shared_ptr<const CreateStrategyData> data;       // its page may close before the dialog
    BlockSearchComponent blocks;
    ChildSelectView chips;                                      // hidden while nothing is chosen
    juce::StringArray selectedCodes;
};
