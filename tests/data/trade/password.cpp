#include <gtest/gtest.h>

#include "data/trade/BrokerChannel.h"
#include "data/trade/TradePassword.h"

TEST (TradePassword, IsEncipheredToTheByte)
{
    const std::string key = "0123456789abcdeffedcba9876543210";
    EXPECT_EQ (bytesToHex (base64Decode (sm4EncryptHex (hexToBytes (key), key))).substr (0, 32), "681edf34d206965e86b3e94f536e4246");

    const std::string shipped = bytesToHex (base64Decode ("Pz7dKwNe2TfYb9SoVhGm3q=="));     // with surplus bits at its end
    EXPECT_EQ (shipped, "3f3edd2b035ed937d86fd4a85611a6de");
    const std::pair<std::string, std::string> cases[] {
        { "", "" },
        { "123456", "wjOGRqrZVgMznCMTSZ8Cjw==" },
        { "1234567890123456", "QrTnFYqsnbGYi/ij/lQKiXocSkaSHYMOf8qe8TF2gDI=" },
        { "密码123", "i/C8+flc7NDOzAfxjFB8vg==" },
    };
    for (const auto& [plain, cipher] : cases)
    {
        EXPECT_EQ (sm4EncryptHex (plain, shipped), cipher);
        EXPECT_EQ (encryptTradePassword (plain), cipher);
    }
}

TEST (BrokerChannel, TellsWhyASignInFailed)
{
    const struct { const char* channel; const char* code; const wchar_t* text; } cases[] {
        { "velmor", "102068", L"账号或者密码有误，账户被锁定" },
        { "velmor", "E102068", L"账号或者密码有误，账户被锁定" },
        { "velmor", "251001", L"" },                        // contains 1001, and means something else
        { "velmor", "[1001]", L"账号或密码不正确" },
        { "pramel", "102068", L"" },
        { "tessin", "120047", L"账号或密码不正确" },
        { "", "120047", L"" },
    };
    for (const auto& [channel, code, text] : cases)
        EXPECT_EQ (brokerErrorTextOf (channel, code), juce::String (text)) << channel << " " << code;
    EXPECT_EQ (counterSystemOf ("pramel"), "jzunix");
    EXPECT_EQ (counterSystemOf (""), "uf20");
}
