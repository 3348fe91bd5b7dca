// The user's own file and the service's side of the stock groups: what is kept, what is sent, what comes back, what it tells
// by itself.

#include <algorithm>
#include <utility>

#include "data/Answer.h"
#include "data/account/CUserMgr.h"
#include "data/mystock/MyStockInterFaceBase.h"
#include "data/quotes/GoodsInfo.h"
#include "mdlink/my_stocks.h"
#include "settings/Constants.h"
#include "settings/JsonFile.h"
#include "settings/ReadJson.h"
#include "sys/Log.h"

namespace
{
    // The answer code that takeAnswer meets with a new list and a second try before it refuses the
    // change.
    enum ServiceRefusal { refusedNoGroup = 1 };

    // What earlier versions kept: names and codes, without the service's numbers.
    MyStockGroups readOldCopy (const std::string& user)
    {
        // The service's ids and versions come with its next list; until then the groups from here
        // have none.
        MyStockGroups groups;
        std::vector<std::string> names;
        v1::QNdata_getMyStockGroups (user, names);
        for (const auto& name : names)
        {
            std::vector<v1::ObjInfo> stocks;
            v1::QNdata_getMyStockInfoWithName (user, name, MyStockInterFaceBase::maxStocks, stocks);
            // The old store kept the default group under a fixed key; it gets the name that the
            // rest of the program looks it up by.
            MyStockGroup group { .name = name == "__default" ? defaultGroupName() : juce::String (name) };
            for (const auto& stock : stocks)
                group.codes.push_back (juce::String (stock.code));
            groups.push_back (std::move (group));
        }
        return groups;
    }

    juce::String namesOf (const CodeList& codes)
    {
        // Counts before it cuts: five codes give three names and "等5只股票", three codes give three
        // names and no tail. A stock without a known name shows its code.
        constexpr int mostNames = 3;
        juce::StringArray names;
        for (const auto& code : codes)
        {
            const juce::String name (goodsInfoOf (code.toStdString()).name);
            names.add (name.isEmpty() ? code : name);
        }
        const auto count = names.size();
        names.removeRange (mostNames, count);
        return names.joinIntoString (juce::String (L"、")) + (count > mostNames ? L"等" + juce::String (count) + L"只股票" : juce::String());
    }

    // "未能添加到“观察”：浦发银行（股票数量已达上限）"
    juce::String textOf (const GroupChange& change, const juce::String& reason)
    {
        // Indexed by change.what, so the order of the texts has to follow the values of that enum.
        static constexpr const wchar_t* texts[] { L"“%”未能新建", L"未能改名为“%”", L"“%”未能删除", L"“%”未能移动",
                                                  L"未能添加到“%”", L"未能移出“%”", L"“%”的顺序未能保存" };
        auto text = juce::String (texts[change.what]).replace ("%", change.name);
        // A deleted group is named alone: its stocks would only lengthen the message.
        if (change.what != GroupChange::deleted && ! change.codes.empty())
            text << L"：" << namesOf (change.codes);
        if (reason.isNotEmpty())
            text << L"（" << reason << L"）";
        return change.isParked ? text + L"，修改已保留，下次启动时重试" : text;
    }
}

//==============================================================================
// the user's own file

static sys::fs::path fileOf (const juce::String& userName)
{
    return sys::userFolder (userName.toStdString()) / "myStocks.json";
}

MyStockInterFaceBase::User MyStockInterFaceBase::signedInUser()
{
    // With nobody signed in the id is empty, which readKept and goOn take as the sign to leave
    // file and service alone.
    if (const auto* current = CUserMgr::getInstance()->getCurrentUser())
        return { current->name, CUserMgr::getInstance()->getUserId(), CUserMgr::getInstance()->getToken() };
    return {};
}

