/*
 * Keeps the current user, the list of remembered ones and what the services say about the current
 * one. setCurrentUser switches between the visitor's record and the account's, drops what belonged
 * to the former user and notifies the monitors. The remembered users are loaded from an XML file
 * at the start and written back by saveUsers. refreshUserData, called with a rising count, sends
 * the requests; their answers pass through answerTo, which drops those for a former user, and end
 * in handleMessage.
 */
#include "data/account/CUserMgr.h"

#include <algorithm>

#include "data/Answer.h"
#include "data/account/TerminalInfo.h"
#include "mdlink/account.h"
#include "settings/CustomMgr.h"
#include "settings/ReadJson.h"
#include "sys/Files.h"
#include "sys/Log.h"
#include "sys/Machine.h"
#include "sys/Nesting.h"
#include "sys/Writer.h"

static constexpr std::size_t mostSavedUsers = 10;
static const juce::String fileVersion ("20180502");             // older files have another form
static sys::fs::path savedUsersFile()  { return sys::programFile ("set.xml"); }

CUserMgr::CUserMgr() : deviceId (sys::deviceId())
{
    visitorRecord.loginType = visitor;
    loadUsers();
    // The function captures this object, so the destructor has to take it back.
    CustomMgr::useUserName ([this] { return getUserName(); });
}

CUserMgr::~CUserMgr()
{
    CustomMgr::useUserName ({});
    // From here on, answers still under way find no owner and are dropped.
    alive.reset();
    saveUsers();
}

//==============================================================================
// The user now

UserInfo* CUserMgr::getCurrentUser()
{
    // Points into this object and depends on loginType: each type other than nobody and visitor
    // shares accountRecord. A pointer kept over a change of login may show the wrong record.
    return loginType == nobody ? nullptr : loginType == visitor ? &visitorRecord : &accountRecord;
}

void CUserMgr::setCurrentUser (const UserInfo& user)
{
    // Both are read before loginType changes, as the getters look at the record that it selects.
    const auto id = getUserId();
    const int level = getUserLevel();
    // Has to come before the copy below: afterwards it would wipe the password of the new user as
    // well.
    if (id != user.id)
        forgetPasswords();
    loginType = user.loginType;
    if (loginType != nobody)
        *getCurrentUser() = user;
    if (loginType == accountUser)
    {
        lastLoginType = loginType;
        addSavedUser (user, true);
    }
    // A new token or nickname under the same id and level ends here: tags and trade accounts stay,
    // and the monitors hear nothing.
    if (id == getUserId() && level == getUserLevel())
        return;
    userTags.clear();
    tradeAccounts.clear();
    userState = 0;
    notifyMonitors (userChanged, {}, {});
}

int CUserMgr::getUserLevel()
{
    const auto* user = getCurrentUser();
    // Bit 0x400 is masked out, so 0x403 counts as 3, and a change of that bit alone is no change
    // of level for setCurrentUser. Without a user the level is 1.
    return user != nullptr ? user->level & ~0x400 : 1;
}

std::string CUserMgr::getUserId()       { const auto* user = getCurrentUser(); return user != nullptr ? user->id : std::string(); }
std::string CUserMgr::getToken()        { const auto* user = getCurrentUser(); return user != nullptr ? user->token : std::string(); }
juce::String CUserMgr::getUserName()    { const auto* user = getCurrentUser(); return user != nullptr ? user->name : juce::String(); }
std::string CUserMgr::getMacAddress() const  { return ::getMacAddress(); }

void CUserMgr::setToken (const std::string& token)
{
    if (auto* user = getCurrentUser(); user != nullptr && ! token.empty())
        user->token = token;
}

void CUserMgr::notifyMonitors (eMonitorEventType type, const juce::String& first, const juce::String& second)
{
    monitors.call (type, first, second);
}

//==============================================================================
// Remembered users

