/*
 * Converts texts between UTF-8 and GBK with iconv, and bytes to hex or base64 and back. toUtf8 has
 * to find out which character set it was given: it tries UTF-8 and turns to GBK if something had
 * to be skipped or no character is long enough for Chinese. The decoders stop at the first
 * character that does not fit and return what they have so far.
 */
#include "sys/Text.h"

#include <iconv.h>
#include <wctype.h>

#include <algorithm>
#include <cerrno>
#include <charconv>

namespace sys {

// Goes on after a character that the target lacks, or that is none.
static std::string convert (std::string_view text, const char* to, const char* from, bool* wentOn = nullptr)
{
    const iconv_t converter = iconv_open (to, from);
    if (converter == reinterpret_cast<iconv_t> (-1))
        return {};
    std::string result;
    char* in = const_cast<char*> (text.data());
    std::size_t left = text.size();
    char block[4096];
    while (left > 0)
    {
        char* out = block;
        std::size_t room = sizeof block;
        const bool stopped = iconv (converter, &in, &left, &out, &room) == static_cast<std::size_t> (-1);
        result.append (block, static_cast<std::size_t> (out - block));
        // E2BIG only means that the block is full: iconv has moved `in` and `left` on, and the
        // next turn continues there.
        if (! stopped || errno == E2BIG)
            continue;
        // EINVAL is a character cut off at the end. It is dropped without setting `wentOn`, so
        // toUtf8 still takes the text for UTF-8.
        if (errno != EILSEQ)
            break;
        if (wentOn != nullptr)
            *wentOn = true;
        // A three-byte character that GBK lacks is skipped in one step; otherwise its second and
        // third byte would count as new errors. From GBK it is one byte at a time.
        do { ++in; --left; }                            // to the start of the next UTF-8 character
        while (from[0] == 'U' && left > 0 && (*in & 0xc0) == 0x80);
    }
    iconv_close (converter);
    return result;
}

std::string toGbk (std::string_view utf8)   { return convert (utf8, "GBK", "UTF-8"); }
std::string fromGbk (std::string_view gbk)  { return convert (gbk, "UTF-8", "GBK"); }

// Chinese takes three bytes a character in UTF-8. What has only shorter ones is GBK that passes for it: 未知 for "δ֪".
std::string toUtf8 (std::string_view text)
{
    const auto isAtLeast = [&] (unsigned char least) { return std::ranges::any_of (text, [=] (unsigned char c) { return c >= least; }); };
    if (! isAtLeast (0x80))
        return std::string (text);
    // Characters of three bytes or more start at 0xe0: 未 is e6 9c aa, while é, c3 a9, has no such
    // byte and is read as GBK.
    bool isBroken = ! isAtLeast (0xe0);
    const auto utf8 = convert (text, "UTF-8", "UTF-8", &isBroken);
    return isBroken ? fromGbk (text) : utf8;
}

bool isLetterOrDigit (char32_t character)
{
    // A locale of its own, so the answer does not depend on what the program has set.
    static const locale_t letters = newlocale (LC_CTYPE_MASK, "C.UTF-8", nullptr);
    return letters != nullptr && iswalnum_l (static_cast<wint_t> (character), letters) != 0;
}

const std::locale& groupedNumbers()
{
    struct Groups : std::numpunct<char>
    {
        char do_thousands_sep() const override      { return ','; }
        // The byte 3, not the digit. The last group repeats: 1234567 becomes 1,234,567.
        std::string do_grouping() const override    { return "\3"; }
    };
    // The locale owns the facet and deletes it.
    static const std::locale locale (std::locale::classic(), new Groups);
    return locale;
}

std::string toHex (std::string_view bytes)
{
    std::string digits;
    for (const unsigned char byte : bytes)
        for (const int half : { byte >> 4, byte & 15 })
            digits += "0123456789abcdef"[half];
    return digits;
}

std::string fromHex (std::string_view digits)
{
    std::string bytes;
    for (; digits.size() >= 2; digits.remove_prefix (2))
    {
        unsigned value = 0;
        // Both characters have to be digits: "4g" stops after one and ends the result. A single
        // digit left at the end is ignored.
        if (std::from_chars (digits.data(), digits.data() + 2, value, 16).ptr != digits.data() + 2)
            break;
        bytes += static_cast<char> (value);
    }
    return bytes;
}

static constexpr std::string_view base64Letters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

std::string toBase64 (std::string_view bytes)
{
    std::string text;
    for (std::size_t i = 0; i < bytes.size(); i += 3)
    {
        unsigned group = 0;
        for (std::size_t k = 0; k < 3; ++k)
            group = group << 8 | (i + k < bytes.size() ? static_cast<unsigned char> (bytes[i + k]) : 0u);
        // n bytes fill n + 1 letters, the rest is "=": "M" is 0x4d, the group 0x4d0000, and the
        // text "TQ==".
        for (std::size_t k = 0; k < 4; ++k)
            text += i + k <= bytes.size() ? base64Letters[group >> (18 - 6 * k) & 63] : '=';
    }
    return text;
}

std::string fromBase64 (std::string_view text)
{
    std::string bytes;
    unsigned bits = 0;
    int count = 0;
    for (const char c : text)
    {
        const auto value = base64Letters.find (c);
        if (value == base64Letters.npos)
            break;
        bits = bits << 6 | static_cast<unsigned> (value);
        // `count` is the number of bits not yet given out. "TQ" has 12: one byte, 0x4d, leaves and
        // 4 bits remain unused.
        if ((count += 6) >= 8)
            bytes += static_cast<char> (bits >> (count -= 8));
    }
    return bytes;
}

}