void MyStockInterFaceBase::load_mystock()
{
    // The old subscription is closed while its key is still known, and only then is the user
    // replaced. Setting `underway` to 0 makes answerTo drop a late reply: number 7 no longer
    // equals 0, and the counter goes on from 7, so the next request is 8.
    if (const auto now = signedInUser(); ! isSameUser (now))
    {
        unsubscribe();
        underway = 0;                                   // what still comes is the other user's
        pause = shortestPause;
        user = now;
        readKept();
    }
    // Sent for the same user too, and before the service has answered: whoever listens can show
    // the kept groups at once.
    listeners.call (groupChanged, defaultGroupName(), defaultGroupName(), -1);
    requestAll();
}

// Leaves `mayWrite` false for a visitor and for a file that did not give a JSON object, so that
// keep() does not write over what could not be read. A file without "groups" is filled from the
// old copy.
void MyStockInterFaceBase::readKept()
{
    kept = KeptGroups();
    mayWrite = false;
    if (user.id.empty())                                // a visitor has none
        return;
    const auto content = readJsonObject (fileOf (user.name));
    mayWrite = content.isObject();
    kept = content.hasProperty ("groups") ? KeptGroups (content) : KeptGroups (readOldCopy (user.name.toStdString()));
}

void MyStockInterFaceBase::keep (sys::Written written)
{
    // Without leave to write, a caller who wants to hear of the result gets an error at once, so
    // that waitForService can still tell its listeners the truth.
    if (mayWrite)
        sys::writeLater (fileOf (user.name), juce::JSON::toString (kept.toVar()).toStdString(), std::move (written));
    else if (written != nullptr)
        written (std::make_error_code (std::errc::io_error));
}

//==============================================================================
// one request at a time

void MyStockInterFaceBase::requestAll()
{
    // Makes goOn ask for the list before it sends anything more. If a request is underway, the
    // loop there does not run now; the answer to that request calls goOn again and finds the flag.
    hasNewList = false;
    goOn();
}

// Works off the kept changes in order until a request is out or nothing is left. Accepting and
// refusing leave `underway` at 0, so the loop takes the next change; askForList and send go
// through answerTo, which sets it and ends the loop. The answer then calls goOn again.
void MyStockInterFaceBase::goOn()
{
    const auto now = signedInUser();
    if (now.id.empty() || ! isSameUser (now))           // another one's groups are loaded soon
        return;
    // The requests carry the token of now, not that of the time when the groups were loaded.
    user.token = now.token;
    while (underway == 0)
    {
        const auto* next = kept.getNext();
        // A change that concerns the user's file alone needs neither list nor service: it is
        // accepted with id 0 and no version.
        if (next != nullptr && isKeptHere (*next))
            accept (0, {});
        else if (! std::exchange (hasNewList, true))
            askForList (answerTo ([this] (const auto& answer) { return takeList (answer); }));
        else if (next == nullptr)
            return;
        else if (kept.isNextOverruled())
            refuse (L"其中有在其他设备上加入的股票");
        else
            send (*next, kept.getListWithNext(), answerTo ([this] (const auto& answer) { return takeAnswer (answer); }));
    }
}

// Gives the request a number and starts the time limit for it. `take` gets a JSON object and says
// whether it could be used; if not, the case is handled like a missing answer.
mdlink::Reply MyStockInterFaceBase::answerTo (std::function<bool (const juce::var&)> take)
{
    underway = ++requests;
    startTimer (longestAnswer);
    return bindReplyToMessageThread (alive, [this, take = std::move (take), request = underway] (std::string text, std::string, mdlink::getter_indicator)
    {
        // An answer after its time limit or after a change of user finds 0 or a higher number here
        // and is dropped.
        if (request != underway)
            return;
        // Both are cleared before goOn, whose loop runs only at 0 and which may start the timer
        // for the next request.
        underway = 0;
        stopTimer();
        if (const auto answer = parseJson (juce::String (text)); ! answer.isObject() || ! take (answer))
            return waitForService();
        goOn();
    });
}

