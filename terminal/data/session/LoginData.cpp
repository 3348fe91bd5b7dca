#include "data/session/LoginData.h"

#include "data/Answer.h"
#include "data/account/CUserMgr.h"
#include "data/account/MarketLinkWaiter.h"
#include "data/account/SavedLogin.h"
#include "data/trade/CTradeData.h"
#include "mdlink/account.h"
#include "settings/ReadJson.h"
#include "sys/Files.h"
#include "sys/Log.h"

static constexpr int mostUnreadableReplies = 3;

static std::string freshToken()  { return juce::Uuid().toString().toStdString(); }

static UserInfo visitorRecord()
{
    UserInfo visitor;
    visitor.loginType = CUserMgr::visitor;
    visitor.token = freshToken();
    return visitor;
}

// How the service knows the broker of this installation.
static std::string channelText()
{
    const auto& channel = sys::brokerChannel();
    return ! channel.flag.empty() ? channel.flag : ! channel.id.empty() ? channel.id : "qn";
}

static std::string tradeAccount()
{
    const auto* trade = CTradeData::getInstance();
    return trade != nullptr ? trade->getOperatorInfo().operatorCode : std::string();
}

std::shared_ptr<LoginData> makeLoginData()
{
    return std::make_shared<LoginData>();
}

LoginData::LoginData()
{
    makeClient();
}

LoginData::~LoginData()
{
    if (brokerOpen)
        leaveBroker();
    if (auto* trade = sessionEnd < 0 ? nullptr : CTradeData::getInstance())
        trade->onSignedOut.remove (sessionEnd);
}

void LoginData::followSession()
{
    auto* trade = CTradeData::getInstance();
    if (trade == nullptr || sessionEnd >= 0)
        return;
    sessionEnd = trade->onSignedOut.add ([this] (const std::string& reason)
    {
        if (CUserMgr::getInstance()->getLoginType() != CUserMgr::accountUser)
            return;
        const std::weak_ptr<void> owner (alive);
        becomeVisitor();
        if (! owner.expired())
            finish (false, reason);
    });
}

void LoginData::finish (bool ok, const std::string& message)
{
    if (listener != nullptr)
        listener->loginFinished (ok, message);
}

//==============================================================================
// Visitor

void LoginData::startVisitorLogin()
{
    if (brokerOpen || CUserMgr::getInstance()->getLoginType() == CUserMgr::accountUser)
        leaveBroker();
    becomeVisitor();
}

void LoginData::becomeVisitor()
{
    ++attempt;
    pending = visitorRecord();
    CUserMgr::getInstance()->setCurrentUser (pending);
    const std::weak_ptr<void> owner (alive);
    finish (true, {});
    if (! owner.expired())
        connectMarketData();
}

void LoginData::connectMarketData()
{
    MarketLinkWaiter::getInstance()->connect (pending.token, "rkz_jgb", [this, owner = std::weak_ptr<void> (alive)] (bool connected)
    {
        if (const auto still = owner.lock(); still != nullptr && listener != nullptr)
            listener->marketConnectionChanged (connected);
    });
}

// The broker's session never outlasts the sign-in that it belongs to.
static void endSession()
{
    if (auto* trade = CTradeData::getInstance())
        trade->logout ({});
    if (CUserMgr::getInstance()->getLoginType() == CUserMgr::accountUser)
        CUserMgr::getInstance()->setCurrentUser (visitorRecord());
}

void LoginData::leaveBroker()
{
    stopTimer();
    brokerOpen = false;
    endSession();
}

//==============================================================================
// Broker, then service

// A session that was opened for somebody who has gone ends, but not before a later login, which may take it over, is answered.
static int brokerLogins = 0;
static bool sessionOfNobody = false;

