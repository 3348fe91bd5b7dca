#pragma once

// The button "删除" with its picture in a table cell.

#include "widgets/table/BaseCellComponent.h"

class SubHvButton;

class DeleteBtn : public BaseCellComponent
{
public:
    DeleteBtn();
    ~DeleteBtn() override;

    void resized() override;

private:
    std::shared_ptr<SubHvButton> button;
};