// What was sent goes again, after a new list: that shows whether it had arrived.
void MyStockInterFaceBase::waitForService()
{
    sys::logError ("my stocks: no answer");
    // From here on a late answer to the timed-out request counts as foreign.
    underway = 0;
    // The listeners are told once the writing has ended, because the text says whether the changes
    // were saved. The weak owner keeps the callback from reaching a store that is gone by then.
    if (const auto waiting = kept.letAllWait(); ! waiting.empty())
        keep ([this, waiting, owner = std::weak_ptr<void> (alive)] (std::error_code error)
        {
            callOwner (owner, [this, waiting, error]
            {
                for (const auto& change : waiting)
                    listeners.call (refused, error ? L"自选股服务暂不可用，修改也未能保存" : L"自选股服务暂不可用，修改已保存，稍后自动同步", {}, change.tag);
            });
        });
    askAgainLater();
}

// Longer after each time that it was in vain.
void MyStockInterFaceBase::askAgainLater()
{
    // Cleared even when a request is underway: its answer leads to goOn, which then asks for the
    // list. The timer is left alone in that case, as it is measuring that request's time limit.
    hasNewList = false;
    if (underway != 0)
        return;
    startTimer (pause);
    // The waits are shortestPause, then twice and four times that, up to longestPause. takeList
    // and a change of user set it back.
    pause = std::min (pause * 2, longestPause);
}

// One timer serves two purposes, and `underway` tells them apart: the time limit of a request, or
// the pause before the next attempt.
void MyStockInterFaceBase::timerCallback()
{
    stopTimer();
    if (underway != 0)
        waitForService();
    else
        goOn();
}

// Posted, so that a caller has the result of its change before it hears of the service's.
void MyStockInterFaceBase::tell (int notice, int tag, const juce::String& text)
{
    callOwner (alive, [this, notice, tag, text] { listeners.call (notice, text, {}, tag); });
}

//==============================================================================
// what the service answers

bool MyStockInterFaceBase::takeList (const juce::var& answer)
{
    // It is asked for several times while somebody signs in.
    if (const auto text = juce::JSON::toString (answer, true); std::exchange (loggedList, text) != text)
        sys::logInfo ("get my stock data:" + text.toStdString());

    MyStockGroups list;
    // An answer without "code" counts as good. Returning false sends answerTo into waitForService,
    // and the kept list stays as it was.
    if (int (answer.getProperty ("code", 0)) != 0 || ! readList (answer, list))
        return false;
    kept.takeList (std::move (list));
    keep();
    listeners.call (groupChanged, defaultGroupName(), defaultGroupName(), -1);
    // The pause goes back only if the subscription has lasted until this list. If each new one
    // broke at once, list and subscription would otherwise chase each other at the shortest pause.
    if (subscriptionKey == user.id)
        pause = shortestPause;
    else
        subscribe();
    return true;
}

// True even for a refusal: the service did answer, so goOn may continue without a pause.
bool MyStockInterFaceBase::takeAnswer (const juce::var& answer)
{
    const auto next = *kept.getNext();
    const int code = answer.getProperty ("code", 0);
    if (code == 0)
    {
        hasNewList = hasNewList && next.what != GroupChange::made;      // it may have been made elsewhere, and hold stocks
        // The id and version may stand in "data" or the version at the top level; a missing id
        // becomes 0.
        const auto& group = answer["data"];
        accept (group["id"], (group.isObject() ? group : answer)["version"].toString());
    }
    else if (code == refusedNoGroup && std::exchange (goneGroup, next.group) != next.group)
        hasNewList = false;                             // deleted elsewhere: the new list says what becomes of its stocks
    else
    {
        // The last key that holds text wins: with text in both "data" and "message", the one in
        // "message" is shown.
        juce::String reason;
        for (const auto* key : { "data", "message", "msg" })
            reason = answer[key].isString() ? answer[key].toString() : reason;
        hasNewList = false;
        refuse (reason);
    }
    return true;
}

void MyStockInterFaceBase::accept (int id, const juce::String& version)
{
    // A copy, because it is still read after acceptNext has changed the queue it came from.
    const auto change = *kept.getNext();
    kept.acceptNext (id, version);
    keep();
    // The caller of a change that had to wait was told so in waitForService; a second result for
    // the same tag would come unexpected.
    if (! change.hasWaited)
        tell (accepted, change.tag, {});
}

