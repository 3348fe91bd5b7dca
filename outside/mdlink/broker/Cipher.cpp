#include "mdlink/broker/Cipher.h"

#include <openssl/evp.h>
#include <openssl/rand.h>

#include <memory>

namespace mdlink::services::broker {
namespace {

const unsigned char* bytes (const std::string& s) { return reinterpret_cast<const unsigned char*> (s.data()); }

std::string fromBase64 (std::string text)
{
    while (! text.empty() && text.back() == '=') text.pop_back();
    std::string result;
    unsigned bits = 0;
    int count = 0;
    for (const char c : text)
    {
        static constexpr std::string_view letters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
        const auto value = letters.find (c);
        if (value == std::string_view::npos) return {};
        bits = bits << 6 | unsigned (value);
        if ((count += 6) >= 8) result += char (bits >> (count -= 8));
    }
    return result;
}

std::string hex (const unsigned char* data, std::size_t size)
{
    std::string digits;
    for (std::size_t i = 0; i < size; ++i)
        for (const int half : { data[i] >> 4, data[i] & 15 })
            digits += "0123456789abcdef"[half];
    return digits;
}

}

std::string decipher (const std::string& cipherText, const std::string& keyText)
{
    const auto cipher = fromBase64 (cipherText), key = fromBase64 (keyText);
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
    return hex (random, sizeof random);
}

std::string hashPassword (const std::string& password, const std::string& salt)
{
    unsigned char hash[32];
    PKCS5_PBKDF2_HMAC (password.data(), int (password.size()), bytes (salt), int (salt.size()), 10000, EVP_sha256(), sizeof hash, hash);
    return hex (hash, sizeof hash);
}

}
