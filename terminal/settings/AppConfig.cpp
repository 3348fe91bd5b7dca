/*
 * Answers settings from one JSON object that is read once, when the instance is made, and written
 * out whole after each change.
 */
#include "settings/AppConfig.h"

#include "settings/JsonFile.h"

static sys::fs::path file()  { return sys::userFolder ({}) / "config"; }

AppConfig::AppConfig() : settings (readJsonObject (file())) {}

juce::var AppConfig::getValue (const juce::Identifier& name) const
{
    return settings[name];
}

void AppConfig::setValue (const juce::String& name, const juce::var& value)
{
    if (name.isEmpty())
        return;
    // Settings are void after an unreadable file: nothing is set then, and nothing written.
    if (auto* object = settings.getDynamicObject())
        object->setProperty (name, value);
    writeJsonObject (file(), settings);
}

