#pragma once

// "学指标" or "换指标" in the title of an indicator. Message thread.

#include "widgets/buttons/SubHvButton.h"

class LearnFormulaButton : public SubHvButton
{
public:
    enum Mode { learn, change };

    explicit LearnFormulaButton (int mode);
    int getPreferredWidth()                     { return getIdealWidth(); }
    void lookAndFeelChanged() override;
    void resized() override                     {}

private:
    void applyMode();

    const int mode;
};
