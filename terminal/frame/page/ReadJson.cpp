#include "frame/page/ReadJson.h"

#include <cmath>

#include "settings/Constants.h"
#include "sys/Files.h"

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
