#pragma once

// No password of the trade account is kept or sent as it was typed.

#include <string>

// SM4 under the shipped key "tradePasswordKey", as base64 text; the same password always gives the same text.
// Empty when the password is empty, or when that key is not of 16 bytes: then nothing may be signed in.
std::string encryptTradePassword (const std::string& plain);

std::string sm4EncryptHex (const std::string& plain, const std::string& keyDigits);     // 32 hex digits; base64 text out
std::string bytesToHex (const std::string& bytes);                                      // lower case
std::string hexToBytes (const std::string& digits);
std::string base64Encode (const std::string& bytes);
std::string base64Decode (const std::string& text);                                     // ends at the first strange character
