#include "data/account/SavedLogin.h"

#include "settings/ReadJson.h"
#include "sys/Clock.h"
#include "sys/Files.h"
#include "sys/Log.h"
#include "sys/Writer.h"

std::string savedLoginPath()
{
    return (sys::userFolder ({}) / "login.data").string();
}

bool readLoginData (std::string& json)
{
    const auto text = sys::readFile (savedLoginPath());
    const auto content = text ? sys::unprotect (*text) : std::nullopt;
    if (content)
        json = *content;
    return content.has_value();
}

void saveLoginData (const UserInfo& user, const std::string& reply)
{
    if (reply.empty())
        return;
    if (sys::protect ("").empty())                          // without the key what stands there would seem damaged
        return sys::logError ("not written: login.data");
    juce::var content;
    const bool mayWrite = sys::readKept (savedLoginPath(), "登录信息", [&content] (const std::string& text)
    {
        const auto known = sys::unprotect (text);
        return known && readJson (juce::String::fromUTF8 (known->c_str()), content);
    });
    if (! mayWrite)
        return;
    if (content.getDynamicObject() == nullptr)
        content = new juce::DynamicObject;

    auto* entry = new juce::DynamicObject;
    content.getDynamicObject()->setProperty (user.loginType == 3 ? juce::String ("visitor") : user.name, entry);
    if (user.remember_psw)
        entry->setProperty ("psw", juce::String::fromUTF8 (user.password.c_str()));
    entry->setProperty ("token_time", juce::int64 (sys::now()));
    entry->setProperty ("data", parseJson (juce::String::fromUTF8 (reply.c_str())));

    sys::writeLater (savedLoginPath(), sys::protect (juce::JSON::toString (content).toStdString()), {}, 0600);
}
