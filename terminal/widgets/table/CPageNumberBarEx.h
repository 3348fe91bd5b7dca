#pragma once

// A page-number bar that also tells how many items there are, and how many on a page.

#include "widgets/table/CPageNumberBar.h"

class CPageNumberBarEx : public CPageNumberBar
{
public:
    CPageNumberBarEx();

    void setTotal (int items, int itemsPerPage, int wantedPage);

    juce::Label totalLabel, perPageLabel;

    void resized() override;

protected:
    std::unique_ptr<CHvButton> createNavButton (const juce::String& text) override;
    void rebuildNavigation() override;
};