void CUserMgr::addSavedUser (const UserInfo& user, bool toFront)
{
    if (user.name.isEmpty())
        return;
    // The name is the key. A known user is overwritten in place and moved to the front, whatever
    // toFront says; splice moves the node itself, so pointers to it stay valid.
    if (const auto known = std::ranges::find (savedUsers, user.name, &UserInfo::name); known != savedUsers.end())
    {
        *known = user;
        savedUsers.splice (savedUsers.begin(), savedUsers, known);
        return;
    }
    savedUsers.insert (toFront ? savedUsers.begin() : savedUsers.end(), user);
    // Drops the last one. With toFront that is the user at the end of the list; without it, an
    // eleventh user is put at the end and goes again at once.
    if (savedUsers.size() > mostSavedUsers)
        savedUsers.pop_back();
}

// The pointer leads into the list, so changes through it are changes of the remembered user. It
// ends with the entry.
UserInfo* CUserMgr::findSavedUser (const std::string& name)
{
    const auto known = std::ranges::find (savedUsers, juce::String::fromUTF8 (name.c_str()), &UserInfo::name);
    return name.empty() || known == savedUsers.end() ? nullptr : &*known;
}

UserInfo* CUserMgr::getSavedUser (unsigned index)
{
    return index < savedUsers.size() ? &*std::next (savedUsers.begin(), index) : nullptr;
}

void CUserMgr::removeSavedUser (const juce::String& name)
{
    savedUsers.remove_if ([&] (const UserInfo& user) { return user.name == name; });
}

std::string CUserMgr::getLastExitTime (const std::string& name)
{
    const auto* user = findSavedUser (name);
    return user != nullptr ? user->last_exit_time : std::string();
}

void CUserMgr::forgetPasswords()
{
    accountRecord.password.clear();
    for (auto& user : savedUsers)
        user.password.clear();
    // Called after the wipe, so the functions find the passwords already gone from these records.
    onPasswordsForgotten.call();
}

void CUserMgr::saveCurrentUser()
{
    auto* user = getCurrentUser();
    if (user == nullptr)
        return;
    // While a login is pending, the exit time from before stays.
    if (! loginPending)
        user->stampExitTime();
    // Only refreshes an entry that is there: a user removed from the list doesn't come back
    // through this.
    if (auto* saved = findSavedUser (user->name.toStdString()))
        *saved = *user;
    saveUsers();
}

void CUserMgr::saveUsers()
{
    // Set by loadUsers. When the old file couldn't be taken over, it is left as it is rather than
    // replaced by a shorter list.
    if (! mayWriteUsers)
        return;
    juce::XmlElement root ("property");
    root.createNewChildElement ("version")->addTextElement (fileVersion);
    if (! savedUsers.empty())
        root.createNewChildElement ("userTypeLastLogin")->addTextElement (juce::String (lastLoginType));
    for (const auto& user : savedUsers)
    {
        // Such a user stays in the list while the program runs but isn't in the file, and so is
        // gone at the next start.
        if (! user.remember_psw)
            continue;
        auto* element = root.createNewChildElement ("user");
        element->setAttribute ("wx_unionid", user.wx_unionid);
        // The name is stored enciphered; password and token aren't stored at all.
        element->setAttribute ("name", juce::String (mdlink::sm4Encrypt (user.name.toStdString())));
        element->setAttribute ("nick_name", juce::String::fromUTF8 (user.nickname.c_str()));
        element->setAttribute ("head_portraits", juce::String::fromUTF8 (user.avatar.c_str()));
        element->setAttribute ("remember_psw", int (user.remember_psw));
        element->setAttribute ("auto_login", int (user.auto_login));
        element->setAttribute ("message_service", juce::String::fromUTF8 (user.message_service.c_str()));
        element->setAttribute ("last_exit_time", juce::String (user.last_exit_time));
        element->setAttribute ("unRead_message", user.unreadMessages);
        element->setAttribute ("unRead_notice", user.unreadNotices);
        element->setAttribute ("img", "");
    }
    root.createNewChildElement ("visitor")->setAttribute ("last_exit_time", juce::String (visitorRecord.last_exit_time));
    sys::writeLater (savedUsersFile(), root.toString().toStdString(), {}, 0600);
}

