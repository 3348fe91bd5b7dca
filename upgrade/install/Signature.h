#pragma once

#include <string>
#include <string_view>

// Is `signature` (Ed25519, 64 bytes) the one that the holder of this key made for this package? The key: Base64 of its 32 bytes.
bool isSigned (std::string_view package, std::string_view signature, const std::string& publicKey);
