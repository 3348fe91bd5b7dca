#include "settings/CustomMgr.h"

#include "settings/JsonFile.h"

static std::function<juce::String()>& userName()
{
    static std::function<juce::String()> name;
    return name;
}

void CustomMgr::useUserName (std::function<juce::String()> name)
{
    userName() = std::move (name);
}

static sys::fs::path currentFile()
{
    return sys::userFolder (userName() ? userName()().toStdString() : std::string()) / CustomMgr::fileName;
}

// Another user may have signed in since the last call: his values are never mixed with those of the one before.
void CustomMgr::followUser()
{
    if (source != currentFile())
        load();
}

bool CustomMgr::load()
{
    source = currentFile();
    root = readJsonObject (source);
    return root.isObject() && root.getDynamicObject()->getProperties().size() > 0;
}

void CustomMgr::getValue (const juce::String& key, juce::var& value)
{
    followUser();
    value = root[juce::Identifier (key)].clone();
}

// `isObject` is true for a list, too.
juce::var CustomMgr::getObject (const juce::String& key)
{
    juce::var value;
    getValue (key, value);
    return value.getDynamicObject() != nullptr ? value : juce::var (new juce::DynamicObject);
}

void CustomMgr::setValue (const juce::String& key, const juce::var& value)
{
    if (key.isEmpty())
        return;
    followUser();
    if (auto* object = root.getDynamicObject())
    {
        object->setProperty (key, value.clone());
        writeJsonObject (source, root);
    }
}
