/*
 * Builds a map from character to initial out of a text table and looks names up in it character by
 * character.
 */
#include "data/quotes/CPinYinMgr.h"

#include <memory>

#include "sys/Files.h"

CPinYinMgr::CPinYinMgr()
{
    // An absolute program path is taken as it is by getChildFile; a relative one is resolved
    // against the working directory.
    const auto table = juce::File::getCurrentWorkingDirectory().getChildFile (
        sys::programFile ("system/PinYin.txt").string());
    for (auto& line : juce::StringArray::fromLines (table.loadFileAsString()))
    {
        auto fields = juce::StringArray::fromTokens (line, " ", {});
        fields.removeEmptyStrings();
        // Takes lines that begin with a single character and uses the first letter of the next
        // field; others are skipped.
        if (fields.size() >= 2 && fields[0].length() == 1)
            initials[fields[0][0]] = fields[1][0];
    }

    // Letters and digits stand for themselves, whatever the table says.
    const auto keep = [this] (juce::juce_wchar first, juce::juce_wchar last)
    {
        // Runs after the table is read, so these entries replace those from the file.
        for (auto c = first; c <= last; ++c)
            initials[c] = c;
    };
    keep ('a', 'z');
    keep ('A', 'Z');
    keep ('0', '9');
    keep (L'Ａ', L'Ｚ');
    keep ('*', '*');
}

juce::String CPinYinMgr::getInitials (const juce::String& text) const
{
    juce::String result;
    // Characters without an entry are left out, so the result can be shorter than the text.
    for (auto c = text.getCharPointer(); ! c.isEmpty();)
        if (const auto found = initials.find (c.getAndAdvance()); found != initials.end())
            result += found->second;
    return result;
}
