#pragma once

// The button "解套" in a table cell.

#include "widgets/table/BaseCellComponent.h"

class CHvButton;

class RowBtn : public BaseCellComponent
{
public:
    RowBtn();
    ~RowBtn() override;

    void resized() override;

private:
    std::unique_ptr<CHvButton> button;
};
