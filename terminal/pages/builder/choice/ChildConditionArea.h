#pragma once

// The options of one condition, or the rules of one signal to sell. An option that has values of its own shows them below it
// when it is pressed; it counts as chosen once one of them is. Owned by its dialog; message thread.

#include <memory>
#include <vector>

#include "pages/builder/choice/ThreeConditionArea.h"
#include "pages/builder/choice/ThreeCopySecondCom.h"

class ChildConditionArea final : public juce::Component
{
public:
    ChildConditionArea (const std::vector<st_xgFactor>& options, bool multiChoice);
    explicit ChildConditionArea (const std::vector<st_sellRule>&);

    std::function<void()> onChosenChanged, onHeightChanged;

    // Options, each with its chosen values
    const std::vector<st_xgFactor>& getChosenChildren() const   { return chosen; }
    void setChosenChildren (const std::vector<st_xgFactor>&);   // tells nobody
    void removeChild (const st_xgFactor&);                      // and closes what is open; tells nobody

    const st_sellRule& getChosenItem() const                    { return chosenRule; }
    void setChosenItem (const st_sellRule&);

    int layoutForWidth (int);
    void resized() override;

private:
    SignalItemChildCon& addItem (std::unique_ptr<SignalItemChildCon>);
    void pressOption (SignalItemChildCon&);
    void pressRule (const st_sellRule&);
    void openChild (SignalItemChildCon&);
    void hidePanels();
    void rangeChanged (bool valid);
    void chooseValue (const st_xgFactor&);
    void chooseValues (const std::vector<st_xgFactor>&);
    void removeOpenRange();
    st_xgFactor& chosenParentOf (const juce::String& id);
    void showChoice();
    void tellChosen();
    ValuePanel& panelOf (const SignalItemChildCon& item);

    const bool multiChoice;
    std::vector<std::unique_ptr<SignalItemChildCon>> items;
    std::unique_ptr<CanCustomComponent> customRow;
    ThreeCopySecondCom valueGroup;
    ThreeConditionArea valueRows;
    SignalItemChildCon* opened = nullptr;                       // the option whose values are shown
    std::vector<st_xgFactor> chosen;
    st_sellRule chosenRule;
    int width = 0, contentHeight = 0;
};
