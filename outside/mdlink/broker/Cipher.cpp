#include "mdlink/broker/Cipher.h"

#include <openssl/evp.h>
#include <openssl/rand.h>

#include <memory>

#include "sys/Text.h"

namespace mdlink::services::broker {
namespace {

const unsigned char* bytes (const std::string& s) { return reinterpret_cast<const unsigned char*> (s.data()); }

}

std::string decipher (const std::string& cipherText, const std::string& keyText)
{
    const auto cipher = sys::fromBase64 (cipherText), key = sys::fromBase64 (keyText);
    if (key.size() != 16 || cipher.empty() || cipher.size() % 16 != 0) return {};

    const std::unique_ptr<EVP_CIPHER_CTX, decltype (&EVP_CIPHER_CTX_free)> context (EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    std::string plain (cipher.size() + 16, '\0');
    auto* out = reinterpret_cast<unsigned char*> (plain.data());
    int size = 0, rest = 0;
    if (EVP_DecryptInit_ex (context.get(), EVP_sm4_ecb(), nullptr, bytes (key), nullptr) != 1
        || EVP_DecryptUpdate (context.get(), out, &size, bytes (cipher), int (cipher.size())) != 1
        || EVP_DecryptFinal_ex (context.get(), out + size, &rest) != 1)
        return {};
    plain.resize (std::size_t (size + rest));
    return plain;
}

std::string newSalt()
{
    unsigned char random[16];
    RAND_bytes (random, sizeof random);
    return sys::toHex ({ reinterpret_cast<const char*> (random), sizeof random });
}

std::string hashPassword (const std::string& password, const std::string& salt)
{
    unsigned char hash[32];
    PKCS5_PBKDF2_HMAC (password.data(), int (password.size()), bytes (salt), int (salt.size()), 10000, EVP_sha256(), sizeof hash, hash);
    return sys::toHex ({ reinterpret_cast<const char*> (hash), sizeof hash });
}

}
