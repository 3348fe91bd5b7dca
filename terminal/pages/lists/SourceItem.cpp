#include "pages/lists/SourceItem.h"

#include <algorithm>

#include "data/mystock/my_stock_interface_mgr.h"
#include "data/quotes/CRecentBrowseDataMgr.h"
#include "data/quotes/GoodsInfo.h"
#include "data/quotes/Numbers.h"
#include "settings/Constants.h"
#include "widgets/looks/Fonts.h"

namespace {

juce::String utf8 (const std::string& s)         { return juce::String::fromUTF8 (s.c_str()); }

}

SourceItem::SourceItem (juce::ListBox& box) : listBox (box)
{
    quotes->setListener (this);
    myStockListener = my_stock_interface_mgr::getInstance()->addListener (
        [this] (int change, auto& name, auto& group, int) { onMyStocks (change, name, group); });
    browseListener = CRecentBrowseDataMgr::getInstance()->addListener ([this]
    {
        if (sourceKind == recentBrowse)
            loadRecentBrowse();
    });
}

SourceItem::~SourceItem()
{
    my_stock_interface_mgr::getInstance()->removeListener (myStockListener);
    CRecentBrowseDataMgr::getInstance()->removeListener (browseListener);
    quotes->setListener (nullptr);
}

void SourceItem::loadGroup (const juce::String& name)
{
    groupName = name;
    std::vector<std::string> codes;
    for (auto& code : my_stock_interface_mgr::getInstance()->getGroup (name).codes)
        codes.push_back (code.toStdString());
    setRows (codes);
}

void SourceItem::loadRecentBrowse()
{
    std::vector<v1::ObjInfo> today;
    CRecentBrowseDataMgr::getInstance()->getTodayList (today);
    std::vector<std::string> codes;
    for (auto& stock : today)
        codes.push_back (stock.code);
    setRows (codes);
}

void SourceItem::setRows (const std::vector<std::string>& codes)
{
    rows.clear();
    for (auto& code : codes)
    {
        rows.push_back (goodsInfoOf (code));
        // also when the market does not know it: the user must be able to remove it
        rows.back().code = code;
    }
    quotes->setCodes (codes, false);
    if (listener != nullptr)
        listener->dataChanged();
}

void SourceItem::requestQuotes()
{
    const auto first = std::max (0, listBox.getRowContainingPosition (0, 0));
    std::vector<std::string> visible;
    for (int row = first; row < std::min (getNumRows(), first + listBox.getNumRowsOnScreen() + 1); ++row)
        visible.push_back (rows[size_t (row)].code);
    quotes->subscribeQuotes (visible);
}

juce::String SourceItem::getCodeAt (int row) const
{
    return row >= 0 && row < int (rows.size()) ? juce::String (rows[size_t (row)].code) : juce::String();
}

int SourceItem::findRow (const juce::String& code) const
{
    const auto found = std::find_if (rows.begin(), rows.end(),
                                     [wanted = code.toStdString()] (auto& info) { return info.code == wanted; });
    return found == rows.end() ? -1 : int (found - rows.begin());
}

void SourceItem::quoteChanged (const std::string& code)
{
    for (int row : quotes->findRows (code))
        listBox.repaintRow (row);
}

void SourceItem::onMyStocks (int change, const juce::String& name, const juce::String& changedGroup)
{
    if (sourceKind == recentBrowse)
        return listBox.repaint();                // the user's own stocks stand out

    using Stocks = MyStockInterFaceBase;
    const auto hasNewCodes = name == groupName && change == Stocks::codesChanged;
    // The server's list replaces every group, but names the default one alone.
    if (! hasNewCodes && change != Stocks::groupAdded && change != Stocks::groupDeleted && change != Stocks::groupChanged)
        return;

    // A renamed group comes with its new name first.
    auto shown = change == Stocks::groupChanged && changedGroup == groupName ? name : groupName;
    if (my_stock_interface_mgr::getInstance()->getGroup (shown).name.isEmpty())
        shown = defaultGroupName();
    if (shown != groupName && listener != nullptr)
        listener->groupReset (shown);
    loadGroup (shown);
}

//==============================================================================

void SourceItem::listBoxItemClicked (int row, const juce::MouseEvent& event)
{
    if (listener != nullptr && row < getNumRows())
        listener->rowClicked (event, getCodeAt (row));
}

void SourceItem::listBoxItemDoubleClicked (int row, const juce::MouseEvent& event)
{
    if (listener != nullptr && row < getNumRows())
        listener->rowDoubleClicked (row, event);
}

void SourceItem::backgroundClicked (const juce::MouseEvent& event)
{
    if (listener != nullptr)
        listener->backgroundClicked (event);
}

void SourceItem::paintListBoxItem (int row, juce::Graphics& g, int width, int height, bool selected)
{
    if (row >= getNumRows())
        return;

    const auto& info = rows[size_t (row)];
    const auto colour = [this] (int id) { return listBox.findColour (id); };
    const auto recent = sourceKind == recentBrowse;
    const auto large = makeYaHeiFont (18), small = makeYaHeiFont (17);
    if (selected)
        g.fillAll (colour (recent ? colours::compactRecentOn : colours::compactRowOn));

    juce::Rectangle<int> area (0, 0, width, height);
    area.removeFromLeft (16);
    const auto name = utf8 (info.name);
    auto names = area.removeFromLeft (std::max (textWidth (large, name), textWidth (small, utf8 (info.shortCode))) + 5);
    g.setColour (colour (recent && my_stock_interface_mgr::getInstance()->isMyStock (info.code)
                             ? colours::compactMyStock
                             : colours::compactText));
    g.setFont (large);
    g.drawText (name, names.removeFromTop (height / 2), juce::Justification::centredLeft);
    g.setFont (small);
    g.drawText (utf8 (info.shortCode), names, juce::Justification::centredLeft);

    juce::String price (L"一"), change (L"一");
    auto tone = colours::unchanged;
    if (const auto* dyna = quotes->dynaOf (info.code); dyna != nullptr && ! quotes->isTimeToClear())
    {
        if (dyna->lastPrice > 0)
            price = formatDecimals (dyna->lastPrice, std::clamp (info.decimals, 2, 5));
        change = (dyna->changeRatio > 0 ? "+" : "") + formatDecimals (dyna->changeRatio, 2) + "%";
        tone = dyna->changeRatio > 0 ? colours::rise : dyna->changeRatio < 0 ? colours::fall : colours::unchanged;
    }
    g.setColour (colour (tone));
    area.removeFromRight (10);
    g.drawText (change, area.removeFromRight (textWidth (large, change) + 5), juce::Justification::centredRight);
    g.drawText (price, area, juce::Justification::centred);

    g.setColour (colour (colours::compactLine));
    g.fillRect (1, height - 1, width - 2, 1);
}
