#pragma once

// The words of a formula's text with their places.

#include <string>
#include <string_view>
#include <vector>

struct FormulaToken
{
    enum Kind
    {
        end, number, percent, name, text,
        quoted,                                      // "NAME.LINE": what stands between the double quotes
        symbol,
        comment,                                     // only where everything is asked for
        wrong                                        // a fault that only counts when the compiler gets there
    };

    Kind kind = end;
    int code = 0;                                    // of a symbol or an error
    double value = 0;
    std::string word;                               // names in upper case; numbers as written
    int line = 0, column = 0;                        // from 0; tabs stop at every fourth column
    int endLine = 0, endColumn = 0;                  // just behind it
    size_t start = 0, finish = 0;                    // the same in bytes
};

// Symbols; those that calculate have the numbers of their instructions.
namespace formula_symbols {
enum : int { illegal = 640, open = 641, close = 642, comma = 643, semicolon = 644, assign = 645, colon = 646, dot = 648,
             openIndex = 653, closeIndex = 654 };
}

std::vector<FormulaToken> readFormulaTokens (std::string_view text);         // for the compiler: ends with the first fault
std::vector<FormulaToken> readAllFormulaTokens (std::string_view text);      // for an editor: comments too, and on behind faults
bool isFormulaName (std::string_view);               // nothing in it that a name cannot hold
std::string upperCaseLetters (std::string_view);     // ASCII only
int gbkLength (std::string_view utf8);               // bytes in GBK: a character outside ASCII counts two
