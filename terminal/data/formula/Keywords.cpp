/*
 * Turns upper-case words of a formula into codes, and drawing words into a code with a number.
 * find tries whole keywords first and prefixes such as SHIFT after them, leaving what follows
 * COLOR to colourValue. The Word it returns can go to applyAttribute, which writes it into a
 * variable's table entry. periodOf and fieldOf count from 0 in lists of their own, apart from the
 * codes in the keyword table.
 */
#include "data/formula/Keywords.h"

#include <algorithm>
#include <cstdlib>
#include <iterator>
#include <string_view>
#include <unordered_map>

#include "data/formula/InnerFunctions.h"

namespace formula_keywords {
namespace {

struct Row { std::string_view name; std::int32_t code; };
constexpr Row keywords[] = {
    { "INPUT", input },       { "REFLINE", refLine },    { "VARIABLE", variable }, { "IF", ifWord },       { "BEGIN", begin },
    { "END", end },           { "THEN", then },          { "ELSE", elseWord },     { "FOR", forWord },     { "TO", to },
    { "DOWNTO", downTo },     { "DO", doWord },          { "WHILE", whileWord },   { "REPEAT", repeat },   { "UNTIL", until },
    { "BREAK", breakWord },   { "CONTINUE", continueWord }, { "EXIT", exitWord },  { "DATA2", 864 },       { "DATA3", 865 },
    { "DATA4", 866 },         { "DATA5", 867 },          { "DATA6", 868 },         { "DATA7", 869 },       { "DATA8", 870 },
    { "DATA9", 871 },         { "DATA10", 872 },         { "ENTERLONG", skipped }, { "EXITLONG", skipped }, { "ENTERSHORT", skipped },
    { "EXITSHORT", skipped }, { "OR", orWord },          { "AND", andWord },       { "EXPLORER", explorer }, { "SYSTEM", system },
    { "STICK", 674 },         { "COLORSTICK", 675 },     { "VOLSTICK", 676 },      { "LINESTICK", 677 },   { "CROSSDOT", 678 },
    { "CIRCLEDOT", 679 },     { "POINTDOT", 680 },       { "LINEDASH", 681 },      { "LINEDOT", 682 },     { "LINEDASHDOT", 683 },
    { "NOAXIS", noAxis },     { "TFILTER", tradeFilter }, { "MIN1", 706 },         { "MIN5", 707 },        { "MIN15", 708 },
    { "MIN30", 709 },         { "MIN60", 710 },          { "DAY", 712 },           { "WEEK", 713 },        { "MONTH", 714 },
    { "YEAR", 716 },          { "MULTIDAY", 717 },       { "MULTIMIN", 718 },      { "MULTISEC", 719 },    { "OPEN", 720 },
    { "HIGH", 721 },          { "LOW", 722 },            { "CLOSE", 723 },         { "VOL", 724 },         { "AMOUNT", 725 },
    { "OPENINT", 725 },       { "CAPITAL", 726 }
};

// offset is added to the number behind the prefix, and the sum is held between lowest and highest:
// LINETHICK3 gives 2, LINETHICK20 gives 8 and a bare LINETHICK -1. COLOR's zeros are not read, as
// find returns before it gets to them.
struct Prefix { std::string_view name; std::int32_t code; int lowest, highest, offset; };
constexpr Prefix attributes[] = {
    { "COLOR", colour, 0, 0, 0 },           { "LINETHICK", lineThick, -1, 8, -1 }, { "PRECISION", precision, 0, 7, 0 },
    { "SHIFT", shift, 0, 255, 0 },          { "ALIGN", align, 0, 127, 0 },         { "PXUP", pixelsUp, 0, 127, 0 },
    { "PXDN", pixelsDown, 0, 127, 0 }
};

struct Colour { std::string_view name; std::int32_t value; };
constexpr Colour colours[] = {
    { "RED", 0xFF0000 },  { "GREEN", 0x00FF00 },  { "BLUE", 0x0000FF }, { "BLACK", 1 },          { "WHITE", 0xFFFFFF },
    { "GRAY", 0x808080 }, { "YELLOW", 0xFFFF00 }, { "CYAN", 0x00FFFF }, { "MAGENTA", 0xFF00FF }, { "BROWN", 0x800000 }
};

}

Word find (const std::string& name)
{
    static const auto known = []
    {
        std::unordered_map<std::string_view, std::int32_t> made;
        // The skipped rows stay out of the map, so ENTERLONG ends as noWord. The keys are views of
        // string literals, which outlive the map.
        for (const auto& row : keywords)
            if (row.code != skipped)
                made.emplace (row.name, row.code);
        return made;
    }();

    // Whole words must come before prefixes: COLORSTICK is 675 here, but would otherwise be read
    // as COLOR followed by STICK.
    const auto keyword = known.find (name);
    if (keyword != known.end())
        return { keyword->second, 0 };

    for (const auto& one : attributes)
        if (name.starts_with (one.name))
        {
            const auto rest = name.substr (one.name.size());
            if (one.code == colour)
                return { colour, double (colourValue (rest)) };
            // strtol gives 0 where no digits follow, so SHIFT alone means SHIFT0.
            const long number = std::strtol (rest.c_str(), nullptr, 10);
            return { one.code, double (std::clamp<long> (number + one.offset, one.lowest, one.highest)) };
        }
    return {};
}

std::int32_t colourValue (const std::string& name)
{
    for (const auto& one : colours)
        if (name == one.name)
            return one.value;

    // Six hexadecimal digits; what is none of a colour is black.
    std::int32_t value = 0;
    // A value above 0xFFFFF already fills six digits, so a seventh is refused before it can push
    // the number past 0xRRGGBB. Leading zeros do not count towards the six, and lower-case letters
    // give black.
    for (const char c : name)
    {
        const int digit = c >= '0' && c <= '9' ? c - '0' : c >= 'A' && c <= 'F' ? c - 'A' + 10 : -1;
        if (digit < 0 || value > 0xFFFFF)
            return 1;
        value = value * 16 + digit;
    }
    return std::max (value, 1);
}

int periodOf (const std::string& name)
{
    // A place in this list is not the code less firstPeriod: DAY is 5 here, while its code 712
    // lies 6 above 706. The two places before YEAR keep it at 10.
    static constexpr std::string_view names[] = { "MIN1", "MIN5", "MIN15", "MIN30", "MIN60", "DAY", "WEEK", "MONTH", "", "", "YEAR" };
    const auto found = std::find (std::begin (names), std::end (names), name);
    return found != std::end (names) && ! name.empty() ? int (found - std::begin (names)) : -1;
}

int fieldOf (const std::string& name)
{
    // OPENINT is not in this list and gives -1, although find gives it the code of AMOUNT.
    static constexpr std::string_view names[] = { "OPEN", "HIGH", "LOW", "CLOSE", "VOL", "AMOUNT", "CAPITAL" };
    const auto found = std::find (std::begin (names), std::end (names), name);
    return found != std::end (names) ? int (found - std::begin (names)) : -1;
}

bool isAttribute (std::int32_t code)
{
    return code == colour || code == lineThick || (code >= precision && code <= pixelsDown) || (code >= 668 && code <= 687);
}

// Several words share a field, so the one applied last wins: style takes line styles and ALIGN,
// width takes LINETHICK, PXUP and PXDN. PRECISION0 is stored as 1, which tells it from the 0 of an
// entry without that word. A code that fits no branch changes nothing.
void applyAttribute (const Word& word, CVariableTable& entry)
{
    const int value = int (word.value);
    // STICK, 674, becomes style 2 and LINEDASHDOT, 683, becomes 11.
    if (InnerFuncEntry::isLineStyle (word.code))
        entry.style = word.code - 672;
    else if (word.code == colour)
        entry.colour = value;
    else if (word.code == lineThick)
        entry.width = 2 * value;
    else if (word.code == precision)
        entry.precision = value + 1;
    else if (word.code == align)
        entry.style = -value;
    else if (word.code == shift)
        entry.shift = value;
    else if (word.code == pixelsUp)
        entry.width = value;
    else if (word.code == pixelsDown)
        entry.width = -value;
    else if (word.code == noAxis)
        entry.axis = false;
}

}
