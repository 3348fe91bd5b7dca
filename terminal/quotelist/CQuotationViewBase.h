#pragma once

// A live list of stocks: sorted by the market, filled where the user looks, telling the page which stock is chosen.
// Base of every quotation list; owned by its page. Its parts do the work and hold what belongs to them; this class ties
// them to the page, the data and the table, and is what lists of their own kind override. Message thread.

#include "frame/page/BaseComponent.h"
#include "quotelist/CTextLabel.h"
#include "quotelist/ListCells.h"
#include "quotelist/ListColumns.h"
#include "quotelist/ListMenu.h"
#include "quotelist/ListRows.h"
#include "quotelist/ListSelection.h"
#include "quotelist/StockGroups.h"
#include "widgets/dialogs/Loading_Component.h"
#include "widgets/dialogs/emptyData_Component.h"

class CQuotationViewBase : public BaseComponent,
                           public ListCellHooks,
                           protected ns_quote::CQuotationData::Listener,
                           protected CTableView::Listener
{
public:
    using Codes = std::vector<std::string>;
    enum { menuOff = 2 };                        // behaviour flag
    enum { exportList = 10 };                    // menu item of the user's own lists
    enum DisplayState { loading = 0, nothingThere = 1, rowsShown = 2 };

    CQuotationViewBase (const juce::String& componentName, const juce::String& secondName, PageState callback = {});
    ~CQuotationViewBase() override;

    // What the owner may take over, besides the cells. Row numbers count from 0.
    std::function<void (int row, const juce::String& code, const juce::String& source)> onSelectRow;
    std::function<bool (int row, const juce::String& key, int item, const juce::String& code)> onCellClick;
    std::function<bool (int row, const juce::String& code, const juce::String& key)> onCellDoubleClick;
    std::function<void (const juce::String& type, bool state, const juce::String& extra)> onTableEvent;
    std::function<void (const juce::String& text, const juce::String& key, juce::Rectangle<int> onScreen)> onCellHover;
    std::function<bool (int item, const juce::String& key, bool)> onTagFilter;
    std::function<void (juce::StringArray&)> onBeforeOpen;
    std::function<int (const juce::String& key)> onTagColumn;            // 1: shown without sorting

    // the list
    virtual void setListSource (std::string source, juce::String codeToSelect, int rowToSelect);
    void reloadListSource();
    void setCodes (const Codes&);
    virtual void setRowCount (int);
    virtual void refresh (bool reselect);
    void refreshRows (bool subscribe)            { rows.buildAll (subscribe); }
    virtual void updateRowsOfCode (const std::string& code);
    void setDisplayState (int);
    void showRowCountState (int rows);
    const std::string& getBlockId() const        { return listSource; }
    std::shared_ptr<ns_quote::CQuotationData> getQuotationData() const   { return quotes; }

    // columns
    void setTableType (int);
    void setQuotationViewType (int type)         { columns.tableType = type; }   // its columns come later
    int getTableType() const                     { return columns.tableType; }
    void applyColumnSet (std::vector<QuoteColumnView>, bool refreshAfterwards);
    void setSortColumn (int fieldId, bool forwards)  { columns.setSorted (fieldId, forwards); }
    juce::String getColumnKey (int columnId) const   { return columns.keyOf (columnId); }
    int getColumnId (int columnId) const             { return columns.fieldOf (columnId); }     // the field that it shows
    void hideTagFilter();
    void setAllTicked (bool all)                 { table.view->getListBox().setHeaderToggleState (all); }    // the box above the rows' own

    // rows and the selection
    virtual void selectCode (juce::String code); // empty: the row that waits to be selected
    void setPendingRow (int row)                 { selection.pendingRow = row; }
    void clearSelection();
    juce::String getSelectedCode() const         { return selection.first(); }
    void getCodes (juce::StringArray& selected) const                    { selected.addArray (selection.all()); }
    virtual bool getRowText (int row, juce::String& code, int columnId = -1);    // false: that row has none

    virtual void openStock (const juce::String& code);
    virtual void openStockWithPeriod (const juce::String& code, int period);
    bool openCompanyInfo();
    PageParams paramsOf (const juce::String& code) const;                // a page of that stock, with this list to step through

    // the user's stock groups
    virtual juce::String getGroupName()          { return {}; }          // that the list shows
    virtual bool isMyStockList()                 { return false; }
    virtual void addSelectedToGroup (const juce::String& group);
    virtual void removeSelectedFromGroup (const juce::String& group);
    virtual void openBatchDialog();
    void setBehaviourFlags (int flags)           { behaviourFlags = flags; }
    void setGround (juce::Colour);               // for a list on a card, in place of the theme's
    void setEmptyText (const juce::String& text = L"暂无数据")             { emptyState.setText (text); }

    juce::String getSourceTitle() const          { return caption.isVisible() ? caption.getText() : juce::String(); }
    QuoteCell describeCell (const std::string& code, const juce::String& key, int rowNumber);
    virtual std::shared_ptr<CCellBase> createCell (const std::string& code, const juce::String& key, int rowNumber);

    void setPageProperties (const juce::var&) override;
    void refreshData() override                  { reloadListSource(); }
    bool onUserChanged() override;               // he has his own order of columns
    juce::String getCurrentCode() override       { return getSelectedCode(); }
    PageParams* getPageParams() override;
    juce::var getArchiveData() override;         // tab, order, place and selection, for the way back
    void handleMessage (const juce::Message&) override;
    void tabChanged (CTabBarComponent*, const juce::String& id, int index, const juce::String& text) override;
    bool keyPressed (const juce::KeyPress&) override;
    bool goBack() override                              { return tabBar != nullptr && tabBar->goBack(); }
    void lookAndFeelChanged() override;
    void paint (juce::Graphics&) override;
    void resized() override;

protected:
    virtual void requestSort (int columnId, bool descending);
    virtual void visibleRangeChanged();
    virtual void applyColumnFlags (std::vector<QuoteColumnView>&);
    virtual int showContextMenu (const juce::String& code);              // 0: nothing was chosen
    virtual bool handleMenuCommand (int id, const juce::String& code)    { return menu.run (id, code); }
    virtual bool linksEveryTime() const          { return false; }       // also when the same stock is chosen again
    virtual bool tagFilterChanged (int item, const juce::String& key, bool flag);
    void buildMenu (juce::PopupMenu& into)       { menu.build (into); }
    void applyVisibleRange (int first, int end); // for lists that know all their codes
    void sortLoadedRows (int columnId, bool descending);
    void openCodeAt (const juce::String& code);
    bool wasLeftBefore() const                   { return leftState.isObject(); }
    juce::String chooseLeftStocks();             // when their rows are known. The first of them

    // what the data tell
    void updatesBegin() override                 { rows.beginChanges(); }
    void updatesEnd() override                   { rows.endChanges(); }
    void rowsChanged() override;
    void quoteChanged (const std::string& code) override                 { updateRowsOfCode (code); }
    void extraChanged() override                 { refreshRows (false); }
    void fundFlowChanged (const juce::String& code, ns_quote::CQuotationData*) override
    {
        updateRowsOfCode (code.toStdString());
    }
    void financialsChanged (const Codes&) override;

    // what the table tells
    void tableCellClicked (CTableView*, int row, int columnId, int item) override;
    void tableCellDoubleClicked (CTableView*, int row, int columnId) override;
    void tableCellRightClicked (CTableView*, int row, int columnId) override;
    void tableReturnKeyPressed (CTableView*, int row) override;
    void tableCellHovered (CTableView*, int row, int columnId, juce::Rectangle<int>) override;
    void tableVisibleRowsChanged (CTableView*, int first, int end) override;
    void tableSortOrderChanged (CTableView*, int columnId, bool forwards) override;
    void tableSelectionChanged (int row, CTableView*) override;
    void tableColumnDragStateChanged (juce::TableHeaderComponent*, int columnId) override;
    void tableRestoreDefaultClicked() override;
    void tableHeaderImageClicked (const juce::String& key) override;
    void tableHeaderToggleChanged (const juce::String& type, bool state, const juce::String& extra) override;

    std::shared_ptr<ns_quote::CQuotationData> quotes = std::make_shared<ns_quote::CQuotationData>();
    CTableController table;
    ListColumns columns { *quotes, table };
    ListCells cells { *quotes, columns, *this };
    ListRows rows;
    ListSelection selection { *quotes, table };

    std::string listSource;
    bool showStates = true, selectsFirstRow = true;

private:
    void updateBottomPrompt();
    void readLeftState (const juce::var& state);
    void returnToLeftPlace();

    ListMenu menu { *this };
    StockGroups groups;
    ns_common_component::CTextLabel caption { juce::String (L"相关成份股") };
    Loading_Component loadingState { 0, -1 };
    emptyData_ComponentEx emptyState { 0 };
    int captionPosition = 1, captionHeight = 20; // 1 above the table, 2 below
    int behaviourFlags = 1;
    juce::String openedWith;                     // the block that the page was asked for
    juce::var leftState;                         // how the user left this page; read once
    bool reselecting = false;                    // not the user but a new order
    juce::String clicked, clickedBefore;         // by the last two clicks: a new order may come within a double-click

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (CQuotationViewBase)
};
