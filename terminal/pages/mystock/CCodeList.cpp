/*
 * Lists search results and lets the user add each to one group or take it out again. setItems()
 * fills the rows, and holds() decides from groupCodes, a copy of the group's codes, which of the
 * two actions a row offers. Clicks lead to keep(), which changes the store, refreshes the copy and
 * calls onActedOn. The store listener refreshes the copy as well when the store reports a change.
 */
#include "pages/mystock/CCodeList.h"

#include "data/mystock/my_stock_interface_mgr.h"
#include "data/quotes/SpiritRecordMgr.h"
#include "settings/Constants.h"
#include "widgets/dialogs/CQNMessageBox.h"
#include "widgets/looks/Fonts.h"
#include "widgets/looks/Palette.h"

using Store = MyStockInterFaceBase;
// The columns take 120 + 120 + 60 = 300 and the action text gets the rest, so its click area
// begins 20 before it.
static constexpr int actionStart = 280;

static juce::String categoryText (int category)
{
    const auto found = SEARCH_CATEGORIES.find (category);
    return found == SEARCH_CATEGORIES.end() ? juce::String() : found->second;
}

CCodeList::CCodeList (const juce::String& group) : groupName (group)
{
    list.setRowHeight (30);
    list.setOutlineThickness (1);
    list.setColour (juce::ListBox::backgroundColourId, juce::Colours::white);
    list.setColour (juce::ListBox::outlineColourId, juce::Colour (0xff9c9fa9));
    list.getViewport()->setScrollBarThickness (13);
    list.getVerticalScrollBar().setColour (juce::ScrollBar::thumbColourId, juce::Colour (0xffcacaca));
    list.setWantsKeyboardFocus (false);          // the search box keeps it and sends its arrows here
    addAndMakeVisible (list);

    refreshGroupCodes();
    listener = my_stock_interface_mgr::getInstance()->addListener ([this] (int change, const juce::String&, const juce::String&, int)
    {
        // The test relies on the order of the store's change values: whatever lies between these
        // two refreshes the codes.
        if (change >= Store::groupChanged && change <= Store::codesChanged)
        {
            refreshGroupCodes();
            list.repaint();
        }
    });
}

CCodeList::~CCodeList()
{
    // The callback holds `this`, so it must not outlive the list.
    my_stock_interface_mgr::getInstance()->removeListener (listener);
}

void CCodeList::setItems (std::vector<v1::ObjInfo> found)
{
    items = std::move (found);
    list.updateContent();
    list.repaint();
    if (! items.empty())
        list.selectRow (0);
}

void CCodeList::refreshGroupCodes()
{
    auto& codes = my_stock_interface_mgr::getInstance()->getGroup (groupName).codes;
    groupCodes = { codes.begin(), codes.end() };
}

int CCodeList::addCode (const v1::ObjInfo& info)
{
    const auto result = my_stock_interface_mgr::getInstance()->addStock (L"添加自选股对话框", info.code, groupName, listener);
    // A record is made just when the store has taken the stock; a full group brings a message,
    // other results do not.
    if (result == Store::done)
        SpiritRecordMgr::getInstance()->addRecord (info, SpiritRecordMgr::myStockList);
    if (result == Store::limitReached)
        showMessageBox (L"提示", L"自选股组合最多可添加200只股票！", CQNMessageBox::ok, 300);
    return result;
}

bool CCodeList::holds (int row) const
{
    return juce::isPositiveAndBelow (row, int (items.size())) && groupCodes.contains (items[size_t (row)].code);
}

void CCodeList::keep (int row, bool inGroup)
{
    if (! juce::isPositiveAndBelow (row, int (items.size())))
        return;

    // addCode() can show a message box, and the list may be gone when it returns; `self` tells.
    // The item is copied, so new search results do not change it meanwhile.
    const juce::Component::SafePointer<CCodeList> self (this);
    const auto info = items[size_t (row)];
    if (! inGroup)
        my_stock_interface_mgr::getInstance()->removeStock (info.code, groupName, listener);
    else if (! holds (row))
        addCode (info);
    if (self == nullptr)
        return;
    // Also reached when nothing was added or the store refused, so the row shows what the group
    // holds now.
    refreshGroupCodes();
    list.repaintRow (row);
    if (onActedOn)
        onActedOn();
}

void CCodeList::listBoxItemClicked (int row, const juce::MouseEvent& event)
{
    // The second click of a double-click is ignored, or it would undo the first.
    if (event.x > actionStart && event.getNumberOfClicks() == 1)
        keep (row, ! holds (row));
}

void CCodeList::listBoxItemDoubleClicked (int row, const juce::MouseEvent& event)
{
    // On the left part a double-click adds but does not remove.
    if (event.x < actionStart)
        keep (row, true);
}

void CCodeList::paintListBoxItem (int row, juce::Graphics& g, int width, int height, bool selected)
{
    if (! juce::isPositiveAndBelow (row, int (items.size())))
        return;
    if (selected)
        g.fillAll (juce::Colour (0xffdeefff));

    const auto& info = items[size_t (row)];
    juce::Rectangle<int> area (width, height);
    // A call with a width cuts it off the left of `area`, so the order of calls is the order of
    // columns; 0 takes the rest.
    const auto text = [&] (const juce::String& shown, int w, juce::Justification where)
    { g.drawText (shown, w > 0 ? area.removeFromLeft (w) : area, where, true); };

    g.setFont (makeYaHeiFont (18.0f));
    g.setColour (juce::Colour (0xff555555));
    text ("  " + juce::String::fromUTF8 (info.shortCode.c_str()), 120, juce::Justification::centredLeft);
    text (juce::String::fromUTF8 (info.name.c_str()), 120, juce::Justification::centredLeft);
    text (categoryText (info.category), 60, juce::Justification::centredLeft);
    g.setColour (juce::Colour (holds (row) ? 0xfff04848 : palette::blue));
    text (holds (row) ? L"删除  " : L"添加  ", 0, juce::Justification::centredRight);
}
