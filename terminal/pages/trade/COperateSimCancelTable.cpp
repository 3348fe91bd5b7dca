#include "pages/trade/COperateSimCancelTable.h"

#include "pages/trade/OrderCancel.h"
#include "pages/trade/TradePrompt.h"
#include "pages/trade/TradeStyle.h"
#include "widgets/looks/CImageMgr.h"

static constexpr int boxSize = 16, boxLeft = 6, boxColumn = 1, dateColumn = 2;

static bool isOnBox (const juce::MouseEvent& event, int columnId)  { return columnId == boxColumn && event.x < boxLeft + boxSize + 2; }

static juce::String idOf (const OrderInfo& order)
{
    return juce::String (order.orderNO) + "-" + juce::String (order.exchCode) + "-" + juce::String (order.orderDate);
}

COperateSimCancelTable::COperateSimCancelTable()
{
    CImageMgr::getInstance()->getImages (pictures::cancelChecked, boxes);
    getListBox().addMouseListener (this, true);
}

// The box under the mouse shows that it can be ticked.
void COperateSimCancelTable::mouseMove (const juce::MouseEvent& event)
{
    auto& list = getListBox();
    const auto at = event.getEventRelativeTo (&list).getPosition();
    const int row = list.getRowContainingPosition (at.x, at.y);
    const bool isOver = row >= 0 && at.x - list.getCellPosition (boxColumn, row, true).getX() < boxLeft + boxSize + 2;
    if (const int before = std::exchange (hoverRow, isOver ? row : -1); before != hoverRow)
        for (const int changed : { before, hoverRow }) list.repaintRow (changed);
}

bool COperateSimCancelTable::isUnderMouse() const
{
    return getScreenBounds().contains (juce::Desktop::getMousePosition());      // also where a question covers it
}

// Under the mouse no row moves, or whoever ticks the next one at once ticks another: what is done keeps its place, what is new comes below.
std::vector<OrderInfo> COperateSimCancelTable::inPlace (const std::vector<OrderInfo>& openOrders) const
{
    std::map<juce::String, const OrderInfo*> others;
    if (const auto* session = CTradeData::getInstance())
        for (const auto& order : session->getTodayOrders()) others[idOf (order)] = &order;
    for (const auto& order : openOrders) others[idOf (order)] = &order;
    std::vector<OrderInfo> all;
    for (const auto& shown : getRows())
        if (const auto now = others.extract (shown.id)) all.push_back (*now.mapped());
    std::ranges::copy_if (openOrders, std::back_inserter (all), [&] (const OrderInfo& order) { return others.contains (idOf (order)); });
    return all;
}

void COperateSimCancelTable::setOrders (const std::vector<OrderInfo>& openOrders)
{
    const auto left = juce::Justification::centredLeft, centre = juce::Justification::centred, right = juce::Justification::centredRight;
    const bool stays = isUnderMouse();
    orders = stays ? inPlace (openOrders) : openOrders;
    open.clear();
    for (const auto& order : openOrders) open.insert (idOf (order));
    std::erase_if (checked, [this] (const juce::String& id) { return ! open.contains (id); });
    trade::Rows rows;
    int remarkWidth = 400;
    for (const auto& order : orders)
    {
        // The same texts as in the list of today's orders, in another selection.
        const auto all = trade::rowOf (order);
        Row row;
        row.id = idOf (order);
        for (int column : { 9, 0, 1, 6, 2, 3, 4, 7, 8, 10, 12, 13, 14, 15 })
        {
            row.push_back (all[std::size_t (column)]);
            row.back().colour = ! open.contains (row.id) ? trade::caption : trade::isPurchase (order.openCloseFlagCode) ? trade::buy : trade::sell;
        }
        row[11].text = row[11].value = juce::String (order.fundAcctCode);
        remarkWidth = juce::jmax (remarkWidth, textWidth (getCellFont(), row.back().text) + 20);
        rows.push_back (std::move (row));
    }
    setColumns ({ { left, 115, L"委托编号" }, { left, 100, L"委托日期" }, { left, 110, L"委托时间" }, { left, 100, L"委托状态" }, { left, 100, L"证券代码" },
                  { left, 120, L"证券名称" }, { left, 100, L"买卖方向" }, { right, 110, L"委托价格" }, { right, 100, L"委托数量" }, { right, 105, L"成交数量" },
                  { right, 100, L"撤单数量" }, { centre, 135, L"资金账号" }, { left, 70, L"交易所" }, { centre, juce::jmin (remarkWidth, 1500), L"备注" } });
    const juce::ScopedValueSetter<int> sorting (sortColumnId, stays ? -1 : sortColumnId);       // anew once the mouse has left
    setRows (rows);
}

