#include "data/trade/TradePassword.h"

#include <openssl/evp.h>

#include <memory>

#include "sys/Files.h"
#include "sys/Log.h"
#include "sys/Text.h"

std::string encryptTradePassword (const std::string& plain)
{
    const auto key = base64Decode (sys::setting ("tradePasswordKey"));
    if (key.size() != 16)
    {
        sys::logError ("the setting tradePasswordKey is not a key of 16 bytes");
        return {};
    }
    return sm4EncryptHex (plain, bytesToHex (key));
}

std::string sm4EncryptHex (const std::string& plain, const std::string& keyDigits)
{
    const auto key = hexToBytes (keyDigits);
    if (plain.empty() || key.size() != 16) return {};

    const std::unique_ptr<EVP_CIPHER_CTX, decltype (&EVP_CIPHER_CTX_free)> cipher (EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    const auto bytes = [] (const std::string& s) { return reinterpret_cast<const unsigned char*> (s.data()); };
    std::string result (plain.size() + 16, '\0');
    auto* out = reinterpret_cast<unsigned char*> (result.data());
    int size = 0, rest = 0;
    if (EVP_EncryptInit_ex (cipher.get(), EVP_sm4_ecb(), nullptr, bytes (key), nullptr) != 1
        || EVP_EncryptUpdate (cipher.get(), out, &size, bytes (plain), int (plain.size())) != 1
        || EVP_EncryptFinal_ex (cipher.get(), out + size, &rest) != 1)
        return {};
    result.resize (std::size_t (size + rest));
    return base64Encode (result);
}

std::string bytesToHex (const std::string& bytes)     { return sys::toHex (bytes); }
std::string hexToBytes (const std::string& digits)    { return sys::fromHex (digits); }
std::string base64Encode (const std::string& bytes)   { return sys::toBase64 (bytes); }
std::string base64Decode (const std::string& text)    { return sys::fromBase64 (text); }
