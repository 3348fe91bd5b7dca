/*
 * Finds rows of the built-in function table by sorted position, id or name, and gives categories
 * their titles. Each search builds its index on the first call and keeps it. The indexes point
 * into the table, so its rows must stay in place.
 */
#include "data/formula/InnerFunctions.h"

#include <algorithm>
#include <iterator>
#include <unordered_map>
#include <vector>

const InnerFuncEntry* CInnerFuncInfo::recordAt (int i)
{
    static const auto sorted = []
    {
        std::vector<const InnerFuncEntry*> made;
        const auto table = getTable();
        // "<=" takes in the end record behind the last row: 3 rows make 4 records.
        for (size_t k = 0; k <= table.size(); ++k)
            made.push_back (table.data() + k);
        // Stable, so rows sharing an id, as help-only ones do, keep the table's order.
        std::stable_sort (made.begin(), made.end(), [] (const auto* one, const auto* other) { return one->id < other->id; });
        return made;
    }();
    return i >= 0 && size_t (i) < sorted.size() ? sorted[size_t (i)] : nullptr;
}

const InnerFuncEntry* CInnerFuncInfo::findById (std::int32_t id)
{
    static const auto known = []
    {
        // emplace keeps the first row of a repeated id.
        std::unordered_map<std::int32_t, const InnerFuncEntry*> made;
        for (const auto& row : getTable())
            if (row.id != InnerFuncEntry::helpOnly)
                made.emplace (row.id, &row);
        return made;
    }();
    const auto found = known.find (id);
    return found != known.end() ? found->second : nullptr;
}

const InnerFuncEntry* CInnerFuncInfo::findByName (const std::string& name)
{
    static const auto known = []
    {
        // The keys view the table's own strings. If two rows share a word, the first wins.
        std::unordered_map<std::string_view, const InnerFuncEntry*> made;
        for (const auto& row : getTable())
            if (row.id != InnerFuncEntry::helpOnly)
                for (const char* word : { row.name, row.caption, row.alias })
                    if (word != nullptr)
                        made.emplace (word, &row);
        return made;
    }();
    const auto found = known.find (name);
    return found != known.end() ? found->second : nullptr;
}

const char* CInnerFuncInfo::getCategoryName (int category)
{
    static const char* const names[] = { "行情函数", "动态行情", "财务数据", "----", "扩展数据", "时间函数", "引用函数", "逻辑函数",
                                         "数学函数", "统计函数", "期权函数", "指标函数", "常数函数", "字符串函数", "协方差函数",
                                         "易理函数", "绘图函数", "解盘函数", "其他函数", "系统参数", "线型描述", "控制语句" };
    // 1 gives the first title, 22 the last; 0 and 23 give dashes.
    return category >= 1 && category <= int (std::size (names)) ? names[category - 1] : "----";
}
