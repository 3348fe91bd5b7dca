#pragma once

// What stands in place of a page whose browser program has ended: says so, and loads the page again.

#include "widgets/buttons/CHvButton.h"
#include "widgets/dialogs/emptyData_Component.h"

class LostPage final : public Network_Error
{
public:
    LostPage();

    std::function<void()> onReload;

    void resized() override;

private:
    CHvButton reload { juce::String (L"重新加载") };
};
