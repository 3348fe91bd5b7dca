/*
 * Looks up, in fixed tables, the counter system of a broker's channel and the friendly text for
 * its error codes. The tables are independent, and an id may stand in one of them only. An unknown
 * channel still gets a counter system, with a log entry, whereas an unknown error gives an empty
 * text.
 */
#include "data/trade/BrokerChannel.h"

#include <map>

#include "sys/Log.h"

// Must stay above errorTexts, which copies these texts: statics of one file are initialised from
// top to bottom.
static const juce::String wrongPassword (L"账号或密码不正确"), noAccess (L"该账号无访问渠道权限");

static const std::map<std::string, std::string> counterSystems { { "tessin", "uf20" }, { "pramel", "jzunix" }, { "velmor", "ufx" } };

// Codes are compared as text and only within their own channel.
static const std::map<std::string, std::map<std::string, juce::String>> errorTexts {
    { "tessin", { { "120047", wrongPassword }, { "140157", wrongPassword } } },
    { "sefarno", { { "120047", wrongPassword }, { "140157", wrongPassword } } },
    { "pramel", { { "102067", wrongPassword }, { "102126", noAccess }, { "107001", wrongPassword } } },
    { "orvetta", { { "12000075", noAccess }, { "200001070", wrongPassword }, { "60000711", wrongPassword } } },
    { "velmor", { { "1001", wrongPassword }, { "1002", wrongPassword }, { "102068", L"账号或者密码有误，账户被锁定" },
                  { "102126", noAccess }, { "107026", L"资金账户不是正常状态" } } },
};

std::string counterSystemOf (const std::string& channelId)
{
    if (const auto found = counterSystems.find (channelId); found != counterSystems.end())
        return found->second;
    sys::logError ("no matching channelId");
    return "uf20";
}

// The code may stand in a longer text, but only as a whole number: 251001 is not 1001.
juce::String brokerErrorTextOf (const std::string& channelId, const std::string& errorCode)
{
    constexpr auto digits = "0123456789";
    const auto texts = errorTexts.find (channelId);
    if (texts == errorTexts.end())
        return {};
    // Tries each run of digits in turn, and the first known one wins. With 1001 in the table,
    // "251001: 1001" fails on 251001 and then finds 1001.
    for (auto start = errorCode.find_first_of (digits); start != std::string::npos;)
    {
        // Digits that reach the end of the text give npos, which is cut to its length.
        const auto end = std::min (errorCode.find_first_not_of (digits, start), errorCode.size());
        if (const auto found = texts->second.find (errorCode.substr (start, end - start)); found != texts->second.end())
            return found->second;
        start = errorCode.find_first_of (digits, end);
    }
    return {};
}
