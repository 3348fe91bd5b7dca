#include "data/strategy/ConditionDocument.h"

#include "data/quotes/Numbers.h"
#include "data/strategy/JsonText.h"
#include "data/strategy/StrategyCatalogues.h"
#include "settings/ReadJson.h"
#include "sys/Files.h"
#include "sys/Log.h"

using juce::String;
using juce::StringArray;
using juce::var;

namespace {

const String custom { L"自定义" }, holdings { L"机构持仓" }, ownStocks { L"自选股" };

enum Join { joinAll = 1, joinAny, joinAllRanges, joinAnyRange };            // the last two: "andOrList" says what is joined

// A bound as the service counts it: yuan or shares.
String toShareCount (const String& unit, const String& bound)
{
    const auto scale = unit.trimCharactersAtEnd (String (L"股"));
    const double factor = scale == juce::String (L"亿") ? 1e8 : scale == juce::String (L"万") ? 1e4 : 0;
    return factor > 0 ? formatDecimals (bound.getDoubleValue() * factor, 0) : bound;
}

// What a person reads of a condition, and the lists of its chosen leaves.
struct Wording
{
    String desc, path, ids, abbrs, titles;                                  // path: below group and condition
    juce::Array<var> choices;
    bool hasRange = false;

    void say (const String& text)       { desc += text; path += text; }

    void addLeaf (const st_xgFactor& leaf)
    {
        const char* separator = choices.isEmpty() ? "" : ",";
        ids << separator << leaf.id;
        abbrs << separator << leaf.abbr;
        titles << separator << leaf.title;
        auto choice = jsonObject ({ { "ids", leaf.id }, { "abbrs", leaf.abbr }, { "titles", leaf.title } });
        auto& object = *choice.getDynamicObject();
        if (leaf.isCustomRange())
        {
            hasRange = true;
            object.setProperty ("selectDesc", rangeText (leaf));
            object.setProperty ("minInputValue", leaf.minInputValue);
            object.setProperty ("canMinCustom", toShareCount (leaf.canCustomUnit, leaf.minInputValue));
            object.setProperty ("maxInputValue", leaf.maxInputValue);
            object.setProperty ("canMaxCustom", toShareCount (leaf.canCustomUnit, leaf.maxInputValue));
        }
        else
        {
            object.setProperty ("defAndOr", 0);
            object.setProperty ("selectDesc", "");
            object.setProperty ("minInputValue", 0);
            object.setProperty ("maxInputValue", 0);
        }
        choices.add (choice);
    }
};

void describeConditionTree (const std::vector<st_xgFactor>& nodes, const String& joinWord, Wording& texts)
{
    for (const auto& node : nodes)
    {
        if (&node != &nodes.front())
            texts.say (joinWord);
        if (node.children.empty())
        {
            texts.say (node.isCustomRange() ? rangeText (node) : node.title);
            texts.addLeaf (node);
        }
        else
        {
            texts.say (node.title + ":");
            describeConditionTree (node.children, joinWord, texts);
        }
    }
}

// Three levels: 基金:持股比例>1%,持股变动>5%
void describeHoldingConditions (const std::vector<st_xgFactor>& nodes, const String& joinWord, Wording& texts)
{
    for (const auto& node : nodes)
    {
        if (&node != &nodes.front())
            texts.say (joinWord);
        texts.say (node.title + ":");
        for (const auto& figure : node.children)
        {
            if (&figure != &node.children.front())
                texts.say (",");
            texts.say (figure.title);
            for (const auto& leaf : figure.children)
            {
                texts.say (leaf.title);
                texts.addLeaf (leaf);
            }
        }
    }
}

var describeCondition (const String& groupKey, const st_xgFactor& condition)
{
    Wording texts;
    int join = condition.defAndOr;
    const auto& children = condition.children;
    const String joinWord (join == joinAll ? L" 且 " : L" 或 ");
    auto result = jsonObject ({ { "selectTitle", condition.title }, { "selectId", condition.id } });
    auto& object = *result.getDynamicObject();
    const auto setBounds = [&] (const var& min, const var& max, const var& typedMin, const var& typedMax)
    {
        object.setProperty ("canMinCustom", min);
        object.setProperty ("canMaxCustom", max);
        object.setProperty ("customMinValue", typedMin);
        object.setProperty ("customMaxValue", typedMax);
    };

    if (children.empty())
    {
        texts.ids = condition.id;
        texts.abbrs = condition.abbr;
    }
    else if (children.size() == 1 && children[0].isCustomRange())
    {
        const auto& range = children[0];
        texts.addLeaf (range);
        texts.desc = rangeText (range);
        texts.path = range.title + ":" + range.minInputValue + "-" + range.maxInputValue;
        setBounds (toShareCount (range.canCustomUnit, range.minInputValue), toShareCount (range.canCustomUnit, range.maxInputValue),
                   range.minInputValue, range.maxInputValue);
    }
    else
    {
        (condition.title == holdings ? describeHoldingConditions : describeConditionTree) (children, joinWord, texts);
        if (texts.hasRange)
        {
            join = join == joinAll ? joinAllRanges : joinAnyRange;
            object.setProperty ("andOrList", texts.choices);
        }
        setBounds (0, 0, 0, 0);
    }

    const auto& channel = sys::brokerChannel();
    if (condition.title == ownStocks && (channel.flag.empty() ? channel.id : channel.flag) != "tessin")
        texts.titles = L"默认";

    const auto path = groupKey + ">>" + condition.title + ">>" + texts.path;
    object.setProperty ("selectDesc", texts.desc);
    object.setProperty ("selectFullDesc", path);
    object.setProperty ("selectItem", path);
    object.setProperty ("hasAndOr", join);
    object.setProperty ("ids", texts.ids);
    object.setProperty ("abbrs", texts.abbrs);
    object.setProperty ("titles", texts.titles);
    return result;
}

}

