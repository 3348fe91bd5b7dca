// The account service, signing in, what is known of a user, his agreements and the sites he can trade at.

#include <algorithm>

#include "mdlink/account.h"
#include "mdlink/market/BuiltInMarket.h"
#include "mdlink/market/Configuration.h"
#include "mdlink/market/Requests.h"
#include "mdlink/market/TradingDays.h"
#include "mdlink/services/Secrets.h"
#include "mdlink/services/Service.h"
#include "sys/Files.h"
#include "sys/Notice.h"

namespace mdlink::services {

namespace {

constexpr int accepted10000 = 10000;
const std::string messageCode = "888888";                          // no text message is ever sent
using Form = std::map<std::string, std::string>;

std::string decoded (const std::string& text)
{
    const auto digit = [] (char c)
    {
        const auto place = std::string_view ("0123456789abcdef").find (c >= 'A' && c <= 'F' ? char (c | 32) : c);
        return place == std::string_view::npos ? -1 : int (place);
    };
    std::string plain;
    for (std::size_t i = 0; i < text.size(); ++i)
    {
        const int high = text[i] == '%' && i + 2 < text.size() ? digit (text[i + 1]) : -1,
            low = high < 0 ? -1 : digit (text[i + 2]);
        plain += low < 0 ? text[i] : char (16 * high + low);
        i += low < 0 ? 0 : 2;
    }
    return plain;
}

Form readForm (const std::string& text)
{
    Form form;
    for (std::size_t at = 0; at < text.size();)
    {
        const auto end = std::min (text.find ('&', at), text.size()), equals = std::min (text.find ('=', at), end);
        form[decoded (text.substr (at, equals - at))] = equals < end ? decoded (text.substr (equals + 1, end - equals - 1)) : "";
        at = end + 1;
    }
    return form;
}

json reply (json data)  { return { { "code", accepted10000 }, { "msg", "" }, { "data", std::move (data) } }; }

json userRecord (Service& service, const User& user)
{
    service.signIn (user.id());
    const auto text = [&] (const char* key) { return user ? (*user.account)[key].get<std::string>() : std::string(); };
    return { { "username", text ("name") }, { "nickname", text ("nickname") }, { "avatar", "" },
             { "phone", text ("phone") },
             { "login_time", market::timeText (service.now()) }, { "token", randomHex (16) },
             { "s_token", randomHex (16) },
             { "userid", text ("id") }, { "is_wx_friend", 1 }, { "wx_pic_address", "" }, { "appsso", json::object() } };
}

bool isPhone (const std::string& text)
{
    return text.size() == 11 && std::all_of (text.begin(), text.end(),
                                             [] (unsigned char c) { return c >= '0' && c <= '9'; });
}

bool isGoodPassword (const std::string& text)
{
    const auto digit = [] (unsigned char c) { return c >= '0' && c <= '9'; };
    const auto letter = [] (unsigned char c) { return (c | 32) >= 'a' && (c | 32) <= 'z'; };
    return text.size() >= 6 && text.size() <= 20 && std::any_of (text.begin(), text.end(), digit)
        && std::any_of (text.begin(), text.end(), letter)
           && std::all_of (text.begin(), text.end(), [&] (unsigned char c) { return digit (c) || letter (c); });
}

const json badArguments   = refused (10400, "参数错误"), badLogin = refused (10401, "账号或密码不正确"),
    noUser = refused (10404, "用户不存在"),
           phoneTaken     = refused (10409, "该手机号已注册"), badCode = refused (10410, "验证码不正确");

json login (Service& s, Form& f)
{
    const auto user = s.userNamed (f["username"]);
    return s.fits (user, f["password"]) ? reply (userRecord (s, user)) : badLogin;
}

json visitor (Service& s, Form&)  { return reply (userRecord (s, {})); }

json loginByCode (Service& s, Form& f)
{
    const auto user = s.userNamed (f.contains ("phone") ? f["phone"] : f["username"]);
    return ! user ? noUser : f["code"] != messageCode ? badCode : reply (userRecord (s, user));
}

json unknownFriend (Service&, Form&)  { return noUser; }
json logout (Service&, Form&)         { return reply (json::object()); }

json registerUser (Service& s, Form& f)
{
    const auto phone = f["username"];
    if (s.userNamed (phone))
        return phoneTaken;
    if (f["code"] != messageCode)
        return badCode;
    if (! isPhone (phone) || ! isGoodPassword (f["password"]))
        return badArguments;
    s.addUser (phone, phone, f["password"]);
    return reply (json::object());
}

json resetPassword (Service& s, Form& f)
{
    const auto user = s.userNamed (f["phone"]);
    if (! user)
        return noUser;
    if (f["code"] != messageCode)
        return badCode;
    if (! isGoodPassword (f["password"]))
        return badArguments;
    s.setPassword (user, f["password"]);
    return reply (json::object());
}

json sendCode (Service&, Form& f)     { return isPhone (f["phone"]) ? reply (json::object()) : badArguments; }

json changePassword (Service& s, Form& f)
{
    const auto user = s.userNamed (f["username"]);
    if (! s.fits (user, f["oldpassword"]))
        return badLogin;
    if (f["password"].empty())
        return badArguments;
    s.setPassword (user, f["password"]);
    return reply (json::object());
}

const std::map<std::string, json (*) (Service&, Form&)> paths {
    { "/api/vmk/v1/login",           login },
    { "/api/vmk/v1/visitor",         visitor },
    { "/api/vmk/v1/code_login",      loginByCode },
    { "/api/vmk/v1/wx_login",        unknownFriend },
    { "/api/vmk/v1/logout",          logout },
    { "/api/vmk/v1/register",        registerUser },
    { "/api/vmk/v1/reset_pass",      resetPassword },
    { "/api/vmk/v1/phone_code",      sendCode },
    { "/api/vmk/v1/register_code",   sendCode },
    { "/api/vmk/v1/wx_bind",         loginByCode },
    { "/api/vmk/v1/edit_pass",       changePassword } };

Answer answerPath (Service& service, const std::string& path, const std::string& form)
{
    const auto found = paths.find (path);
    auto fields = readForm (form);
    return found == paths.end() ? failed : Answer (found->second (service, fields));
}

// A token that proves the user later on is kept as its digest only. Nobody is kept from signing in because the disk is full.
std::string newRefreshToken (Service& service, const User& user)
{
    const auto token = randomHex (32);
    service.afterwards ([&service, digest = sha256 (token), id = user.id()]
    {
        service.later (Service::quick, [digest, id] (Service& s)
        {
            s.changeWhenQuiet ([&]
            {
                constexpr std::size_t most = 200;
                auto& tokens = s.users()["refreshTokens"];
                if (tokens.size() >= most)
                    tokens.erase (tokens.begin());
                tokens[digest] = id;
            });
        });
    });
    return token;
}

// The key of the texts that the program stores stays with the service's state. None while it cannot be read or kept: a text
// under another key would be lost.
std::string cipherKey ()
{
    static std::mutex mutex;
    static std::string key, keyFile;
    std::lock_guard lock (mutex);
    const auto file = market::BuiltInMarket::get().file ("services/key");
    if (key.size() == 16 && file == keyFile)
        return key;
    keyFile = file;
    std::error_code why;
    key = file.empty() ? "" : sys::readFile (file, &why).value_or ("");
    if (key.size() == 16)
        return key;
    if (! why && ! key.empty())
        sys::setAside (file);
    key = randomHex (8);                                           // 16 characters
    if (! why && ! file.empty())
        why = writePrivate ({ file, key });
    if (why)
    {
        sys::tellOnce ("无法保存登录信息：" + sys::reasonText (why) + "。下次启动需重新登录。");
        key.clear();
    }
    return key;
}

void answerReady (const char* operation, const std::function<void (bool)>& callback)
{
    Service::get().ask (operation, {},
            callback == nullptr ? Reply() : [callback] (const std::string&, const std::string&, getter_indicator i)
    {
        callback (i == indicatorDone);
    }, [] (Service&) { return Answer (""); });
}

}

}