void LoginData::loginTradeAccount (const UserInfo* user, bool notifyListener)
{
    auto* trade = CTradeData::getInstance();
    if (user == nullptr || trade == nullptr)
        return;
    if (user != &pending)
        pending = *user;
    tellsListener = notifyListener;

    // After a lost connection the trade session signs in again by itself and answers here once more.
    const auto answered = std::make_shared<bool> (false);
    ++brokerLogins;
    trade->login (pending.name, juce::String::fromUTF8 (pending.password.c_str()),
        [this, owner = std::weak_ptr<void> (alive), number = ++attempt, answered] (bool ok, std::string code, std::string error)
        {
            if (std::exchange (*answered, true))
                return;
            const auto still = owner.lock();
            const bool wanted = still != nullptr && number == attempt;
            sessionOfNobody = ok ? ! wanted : sessionOfNobody;
            if (--brokerLogins == 0 && std::exchange (sessionOfNobody, false))
                endSession();
            if (! wanted)
                return;
            if (ok)
            {
                brokerOpen = true;
                creditLogin();
                return;
            }
            sys::logError ("trade server login. code:" + code + ", err:" + error);
            CTradeData::getInstance()->start ([] (bool connected)
            {
                if (! connected)
                    sys::logError ("connect trade server");
            });
            if (tellsListener)
                finish (false, error);
        });
}

void LoginData::creditLogin()
{
    startTimer (longestWait);
    const auto* users = CUserMgr::getInstance();
    credit::login (pending.name.toStdString(), pending.password, tradeAccount(), channelText(), users->getDeviceId(), users->getMacAddress(),
        bindReplyToMessageThread (alive, [this, number = attempt] (std::string reply, std::string, mdlink::getter_indicator indicator)
        {
            if (number != attempt)
                return;
            juce::String message (L"登录异常2");
            auto user = pending;
            user.token = freshToken();
            if (indicator != mdlink::indicatorDone)
                sys::logError ("credit::login-2.");
            else if (parseCreditLogin (reply, user, message))
            {
                stopTimer();
                ++attempt;                                      // the same answer may come twice
                brokerOpen = false;
                user.loginType = CUserMgr::accountUser;
                user.level = 2;
                user.firstLogin = user.last_exit_time.empty();
                pending = user;
                CUserMgr::getInstance()->setCurrentUser (user);
                CUserMgr::getInstance()->saveCurrentUser();
                if (! tellsListener || listener == nullptr)
                    return;
                const std::weak_ptr<void> owner (alive);
                listener->loginFinished (true, {});
                if (! owner.expired() && listener != nullptr)
                    listener->marketConnectionChanged (true);
                return;
            }
            creditRefused (message.toStdString());
        }));
}

void LoginData::creditRefused (const std::string& message)
{
    ++attempt;
    leaveBroker();
    if (tellsListener)
        finish (false, message);
}

bool LoginData::parseCreditLogin (const std::string& reply, UserInfo& user, juce::String& message)
{
    juce::var content;
    if (! readJson (juce::String::fromUTF8 (reply.c_str()), content) || ! content.hasProperty ("code"))
    {
        sys::logError ("parse login data : unreadable");
        return false;
    }
    const auto data = content["data"];
    if (int (content["code"]) != 0 || data["uid"].toString().isEmpty())
    {
        sys::logError ("parse login data : " + content["code"].toString().toStdString() + " " + content["msg"].toString().toStdString());
        if (content["msg"].toString().isNotEmpty())
            message = content["msg"].toString();
        return false;
    }
    user.id = data["uid"].toString().toStdString();
    if (const auto token = data["token"].toString(); token.isNotEmpty())
        user.token = token.toStdString();
    user.s_token = data["refreshToken"].toString().toStdString();
    user.compatZxg = data["compatZxg"];
    return true;
}

