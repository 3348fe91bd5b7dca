#pragma once

// The dialog in which the options of one condition, or the rule of one signal to sell, are chosen. Message thread.

#include "pages/builder/choice/ChoiceDialog.h"
#include "pages/builder/choice/ConditionCommonDialog.h"

class ConditionCommonDialogView final : public ChoiceDialog
{
public:
    explicit ConditionCommonDialogView (const st_xgFactor&);
    explicit ConditionCommonDialogView (const st_sellRule&);

    ConditionCommonDialog& getDialog()                          { return content; }
    juce::String findRangeFault() const;                        // what is wrong with a typed range; empty: nothing

    void resized() override;

private:
    void init();
    void confirm() override;

    ConditionCommonDialog content;
    juce::Viewport viewport;
};

int runConditionDialog (const juce::String& title, ConditionCommonDialogView&);         // 1: the choice holds
