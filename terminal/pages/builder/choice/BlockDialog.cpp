#include "pages/builder/choice/BlockDialog.h"

#include "data/strategy/CreateStrategyData.h"
#include "mdlink/instruments.h"

static std::vector<v1::stBlock> blocksOf (int type)
{
    std::vector<v1::stBlock> blocks;
    v1::QNdata_GetBlockInfoWithType (type, blocks);
    return blocks;
}

BlockDialog::BlockDialog (int type, const CreateStrategyData& strategy)
    : ChoiceDialog (type == 2), blockType (type), data (strategy.shared_from_this()), blocks (blocksOf (type), {})
{
    blocks.onPicked = [this] (auto&, auto& code)
    {
        if (data->findBlockFactor (blockType, code).id.isNotEmpty())         // else no condition can be made of it
            selectedCodes.addIfNotAlreadyThere (code);
        refreshSelection();
    };
    chips.area.onItemRemoved = [this] (const st_xgFactor& block)
    {
        selectedCodes.remove (selectedCodes.indexOf (block.sectorCode));
        refreshSelection();
    };
    addAndMakeVisible (blocks);
    addChildComponent (chips);
}

void BlockDialog::setSelection (const juce::StringArray& codes)
{
    selectedCodes = codes;
    refreshSelection();
}

void BlockDialog::refreshSelection()
{
    std::vector<st_xgFactor> chosen;
    std::vector<juce::String> names;
    for (auto& code : selectedCodes)
    {
        chosen.push_back (data->findBlockFactor (blockType, code));
        names.push_back (chosen.back().title);
    }
    chips.area.setItems (chosen);
    chips.setVisible (! chosen.empty());
    blocks.selectNames (names);
    okButton.setEnabled (! chosen.empty());
    resized();
}

bool BlockDialog::keyPressed (const juce::KeyPress& key)
{
    if (key != juce::KeyPress::deleteKey)
        return ChoiceDialog::keyPressed (key);
    selectedCodes.removeString (getCurrentlyFocusedComponent()->getComponentID());
    refreshSelection();
    return true;
}

void BlockDialog::resized()
{
    auto area = layoutFooter();
    blocks.setBounds (area.removeFromTop (400));
    chips.setBounds (area.withTrimmedLeft (20).withTrimmedTop (20));
    chips.resized();
}

int BlockDialog::showModal (const juce::String& title, BlockDialog& dialog)
{
    return dialog.run (title, 664, 670);
}
