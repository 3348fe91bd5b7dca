#pragma once

// Character sets, letters of any language, grouped numbers.

#include <locale>
#include <string>
#include <string_view>

namespace sys {

std::string toGbk (std::string_view utf8);          // what GBK lacks is dropped
std::string fromGbk (std::string_view gbk);         // bad bytes are dropped
bool isLetterOrDigit (char32_t);                    // Chinese characters are letters
const std::locale& groupedNumbers();                // "C" with "," every three digits

}
