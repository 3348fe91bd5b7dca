#include "sys/Nesting.h"

#include <algorithm>

namespace sys {

static constexpr int deepest = 200;                 // a page file has about 20 levels

bool isJsonTooDeep (std::string_view text)
{
    int depth = 0;
    char quote = 0;                                 // of the text that `c` stands in

    for (std::size_t i = 0; i < text.size(); ++i)
    {
        const char c = text[i];
        if (quote != 0)
        {
            if (c == '\\')
                ++i;
            else if (c == quote)
                quote = 0;
        }
        else if (c == '"' || c == '\'')             // some parsers take both
            quote = c;
        else if (c == '{' || c == '[')
        {
            if (++depth > deepest)
                return true;
        }
        else if (c == '}' || c == ']')
            --depth;
    }

    return false;
}

// Each level has a "<" of its own, and a file of ours has few of them. Entities, which could hold themselves, need "<!".
bool isXmlTooDeep (std::string_view text)
{
    return std::count (text.begin(), text.end(), '<') > deepest || text.find ("<!") != text.npos;
}

}
