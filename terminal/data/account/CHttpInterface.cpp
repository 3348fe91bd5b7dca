/*
 * Builds the forms for the account service and sends them one at a time. The request methods check
 * their texts and pass a form to send, which finds the target in the settings and queues it.
 * sendFirst puts the front of the queue on its way with a number and a time limit; onResponse
 * takes whichever comes first, the answer or the limit, starts the next request and then tells the
 * listener. Answers come back through the message thread, so the queue needs no lock.
 */
#include "data/account/CHttpInterface.h"

#include <juce_cryptography/juce_cryptography.h>

#include "data/Answer.h"
#include "data/account/CUserMgr.h"
#include "mdlink/account.h"
#include "settings/ReadJson.h"
#include "sys/Clock.h"
#include "sys/Files.h"
#include "sys/Log.h"

static const std::string version = "102";

// Goes byte by byte, so a UTF-8 character may become several escapes. The value "a b&c" under the
// name x gives x=a%20b%26c. Names go in as they are and must need no encoding.
std::string formText (std::initializer_list<std::pair<const char*, std::string>> fields)
{
    static constexpr std::string_view plain = "-_.~";
    std::string text;
    for (const auto& [name, value] : fields)
    {
        if (! text.empty())
            text += '&';
        text.append (name).append (1, '=');
        // The cast is needed: isalnum is undefined for the negative values that a char can have.
        for (const char c : value)
            if (std::isalnum (static_cast<unsigned char> (c)) || plain.find (c) != plain.npos)
                text += c;
            else
                text += juce::String::formatted ("%%%02X", unsigned (static_cast<unsigned char> (c))).toStdString();
    }
    return text;
}

// The three texts are joined without separators and hashed, then the 32 hex digits with the key
// behind them are hashed again. Another order gives another signature.
std::string accountSignature (const std::string& time, const std::string& deviceId, const std::string& name, const std::string& key)
{
    const auto md5 = [] (const std::string& text) { return juce::MD5 (text.data(), text.size()).toHexString().toStdString(); };
    return md5 (md5 (time + deviceId + name) + key);
}

static std::string deviceId()   { return CUserMgr::getInstance()->getDeviceId(); }
static std::string channelId()  { return sys::brokerChannel().id; }

//==============================================================================

// When this WeChat user was here last.
static std::string lastTimeOf (const juce::String& unionId)
{
    // getSavedUser returns null past the last user, which ends the walk. An unknown user gives an
    // empty time.
    for (unsigned i = 0; const auto* user = CUserMgr::getInstance()->getSavedUser (i); ++i)
        if (user->wx_unionid == unionId)
            return user->last_exit_time;
    return {};
}

bool CHttpInterface::sendLoginRequest (int kind, const UserInfo& user)
{
    const auto name = user.name.toStdString(), unionId = user.wx_unionid.toStdString(), phone = user.phone.toStdString();
    // These fields go behind the form of each kind below.
    const auto common = formText ({ { "source", sys::setting ("accountSource") }, { "channelId", channelId() }, { "version", version } });
    std::string body;
    switch (kind)
    {
        case AccountRequest::visitorLogin:
            body = formText ({ { "device_id", deviceId() }, { "last_time", user.last_exit_time } });
            break;

        case AccountRequest::passwordLogin:
        {
            if (name.empty() || user.password.empty())
                return false;
            // Read once, because the form carries the time both in the open and inside the
            // signature, and the two must agree.
            const auto time = std::to_string (sys::now());
            body = formText ({ { "username", name }, { "password", user.password }, { "device_id", deviceId() },
                               { "last_time", user.last_exit_time }, { "type", "2" }, { "sign_time", time },
                               { "sign", accountSignature (time, deviceId(), name, sys::setting ("accountSignText")) } });
            break;
        }

        case AccountRequest::codeLogin:
            if (name.empty() || user.code.empty())
                return false;
            body = formText ({ { "username", name }, { "code", user.code }, { "device_id", deviceId() }, { "last_time", user.last_exit_time } });
            break;

        case AccountRequest::wechatLogin:
            if (unionId.empty())
                return false;
            body = formText ({ { "wx_unionid", unionId }, { "device_id", deviceId() }, { "last_time", lastTimeOf (user.wx_unionid) } });
            break;

        case AccountRequest::wechatBinding:
            if (phone.empty() || unionId.empty() || user.code.empty())
                return false;
            body = formText ({ { "phone", phone }, { "code", user.code }, { "wx_unionid", unionId }, { "wx_avatar", user.wx_avatar },
                               { "wx_nickname", user.wx_nickname }, { "wx_sex", user.wx_sex }, { "wx_address", user.wx_address },
                               { "device_id", deviceId() }, { "last_time", lastTimeOf (user.wx_unionid) } });
            // Leaves here rather than through the common end, because the binding also carries the
            // empower field.
            return send (kind, body + "&" + common + "&empower=1&port=1", false, true);

        default:
            return false;
    }
    return send (kind, body + "&" + common + "&port=1", false, true);
}

bool CHttpInterface::sendCodeRequest (int kind, const std::string& phone)
{
    return ! phone.empty() && send (kind, formText ({ { "phone", phone }, { "device_id", deviceId() }, { "type", "2" },
        { "port", "1" }, { "version", version }, { "channelId", channelId() } }), false, true);
}

