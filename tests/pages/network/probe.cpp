#include <gtest/gtest.h>

#include "pages/network/NetProbe.h"
#include "sys/Text.h"

TEST (Probe, SpeaksAsTheNetworkDoes)
{
    EXPECT_EQ (sys::toHex (NetProbe::dnsQuery (0x1234, "www.example.com")), "12340100000100000000000003777777076578616d706c6503636f6d0000010001");
    EXPECT_EQ (NetProbe::dnsQuery (1, std::string (64, 'a') + ".com"), "");
    std::string longName;
    for (int i = 0; i < 100; ++i)
        longName += "abc.";
    EXPECT_EQ (NetProbe::dnsQuery (1, longName), "");
    EXPECT_EQ (NetProbe::dnsQuery (1, ""), "");
    const auto request = NetProbe::echoRequest (0x1234, 1, 0);
    EXPECT_EQ (request.size(), 44u);
    EXPECT_EQ (sys::toHex (request.substr (0, 8)), "0800e5ca12340001");
}

TEST (Probe, ReadsAnswersAndNothingBeyondThem)
{
    const std::string question = "076578616d706c6503636f6d0000010001", same = "c00c", record = "0001" "0000000a";
    const auto read = [&] (const std::string& flags, int answers, const std::string& rest)
    {
        return NetProbe::readDnsAnswer (sys::fromHex ("1234" + flags + "0001000" + std::to_string (answers) + "00000000" + question + rest), 0x1234);
    };
    const auto address = same + "0001" + record + "0004" "01020304", alias = same + "0005" + record + "0006" "03777777c00c";

    for (auto* flags : { "8180", "8580" })
    {
        const auto answer = read (flags, 2, alias + address);
        ASSERT_TRUE (answer);
        EXPECT_EQ (answer->addresses, std::vector<std::string> { "1.2.3.4" });
        EXPECT_EQ (answer->names, std::vector<std::string> { "www.example.com" });
    }

    EXPECT_FALSE (read ("8183", 1, address)) << "no such name";
    EXPECT_FALSE (read ("8180", 0, "")) << "no answer";
    EXPECT_FALSE (read ("8180", 2, address)) << "fewer than told";
    EXPECT_FALSE (read ("8180", 1, "c01d" "0001" + record + "0004" "01020304")) << "a name that points at itself";
    EXPECT_FALSE (read ("8180", 1, "ffff" "0001" + record + "0004" "01020304")) << "a name outside";
    EXPECT_FALSE (read ("8180", 1, same + "0001" + record + "ffff" "01020304")) << "longer than the message";
    EXPECT_FALSE (NetProbe::readDnsAnswer (sys::fromHex ("1234"), 0x1234));
}
