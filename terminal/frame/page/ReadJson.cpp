#include "frame/page/ReadJson.h"

#include <cmath>

#include "settings/Constants.h"
#include "sys/Files.h"

// The parser calls itself for every level: a megabyte of "[" would take the program down.
static bool isNestedTooDeep (const juce::String& text)
{
    constexpr int deepest = 200;                    // a page file has about 20 levels
    int depth = 0;
    bool inString = false;

    for (auto* c = text.toRawUTF8(); *c != 0; ++c)
    {
        if (inString)
        {
            if (*c == '\\' && c[1] != 0)
                ++c;
            else if (*c == '"')
                inString = false;
        }
        else if (*c == '"')
            inString = true;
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

bool readPageFile (const juce::String& fileName, juce::var& description)
{
    if (fileName.containsAnyOf ("/\\") || fileName.startsWithChar ('.') || ! fileName.endsWith (".json"))
        return false;

    const auto text = sys::readFile (sys::programFile ((PAGE_FOLDER + fileName).toStdString()));
    return text && readJson (juce::String::fromUTF8 (text->data(), int (text->size())), description);
}

int readInt (const juce::var& value, int lowest, int highest, int otherwise)
{
    const auto number = double (value);

    if (value.isVoid() || value.isUndefined() || ! std::isfinite (number))
        return otherwise;

    return int (juce::jlimit (double (lowest), double (highest), number));
}

float readFraction (const juce::var& value)
{
    const auto number = double (value);
    return std::isfinite (number) ? float (juce::jlimit (0.0, 1.0, number)) : 0.0f;
}
