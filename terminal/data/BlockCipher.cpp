/*
 * Enciphers a text through OpenSSL's init, update and final steps and returns it as base64. If one
 * step fails, the result is empty.
 */
#include "data/BlockCipher.h"

#include <openssl/evp.h>

#include <memory>

#include "sys/Text.h"

std::string encipherBlocks (const EVP_CIPHER* kind, const std::string& plain, const std::string& key)
{
    const std::unique_ptr<EVP_CIPHER_CTX, decltype (&EVP_CIPHER_CTX_free)> cipher (EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    const auto bytes = [] (const std::string& s) { return reinterpret_cast<const unsigned char*> (s.data()); };
    // Room for the padding: with blocks of 16 bytes, 32 plain bytes become 48.
    std::string hidden (plain.size() + 16, '\0');
    auto* out = reinterpret_cast<unsigned char*> (hidden.data());
    int size = 0, rest = 0;
    // Only the key's address is passed, so it must be as long as the kind asks.
    if (EVP_EncryptInit_ex (cipher.get(), kind, nullptr, bytes (key), nullptr) != 1
        || EVP_EncryptUpdate (cipher.get(), out, &size, bytes (plain), int (plain.size())) != 1
        || EVP_EncryptFinal_ex (cipher.get(), out + size, &rest) != 1)
        return {};
    hidden.resize (std::size_t (size + rest));
    return sys::toBase64 (hidden);
}
