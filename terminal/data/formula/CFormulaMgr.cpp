#include "data/formula/CFormulaMgr.h"

#include <algorithm>
#include <mutex>

#include "data/formula/FormulaTokens.h"
#include "sys/Files.h"

namespace {

constexpr int makersGroup = 20;

std::string upperCase (std::string text)
{
    for (char& c : text)
        if (c >= 'a' && c <= 'z')
            c = char (c - 'a' + 'A');
    return text;
}

template <typename Members>
auto findMember (Members& members, const std::string& name)
{
    return std::find_if (members.begin(), members.end(), [&] (const auto& one) { return one.name == name; });
}

}

CFormulaMgr* CFormulaMgr::getInstance()
{
    static auto* const store = []
    {
        static CFormulaMgr made (sys::programFile ("Formula").string());
        made.theStore = true;
        return &made;
    }();
    return store;
}

CFormulaMgr::CFormulaMgr (const std::string& newFolder)
    : folder (newFolder)
{
    for (int id : { 0, 1, 2, 3, makersGroup })
        groups[id] = { id, getTypeName (id), {} };
}

std::string CFormulaMgr::getTypeName (int type)
{
    static const char* const names[] = { "技术指标", "条件选股", "交易系统", "五彩K线", "组合条件", "财务指标", "解盘指标" };
    return type >= 0 && type < int (std::size (names)) ? names[type] : type == makersGroup ? "星衡指标" : "";
}

//==============================================================================
FormulaPtr CFormulaMgr::findFormula (const std::string& name) const
{
    const std::shared_lock hold (lock);
    const auto found = formulas.find (name);
    return found != formulas.end() ? found->second : nullptr;
}

FormulaPtr CFormulaMgr::findWritten (const std::string& name) const
{
    const auto inCapitals = findFormula (upperCaseLetters (name));
    return inCapitals != nullptr ? inCapitals : findFormula (name);
}

bool CFormulaMgr::addFormula (FormulaPtr formula)
{
    if (formula == nullptr)
        return false;
    {
        const std::unique_lock hold (lock);
        formulas[formula->getName()] = std::move (formula);
    }
    tellChanged();
    return true;
}

bool CFormulaMgr::deleteFormula (const std::string& name)
{
    {
        const std::unique_lock hold (lock);
        if (formulas.erase (name) == 0)
            return false;
    }
    tellChanged();
    return true;
}

bool CFormulaMgr::renameFormula (std::string oldName, std::string newName)
{
    if (oldName == newName)
        return true;

    {
        const std::unique_lock hold (lock);
        if (newName.empty() || formulas.contains (newName))
            return false;
        auto node = formulas.extract (oldName);
        if (node.empty())
            return false;
        node.mapped()->setName (newName);
        node.key() = newName;
        formulas.insert (std::move (node));
        if (auto own = shipped.extract (oldName); ! own.empty())      // it comes back with every start
        {
            own.mapped()->setCommon (formulas[newName]->isCommon());
            formulas.insert (std::move (own));
        }
    }
    if (onRenamed)
        onRenamed (oldName, newName);
    tellChanged();
    return true;
}

FormulaPtr CFormulaMgr::getShipped (const std::string& name) const
{
    if (const auto found = shipped.find (name); found != shipped.end())
        return found->second;
    const auto formula = findFormula (name);
    return formula != nullptr && formula->isSystem() ? formula : nullptr;
}

bool CFormulaMgr::isShippedAverage (const CFormula& formula) const
{
    const auto average = formula.getName() == "MA" ? getShipped ("MA") : nullptr;
    return average != nullptr && average->getSourceText() == formula.getSourceText() && average->getParams().size() == formula.getParams().size();
}

void CFormulaMgr::change (const FormulaPtr& stored, const CFormula& content)
{
    if (stored->isSystem())
        shipped[stored->getName()] = stored->clone();
    stored->copyFrom (content);
    tellChanged();
}

