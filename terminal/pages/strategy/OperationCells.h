#pragma once

// The buttons that run, stop, edit or delete a strategy in its list. A click reports the button's place.

#include "pictures/Pictures.h"
#include "widgets/table/BaseCellComponent.h"

class SubHvButton;

class OperationCell : public BaseCellComponent
{
public:
    ~OperationCell() override;

    SubHvButton& getButton (int item) const                         { return *buttons[(size_t) item]; }

protected:
    struct Item { const wchar_t* text; pictures::Id picture; };

    SubHvButton& addButton (const Item&, int style, bool sameImageUnderMouse);
    void layOut (juce::Rectangle<int>, int sharesItsPlace);         // this button and the one before stand in one place

    std::vector<std::shared_ptr<SubHvButton>> buttons;
};

// 0 run or 1 stop, 2 view, 3 delete.
class TradeStrategyOperation : public OperationCell
{
public:
    TradeStrategyOperation();
    void setCellData (std::shared_ptr<CCellBase>, int row, int columnIndex, bool repaintNow) override;
    void resized() override;
};

// 0 edit or copy, 1 pause or 2 start, 3 void.
class GridStrategyOperation : public OperationCell
{
public:
    GridStrategyOperation();
    void setCellData (std::shared_ptr<CCellBase>, int row, int columnIndex, bool repaintNow) override;
    void resized() override;
};
