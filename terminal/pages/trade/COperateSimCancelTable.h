#pragma once

// Orders that can still be cancelled, each with a box to tick. A tick belongs to its order, wherever a refresh or a sort
// moves it. Under the mouse those stay, too, that no longer can be. Message thread.

#include "pages/trade/CPositionTable.h"
#include "pages/trade/TradeRows.h"

class COperateSimCancelTable : public CPositionTable
{
public:
    COperateSimCancelTable();

    std::function<void()> onCancelled;                          // one of them: the session knows it

    void setOrders (const std::vector<OrderInfo>& open);
    bool isUnderMouse() const;
    void takeFocus()                                            { getListBox().grabKeyboardFocus(); }
    void cancelChecked();
    void setAllChecked (bool);

    void paintCell (juce::Graphics&, int row, int columnId, int width, int height, bool selected) override;
    void cellClicked (int row, int columnId, const juce::MouseEvent&) override;
    void cellDoubleClicked (int row, int columnId, const juce::MouseEvent&) override;
    void returnKeyPressed (int) override                        { cancelChecked(); }
    bool keyPressed (const juce::KeyPress&) override;           // Space ticks
    void mouseMove (const juce::MouseEvent&) override;
    void mouseExit (const juce::MouseEvent& event) override     { mouseMove (event); }

private:
    void toggle (int row);
    void askToCancel (const std::vector<OrderInfo>&);
    const OrderInfo* getOrder (int row) const;
    std::vector<OrderInfo> inPlace (const std::vector<OrderInfo>& open) const;

    std::vector<OrderInfo> orders;                              // in the order in which the table got them
    std::set<juce::String> open, checked;                       // ids of their rows
    std::vector<juce::Image> boxes;                             // ticked, unticked, under the mouse
    int hoverRow = -1;
};