void LoginData::refreshToken (std::function<void()> done)
{
    auto* users = CUserMgr::getInstance();
    const auto* user = users->getCurrentUser();
    if (user == nullptr || user->id.empty() || user->s_token.empty())
        return;
    credit::refreshToken (user->id, user->s_token, tradeAccount(), channelText(), users->getDeviceId(),
        bindReplyToMessageThread (alive, [id = user->id, done = std::move (done)] (std::string reply, std::string, mdlink::getter_indicator indicator)
        {
            if (indicator != mdlink::indicatorDone || CUserMgr::getInstance()->getUserId() != id)
                return;
            const auto token = parseJson (juce::String::fromUTF8 (reply.c_str()))["data"]["token"].toString();
            if (token.isEmpty())
            {
                sys::logError ("refreshToken: empty data");
                return;
            }
            CUserMgr::getInstance()->setToken (token.toStdString());
            if (done)
                done();
        }));
}

//==============================================================================
// Account service

// A new client drops what the old one still waits for.
void LoginData::makeClient()
{
    client = std::make_unique<CHttpInterface>();
    client->setListener (this);
}

void LoginData::login (int kind, const UserInfo& user)
{
    ++attempt;
    makeClient();
    pending = user;
    unreadableReplies = 0;
    CUserMgr::getInstance()->setLoginPending (true);
    if (client->sendLoginRequest (kind, pending))
        startTimer (longestWait);
    else
        onReply (kind, false, "登录接口异常！");
}

void LoginData::timerCallback()
{
    static const std::string message = "登录接口未响应";
    if (brokerOpen)
        return creditRefused (message);
    makeClient();
    onReply (AccountRequest::passwordLogin, false, message);
}

// What the service says about a user, over what was known of him before.
static bool parseUserInfo (const juce::var& data, UserInfo& user)
{
    if (data.getDynamicObject() == nullptr)
        return false;
    const auto text = [&data] (const char* name) { return data[name].toString().toStdString(); };
    const auto keep = [&text] (const char* name, std::string& target) { if (const auto value = text (name); ! value.empty()) target = value; };
    if (const auto name = data["username"].toString(); name.isNotEmpty())
        user.name = name;
    user.phone = data["phone"].toString();
    user.id = text ("userid");
    user.token = text ("token");
    user.s_token = text ("s_token");
    user.login_time = text ("login_time");
    user.is_wx_friend = int (data.getProperty ("is_wx_friend", 1)) != 0;
    user.appsso = data["appsso"].isObject() ? juce::JSON::toString (data["appsso"]) : juce::String();
    keep ("nickname", user.nickname);
    keep ("avatar", user.avatar);
    CUserMgr::getInstance()->setWxPicAddress (text ("wx_pic_address"));
    return ! user.token.empty();
}

void LoginData::onReply (int kind, bool ok, const std::string& text)
{
    stopTimer();
    CUserMgr::getInstance()->setLoginPending (false);
    if (! ok)
        return finish (false, text);

    juce::var content;
    if (! readJson (juce::String::fromUTF8 (text.c_str()), content) || content.getDynamicObject() == nullptr)
    {
        if (++unreadableReplies < mostUnreadableReplies && client->sendLoginRequest (kind, pending))
        {
            sys::logInfo ("parse login data. retry count : " + std::to_string (unreadableReplies) + ".");
            startTimer (longestWait);
            return;
        }
        sys::logError ("parse login data failed. retry count : " + std::to_string (unreadableReplies) + ".");
        return finish (false, "数据解析失败");
    }
    if (int (content["code"]) != 10000)
        return finish (false, content["msg"].toString().toStdString());

    auto user = pending;
    if (! parseUserInfo (content["data"], user))
        return finish (false, "登录数据异常！");
    const bool visitor = kind == AccountRequest::visitorLogin;
    user.loginType = visitor ? CUserMgr::visitor : CUserMgr::accountUser;
    user.level = visitor ? 1 : 2;
    user.firstLogin = user.last_exit_time.empty();
    user.loginReply = text;
    if (visitor)
        user.name.clear();
    pending = user;
    CUserMgr::getInstance()->setCurrentUser (user);
    CUserMgr::getInstance()->saveCurrentUser();
    if (kind == AccountRequest::passwordLogin)
        saveLoginData (user, text);

    const std::weak_ptr<void> owner (alive);
    finish (true, {});
    if (! owner.expired())
        connectMarketData();
}
