#pragma once

// What the account service takes as a phone number and as a password.

#include <algorithm>
#include <string>

inline bool isAsciiDigit (char c)   { return c >= '0' && c <= '9'; }
inline bool isAsciiLetter (char c)  { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); }

inline bool isValidPhoneNumber (const std::string& text)                // eleven digits, from 13 to 19
{
    return text.size() == 11 && std::all_of (text.begin(), text.end(), isAsciiDigit) && text[0] == '1' && text[1] >= '3';
}

inline bool isValidPassword (const std::string& text)                   // 6 to 20 letters and digits, some of each
{
    const auto digits = std::count_if (text.begin(), text.end(), isAsciiDigit);
    const auto letters = std::count_if (text.begin(), text.end(), isAsciiLetter);
    return text.size() >= 6 && text.size() <= 20 && digits > 0 && letters > 0 && size_t (digits + letters) == text.size();
}
