#include "data/kline/CustomFormulaMgr.h"

#include "data/account/CUserMgr.h"
#include "settings/JsonFile.h"

static sys::fs::path file()                          { return CustomFormulaMgr::getUserFolder() / "KFormulaCombin.dat"; }

CustomFormulaMgr* CustomFormulaMgr::getInstance()
{
    static CustomFormulaMgr one;
    return &one;
}

sys::fs::path CustomFormulaMgr::getUserFolder()
{
    return sys::userFolder (CUserMgr::getInstance()->getUserName().toStdString());
}

static juce::StringArray names (const juce::var& list)
{
    juce::StringArray all;
    if (const auto* array = list.getArray())
        for (const auto& one : *array)
            all.add (one.toString());
    return all;
}

std::vector<FormulaCombination> CustomFormulaMgr::getCombinations() const
{
    std::vector<FormulaCombination> all;
    const auto root = readJsonObject (file());
    if (const auto* list = root["data"].getArray())
        for (const auto& one : *list)
            all.push_back ({ one["name"].toString(), names (one["mainFormula"]), names (one["subFormula"]), bool (one["selected"]),
                             one["shortcut"].toString(), one });
    return all;
}

bool CustomFormulaMgr::saveCombinations (const std::vector<FormulaCombination>& all)
{
    auto root = readJsonObject (file());
    if (root.isVoid())
        return false;
    juce::Array<juce::var> list;
    for (const auto& one : all)
    {
        juce::DynamicObject::Ptr entry (one.other.getDynamicObject() != nullptr ? one.other.getDynamicObject()->clone().get() : new juce::DynamicObject);
        entry->setProperty ("name", one.name);
        entry->setProperty ("mainFormula", one.mainFormulas);
        entry->setProperty ("subFormula", one.subFormulas);
        entry->setProperty ("selected", one.selected);
        entry->setProperty ("shortcut", one.shortcut);
        list.add (entry.get());
    }
    root.getDynamicObject()->setProperty ("data", list);
    return writeJsonObject (file(), root);
}
