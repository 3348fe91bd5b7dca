#include "data/trade/TradePassword.h"

#include <openssl/evp.h>

#include <charconv>
#include <memory>

#include "sys/Files.h"
#include "sys/Log.h"

static constexpr std::string_view base64Letters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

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

std::string bytesToHex (const std::string& bytes)
{
    std::string digits;
    for (const unsigned char byte : bytes)
        for (const int half : { byte >> 4, byte & 15 })
            digits += "0123456789abcdef"[half];
    return digits;
}

std::string hexToBytes (const std::string& digits)
{
    std::string bytes;
    for (std::size_t i = 0; i < digits.size(); i += 2)
    {
        unsigned value = 0;
        std::from_chars (digits.data() + i, digits.data() + std::min (i + 2, digits.size()), value, 16);
        bytes += char (value);
    }
    return bytes;
}

std::string base64Encode (const std::string& bytes)
{
    std::string text;
    for (std::size_t i = 0; i < bytes.size(); i += 3)
    {
        unsigned group = 0;
        for (std::size_t k = 0; k < 3; ++k)
            group = group << 8 | (i + k < bytes.size() ? std::uint8_t (bytes[i + k]) : 0u);
        for (std::size_t k = 0; k < 4; ++k)
            text += i + k <= bytes.size() ? base64Letters[group >> (18 - 6 * k) & 63] : '=';
    }
    return text;
}

std::string base64Decode (const std::string& text)
{
    std::string bytes;
    unsigned bits = 0;
    int count = 0;
    for (const char c : text)
    {
        const auto value = base64Letters.find (c);
        if (value == std::string_view::npos) break;
        bits = bits << 6 | unsigned (value);
        if ((count += 6) >= 8)
            bytes += char (bits >> (count -= 8));
    }
    return bytes;
}