//==============================================================================
String rangeText (const st_xgFactor& range)
{
    return range.minInputValue + range.canCustomUnit + "-" + range.maxInputValue + range.canCustomUnit;
}

var describeConditions (const std::vector<FactorGroup>& selected)
{
    juce::Array<var> params;
    for (const auto& group : selected)
        for (const auto& condition : group.items)
            params.add (describeCondition (group.key, condition));
    return params;
}

var buildSelfParams (juce::int64 writeTime)
{
    const auto param = [] (int id, const char* abbr, const wchar_t* title, const var& value)
    {
        return jsonObject ({ { "ids", id }, { "abbrs", abbr }, { "titles", title }, { "value", value } });
    };
    return juce::Array<var> { param (66001, "writeTime", L"日期", writeTime), param (66002, "periodicalReport", L"定期报告", L"最新"),
                              param (66004, "zhangDieFu", L"排序", "desc") };
}

String refreshSelfParamsTime (const String& text, juce::int64 writeTime)
{
    const auto document = parseJson (text);
    if (const auto* params = document["selfParams"].getArray())
        for (const auto& param : *params)
            if (auto* object = param.getDynamicObject(); object != nullptr && param["abbrs"] == "writeTime")
                object->setProperty ("value", writeTime);
    return jsonText (document);
}

//==============================================================================
namespace {

StringArray split (const String& text, const String& separator)  { return StringArray::fromTokens (text, separator, ""); }

struct SavedCondition
{
    const var& param;
    const std::vector<FactorGroup>& catalogue;
    const String group = param["selectItem"].toString().upToFirstOccurrenceOf (">>", false, false);
    const StringArray ids = split (param["ids"].toString(), ","), abbrs = split (param["abbrs"].toString(), ","),
                      titles = split (param["titles"].toString(), ",");
    st_xgFactor factor {};

    void setBounds (st_xgFactor& leaf) const
    {
        const var* from = nullptr;
        if (const auto* choices = param["andOrList"].getArray())
            for (const auto& choice : *choices)
                if (choice["ids"] == leaf.id)
                    from = &choice;
        leaf.minInputValue = (from != nullptr ? (*from)["minInputValue"] : param["customMinValue"]).toString();
        leaf.maxInputValue = (from != nullptr ? (*from)["maxInputValue"] : param["customMaxValue"]).toString();
    }

