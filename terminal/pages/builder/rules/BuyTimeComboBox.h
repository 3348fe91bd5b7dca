#pragma once

// A box whose long list opens inside a component of its owner, where it scrolls. Message thread.

#include "widgets/looks/buyComboBoxLookAndFeel.h"

class BuyTimeComboBox final : public juce::ComboBox
{
public:
    std::function<void()> onPopupOpening, onPopupClosed;

    void mouseDown (const juce::MouseEvent&) override   { showPopup(); }
    void showPopup() override;

private:
    void popupFinished (int chosenId);
};

struct BuyMinuteComboboxLAF final : buyComboBoxLookAndFeel
{
    std::function<juce::Component*()> popupParent;                          // without it the list is a window of its own

    void getIdealPopupMenuItemSize (const juce::String&, bool separator, int standardHeight, int& width, int& height) override;
    juce::Component* getParentComponentForMenuOptions (const juce::PopupMenu::Options&) override;
};