const OrderInfo* COperateSimCancelTable::getOrder (int row) const
{
    const int place = getPlace (row);
    return juce::isPositiveAndBelow (place, int (orders.size())) ? &orders[std::size_t (place)] : nullptr;
}

//==============================================================================
void COperateSimCancelTable::paintCell (juce::Graphics& g, int row, int columnId, int width, int height, bool selected)
{
    const auto* cell = findCell (row, columnId - 1);
    if (cell == nullptr) return;
    if (columnId != boxColumn && columnId != dateColumn)
    {
        CPositionTable::paintCell (g, row, columnId, width, height, selected);
        return;
    }
    int left = 6;
    if (columnId == boxColumn)
    {
        const auto& id = getRows()[std::size_t (row)].id;
        const std::size_t picture = checked.contains (id) ? 0 : row == hoverRow ? 2 : 1;
        if (boxes.size() > picture && open.contains (id))
            g.drawImage (boxes[picture], juce::Rectangle<int> (boxLeft, (height - boxSize) / 2, boxSize, boxSize).toFloat());
        left += boxLeft + boxSize - 2;
    }
    g.setColour (cell->colour);
    g.setFont (getCellFont());
    const auto text = columnId == dateColumn && cell->text.length() == 8 ? cell->text.substring (2) : cell->text;
    g.drawText (text, left, 0, width - left - 6, height, juce::Justification::centredLeft, true);
    g.setColour (trade::tableLine);
    g.fillRect (width - 1, 0, 1, height);
}

void COperateSimCancelTable::cellClicked (int row, int columnId, const juce::MouseEvent& event)
{
    if (isOnBox (event, columnId) && event.mods.isLeftButtonDown()) toggle (row);
    CPositionTable::cellClicked (row, columnId, event);
}

void COperateSimCancelTable::toggle (int row)
{
    if (! juce::isPositiveAndBelow (row, getNumRows())) return;
    const auto& id = getRows()[std::size_t (row)].id;
    if (checked.erase (id) == 0 && open.contains (id)) checked.insert (id);
    getListBox().repaintRow (row);
}

// The list takes Return itself while a row is marked.
bool COperateSimCancelTable::keyPressed (const juce::KeyPress& key)
{
    if (key == juce::KeyPress::spaceKey)       toggle (getListBox().getSelectedRow());
    else if (key == juce::KeyPress::returnKey) cancelChecked();
    else                                       return false;
    return true;
}

void COperateSimCancelTable::cellDoubleClicked (int row, int columnId, const juce::MouseEvent& event)
{
    const auto* order = getOrder (row);
    if (order == nullptr || ! open.contains (idOf (*order))) return;
    if (event.mods.isLeftButtonDown() && ! isOnBox (event, columnId) && wasHitTwice (row)) askToCancel ({ *order });
}

void COperateSimCancelTable::setAllChecked (bool on)
{
    checked = on ? open : std::set<juce::String>();
    getListBox().repaint();
}

void COperateSimCancelTable::cancelChecked()
{
    if (isCurrentlyBlockedByAnotherModalComponent()) return;    // pressed twice before the question was there
    std::vector<OrderInfo> chosen;
    for (int row = 0; row < getNumRows(); ++row)
        if (const auto* order = getOrder (row); order != nullptr && checked.contains (idOf (*order))) chosen.push_back (*order);
    if (chosen.empty()) showTradePrompt (L"请选择你要撤销的交易单！\n您可以在此页面双击记录进行撤单！\n");
    else                askToCancel (chosen);
}

// Copies: the list goes on changing while the question is open.
void COperateSimCancelTable::askToCancel (const std::vector<OrderInfo>& chosen)
{
    if (! trade::askToCancel (chosen, *this, [this] { onCancelled(); })) return;
    setAllChecked (false);                                      // a Return too many asks about no other order
    getListBox().deselectAllRows();
}