bool CHttpInterface::requestLoginCode (const std::string& phone)  { return sendCodeRequest (AccountRequest::registrationCode, phone); }
bool CHttpInterface::requestPhoneCode (const std::string& phone)  { return sendCodeRequest (AccountRequest::phoneCode, phone); }

bool CHttpInterface::sendAccountCodeRequest (const UserInfo& account, const std::string& code)
{
    // An account without a phone is taken to have it as its name.
    const auto phone = (account.phone.isEmpty() ? account.name : account.phone).toStdString();
    return ! phone.empty() && ! account.password.empty() && ! code.empty()
        && send (AccountRequest::registration, formText ({ { "username", phone }, { "password", account.password },
            { "catid", sys::setting ("accountCatid") }, { "device_id", deviceId() }, { "code", code }, { "port", "1" },
            { "source", sys::setting ("accountSource") }, { "channelId", channelId() }, { "version", version } }), false, true);
}

bool CHttpInterface::buildPhoneLoginRequest (const UserInfo& account, const std::string& code)
{
    const auto phone = (account.phone.isEmpty() ? account.name : account.phone).toStdString();
    return ! phone.empty() && ! account.password.empty() && ! code.empty()
        && send (AccountRequest::passwordReset, formText ({ { "phone", phone }, { "password", account.password },
            { "catid", sys::setting ("accountCatid") }, { "code", code }, { "port", "1" }, { "version", version },
            { "channelId", channelId() } }), false, true);
}

bool CHttpInterface::changePassword (const std::string& name, const std::string& newPassword, const std::string& oldPassword)
{
    // The new password comes before the old one in the parameters, and the form calls the new one
    // just "password". Both are plain strings, so swapped arguments would still compile.
    return ! name.empty() && ! newPassword.empty() && ! oldPassword.empty()
        && send (AccountRequest::passwordChange, formText ({ { "username", name }, { "password", newPassword },
            { "catid", sys::setting ("accountCatid") }, { "oldpassword", oldPassword }, { "version", version }, { "port", "1" } }), false, true);
}

bool CHttpInterface::logout (const UserInfo& user)
{
    return ! user.id.empty() && send (AccountRequest::logout, formText ({ { "userid", user.id }, { "device_id", deviceId() },
        { "version", version }, { "port", "1" } }), false, true);
}

//==============================================================================

bool CHttpInterface::send (int kind, const std::string& body, bool asGet, bool post)
{
    // The setting is a JSON object with the kind's number as key and an array of host, port and
    // path as value, such as "10001": ["host", 80, "/path"]. A kind without such an entry has size
    // 0, and nothing is queued.
    const auto targets = parseJson (juce::String::fromUTF8 (sys::setting ("accountTargets").c_str()));
    const auto target = targets[juce::Identifier (juce::String (kind))];
    if (target.size() != 3)
        return false;
    // A GET carries the form in its path and has no body. asGet only shapes the request, while
    // post chooses the call in sendFirst, so the two have to fit together.
    auto path = target[2].toString().toStdString();
    queue.push_back ({ kind, target[0].toString().toStdString(), unsigned (int (target[1])), asGet ? path + "?" + body : path,
                       asGet ? std::string() : body, post });
    // Size 1 means that nothing was under way. Otherwise onResponse sends this one when those
    // before it are done.
    if (queue.size() == 1)
        sendFirst();
    return true;
}

void CHttpInterface::sendFirst()
{
    // The reference holds to the end of this method: answers and the time limit reach onResponse
    // later from the message loop, so nothing pops the front meanwhile.
    const auto& request = queue.front();
    sys::logInfo ("account request " + std::to_string (request.id));         // the form holds passwords and codes
    const int number = ++underWay;
    // The number is captured by value, as underWay will have moved on by the time a late answer
    // comes.
    const auto answer = bindReplyToMessageThread (alive, [this, number] (std::string text, std::string, mdlink::getter_indicator indicator)
    {
        if (indicator == mdlink::indicatorFailed)
            sys::logError ("post respond");
        onResponse (number, text, indicator == mdlink::indicatorDone);
    });
    // The timer is not cancelled when the answer comes first. It then brings an old number, which
    // onResponse drops.
    juce::Timer::callAfterDelay (longestWait, [this, number, owner = std::weak_ptr<void> (alive)]
    {
        if (! owner.expired())
            onResponse (number, {}, false);
    });
    if (request.post)
        mdlink::QNdata_post (request.host, request.port, request.path, request.body, answer);
    else
        mdlink::QNdata_get (request.host, request.port, request.path, answer);
}

void CHttpInterface::onResponse (int number, const std::string& text, bool ok)
{
    // A request sent as number 1 and answered leaves underWay at 2, and the next one goes out as
    // 3. The time limit of the first still brings 1 and is ignored, so it can't end the request
    // that is now at the front.
    if (number != underWay || queue.empty())
        return;
    ++underWay;
    // Kept before the pop, which destroys the record.
    const int kind = queue.front().id;
    queue.pop_front();
    if (! queue.empty())
        sendFirst();
    // Comes last, since the listener may delete this object: no member may be touched after the
    // call. A failed request gives it a fixed message in place of the answer.
    if (listener != nullptr)
        listener->onReply (kind, ok, ok ? text : "网络请求异常，请稍后重试");
}
