#pragma once

// Character sets, letters of any language, grouped numbers, bytes as texts.

#include <locale>
#include <string>
#include <string_view>

namespace sys {

std::string toGbk (std::string_view utf8);          // what GBK lacks is dropped
std::string fromGbk (std::string_view gbk);         // bad bytes are dropped
std::string toUtf8 (std::string_view text);         // from Chinese in either; a character that is cut off is dropped
bool isLetterOrDigit (char32_t);                    // Chinese characters are letters
const std::locale& groupedNumbers();                // "C" with "," every three digits

std::string toHex (std::string_view bytes);         // lower case
std::string fromHex (std::string_view digits);      // ends at the first pair that is none
std::string toBase64 (std::string_view bytes);
std::string fromBase64 (std::string_view text);     // ends at the first strange character

}
