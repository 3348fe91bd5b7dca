#include "data/strategy/StrategyAnswer.h"

#include "data/account/CUserMgr.h"
#include "settings/ReadJson.h"

std::optional<StrategyUser> strategyUser()
{
    auto* users = CUserMgr::getInstance();

    if (users->getCurrentUser() == nullptr)
        return {};

    return StrategyUser { users->getUserId(), users->getUserName().toStdString(), users->getToken() };
}

static constexpr int longestMessage = 100;                      // more fits no tip

StrategyAnswer::StrategyAnswer (const std::string& text)
{
    juce::var answer;

    if (! readJson (juce::String::fromUTF8 (text.c_str()), answer) || ! answer.isObject())
        return;

    isReadable = true;
    code = answer["code"];
    message = answer["msg"].toString().replaceCharacters ("\r\n\t", "   ").trim().substring (0, longestMessage);
    data = answer["data"];
}