namespace mdlink {

using services::Service;
using services::json;

void QNdata_post (In host, std::uint32_t port, In path, In body, const Reply& reply)
{
    Service::get().ask ("QNdata_post", { host, std::to_string (port), path, body }, reply,
                        [&] (Service& s) { return services::answerPath (s, path, body); });
}

void QNdata_get (In host, std::uint32_t port, In pathAndQuery, const Reply& reply)
{
    const auto query = std::min (pathAndQuery.find ('?'), pathAndQuery.size());
    Service::get().ask ("QNdata_get", { host, std::to_string (port), pathAndQuery }, reply, [&] (Service& s)
    {
        return services::answerPath (s, pathAndQuery.substr (0, query),
                                     query < pathAndQuery.size() ? pathAndQuery.substr (query + 1) : "");
    });
}

void QNdata_getTagWithUser2 (In phone, const Reply& reply)
{
    Service::get().ask ("QNdata_getTagWithUser2", { phone }, reply,
                        [] (Service&) { return json { { "code", 0 }, { "data", 0 } }; });
}

void QNdata_getRefineTag (In userId, const Reply& reply)
{
    Service::get().ask ("QNdata_getRefineTag", { userId }, reply, [] (Service&)
    {
        return json { { "state", true },
                      { "data", json::array ({ { { "tagType", 0 }, { "tagTypeName", "用户类型" }, { "tagValue", "1" },
            { "tagValueName", "普通用户" }, { "param", { { "combatLive", "1018" }, { "selectedStc", "1024" } } } } }) } };
    });
}

void WaitForConnected2 (In, In, const std::function<void (bool)>& callback, std::int64_t, bool)
{
    services::answerReady ("WaitForConnected2", callback);
}
void QNdata_initStex (const std::function<void (bool)>& callback, int)
{
    services::answerReady ("QNdata_initStex", callback);
}

std::string sm4Encrypt (In plain)   { return services::encryptSm4 (plain, services::cipherKey()); }
std::string sm4Decrypt (In cipher)  { return services::decryptSm4 (cipher, services::cipherKey()); }

}

