#pragma once

// The values of an option, of which one can be chosen: ready-made ones or a typed range. Message thread.

#include <memory>
#include <vector>

#include "pages/builder/choice/CanCustomComponent.h"
#include "pages/builder/choice/RangeTextComponent.h"
#include "pages/builder/choice/SignalItemChildCon.h"
#include "pages/builder/choice/ValuePanel.h"

class ThreeCopySecondCom final : public ValuePanel
{
public:
    ThreeCopySecondCom();

    std::function<void (const st_xgFactor&)> onValueChosen;     // a range comes with what was typed
    std::function<void()> onRangeInvalid;

    void setValues (const juce::String& remarks, const std::vector<st_xgFactor>&);
    void setSelection (const st_xgFactor&);

    int layoutForWidth (int width) override;

private:
    RangeTextComponent remarks;
    std::vector<std::unique_ptr<SignalItemChildCon>> items;
    std::unique_ptr<CanCustomComponent> customRow;
};
