#pragma once

// A table view with its model, as one component: what most pages with a table own.

#include "widgets/table/CTableView.h"

class CTableController : public juce::Component
{
public:
    CTableController (CTableView::Listener*, int columnFlagMask);
    ~CTableController() override;

    void setRowCount (int count)                                    { model->setRowCount (count); }
    int getRowCount() const                                         { return model->getRowCount(); }
    void updateRow (std::shared_ptr<stRowCellInfo> row)             { model->updateRow (std::move (row)); }

    void resetColumns (const std::vector<TableColumnInfo>& columns) { view->resetColumns (columns); }
    void updateContent()                                            { view->updateContent(); }
    void selectRow (int row, bool dontScroll)                       { view->selectRow (row, dontScroll); }
    juce::SparseSet<int> getSelectedRows() const                    { return view->getListBox().getSelectedRows(); }
    bool scrollToTop();                                             // did it move?
    bool scrollToRow (double row);                                  // to the top of the view, as far as the rows reach
    double getFirstRow() const;                                     // at the top; half of it may be out of sight
    bool scrollToBottom();

    void resized() override;
    bool keyPressed (const juce::KeyPress&) override;

    std::shared_ptr<CTableModel> model;
    std::shared_ptr<CTableView> view;
};
