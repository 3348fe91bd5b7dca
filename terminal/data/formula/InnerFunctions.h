#pragma once

// The table of the language's built-in functions, one row each: what the compiler checks, the runner calls and the
// editor shows. Rows without code only describe words of the language for the editor.

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

class FormulaCall;

struct InnerFuncEntry
{
    static constexpr std::int32_t helpOnly = 65535;

    std::int32_t id;                                 // also its instruction
    const char* name;                                // upper case
    const char* alias;                               // second name or null
    const char* caption;                             // Chinese short name, accepted as a name too
    int category;                                    // 1 to 22, see getCategoryName

    // One letter an argument: N number, S series, A number or series, T text, X any of them, U number or text,
    // V name of a variable. Null: used without brackets.
    const char* arguments;
    // s series, n number, t text, a number if all arguments are numbers, else series, i as IF chooses, - none.
    char result;
    void (*code) (FormulaCall&);
    const char* help;                                // usage, lines separated by CR LF

    int getArgumentCount() const                     { return arguments != nullptr ? int (std::string_view (arguments).size()) : 0; }
    bool isDrawing() const                           { return isDrawing (id); }
    static bool isDrawing (std::int32_t id)          { return (id >= 331 && id <= 340) || (id >= 53120 && id <= 53138); }
    static bool isLineStyle (std::int32_t id)        { return id >= 674 && id <= 683; }
};

// The table by id: every row and the end record, help-only rows last.
class CInnerFuncInfo
{
public:
    static std::span<const InnerFuncEntry> getTable();       // in the editor's order; the end record stands behind it
    static const InnerFuncEntry* recordAt (int i);           // sorted by id; null past the end record
    static const InnerFuncEntry* findById (std::int32_t id); // functions only
    static const InnerFuncEntry* findByName (const std::string& upperCaseName);     // name, caption or alias
    static const char* getCategoryName (int category);
};
