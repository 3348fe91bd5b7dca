/*
 * Parses JSON into a local value first and hands it over only on success.
 */
#include "settings/ReadJson.h"

#include "sys/Nesting.h"

bool readJson (const juce::String& text, juce::var& out)
{
    // Must come before the parser, which recurses with each level and could exhaust the stack.
    if (text.isEmpty() || sys::isJsonTooDeep (text.toRawUTF8()))
        return false;

    juce::var parsed;

    if (juce::JSON::parse (text, parsed).failed())
        return false;

    out = parsed;
    return true;
}

juce::var parseJson (const juce::String& text)
{
    juce::var parsed;
    readJson (text, parsed);
    return parsed;
}