namespace credit {

using namespace mdlink::services;

static const json refusal { { "code", 401 }, { "msg", "账号或密码不正确" }, { "data", nullptr } };

// Sent after the broker has accepted the login. With another broker he alone decides on the password, and his users are not
// known here yet.
void login (In userName, In password, In tradeAccount, In channel, In deviceId, In mac, const Reply& reply)
{
    const bool otherBroker = ! mdlink::market::configured ("servers", "tradeServer").empty();
    Service::get().ask ("credit::login", { userName, password, tradeAccount, channel, deviceId, mac }, reply,
                        [&] (Service& s)
    {
        auto user = s.userNamed (userName);
        if (otherBroker ? userName.empty() : ! s.fits (user, password))
            return refusal;
        if (! user)
            user = s.addUser (userName, "", password);
        s.signIn (user.id());
        return json { { "code", 0 }, { "msg", "" }, { "data", { { "uid", user.id() }, { "token", randomHex (16) },
                      { "refreshToken", newRefreshToken (s, user) }, { "compatZxg", 0 } } } };
    });
}

void refreshToken (In userId, In token, In tradeAccount, In channel, In deviceId, const Reply& reply)
{
    Service::get().ask ("credit::refreshToken", { userId, token, tradeAccount, channel, deviceId }, reply,
                        [&] (Service& s)
    {
        const auto& tokens = s.users()["refreshTokens"];
        const auto found = tokens.find (sha256 (token));
        return found == tokens.end() || *found != userId ? json { { "code", 401 }, { "msg", "登录已过期" },
                                                                  { "data", nullptr } }
                                                         : json { { "code", 0 },
                                                                  { "data", { { "token", randomHex (16) } } } };
    });
}

}

namespace broker {

void getTradeAccount (mdlink::In userId, const mdlink::Reply& reply)
{
    using namespace mdlink::services;
    Service::get().ask ("broker::getTradeAccount", { userId }, reply, [&] (Service& s)
    {
        json accounts = json::array();
        if (const auto user = s.user (userId); user && (*user.account)["trades"])
            accounts.push_back ({ { "account", user.name() }, { "brokerName", "演示券商" } });
        return json { { "state", true }, { "data", accounts } };
    });
}

}

namespace zp_site {

void getSiteList (int kind, const mdlink::Reply& reply, unsigned page, unsigned size)
{
    using namespace mdlink::services;
    const auto sites = Service::get().sites();
    Service::get().ask ("zp_site::getSiteList", { std::to_string (kind), std::to_string (page), std::to_string (size) },
                        reply, [&] (Service&)
    {
        json records = json::array();
        const auto first = std::uint64_t (std::max (page, 1u) - 1) * size;
        for (auto i = first; i < std::min<std::uint64_t> (first + size, sites.size()); ++i)
            records.push_back ({ { "website", sites[i].name }, { "address", sites[i].address },
                                 { "port", sites[i].port } });
        return json { { "data", { { "records", records } } } };
    });
}

}

namespace zp_agreement {

using namespace mdlink::services;

void getAgreement (In userId, In userName, In token, const Reply& reply)
{
    Service::get().ask ("zp_agreement::getAgreement", { userId, userName, token }, reply, [&] (Service& s)
    {
        const auto user = s.user (userId);
        return json { { "code", accepted10000 }, { "msg", "" },
                      { "data", { { "customerAgreementVOList", user ? (*user.data)["agreements"] : json::array() } } } };
    });
}

void signAgreement (In userId, In userName, In token, const Reply& reply)
{
    Service::get().ask ("zp_agreement::signAgreement", { userId, userName, token }, reply, [&] (Service& s)
    {
        const auto user = s.user (userId);
        if (! user)
            return refused (4, "用户不存在");
        for (auto& agreement : (*user.data)["agreements"])
            agreement["selectStatus"] = 1;
        return json { { "code", accepted10000 }, { "msg", "" } };
    });
}

}