void MyStockInterFaceBase::refuse (const juce::String& reason)
{
    const auto change = kept.refuseNext();
    const auto text = textOf (change, reason);
    sys::logError ("my stocks: " + text.toStdString());
    keep();
    // Whoever shows a group that was renamed follows it back to its name.
    const auto* group = change.what == GroupChange::renamed ? findGroup (getGroups(), change.group) : nullptr;
    // If renaming "A" to "B" is refused, listeners get "A" as the name that holds and "B" as the
    // one to leave. In other cases both are the default group.
    listeners.call (groupChanged, group != nullptr ? group->name : defaultGroupName(), group != nullptr ? change.name : defaultGroupName(), -1);
    tell (refused, change.tag, text);
}

//==============================================================================
// what the service is asked

void MyStockInterFaceBase::askForList (const mdlink::Reply& reply)
{
    zxg::getAll (user.id, user.token, reply);
}

bool MyStockInterFaceBase::readList (const juce::var& answer, MyStockGroups& list) const
{
    list = readGroups (answer["data"]);
    // Checked after reading, so `list` may be filled even when the result is false; takeList then
    // throws it away.
    return answer["data"].isArray();
}

void MyStockInterFaceBase::send (const GroupChange& change, const MyStockGroups& list, const mdlink::Reply& reply)
{
    // The id and version come from the list without this change, the one the service is known to
    // have. A group that is not in it goes out with id 0 and version "0".
    const auto* known = findGroup (kept.getList(), change.group);
    const auto uploadGroup = [&] (zxg::operateType type)
    {
        zxg::uploadGroup (user.id, user.token, type, known != nullptr ? known->id : 0, change.name.toStdString(),
                          (known != nullptr ? known->version : "0").toStdString(), reply);
    };
    switch (change.what)
    {
        case GroupChange::made:     return uploadGroup (zxg::groupAdded);
        case GroupChange::renamed:  return uploadGroup (zxg::groupChanged);
        case GroupChange::deleted:  return uploadGroup (zxg::groupDeleted);
        case GroupChange::ordered:
        {
            // The whole order is sent, taken from the list in which the change is already made.
            std::vector<int> ids;
            for (const auto& group : list)
                ids.push_back (group.id);
            return zxg::setGroupSort (user.id, user.token, ids, reply);
        }
        // All changes to a group's stocks, also their order, send its complete list of codes
        // rather than the difference. An emptied group is sent as a single comma.
        default:
            const auto codes = joined (findGroup (list, change.group)->codes);
            zxg::uploadStockList (user.id, user.token, change.group, codes.isEmpty() ? "," : codes.toStdString(), reply);
    }
}

//==============================================================================
// what it tells by itself

void MyStockInterFaceBase::subscribe()
{
    // Set before the call, so that a notice can be matched to it: one that belongs to an earlier
    // key is ignored.
    subscriptionKey = user.id;
    zxg::subscribe (subscriptionKey, bindReplyToMessageThread (alive, [this, key = subscriptionKey] (std::string text, std::string, mdlink::getter_indicator status)
    {
        if (key != subscriptionKey)
            return;
        if (status == mdlink::indicatorBroken)
        {
            unsubscribe();                              // the next list brings it back
            return askAgainLater();
        }
        sys::logInfo ("subscribe my stock data:" + text);
        // The push is used only as a hint that something changed; the groups themselves come with
        // the list that is asked for.
        if (parseJson (juce::String (text))["data"]["nodePath"].toString().contains ("OptionalStock"))
            requestAll();
    }));
}

void MyStockInterFaceBase::unsubscribe()
{
    // The key is cleared as it is handed over, so a second call does nothing and takeList sees
    // that it has to subscribe again.
    if (! subscriptionKey.empty())
        zxg::unsubscribe (std::exchange (subscriptionKey, {}));
}

MyStockInterFaceBase::~MyStockInterFaceBase()           { unsubscribe(); }