void CUserMgr::loadUsers()
{
    savedUsers.clear();
    std::unique_ptr<juce::XmlElement> root;
    mayWriteUsers = sys::readKept (savedUsersFile(), "登录账号", [&root] (const std::string& text)
    {
        // The depth is checked first, because the parser calls itself for each level and a very
        // deep text could exhaust the stack.
        root = sys::isXmlTooDeep (text) ? nullptr : juce::parseXML (juce::String::fromUTF8 (text.c_str()));
        return root != nullptr && root->hasTagName ("property");
    });
    // Versions are dates of eight digits, so comparing them as text orders them by time:
    // "20180501" is below "20180502". A missing version is empty and counts as older too.
    if (root == nullptr || ! root->hasTagName ("property") || root->getChildElementAllSubText ("version", {}).compare (fileVersion) < 0)
        return;

    const auto textOf = [] (const juce::XmlElement& element, const char* name) { return element.getStringAttribute (name).toStdString(); };
    for (const auto* element : root->getChildIterator())
    {
        if (element->hasTagName ("userTypeLastLogin"))
            lastLoginType = element->getAllSubText().getIntValue();
        else if (element->hasTagName ("visitor"))
            visitorRecord.last_exit_time = textOf (*element, "last_exit_time");
        else if (element->hasTagName ("user") && element->getStringAttribute ("name").isNotEmpty())
        {
            UserInfo user;
            user.wx_unionid = element->getStringAttribute ("wx_unionid");
            user.name = juce::String::fromUTF8 (mdlink::sm4Decrypt (textOf (*element, "name")).c_str());
            if (user.name.isEmpty() && mdlink::sm4Encrypt ({}).empty())
                mayWriteUsers = false;                          // the key is out of reach: whoever stands there would be lost
            user.nickname = textOf (*element, "nick_name");
            user.avatar = textOf (*element, "head_portraits");
            user.remember_psw = element->getBoolAttribute ("remember_psw");
            user.auto_login = element->getBoolAttribute ("auto_login");
            user.id = textOf (*element, "id");
            user.message_service = textOf (*element, "message_service");
            user.last_exit_time = textOf (*element, "last_exit_time");
            user.setUnreadCounts (element->getIntAttribute ("unRead_notice"), element->getIntAttribute ("unRead_message"));
            // Appended, so that different users keep the order of the file. One whose name came
            // out empty isn't taken.
            addSavedUser (user, false);
        }
    }
}

//==============================================================================
// What the services say

// The visitor is unknown to them.
bool CUserMgr::isServedUser()
{
    return loginType != nobody && loginType != visitor;
}

mdlink::ServiceCallback CUserMgr::answerTo (std::function<void (const juce::var&)> use)
{
    // The id is taken when the request is made and compared when the answer comes, so a reply for
    // one user is never applied to the next. Failed requests and replies that are no JSON object
    // are dropped without a word.
    return bindReplyToMessageThread (alive, [this, use, id = getUserId()] (std::string answer, std::string, mdlink::getter_indicator indicator)
    {
        juce::var reply;
        if (indicator == mdlink::indicatorDone && id == getUserId()
            && readJson (juce::String::fromUTF8 (answer.c_str()), reply) && reply.isObject())
            use (reply);
    });
}

void CUserMgr::refreshUserData (int count)
{
    if (count % 2 == 0)
        requestTagWithUser();
    if (count % 10 == 0)
        requestTradeAccount();
    // The divisor lies between 1440 and 1499 and changes after each hit. With a jitter of 25 the
    // request goes out at count 1465; if 10 is drawn then, the next one comes at 2900, twice 1450.
    // Count 0 sets off all three requests.
    if (count % (1440 + refreshJitter) == 0)
    {
        requestRefineTag();
        refreshJitter = juce::Random::getSystemRandom().nextInt (60);       // not all terminals in the same minute
    }
}

