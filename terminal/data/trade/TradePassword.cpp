#include "data/trade/TradePassword.h"

#include <openssl/evp.h>

#include "data/BlockCipher.h"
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
    return encipherBlocks (EVP_sm4_ecb(), plain, key);
}

std::string bytesToHex (const std::string& bytes)     { return sys::toHex (bytes); }
std::string hexToBytes (const std::string& digits)    { return sys::fromHex (digits); }
std::string base64Encode (const std::string& bytes)   { return sys::toBase64 (bytes); }
std::string base64Decode (const std::string& text)    { return sys::fromBase64 (text); }