    String titled (const String& child, const String& grandchild) const     // its id
    {
        return findFactor (catalogue, group, factor.title, child, grandchild).id;
    }

    // The catalogue's own records, cut down to the choice. False: it does not know all of them any more.
    bool readFromCatalogue (const st_xgFactor& known)
    {
        auto chosen = known;
        chosen.defAndOr = factor.defAndOr;
        chosen.children.clear();
        if (known.children.empty() ? ids.size() != 1 || ids[0] != known.id : ids.isEmpty())
            return false;
        for (const auto& id : ids)
            if (! known.children.empty())
            {
                auto branch = findBranch (known.children, &st_xgFactor::id, id);
                if (branch.id.isEmpty())
                    return false;
                auto* leaf = &branch;
                while (! leaf->children.empty())
                    leaf = &leaf->children[0];
                if (leaf->isCustomRange())
                    setBounds (*leaf);
                addBranch (chosen.children, branch);
            }
        factor = chosen;
        return true;
    }

    bool readHoldings (const StringArray& pieces)
    {
        int leaf = 0;
        for (const auto& piece : pieces)
        {
            st_xgFactor institution;
            institution.title = piece.upToFirstOccurrenceOf (":", false, false);
            institution.id = titled (institution.title, "");
            for (const auto& text : split (piece.fromFirstOccurrenceOf (":", false, false), ","))
            {
                if (leaf >= ids.size())
                    return false;
                st_xgFactor figure, value;
                figure.title = text.upToFirstOccurrenceOf (">", false, false);
                figure.id = titled (institution.title, figure.title);
                value.id = ids[leaf];
                value.abbr = abbrs[leaf];
                value.title = titles[leaf++];
                figure.children = { value };
                institution.children.push_back (figure);
            }
            factor.children.push_back (institution);
        }
        return true;
    }

    void readTexts (const StringArray& pieces)
    {
        for (int i = 0; i < ids.size(); ++i)
        {
            st_xgFactor leaf;
            leaf.id = ids[i];
            leaf.abbr = abbrs[i];
            leaf.title = titles[i];
            if (leaf.id == factor.id)                                       // it has no options
                factor.abbr = leaf.abbr;
            if (leaf.id.isEmpty() || leaf.id == factor.id)
                continue;
            if (leaf.title.isEmpty())
                return;
            const auto parentTitle = pieces[i].containsChar (':') ? pieces[i].upToFirstOccurrenceOf (":", false, false) : String();
            if (leaf.isCustomRange())
            {
                setBounds (leaf);
                leaf.canCustomUnit = (parentTitle.isEmpty() ? findFactor (catalogue, group, factor.title, leaf.title, "")
                                                            : findFactor (catalogue, group, factor.title, parentTitle, leaf.title)).canCustomUnit;
            }
            if (parentTitle.isEmpty())
            {
                factor.children.push_back (leaf);
                continue;
            }
            st_xgFactor parent;
            parent.title = parentTitle;
            parent.id = titled (parentTitle, "");
            parent.children = { leaf };
            addBranch (factor.children, parent);
        }
    }
};

}

std::optional<std::pair<String, st_xgFactor>> readCondition (const var& param, const std::vector<FactorGroup>& catalogue)
{
    SavedCondition saved { param, catalogue };
    auto& factor = saved.factor;
    factor.id = param["selectId"].toString();
    factor.title = param["selectTitle"].toString();
    const int join = param.getProperty ("hasAndOr", factor.title == holdings ? joinAny : 0).toString().getIntValue();
    factor.defAndOr = join == joinAllRanges ? joinAll : join == joinAnyRange ? joinAny : join;

    for (const auto& group : catalogue)
        for (const auto& known : group.items)
            if (known.id == factor.id && saved.readFromCatalogue (known))
                return std::pair (group.key, factor);

    const auto pieces = split (param["selectDesc"].toString().removeCharacters (" "), String (factor.defAndOr == joinAll ? L"且" : L"或"));
    if (factor.title != holdings)
        saved.readTexts (pieces);
    else if (! saved.readHoldings (pieces))
    {
        sys::logError ("a saved condition is left out: ids 数量与分组条件不匹配");
        return {};
    }
    return std::pair (saved.group, factor);
}
