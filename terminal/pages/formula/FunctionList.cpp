#include "pages/formula/FunctionList.h"

#include "data/formula/InnerFunctions.h"
#include "data/quotes/CPinYinMgr.h"
#include "sys/Text.h"
#include "widgets/looks/Colours.h"
#include "widgets/looks/Fonts.h"

static const juce::Colour selectedRow (229, 229, 229), nameBlue (34, 137, 231);

std::vector<FunctionCategoryGroup> loadFunctionTable()
{
    static const juce::String none ("----");
    const auto text = [] (const char* s) { return s != nullptr ? juce::String::fromUTF8 (s) : juce::String ("---"); };
    std::vector<FunctionCategoryGroup> groups;
    for (const auto& row : CInnerFuncInfo::getTable())
    {
        const auto category = text (CInnerFuncInfo::getCategoryName (row.category));
        if (category == none)
            continue;
        auto group = std::find_if (groups.begin(), groups.end(), [&] (const FunctionCategoryGroup& one) { return one.name == category; });
        if (group == groups.end())
            group = groups.insert (group, { category, {} });
        group->items.push_back ({ text (row.name), text (row.alias), text (row.caption), text (row.help) });
    }
    return groups;
}

void FunctionOrder::columnClicked (int column)
{
    byName = column == 1;
    auto& ascending = byName ? nameAscending : captionAscending;
    ascending = ! ascending;
}

//==============================================================================
void CListBoxDataModel::paintListBoxItem (int row, juce::Graphics& g, int width, int height, bool selected)
{
    if (! juce::isPositiveAndBelow (row, getNumRows()))
        return;
    if (selected)
        g.fillAll (selectedRow);
    g.setColour (juce::Colour (51, 51, 51));
    g.setFont (makeYaHeiFont (16.0f));
    g.drawText (groups[size_t (row)].name, 23, 0, width - 23, height, juce::Justification::centredLeft);
}

//==============================================================================
void CTableListBoxDataModel::setItems (std::vector<FunctionListItem> newItems, const FunctionOrder& order)
{
    std::vector<std::pair<std::string, FunctionListItem>> keyed;
    for (auto& item : newItems)
    {
        auto key = order.byName ? item.name.toStdString() : toPinyinInitials (sys::toGbk (item.caption.toStdString()));
        keyed.emplace_back (std::move (key), std::move (item));
    }
    const bool ascending = order.byName ? order.nameAscending : order.captionAscending;
    std::stable_sort (keyed.begin(), keyed.end(), [ascending] (const auto& a, const auto& b)
                      { return ascending ? a.first < b.first : b.first < a.first; });
    items.clear();
    for (auto& [key, item] : keyed)
        items.push_back (std::move (item));
}

int CTableListBoxDataModel::findName (const juce::String& name) const
{
    const auto found = std::find_if (items.begin(), items.end(), [&] (const FunctionListItem& one) { return one.name == name; });
    return found != items.end() ? int (found - items.begin()) : -1;
}

void CTableListBoxDataModel::paintRowBackground (juce::Graphics& g, int, int, int, bool selected)
{
    if (selected)
        g.fillAll (selectedRow);
}

void CTableListBoxDataModel::paintCell (juce::Graphics& g, int row, int column, int width, int height, bool)
{
    if (! isRow (row))
        return;
    const auto& item = items[size_t (row)];
    g.setColour (juce::Colour (68, 68, 68));
    g.setFont (makeYaHeiFont (16.0f));
    g.drawText (column == 1 ? item.name : item.caption, 6, 0, width - 6, height, juce::Justification::centredLeft);
}

//==============================================================================
CCustomTableHeaderComponent::CCustomTableHeaderComponent (const FunctionOrder& order)
    : look (order)
{
    addColumn (L"名称", 1, 150, 150, 250, visible | resizable);
    addColumn (L"中文别名", 2, 395, 395, 395, visible);
    setPopupMenuActive (false);
    setLookAndFeel (&look);
}

void CCustomTableHeaderComponent::CLookAndFeelTabListHeader::drawTableHeaderBackground (juce::Graphics& g, juce::TableHeaderComponent& header)
{
    g.fillAll (getDefaultLookAndFeel().findColour (colours::formulaHeader));
    g.setColour (juce::Colour (169, 176, 196));
    g.fillRect (header.getLocalBounds().removeFromBottom (1));
}

void CCustomTableHeaderComponent::CLookAndFeelTabListHeader::drawTableHeaderColumn (juce::Graphics& g, juce::TableHeaderComponent&,
    const juce::String& name, int column, int width, int height, bool over, bool, int)
{
    const bool sorted = order.byName == (column == 1);
    if (sorted)
    {
        g.setColour (nameBlue);
        g.fillRect (0, 0, width, height - 1);
        const float x = float (width - 15), top = 5.0f, bottom = float (height - 5);
        const bool up = column == 1 ? order.nameAscending : order.captionAscending;
        g.setColour (juce::Colours::white);
        g.drawArrow ({ x, up ? bottom : top, x, up ? top : bottom }, 2.0f, 8.0f, 8.0f);
    }
    g.setColour (sorted ? juce::Colours::white : over ? nameBlue : juce::Colour (58, 72, 109));
    g.setFont (makeYaHeiFont (16.0f));
    g.drawText (name, 10, 0, width - 30, height, juce::Justification::centredLeft);
}