// Charts hold on to the formula, so it stays the same one.
bool CFormulaMgr::restoreShipped (const std::string& name)
{
    const auto found = shipped.find (name);
    const auto formula = findFormula (name);
    if (found == shipped.end() || formula == nullptr)
        return false;
    found->second->setCommon (formula->isCommon());
    formula->copyFrom (*found->second);
    shipped.erase (found);
    tellChanged();
    return true;
}

void CFormulaMgr::tellChanged() const
{
    if (onChanged)                                           // which reads the store: never under its lock
        onChanged();
}

//==============================================================================
namespace {

template <typename Wanted>
void collect (const std::map<std::string, FormulaPtr>& from, CFormulaMgr::Formulas& out, Wanted&& wanted)
{
    out.clear();
    for (const auto& [name, formula] : from)
        if (wanted (*formula))
            out.push_back (formula);
}

}

void CFormulaMgr::getAllFormulas (Formulas& out) const
{
    collect (formulas, out, [] (const CFormula&) { return true; });
}

void CFormulaMgr::getFormulaList (Formulas& out) const
{
    collect (formulas, out, [] (const CFormula& one) { return one.isCommon(); });
}

void CFormulaMgr::getMainChartIndicators (Formulas& out) const
{
    collect (formulas, out, [] (const CFormula& one) { return one.getKind() == CFormula::indicator && one.isMainChart(); });
}

void CFormulaMgr::findByKindAndAlias (Formulas& out, int kind, const std::string& alias) const
{
    collect (formulas, out, [&] (const CFormula& one) { return one.getKind() == kind && one.getAlias() == alias; });
}

void CFormulaMgr::searchFormulas (const std::string& text, Formulas& out, bool all) const
{
    const auto wanted = upperCase (text);
    collect (formulas, out, [&] (const CFormula& one)
    {
        return ! wanted.empty() && (all || one.isCommon())
            && upperCase (one.getName()).find (wanted) != std::string::npos
            && (! one.isIndicator() || isInCommonList (one.getName()));
    });
}

void CFormulaMgr::setCommonByName (const std::string& name, bool common)
{
    const auto formula = findFormula (name);
    if (formula == nullptr || formula->isCommon() == common)
        return;
    formula->setCommon (common);
    if (theStore)
        saveCommonFormulas();
}

//==============================================================================
std::vector<CFormulaMgr::GroupMember> CFormulaMgr::getGroupById (int id) const
{
    const auto found = groups.find (id);
    return found != groups.end() ? found->second.members : std::vector<GroupMember>();
}

bool CFormulaMgr::addToGroup (const std::string& name, int id)
{
    const auto found = groups.find (id);
    if (found == groups.end() || name.empty())
        return false;
    auto& members = found->second.members;
    if (findMember (members, name) == members.end())
        members.push_back ({ id, name });
    return true;
}

bool CFormulaMgr::removeFromGroup (const std::string& name, int id)
{
    const auto found = groups.find (id);
    if (found == groups.end())
        return false;
    auto& members = found->second.members;
    const auto member = findMember (members, name);
    if (member == members.end())
        return false;
    members.erase (member);
    return true;
}

bool CFormulaMgr::renameInGroup (int id, const std::string& oldName, const std::string& newName)
{
    const auto found = groups.find (id);
    if (found == groups.end() || newName.empty())
        return false;
    const auto member = findMember (found->second.members, oldName);
    if (member == found->second.members.end())
        return false;
    member->name = newName;
    return true;
}

//==============================================================================
// The maker's list is what the system itself ships in its indicator groups.
bool CFormulaMgr::isMakers (const CFormula& formula) const
{
    return formula.isSystem() && formula.isIndicator();
}

void CFormulaMgr::getCommonList (Formulas& out) const
{
    collect (formulas, out, [this] (const CFormula& one) { return isMakers (one); });
}

bool CFormulaMgr::isInCommonList (const std::string& name) const
{
    const auto formula = findFormula (name);
    return formula != nullptr && isMakers (*formula);
}
