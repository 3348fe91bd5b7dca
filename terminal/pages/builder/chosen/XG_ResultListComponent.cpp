/*
 * Shows the stocks of the strategy's result in a table under a header with the day and the count.
 * The rows and their ticks live in CreateStrategyData: refreshChecks pulls the codes into the
 * table, which then calls back into fillCell for the page's own cells and clickCell for clicks.
 * Sorting goes the other way, as the table's new order is written back to the data. A chosen day
 * leaves through onDateChosen; the query itself is not made here. Both the button and the row
 * links add to the user's default group.
 */
#include "pages/builder/chosen/XG_ResultListComponent.h"

#include "data/mystock/my_stock_interface_mgr.h"
#include "data/strategy/CreateStrategyData.h"
#include "pages/builder/BuilderStyle.h"
#include "quotelist/CExportStock.h"
#include "settings/Constants.h"
#include "sys/gui/Presses.h"
#include "widgets/dialogs/QNBubble.h"
#include "widgets/looks/CImageMgr.h"

static constexpr int tableType = 71;

XG_ResultListComponent::XG_ResultListComponent (CreateStrategyData& strategy) : data (strategy)
{
    builder::setLabel (title, L"选股结果", builder::pageText, 25.0f, juce::Font::bold);
    header.setCountPrefix (L"符合条件股票数：");
    header.onDateChanged = [this]
    {
        // The callback is optional: calling an empty std::function would throw, so it is tested
        // first.
        const auto day = header.getSelectedDate();
        if (onDateChosen)
            onDateChosen (day);
    };

    addButton.reset (addBlueHvButton (this, L"加自选", makeYaHeiFont (17.0f), false));
    addButton->setColour (colours::buttonBackgroundDisabled, juce::Colour (0xff122647));
    addButton->setColour (colours::buttonTextDisabled, builder::pageSubText);
    addButton->onClick = [this]
    {
        juce::StringArray codes;
        for (auto& row : data.getCheckedResults())
            codes.add (row.code);
        addToMine (codes);
        repaintTable();
    };

    exportButton.setColour (colours::buttonText, builder::pageSubText);
    exportButton.setColour (colours::buttonTextOver, builder::accent);
    for (int id : { colours::buttonBackground, colours::buttonBackgroundOver })
        exportButton.setColour (id, juce::Colours::transparentBlack);
    for (int id : { colours::buttonOutline, colours::buttonOutlineOver })
        exportButton.setColour (id, builder::outline);
    std::vector<juce::Image> images;
    CImageMgr::getInstance()->getImages (pictures::download, images);
    // Two pictures are used, so a shorter list leaves the button with its text alone instead of
    // reading past the end.
    if (images.size() > 1)
        exportButton.setImages (images[0], images[1]);
    exportButton.onClick = [this] { showExportStockDialog (table.getListView(), L"导出数据"); };

    table.setup (tableType, QuoteField::changeRatio);
    auto& list = *table.getListView();
    list.onUserCell = [this] (int row, auto& key, auto& cell) { fillCell (row, key, cell); };
    list.onCellClick = [this] (int, auto& key, int, auto& code) { return clickCell (key, code); };
    list.onTableEvent = [this] (auto& type, bool state, auto&)
    {
        if (type == "CheckBoxComponent")
            data.setAllResultsChecked (state);
    };
    // The order is kept in two places: shown lets refreshChecks recognise a list that the table
    // already has, and the data gets it so that its rows can follow the table.
    list.sortedCodesHandler = [this] (auto& codes)
    {
        shown = codes;
        data.setResultOrder (codes);
    };

    for (auto* part : std::initializer_list<juce::Component*> { &title, &header, &exportButton, &table })
        addAndMakeVisible (part);
}

//==============================================================================
void XG_ResultListComponent::queryFailed (const juce::String& message)
{
    QNBubble::showTipOver (&table, message, QNBubble::bad);
}

