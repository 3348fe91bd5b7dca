/*
 * Moves whole JSON objects between memory and files, and leaves the disk access to sys.
 */
#include "settings/JsonFile.h"

#include "settings/ReadJson.h"

juce::var readJsonObject (const sys::fs::path& file)
{
    juce::var content (new juce::DynamicObject);
    const bool isUsable = sys::readKept (file, "设置", [&content] (const std::string& text)
    {
        juce::var stored;
        // Valid JSON is not enough: [1] parses but is a list, so it is refused and `content` stays
        // the new object.
        if (! readJson (juce::String::fromUTF8 (text.data(), int (text.size())), stored) || stored.getDynamicObject() == nullptr)
            return false;
        content = stored;
        return true;
    });
    return isUsable ? content : juce::var();
}

bool writeJsonObject (const sys::fs::path& file, const juce::var& content, sys::Written written)
{
    if (content.getDynamicObject() == nullptr)
        return false;
    // The text is made here, so later changes to `content` do not reach this write.
    sys::writeLater (file, juce::JSON::toString (content).toStdString(), std::move (written));
    return true;
}
