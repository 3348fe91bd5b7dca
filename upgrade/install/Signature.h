#pragma once

#include <string>
#include <string_view>

// The public key of the maker whose packages are taken, as "upgrade/config" names it: Base64 of its 32 bytes. Empty: none.
std::string keyIn (const std::string& config);

// Is `signature` (Ed25519, 64 bytes) the one that the holder of this key made for this package?
bool isSigned (std::string_view package, std::string_view signature, const std::string& publicKey);
