#pragma once

// Random texts, digests and the cipher of texts that the program stores.

#include <string>

namespace mdlink::services {

std::string randomHex (int bytes);
std::string sha256 (const std::string& text);                              // hexadecimal
std::string encryptSm4 (const std::string& plain, const std::string& key);     // key: 16 bytes; answer: base64
std::string decryptSm4 (const std::string& cipher, const std::string& key);    // broken text: ""

}
