#include "install/Signature.h"

#include <openssl/evp.h>

#include <memory>
#include <regex>

#include "sys/Text.h"

std::string keyIn (const std::string& config)
{
    static const std::regex entry (R"x("upgradeKey"\s*:\s*"([A-Za-z0-9+/]{43}=)")x");
    std::smatch found;
    return std::regex_search (config, found, entry) ? found[1].str() : std::string();
}

bool isSigned (std::string_view package, std::string_view signature, const std::string& publicKey)
{
    const auto key = sys::fromBase64 (publicKey);
    if (key.size() != 32 || signature.size() != 64)
        return false;

    const auto raw = [] (std::string_view s) { return reinterpret_cast<const unsigned char*> (s.data()); };
    const std::unique_ptr<EVP_PKEY, decltype (&EVP_PKEY_free)> owner (
        EVP_PKEY_new_raw_public_key (EVP_PKEY_ED25519, nullptr, raw (key), key.size()), EVP_PKEY_free);
    const std::unique_ptr<EVP_MD_CTX, decltype (&EVP_MD_CTX_free)> check (EVP_MD_CTX_new(), EVP_MD_CTX_free);
    return owner != nullptr && check != nullptr
        && EVP_DigestVerifyInit (check.get(), nullptr, nullptr, nullptr, owner.get()) == 1
        && EVP_DigestVerify (check.get(), raw (signature), signature.size(), raw (package), package.size()) == 1;
}
