#include "pages/lists/CLiteQuotationComponent.h"

#include "data/mystock/my_stock_interface_mgr.h"
#include "frame/Commands.h"
#include "frame/Messages.h"
#include "frame/PageServices.h"
#include "settings/Constants.h"

namespace {

enum Command { removeStock = 1, companyInfo, batch, groups, addToFirst = 100, removeFromFirst = 200 };

}

CLiteQuotationComponent::CLiteQuotationComponent (const juce::String& name, const juce::String& second)
    : BaseComponent (name, second), groupName (defaultGroupName())
{
    listBox.setModel (&items);
    listBox.setRowHeight (44);
    listBox.setRowSelectedOnMouseDown (false);                      // a menu opens at the release
    listBox.setMinimumContentWidth (40);
    listBox.setColour (juce::ListBox::backgroundColourId, juce::Colours::transparentBlack);
    listBox.getViewport()->setScrollBarThickness (13);
    listBox.setWantsKeyboardFocus (false);
    addAndMakeVisible (listBox);
    addChildComponent (placeholder);
    placeholder.setListener (this);
    items.setListener (this);
    setWantsKeyboardFocus (true);
    setInterceptsMouseClicks (false, true);
}

CLiteQuotationComponent::~CLiteQuotationComponent()
{
    items.setListener (nullptr);
    listBox.setModel (nullptr);
}

void CLiteQuotationComponent::setSource (int newSource)
{
    source = newSource;
    items.setSourceKind (source);
    if (source == SourceItem::myStocks)
        my_stock_interface_mgr::getInstance()->load();
    refreshData();
    takeLinkedCode (linkedCode);
}

void CLiteQuotationComponent::refreshData()
{
    if (source == SourceItem::recentBrowse)
        items.loadRecentBrowse();
    else
        items.loadGroup (groupName);
}

void CLiteQuotationComponent::dataChanged()
{
    const auto linkedRow = items.findRow (linkedCode), row = linkedRow >= 0 ? linkedRow : listBox.getSelectedRow();
    listBox.updateContent();
    listBox.repaint();
    placeholder.setVisible (items.getNumRows() == 0 && source == SourceItem::myStocks);
    if (items.getNumRows() > 0)
        listBox.selectRow (juce::jlimit (0, items.getNumRows() - 1, row));
    if (isVisible())
        items.requestQuotes();
}

//==============================================================================
// in step with the page

void CLiteQuotationComponent::link (const juce::String& code)
{
    linkedCode = code;
    // The page follows the panel that holds this list.
    auto* host = findParentComponentOfClass<BaseComponent>();
    postLinkageMessage (host == nullptr ? getComponentName() : host->getComponentName(), code);
}

void CLiteQuotationComponent::takeLinkedCode (const juce::String& code)
{
    linkedCode = code;
    if (const auto row = code.isEmpty() ? 0 : items.findRow (code); row >= 0 && row < items.getNumRows())
        listBox.selectRow (row);
}

void CLiteQuotationComponent::handleMessage (const juce::Message& message)
{
    BaseComponent::handleMessage (message);
    juce::var command;
    if (! getMessageData (command))
        return;

    const auto number = int (command["FunctionNo"]);
    if (number == commands::stockChosen)
        takeLinkedCode (command["Code"].toString());
    else if (number == commands::showGroup && command["ComponentName"].toString() == getComponentName() && isVisible())
    {
        groupName = command["GroupName"].toString();
        items.loadGroup (groupName);
    }
}

bool CLiteQuotationComponent::keyPressed (const juce::KeyPress& key)
{
    const auto step = key.isKeyCode (juce::KeyPress::upKey) ? -1 : key.isKeyCode (juce::KeyPress::downKey) ? 1 : 0;
    if (step == 0 || items.getNumRows() == 0)
        return false;

    listBox.selectRow (juce::jlimit (0, items.getNumRows() - 1, listBox.getSelectedRow() + step));
    link (getCurrentCode());
    return true;
}

//==============================================================================
// mouse

void CLiteQuotationComponent::rowClicked (const juce::MouseEvent& event, const juce::String& code)
{
    if (! event.mods.isPopupMenu())
        link (code);
    else if (event.eventComponent->contains (event.getPosition()))      // let go there, too
        showRowMenu (code);
}

