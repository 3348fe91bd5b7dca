#pragma once

// Reserved words that are no built-in functions, and the words that say how an output is drawn.

#include <cstdint>
#include <string>

struct CVariableTable;

namespace formula_keywords {

enum Code : std::int32_t
{
    noWord = 0, skipped = 65535,
    andWord = 45, orWord = 46,
    noAxis = 684, tradeFilter = 687, explorer = 690, system = 691,
    firstPeriod = 706, lastPeriod = 719,             // words of references only
    firstField = 720, capitalField = 726,
    exitWord = 770, ifWord = 784, begin = 786, end = 787, then = 788, elseWord = 789, forWord = 790, to = 791, downTo = 792,
    doWord = 793, whileWord = 794, repeat = 795, until = 796, breakWord = 797, continueWord = 798,
    input = 817, refLine = 818, variable = 819, data2 = 864, data10 = 872,
    colour = 656, lineThick = 657, precision = 663, align = 664, shift = 665, pixelsUp = 666, pixelsDown = 667
};

struct Word { std::int32_t code = noWord; double value = 0; };

Word find (const std::string& upperCaseName);                // a keyword, else a drawing word with its number
std::int32_t colourValue (const std::string& name);          // what stands behind COLOR: 0xRRGGBB, black is 1
int periodOf (const std::string& upperCaseName);             // MIN1 0 ... YEAR 10; -1: no period
int fieldOf (const std::string& upperCaseName);              // OPEN 0 ... AMOUNT 5, CAPITAL 6; -1: none
bool isAttribute (std::int32_t code);
void applyAttribute (const Word&, CVariableTable&);

}

// What the compiler knows of a parameter, a variable or an output.
struct CVariableTable
{
    enum Kind { unassigned = 0, assigned = 1, parameter = 2 };

    std::string name;                                // upper case; empty: an output without a name
    int kind = unassigned;
    int type = 2;                                    // FormulaValue::Kind
    bool output = false, array = false;

    int style = 1;                                   // 1 line, 2 STICK ... 11 LINEDASHDOT; below 0: -ALIGN
    int width = 0;                                   // 2 x LINETHICK, PXUP or -PXDN: the last one counts
    int shift = 0, precision = 0;
    bool axis = true;
    std::int32_t colour = -1;
};
