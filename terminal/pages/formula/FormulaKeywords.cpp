#include "pages/formula/FormulaKeywords.h"

#include <map>

#include "data/formula/InnerFunctions.h"

namespace {

struct Table
{
    Table()
    {
        const auto text = [] (const char* s) { return s != nullptr ? juce::String::fromUTF8 (s) : juce::String(); };
        for (const auto& row : CInnerFuncInfo::getTable())
        {
            const KeywordInfo info { text (row.name), text (row.caption), text (row.help) };
            for (const char* word : { row.name, row.alias })
                if (word != nullptr)
                    offered.try_emplace ({ juce::jmin (10, int (strlen (word))), text (word) }, info);
            if (row.id != InnerFuncEntry::helpOnly)
                captions.try_emplace (info.caption, info);       // the compiler takes them as names
        }
        for (const char* word : { "END", "THEN", "ELSE", "UNTIL", "DATA3", "DATA4", "DATA5", "DATA6", "DATA7", "DATA8", "DATA9",
                                  "DATA10", "DOWNTO", "TO", "REPEAT", "CONTINUE" })
            offered.try_emplace ({ int (strlen (word)), word }, KeywordInfo { word, {}, {} });
    }

    const KeywordInfo* find (const juce::String& word) const
    {
        if (const auto found = offered.find ({ juce::jmin (10, word.length()), word }); found != offered.end())
            return &found->second;
        const auto caption = captions.find (word);
        return caption != captions.end() ? &caption->second : nullptr;
    }

    std::map<std::pair<int, juce::String>, KeywordInfo> offered;         // by length, all from ten letters on as one
    std::map<juce::String, KeywordInfo> captions;
};

const Table& table()
{
    static const Table made;
    return made;
}

}

const KeywordInfo* lookUpKeyword (const juce::String& word)
{
    const auto upper = word.toUpperCase();
    if (const auto* found = table().find (upper))
        return found;

    static const juce::StringArray numbered { "ALIGN", "LINETHICK", "PRECISION", "PXDN", "PXUP", "SHIFT" };
    if (const auto stem = upper.trimCharactersAtEnd ("0123456789"); numbered.contains (stem))
        return table().find (stem);
    if (upper.startsWith ("COLOR") && upper.length() == 11 && upper.substring (5).containsOnly ("0123456789ABCDEF"))
        return table().find ("COLOR");
    return nullptr;
}

juce::StringArray completeKeyword (const juce::String& start)
{
    juce::StringArray rows;
    for (const auto& [key, info] : table().offered)
        if (key.second.startsWithIgnoreCase (start))
            rows.add (key.second + " " + info.caption);
    return rows;
}
