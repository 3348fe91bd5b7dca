#pragma once

// The white page of a dialog in which something is chosen: "取消" and "确定" at its bottom and, where several conditions can
// be joined, 且 and 或. The owner runs it and reads the choice afterwards. Message thread.

#include <array>
#include <memory>

#include "widgets/buttons/CHvButton.h"
#include "widgets/buttons/CRadioButton.h"
#include "widgets/tips/TipComponent.h"

class ChoiceDialog : public juce::Component
{
public:
    explicit ChoiceDialog (bool withJoin);

    void setAndOr (bool all);
    bool isAndChosen() const                                    { return all; }         // all conditions must hold, not just any

    int run (const juce::String& title, int width, int height);                         // 1 after "确定"

    void paint (juce::Graphics&) override;

protected:
    virtual void confirm();                                     // "确定" was pressed
    juce::Rectangle<int> layoutFooter();                        // what is left above it

    CHvButton okButton { L"确定", 0 };

private:
    void addJoin();

    CHvButton cancelButton { L"取消", 0 };
    juce::Component footer;                                     // both buttons
    std::array<std::unique_ptr<CRadioButton>, 2> joins;         // 且, 或; none: empty
    TipComponent joinTip { juce::String() };
    bool all = true;
};
