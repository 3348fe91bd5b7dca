#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <regex>
#include <set>

#include "BuildFolders.h"
#include "data/formula/FormulaProgram.h"
#include "data/formula/InnerFunctions.h"
#include "data/formula/Instructions.h"
#include "data/formula/Operators.h"

TEST (FunctionTable, isComplete)
{
    std::set<int> ids;
    std::set<std::string> captions;
    for (const auto& row : CInnerFuncInfo::getTable())
    {
        EXPECT_GT (std::string (row.caption).size(), 5u) << row.name;
        EXPECT_GT (std::string (row.help).size(), 10u) << row.name;
        EXPECT_STRNE (CInnerFuncInfo::getCategoryName (row.category), "") << row.name;
        if (row.id == InnerFuncEntry::helpOnly)
            continue;
        EXPECT_TRUE (ids.insert (row.id).second) << row.name;
        EXPECT_TRUE (captions.insert (row.caption).second) << row.name;
        EXPECT_FALSE (formula_operators::isOperator (row.id) || formula_instructions::isMark (row.id)) << row.name;
        EXPECT_TRUE (row.code != nullptr || InnerFuncEntry::isLineStyle (row.id)) << row.name;
        EXPECT_EQ (CInnerFuncInfo::findByName (row.name), &row);
        EXPECT_EQ (CInnerFuncInfo::findByName (row.caption), &row);
        EXPECT_EQ (CInnerFuncInfo::findById (row.id), &row);
    }
    EXPECT_EQ (CInnerFuncInfo::findByName ("IIF"), CInnerFuncInfo::findByName ("IF"));
    EXPECT_EQ (CInnerFuncInfo::recordAt (0)->id, 2);
    const int rows = int (CInnerFuncInfo::getTable().size());
    EXPECT_EQ (CInnerFuncInfo::recordAt (rows)->id, InnerFuncEntry::helpOnly);
    EXPECT_EQ (CInnerFuncInfo::recordAt (rows + 1), nullptr);
}

// The dialog that inserts functions shows the categories as they come; the nameless one is left out.
TEST (FunctionTable, standsInTheOrderOfItsCategories)
{
    std::vector<int> order;
    for (const auto& row : CInnerFuncInfo::getTable())
        if (row.category != 4 && (order.empty() || order.back() != row.category))
            order.push_back (row.category);
    EXPECT_EQ (order, (std::vector<int> { 1, 5, 6, 7, 8, 9, 10, 11, 15, 12, 2, 3, 14, 19, 13, 17, 18, 20, 21, 22 }));
    EXPECT_EQ (CInnerFuncInfo::findByName ("SUPERIN")->category, 4);
}

// The cases hold the values that follow from each definition.
TEST (FunctionTable, hasACaseForEveryFunction)
{
    std::set<std::string> used;
    for (const auto& file : std::filesystem::directory_iterator (TESTS_FOLDER "/data/formula/cases"))
    {
        std::ifstream in (file.path());
        const std::string text { std::istreambuf_iterator<char> (in), {} };
        const std::regex word ("[A-Z][A-Z0-9]*");
        for (std::sregex_iterator at (text.begin(), text.end(), word), end; at != end; ++at)
            used.insert (at->str());
    }
    for (const auto& row : CInnerFuncInfo::getTable())
    {
        const bool callable = row.id != InnerFuncEntry::helpOnly && ! InnerFuncEntry::isLineStyle (row.id);
        const bool found = used.contains (row.name) || (row.alias != nullptr && used.contains (row.alias));
        EXPECT_TRUE (! callable || found) << row.name;
    }
}