void CLiteQuotationComponent::showRowMenu (const juce::String& code)
{
    if (code.isEmpty())
        return;

    juce::PopupMenu menu;
    groupMenu.clear();
    if (source == SourceItem::recentBrowse)
    {
        groupMenu.addTo (menu, L"加入自选", {}, addToFirst, { code }, false);
        groupMenu.addTo (menu, L"删除自选", {}, removeFromFirst, { code }, true);
        menu.addItem (companyInfo, L"个股资料");
    }
    else
    {
        menu.addItem (removeStock, L"删除自选股");
        menu.addItem (companyInfo, L"个股资料");
        menu.addItem (batch, L"代码批量操作");
        groupMenu.addTo (menu, L"加入自选板块", {}, addToFirst, { code }, false);
        menu.addItem (groups, L"管理自选组合");
    }

    const juce::Component::SafePointer<CLiteQuotationComponent> panel (this);
    const auto chosen = menu.show();
    if (chosen == 0 || panel == nullptr)
        return;

    const auto group = groupMenu.groupOf (chosen);
    PageParams params;
    params.code = code;
    if (group.isNotEmpty() && chosen < removeFromFirst)
        stockGroups.add (getSecondName(), { code }, group);
    else if (group.isNotEmpty())
        stockGroups.remove ({ code }, group);
    else if (chosen == removeStock)
        stockGroups.remove ({ code }, groupName);
    else if (chosen == companyInfo)
        openStockDetailType2 (getComponentName(), params);
    else if (chosen == batch)
        openBatchDialog();
    else if (chosen == groups)
        callService ("dialog of the stock groups", pageServices().runGroupDialog);
}

void CLiteQuotationComponent::backgroundClicked (const juce::MouseEvent& event)
{
    if (event.mods.isPopupMenu() && source == SourceItem::myStocks)
    {
        juce::PopupMenu menu;
        menu.addItem (groups, L"管理自选组合");
        if (items.getNumRows() > 0)
            menu.addItem (batch, L"代码批量操作");

        const juce::Component::SafePointer<CLiteQuotationComponent> panel (this);
        const auto chosen = menu.show();
        if (chosen == groups)
            callService ("dialog of the stock groups", pageServices().runGroupDialog);
        else if (chosen == batch && panel != nullptr)
            openBatchDialog();
    }
    else if (event.getNumberOfClicks() > 1)
        openMyStocks ({});
}

void CLiteQuotationComponent::rowDoubleClicked (int row, const juce::MouseEvent&)
{
    openMyStocks (items.getCodeAt (row));
}

void CLiteQuotationComponent::openMyStocks (const juce::String& code)
{
    const auto recent = source == SourceItem::recentBrowse;
    openMyStockPage (getComponentName(), code, recent ? 2 : 1, recent ? juce::String() : groupName);
}

void CLiteQuotationComponent::openBatchDialog()
{
    juce::StringArray codes;
    for (auto& code : my_stock_interface_mgr::getInstance()->getGroup (groupName).codes)
        codes.add (code);
    juce::Array<int> selected;
    const auto rows = listBox.getSelectedRows();
    for (int i = 0; i < rows.size(); ++i)
        selected.add (rows[i]);
    callService ("dialog for many stocks", pageServices().runBatchDialog, codes, selected, groupName);
}

void CLiteQuotationComponent::addStockClicked (ns_common_component::CAddStockComponent*)
{
    callService ("dialog to add stocks", pageServices().runAddStockDialog, groupName);
}

//==============================================================================

void CLiteQuotationComponent::visibilityChanged()
{
    if (isVisible())
        items.requestQuotes();
}

void CLiteQuotationComponent::lookAndFeelChanged()
{
    listBox.setColour (juce::ListBox::outlineColourId, findColour (colours::compactOutline));
}

void CLiteQuotationComponent::paint (juce::Graphics& g)
{
    g.fillAll (findColour (colours::tableRow));
    g.setColour (findColour (colours::compactOutline));
    g.drawRect (getLocalBounds());
}

void CLiteQuotationComponent::resized()
{
    listBox.setBounds (getLocalBounds());
    placeholder.setBounds (getLocalBounds().withSizeKeepingCentre (placeholder.getWidth(), placeholder.getHeight()));
    items.requestQuotes();
}