void CUserMgr::requestTagWithUser()
{
    if (! isServedUser())
    {
        userState = 0;
        return;
    }
    // isServedUser has ruled out nobody, so getCurrentUser isn't null here.
    mdlink::QNdata_getTagWithUser2 (getCurrentUser()->phone.toStdString(), answerTo ([this] (const juce::var& reply)
    {
        // Another code gives an empty text, which handleMessage reads as state 0.
        const auto data = int (reply["code"]) == 0 ? reply["data"].toString() : juce::String();
        handleMessage (stCommandMessage (10025, 0, data.toStdString()));
    }));
}

void CUserMgr::requestRefineTag()
{
    if (! isServedUser())
    {
        userTags.clear();
        return;
    }
    mdlink::QNdata_getRefineTag (getUserId(), answerTo ([this] (const juce::var& reply)
    {
        // Without a true state the text is empty and so no list: handleMessage then keeps the tags
        // that it has.
        const auto data = reply["state"] ? juce::JSON::toString (reply["data"]) : juce::String();
        handleMessage (stCommandMessage (10026, 0, data.toStdString()));
    }));
}

void CUserMgr::requestTradeAccount()
{
    // Cleared before the request, so a refused or lost one leaves no accounts rather than old
    // ones.
    tradeAccounts.clear();
    if (isServedUser())
        broker::getTradeAccount (getUserId(), answerTo ([this] (const juce::var& reply)
        {
            if (reply["state"])
                handleMessage (stCommandMessage (10027, 0, juce::JSON::toString (reply["data"]).toStdString()));
        }));
}

// Called directly by the answers above, not through a message queue. Code 10025 carries a bare
// number, 10026 and 10027 a JSON array; another kind of message is ignored.
void CUserMgr::handleMessage (const juce::Message& message)
{
    const auto* command = dynamic_cast<const stCommandMessage*> (&message);
    if (command == nullptr)
        return;
    const auto text = juce::String::fromUTF8 (command->text.c_str());
    if (command->code == 10025)
    {
        // Asked for again and again, so the monitors only hear of a state that differs from the
        // last.
        if (const int state = text.getIntValue(); state != userState)
        {
            userState = state;
            notifyMonitors (stateChanged, "0", "2");
        }
        return;
    }

    juce::var list;
    // Checked before the lists below are cleared: a text that can't be read leaves them as they
    // were.
    if (! readJson (text, list) || ! list.isArray())
        return;
    const auto textOf = [] (const juce::var& entry, const char* name) { return entry[name].toString().toStdString(); };
    if (command->code == 10026)
    {
        userTags.clear();
        for (const auto& entry : *list.getArray())
        {
            const int type = entry["tagType"].toString().getIntValue();
            // A missing tagType also reads as 0, so it is the param object that decides whether
            // there is something to take.
            if (const auto param = entry["param"]; type == 0 && param.isObject())
            {
                const auto live = param["combatLive"].toString(), selection = param["selectedStc"].toString();
                // "1019" gives 2, "1018" or nothing gives 1, and another value keeps the state
                // from before. The next line works the same way with its own values.
                liveState = live == "1019" ? 2 : live.isEmpty() || live == "1018" ? 1 : liveState;
                stockSelectionState = selection.isEmpty() || selection == "1024" ? 0 : selection == "1025" ? 1 : stockSelectionState;
            }
            // Entries of every type are kept, also those that set no state above.
            userTags.push_back ({ type, textOf (entry, "tagValue"), textOf (entry, "tagTypeName"), textOf (entry, "tagValueName") });
        }
    }
    else if (command->code == 10027)
    {
        tradeAccounts.clear();
        for (const auto& entry : *list.getArray())
            tradeAccounts.push_back ({ textOf (entry, "account"), textOf (entry, "name"), textOf (entry, "brokerName"),
                                       textOf (entry, "token"), bool (entry["main"]) });
    }
}
