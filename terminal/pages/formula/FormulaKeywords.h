#pragma once

// The words of the formula language as the editor offers, colours and explains them: the built-in functions, the words of
// statements and of drawing. Made once; message thread.

#include <vector>

#include <juce_core/juce_core.h>

struct KeywordInfo
{
    juce::String name, caption, help;                            // the main name, also where the word is an alias
};

// The word's record in any letter case, with the number of a drawing word glued on (LINETHICK2); null: no keyword.
const KeywordInfo* lookUpKeyword (const juce::String& word);

// "MA 简单移动平均": what begins with the typed letters, the shorter words first.
juce::StringArray completeKeyword (const juce::String& start);
