#include "settings/JsonFile.h"

#include "settings/ReadJson.h"
#include "sys/Log.h"

juce::var readJsonObject (const sys::fs::path& file)
{
    std::error_code error;
    const auto text = sys::readFile (file);
    if (text && juce::String (*text).trim().isNotEmpty())
    {
        juce::var content;
        if (readJson (juce::String::fromUTF8 (text->data(), int (text->size())), content) && content.getDynamicObject() != nullptr)
            return content;
    }
    else if (text || ! sys::fs::exists (file, error))
        return new juce::DynamicObject;
    return sys::setAside (file) ? juce::var (new juce::DynamicObject) : juce::var();
}

bool writeJsonObject (const sys::fs::path& file, const juce::var& content, mode_t newMode)
{
    if (content.getDynamicObject() == nullptr)
        return false;
    const bool written = sys::replaceFile (file, juce::JSON::toString (content).toStdString(), newMode);
    if (! written)
        sys::logError ("not written: " + file.filename().string());
    return written;
}
