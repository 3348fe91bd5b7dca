#include "mdlink/services/Secrets.h"

#include <openssl/evp.h>
#include <openssl/rand.h>

#include <memory>

#include "sys/Text.h"

namespace mdlink::services {

namespace {

constexpr std::size_t block = 16;

unsigned char* bytes (std::string& s)              { return reinterpret_cast<unsigned char*> (s.data()); }
const unsigned char* bytes (const std::string& s)  { return reinterpret_cast<const unsigned char*> (s.data()); }

std::string random (std::size_t count)
{
    std::string data (count, '\0');
    RAND_bytes (bytes (data), int (count));
    return data;
}

// text: what follows the start value; "" when it cannot be read
std::string sm4 (bool encrypt, const std::string& text, const std::string& key, const std::string& start)
{
    const std::unique_ptr<EVP_CIPHER_CTX, decltype (&EVP_CIPHER_CTX_free)> context (EVP_CIPHER_CTX_new(),
            EVP_CIPHER_CTX_free);
    std::string out (text.size() + block, '\0');
    int size = 0, rest = 0;
    if (key.size() != block
        || EVP_CipherInit_ex (context.get(), EVP_sm4_cbc(), nullptr, bytes (key), bytes (start), encrypt) != 1
        || EVP_CipherUpdate (context.get(), bytes (out), &size, bytes (text), int (text.size())) != 1
        || EVP_CipherFinal_ex (context.get(), bytes (out) + size, &rest) != 1)
        return {};
    out.resize (std::size_t (size + rest));
    return out;
}

}

std::string randomHex (int count)  { return sys::toHex (random (std::size_t (count))); }

std::string sha256 (const std::string& text)
{
    std::string digest (32, '\0');
    EVP_Digest (text.data(), text.size(), bytes (digest), nullptr, EVP_sha256(), nullptr);
    return sys::toHex (digest);
}

std::string encryptSm4 (const std::string& plain, const std::string& key)
{
    const auto start = random (block);
    const auto hidden = sm4 (true, plain, key, start);
    return hidden.empty() ? hidden : sys::toBase64 (start + hidden);
}

std::string decryptSm4 (const std::string& cipher, const std::string& key)
{
    const auto data = sys::fromBase64 (cipher);
    return data.size() < 2 * block ? std::string() : sm4 (false, data.substr (block), key, data.substr (0, block));
}

}
