#include "pages/lists/CRelationQuoteView.h"

void CRelationQuoteView::showSectors (const Codes& codes, const juce::String& chosen)
{
    table.model->clearRows();
    setCodes (codes);
    table.view->listWasScrolled();
    selection.code = chosen;                     // it is no news
    selectCode (chosen);
}

void CRelationQuoteView::tableSelectionChanged (int row, CTableView*)
{
    const auto code = quotes->getCodeAt (row);
    if (row < 0 || code.empty() || selection.code == juce::String (code))
        return;
    selection.code = code;
    if (onRelationRowSelected)
        onRelationRowSelected (code);
}
