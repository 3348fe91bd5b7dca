/*
 * Builds a short search key from a name by walking through its GBK bytes. ASCII letters and digits
 * are taken over in upper case, common Chinese characters go through a table sorted by code, and
 * other characters add nothing. A few readings that the table would get wrong are settled before
 * or during the walk.
 */
#include "data/formula/NameInitials.h"

#include <algorithm>
#include <cstdint>
#include <iterator>

#include "sys/Text.h"

namespace {

constexpr size_t longest = 7;

// GBK orders its common characters by pronunciation: a letter holds up to the next row's code.
struct InitialRow { std::uint16_t below; char letter; };
constexpr InitialRow initialRows[] = {
    { 0xB0A1, 0 },   { 0xB0C5, 'A' }, { 0xB2C1, 'B' }, { 0xB4EE, 'C' }, { 0xB6EA, 'D' }, { 0xB7A2, 'E' }, { 0xB8C1, 'F' },
    { 0xB9FE, 'G' }, { 0xBBF7, 'H' }, { 0xBFA6, 'J' }, { 0xC0AC, 'K' }, { 0xC2E8, 'L' }, { 0xC4C3, 'M' }, { 0xC5B6, 'N' },
    { 0xC5BE, 'O' }, { 0xC6DA, 'P' }, { 0xC8BB, 'Q' }, { 0xC8F6, 'R' }, { 0xCBFA, 'S' }, { 0xCDDA, 'T' }, { 0xCEF4, 'W' },
    { 0xD1B9, 'X' }, { 0xD4D1, 'Y' }, { 0xD8A1, 'Z' }
};

char letterOf (unsigned code)
{
    // The first row above the code decides, so the rows must stay in rising order. 0xB0C4 is still
    // A, while 0xB0C5 is already B.
    const auto row = std::find_if (std::begin (initialRows), std::end (initialRows), [code] (const InitialRow& r) { return code < r.below; });
    return row != std::end (initialRows) ? row->letter : char (0);
}

}

std::string pinyinInitials (const std::string& name)
{
    std::string text = sys::toGbk (name), made;

    // Two places whose first character is read in another way here.
    const struct { const char* place; const char* letters; } places[] = { { "\xD6\xD8\xC7\xEC", "CQ" }, { "\xCE\xF7\xB2\xD8", "XZ" } };
    for (const auto& one : places)
        if (text.starts_with (one.place))
        {
            // These letters count towards the seven, and the walk goes on behind the place's four
            // bytes.
            made = one.letters;
            text.erase (0, 4);
            break;
        }

    // Gives 0 past the end, so a lead byte at the very end finds a second byte to test.
    const auto byteAt = [&text] (size_t i) { return i < text.size() ? unsigned (std::uint8_t (text[i])) : 0u; };
    for (size_t i = 0; i < text.size() && made.size() < longest;)
    {
        const unsigned first = byteAt (i), second = byteAt (i + 1);
        if (first < 0x80)
        {
            if ((first >= '0' && first <= '9') || (first >= 'A' && first <= 'Z'))
                made += char (first);
            else if (first >= 'a' && first <= 'z')
                made += char (first - 'a' + 'A');
            ++i;
            continue;
        }

        i += 2;
        if (first >= 0xB0 && first <= 0xD7)
        {
            // A code below the first row has no letter and ends the walk; the letters found so far
            // are kept.
            const char letter = letterOf (first << 8 | second);
            if (letter == 0)
                break;
            made += letter;
            if (letter == 'Y' && text.compare (i - 2, 4, "\xD2\xF8\xD0\xD0") == 0)      // 银行: the second character is read "H" here
            {
                made += 'H';
                i += 2;
            }
        }
        else if (first == 0xA3 && ((second >= 0xB0 && second <= 0xB9) || (second >= 0xC1 && second <= 0xDA)))
            made += char (second - 0x80);            // full-width digits and letters
        else if (first == 0xA2 && second >= 0xC5 && second <= 0xCD)
            made += char ('1' + (second - 0xC5));    // numbers in brackets
    }
    // The bank pair adds two letters in one step, so six letters can become eight before this cut.
    return made.substr (0, longest);
}
