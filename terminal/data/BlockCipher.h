#pragma once

// What the services and the broker take enciphered: each block by itself, padded, as base64 text. Any thread.

#include <openssl/types.h>

#include <string>

std::string encipherBlocks (const EVP_CIPHER*, const std::string& plain, const std::string& key);       // empty: it failed
