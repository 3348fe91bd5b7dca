#include "data/kline/CustomFormulaMgr.h"

#include "data/account/CUserMgr.h"
#include "settings/CustomMgr.h"
#include "settings/JsonFile.h"

static constexpr const char* combinationsFile = "KFormulaCombin.dat";

static sys::fs::path file()                          { return CustomFormulaMgr::getUserFolder() / combinationsFile; }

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

// False: none of these lists has that name.
static bool replaceName (const juce::var& holder, std::initializer_list<const char*> lists, const juce::String& from, const juce::String& to)
{
    bool isThere = false;
    for (const char* list : lists)
        if (auto* all = holder[list].getArray())
            for (auto& name : *all)
                if (name == from)
                {
                    name = to;
                    isThere = true;
                }
    return isThere;
}

void CustomFormulaMgr::formulaRenamed (const std::string& from, const std::string& to)
{
    const auto oldName = juce::String::fromUTF8 (from.c_str()), newName = juce::String::fromUTF8 (to.c_str());
    const auto top = sys::userFolder ({});                      // what was set while nobody was signed in
    std::vector<sys::fs::path> folders { top };
    std::error_code error;
    for (sys::fs::directory_iterator one (top, error), end; ! error && one != end; one.increment (error))
        if (one->is_directory (error))
            folders.push_back (one->path());

    for (const auto& folder : folders)
    {
        const auto settings = readJsonObject (folder / CustomMgr::fileName), combinations = readJsonObject (folder / combinationsFile);
        bool isInSettings = false, isInCombinations = false;
        if (auto* object = settings.getDynamicObject())
            for (const auto& chart : object->getProperties())
                if (chart.value.hasProperty ("Period"))         // a minute chart has indicators of its own
                    isInSettings |= replaceName (chart.value, { "MainChart", "SubChart" }, oldName, newName);
        if (const auto* list = combinations["data"].getArray())
            for (const auto& one : *list)
                isInCombinations |= replaceName (one, { "mainFormula", "subFormula" }, oldName, newName);
        if (isInSettings)
            writeJsonObject (folder / CustomMgr::fileName, settings);
        if (isInCombinations)
            writeJsonObject (folder / combinationsFile, combinations);
    }
    CustomMgr::getInstance()->load();
}