void XG_ResultListComponent::refreshChecks()
{
    // The rows come in the order of the data, which the sort handler above keeps informed of the
    // table's order.
    header.showDay();
    std::vector<std::string> codes;
    for (auto& row : data.getResultRows())
        codes.push_back (row.code);
    table.getListView()->setAllTicked (data.isAllResultsChecked());
    // The exchange stores the new codes and compares the old ones with them, order included. If
    // only ticks have changed, the codes are equal and the table keeps its list. An empty result
    // is passed on even when equal, because shown starts empty and a first query without stocks
    // would otherwise never reach the table.
    if (std::exchange (shown, codes) != codes || codes.empty())
        table.setStockList (codes);
    header.setResultCount (int (codes.size()));
    addButton->setVisible (! codes.empty());
    repaintTable();
}

// Brings all that depends on ticks up to date: the rows, the add button, which is enabled only
// while at least one stock is ticked, and the tick for all. It does not touch the list of stocks;
// refreshChecks does that and ends here.
void XG_ResultListComponent::repaintTable()
{
    table.getListView()->refreshRows (false);
    addButton->setEnabled (! data.getCheckedResults().empty());
    table.getListView()->setAllTicked (data.isAllResultsChecked());
}

//==============================================================================
int XG_ResultListComponent::findRow (const juce::String& code) const
{
    // The code is converted once, in the capture, not for each row compared. The search is linear
    // and gives the index in the data's rows, which need not be the table's row number.
    const auto& rows = data.getResultRows();
    const auto found = std::find_if (rows.begin(), rows.end(), [text = code.toStdString()] (auto& row) { return row.code == text; });
    return found != rows.end() ? int (found - rows.begin()) : -1;
}

// In the group that the buttons change: one in another group could not be taken out by them.
static bool isMine (const juce::String& code)
{
    return my_stock_interface_mgr::getInstance()->isInGroup (defaultGroupName(), code);
}

void XG_ResultListComponent::fillCell (int row, const juce::String& key, quote_data::stUserDefineItem& cell)
{
    juce::String code;
    // A row that has no code to give leaves its cell as it was.
    if (! table.getListView()->getRowText (row, code))
        return;
    if (key == "CheckBoxComponent")
        cell.texts = { data.getResultRow (findRow (code)).checked ? "1" : "0" };
    else if (key == "CaoZuo")
        cell.texts = { isMine (code) ? juce::String (L"- 自选") : juce::String (L"+ 自选") };
    else if (key == "empty")
        cell.texts = { " " };
}

// Returns true for the two columns handled here and false for any other key. The tick is changed
// in the data; the link adds the stock or takes it out, depending on isMine, and then only the
// rows of that code are updated.
bool XG_ResultListComponent::clickCell (const juce::String& key, const juce::String& code)
{
    if (key == "CheckBoxComponent")
        data.toggleResultChecked (findRow (code));
    else if (key == "CaoZuo")
    {
        sys::gui::endPress();
        if (isMine (code))
            my_stock_interface_mgr::getInstance()->removeStock (code, defaultGroupName(), -1);
        else
            addToMine ({ code });
        table.getListView()->updateRowsOfCode (code.toStdString());
    }
    else
        return false;
    return true;
}

void XG_ResultListComponent::addToMine (const juce::StringArray& codes)
{
    // Serves both the button, with many codes, and a row's link, with one. Only a reached limit is
    // reported; the tip names the maximum from the manager.
    auto& groups = *my_stock_interface_mgr::getInstance();
    if (groups.addStocks ({}, codes, defaultGroupName(), -1) == MyStockInterFaceBase::limitReached)
        QNBubble::showTipOver (&table, juce::String (L"自选股组合最多可添加") + juce::String (groups.getMaxStockCount()) + juce::String (L"只股票！"));
}

//==============================================================================
void XG_ResultListComponent::resized()
{
    title.setBounds (20, 0, textWidth (title.getFont(), title.getText()) + 10, 24);
    auto area = getLocalBounds().reduced (20, 0).withTrimmedTop (40);
    // The row is cut from both ends. At a page width of 800 it runs from 20 to 780: export takes
    // 674 to 780, the header 20 to 390, and the add button 400 to 480 after a gap of 10.
    auto row = area.removeFromTop (28);
    exportButton.setBounds (row.removeFromRight (106));
    header.setBounds (row.removeFromLeft (370));
    addButton->setBounds (row.withTrimmedLeft (10).withWidth (80));
    table.setBounds (area.withTrimmedTop (12).withTrimmedBottom (10));
}

void XG_ResultListComponent::paint (juce::Graphics& g)
{
    g.fillAll (builder::page);
}
