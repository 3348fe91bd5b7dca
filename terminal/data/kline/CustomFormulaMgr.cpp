#include "data/kline/CustomFormulaMgr.h"

#include "data/account/CUserMgr.h"
#include "settings/CustomMgr.h"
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

bool CustomFormulaMgr::saveCombinations (const std::vector<FormulaCombination>& all, sys::Written written)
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
    return writeJsonObject (file(), root, std::move (written));
}

void CustomFormulaMgr::formulaRenamed (const std::string& from, const std::string& to)
{
    const auto oldName = juce::String::fromUTF8 (from.c_str()), newName = juce::String::fromUTF8 (to.c_str());
    const auto follow = [&] (juce::Array<juce::var>* list)
    {
        const int place = list != nullptr ? list->indexOf (oldName) : -1;
        if (place >= 0)
            list->set (place, newName);
        return place >= 0;
    };

    auto& settings = *CustomMgr::getInstance();
    for (const auto& key : settings.getKeys())
    {
        juce::var value;
        settings.getValue (key, value);
        const bool isOver = follow (value["MainChart"].getArray()), isBelow = follow (value["SubChart"].getArray());
        if (isOver || isBelow)
            settings.setValue (key, value);
    }

    auto all = getCombinations();
    bool isNamed = false;
    for (auto& one : all)
        for (auto* names : { &one.mainFormulas, &one.subFormulas })
            if (const int place = names->indexOf (oldName); place >= 0)
            {
                names->set (place, newName);
                isNamed = true;
            }
    if (isNamed)
        saveCombinations (all);
}
