#include "data/strategy/ConditionTexts.h"

#include "settings/ReadJson.h"

static juce::StringArray conditionLine (const juce::var& condition)
{
    juce::StringArray line { condition["selectTitle"].toString() };
    const auto& joined = condition["andOrList"];
    if (condition["titles"].toString() != juce::String (L"自定义") || (joined.isArray() && joined.size() > 0))
        line.add (condition["selectDesc"].toString());
    else if (! joined.isArray())
        line.add (condition["canMinCustom"].toString() + "-" + condition["canMaxCustom"].toString());
    return line;
}

ConditionTexts::ConditionTexts (const XgStrategyRecord& strategy)
{
    const auto tree = parseJson (strategy.tiaoJianTree);
    const auto* params = tree["params"].getArray();
    if (params == nullptr)
        return;
    for (const auto& condition : *params)
        conditions.push_back (conditionLine (condition));

    const auto summary = parseJson (strategy.tiaoJianSelectTree);
    if (const auto* lines = summary["transactionModel"]["child"].getArray())
        for (const auto& line : *lines)
            if (const auto key = line["key"].toString(), value = line["value"].toString(); key.isNotEmpty() && value.isNotEmpty())
                model.push_back ({ key, value.replace ("\n", ";  ") });
}
