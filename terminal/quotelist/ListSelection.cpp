/*
 * Keeps the chosen stocks by code, because a new order of the list moves their rows. choose()
 * leaves a wish that restore() turns into selected rows, and take() records what the table has
 * selected, with the code that the page is told of.
 */
#include "quotelist/ListSelection.h"

void ListSelection::choose (const juce::StringArray& codes)
{
    chosen = codes;
    pendingCode = codes[0];
    pendingRow = -1;
}

int ListSelection::restore (const juce::String& known)
{
    const auto pending = std::exchange (pendingCode, {});
    const auto wanted = known.isNotEmpty() ? known : pending;
    // A code goes before the pending row, which is used only if both codes are empty. It is taken
    // out here and reads -1 until it is set again.
    const auto row = wanted.isNotEmpty() ? quotes.findRowInList (wanted.toStdString()) : std::exchange (pendingRow, -1);
    if (row < 0 || row >= table.getRowCount())
        return -1;

    if (chosen.size() > 1 && chosen.contains (wanted))
        table.view->getListBox().setSelectedRows (rowsOf (chosen), juce::dontSendNotification);
    else
        table.selectRow (row, true);
    return row;
}

bool ListSelection::take (int row, const juce::String& codeOfRow, bool tellsAgain)
{
    pendingRow = row;
    chosen = all();
    // Compared before code is overwritten. A row without a code is no news, yet it still empties
    // code.
    const auto isNews = codeOfRow.isNotEmpty() && (codeOfRow != code || tellsAgain);
    code = codeOfRow;
    return isNews;
}

juce::String ListSelection::first() const
{
    const auto rows = table.getSelectedRows();
    return rows.isEmpty() ? juce::String() : juce::String (quotes.codeInList (rows[0]));
}

juce::StringArray ListSelection::all() const
{
    juce::StringArray codes;
    const auto rows = table.getSelectedRows();
    for (int i = 0; i < rows.size(); ++i)
        if (const auto one = quotes.codeInList (rows[i]); ! one.empty())
            codes.add (one);
    return codes;
}

bool ListSelection::isInSight() const
{
    const auto& list = table.view->getListBox();
    const auto shown = list.getLocalBounds().withTrimmedTop (list.getHeaderHeight());
    const auto rows = table.getSelectedRows();
    // A row counts by its centre: under a header of 24, a row from 10 to 30 has its centre at 20
    // and is out of sight.
    for (int i = 0; i < rows.size(); ++i)
        if (shown.contains (list.getRowPosition (rows[i], true).getCentre()))
            return true;
    return false;
}

void ListSelection::bringIntoSight()
{
    if (const auto rows = table.getSelectedRows(); ! rows.isEmpty())
        table.view->getListBox().scrollToEnsureRowIsOnscreen (rows[0]);
}

juce::SparseSet<int> ListSelection::rowsOf (const juce::StringArray& codes) const
{
    std::set<std::string> wanted;
    for (auto& one : codes)
        wanted.insert (one.toStdString());

    juce::SparseSet<int> rows;
    // Codes that the list doesn't hold simply add no row.
    for (int row = 0; row < quotes.listSize(); ++row)
        if (wanted.contains (quotes.codeInList (row)))
            rows.addRange ({ row, row + 1 });
    return rows;
}
