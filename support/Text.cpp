#include "sys/Text.h"

#include <iconv.h>
#include <wctype.h>

#include <cerrno>

namespace sys {

// Goes on after a character that the target lacks, or that is none.
static std::string convert (std::string_view text, const char* to, const char* from)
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
        if (! stopped || errno == E2BIG)
            continue;
        if (errno != EILSEQ)
            break;
        do { ++in; --left; }                            // to the start of the next UTF-8 character
        while (from[0] == 'U' && left > 0 && (*in & 0xc0) == 0x80);
    }
    iconv_close (converter);
    return result;
}

std::string toGbk (std::string_view utf8)   { return convert (utf8, "GBK", "UTF-8"); }
std::string fromGbk (std::string_view gbk)  { return convert (gbk, "UTF-8", "GBK"); }

bool isLetterOrDigit (char32_t character)
{
    static const locale_t letters = newlocale (LC_CTYPE_MASK, "C.UTF-8", nullptr);
    return letters != nullptr && iswalnum_l (static_cast<wint_t> (character), letters) != 0;
}

const std::locale& groupedNumbers()
{
    struct Groups : std::numpunct<char>
    {
        char do_thousands_sep() const override      { return ','; }
        std::string do_grouping() const override    { return "\3"; }
    };
    static const std::locale locale (std::locale::classic(), new Groups);
    return locale;
}

}
