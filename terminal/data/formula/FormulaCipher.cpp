/*
 * Encrypts and decrypts texts with AES-128 in CBC mode through OpenSSL. hide() puts the length
 * before the text and fills up with zeros to whole blocks, run() does the cipher work in both
 * directions, and show() uses the stored length to cut the filling off again.
 */
#include "data/formula/FormulaCipher.h"

#include <openssl/evp.h>

#include <cstdint>
#include <cstring>
#include <memory>

namespace formula_cipher {
namespace {

constexpr size_t blockSize = 16;

const unsigned char* raw (std::string_view text)     { return reinterpret_cast<const unsigned char*> (text.data()); }

std::string run (std::string_view input, const std::string& key, bool encrypt)
{
    const std::unique_ptr<EVP_CIPHER_CTX, decltype (&EVP_CIPHER_CTX_free)> cipher (EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    const unsigned char start[blockSize] {};
    std::string output (input.size() + blockSize, '\0');
    auto* out = reinterpret_cast<unsigned char*> (output.data());
    int length = 0, last = 0;
    // Padding is off, so the input must be whole blocks or the last step fails. OpenSSL takes 16
    // bytes from the key without asking for its length; makeKey() gives just that many.
    if (cipher == nullptr || EVP_CipherInit_ex (cipher.get(), EVP_aes_128_cbc(), nullptr, raw (key), start, encrypt ? 1 : 0) != 1
        || EVP_CIPHER_CTX_set_padding (cipher.get(), 0) != 1
        || EVP_CipherUpdate (cipher.get(), out, &length, raw (input), int (input.size())) != 1
        || EVP_CipherFinal_ex (cipher.get(), out + length, &last) != 1)
        return {};
    output.resize (size_t (length + last));
    return output;
}

}

std::string makeKey (std::string_view block)
{
    static constexpr char digits[] = "0123456789ABCDEF";
    unsigned char digest[EVP_MAX_MD_SIZE] {};
    EVP_Digest (block.data(), block.size(), digest, nullptr, EVP_md5(), nullptr);
    std::string key;
    // Eight bytes of the digest become 16 hex digits, and these characters themselves are the key:
    // a byte 0x3A gives "3A".
    for (size_t i = 0; i < blockSize / 2; ++i)
    {
        key += digits[digest[i] >> 4];
        key += digits[digest[i] & 15];
    }
    return key;
}

std::string hide (std::string_view plain, const std::string& key)
{
    const auto size = std::uint32_t (plain.size());
    std::string padded (reinterpret_cast<const char*> (&size), sizeof (size));
    padded += plain;
    // A text of 13 bytes and its 4 of length make 17, filled up to 32.
    padded.resize ((padded.size() + blockSize - 1) / blockSize * blockSize);
    return run (padded, key, true);
}

std::optional<std::string> show (std::string_view hidden, const std::string& key)
{
    if (hidden.empty() || hidden.size() % blockSize != 0)
        return {};
    const auto padded = run (hidden, key, false);
    std::uint32_t size = 0;
    if (padded.size() < sizeof (size))
        return {};
    std::memcpy (&size, padded.data(), sizeof (size));
    // The subtraction can't wrap, for the check above has made sure of these four bytes.
    if (size > padded.size() - sizeof (size))
        return {};
    return padded.substr (sizeof (size), size);
}

}
