#include "settings/ReadJson.h"

// The parser calls itself for every level: a megabyte of "[" would take the program down.
static bool isNestedTooDeep (const juce::String& text)
{
    constexpr int deepest = 200;                    // a page file has about 20 levels
    int depth = 0;
    char quote = 0;                                 // of the text that `c` stands in

    for (auto* c = text.toRawUTF8(); *c != 0; ++c)
    {
        if (quote != 0)
        {
            if (*c == '\\' && c[1] != 0)
                ++c;
            else if (*c == quote)
                quote = 0;
        }
        else if (*c == '"' || *c == '\'')           // the parser takes both
            quote = *c;
        else if (*c == '{' || *c == '[')
        {
            if (++depth > deepest)
                return true;
        }
        else if (*c == '}' || *c == ']')
            --depth;
    }

    return false;
}

bool readJson (const juce::String& text, juce::var& out)
{
    if (text.isEmpty() || isNestedTooDeep (text))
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
