#pragma once

// The user's combinations of formulas, which a chart applies in one step: "UserCustom/<user>/KFormulaCombin.dat". Follows the
// signed-in user, for the file is read anew on each question. Message thread.

#include <vector>

#include <juce_core/juce_core.h>

#include "sys/Files.h"
#include "sys/Writer.h"

struct FormulaCombination
{
    juce::String name;
    juce::StringArray mainFormulas, subFormulas;                // over the price; below it, from the top
    bool selected = false;
    juce::String shortcut;                                      // "1" to "9", with Alt; empty: none
    juce::var other;                                            // what else the file says of it, kept as it is
};

class CustomFormulaMgr
{
public:
    static CustomFormulaMgr* getInstance();

    std::vector<FormulaCombination> getCombinations() const;
    bool saveCombinations (const std::vector<FormulaCombination>&, sys::Written = {});     // false: the old file stands

    // Formulas belong to all who use this computer: their charts and combinations name one as it was called.
    void formulaRenamed (const std::string& from, const std::string& to);

    static sys::fs::path getUserFolder();
};
