// The server's side of the stock groups: what is sent, what comes back, what it tells by itself.

#include <algorithm>
#include <utility>

#include "data/Answer.h"
#include "data/mystock/MyStockInterFaceBase.h"
#include "mdlink/my_stocks.h"
#include "settings/Constants.h"
#include "settings/ReadJson.h"
#include "sys/Log.h"

namespace
{
    std::string joined (const CodeList& codes)
    {
        juce::StringArray all;
        for (const auto& code : codes)
            all.add (code);
        return all.joinIntoString (",").toStdString();
    }

    juce::var parsed (const std::string& text)          { return parseJson (juce::String (text)); }

    juce::String textOf (const juce::var& object, const char* key, const char* otherwise)
    {
        return object.getProperty (key, otherwise).toString();
    }

    // "user/OptionalStock/A/" as its parts from "OptionalStock" on; empty when the notice is about something else.
    juce::StringArray stockPath (const juce::var& notice)
    {
        auto path = juce::StringArray::fromTokens (notice["data"].getProperty ("nodePath", {}).toString(), "\\ /", "");
        path.removeEmptyStrings();
        const int start = path.indexOf ("OptionalStock");
        path.removeRange (0, start >= 0 ? start : path.size());
        return path;
    }
}

//==============================================================================
void MyStockInterFaceBase::releaseModify (int change, const juce::String& name, const MyStockGroup& group, int tag)
{
    if (user.id.empty())                                // a visitor's groups stay here
        return;
    if (serverUnreadable)
    {
        sys::logError ("interface error, MyStockInterFaceBase::releaseModify");
        reportUpload (-1, tag, juce::String::fromUTF8 ("自选股服务暂不可用，修改未同步"));
        return;
    }

    if (change == orderChanged)
        sendOrder();
    else if (group.id == 0 && change != groupAdded)     // its creation is under way: the server's id comes with the answer
        waiting.push_back ({ change, name, group, tag });
    else if (change == codesChanged)
        sendCodes (group, tag);
    else if (change == groupAdded || change == groupDeleted || change == groupChanged)
        sendGroup (change, name, group, tag);
}

void MyStockInterFaceBase::sendGroup (int change, const juce::String& name, const MyStockGroup& group, int tag)
{
    ++sentChanges;
    zxg::uploadGroup (user.id, signedInUser().token, zxg::operateType (change), group.id, name.toStdString(),
                      group.version.toStdString(),
                      bindReplyToMessageThread (alive, [this, change, name, tag, asked = user] (std::string text, std::string, mdlink::getter_indicator)
    {
        if (! isSameUser (asked))
            return;
        const auto reply = parsed (text);
        const juce::String what (change == groupDeleted ? "delete" : "modify");
        if (! reply.isObject())
        {
            sys::logError ((what + " mystock group(" + name + ") fail(data empty)").toStdString());
            reportUpload (-1, tag, juce::String::fromUTF8 ("自选股服务没有应答"));
            return;
        }
        const int code = reply.getProperty ("code", 0);
        if (code != 0)
        {
            const auto why = reply["data"].toString();
            sys::logError ((what + " mystock group(" + name + ") fail(code:" + juce::String (code) + ")").toStdString());
            refuseWaiting (name, why);
            reportUpload (code, tag, why);
            return;
        }
        reportUpload (0, tag, {});
        if (change != groupDeleted)
            postMessage (new CommandMessage (CommandMessage::groupUploaded, juce::JSON::toString (reply["data"]).toStdString()));
    }));
}

void MyStockInterFaceBase::sendCodes (const MyStockGroup& group, int tag)
{
    const auto codes = group.codes.empty() ? std::string (",") : joined (group.codes);
    ++sentChanges;
    zxg::uploadStockList (user.id, signedInUser().token, group.id, codes,
                          bindReplyToMessageThread (alive, [this, name = group.name, codes, tag, asked = user] (std::string text, std::string, mdlink::getter_indicator)
    {
        const auto reply = parsed (text);
        if (! isSameUser (asked))
            return;
        if (! reply.isObject())
        {
            reportUpload (-1, tag, juce::String::fromUTF8 ("自选股服务没有应答"));
            return;
        }
        const int code = reply.getProperty ("code", 0);
        if (code != 0)
            sys::logError ("modify stocks(" + codes + ") in " + name.toStdString() + " fail(code:" + std::to_string (code) + ")");
        else if (auto* changed = find (name))
            changed->fullVersion = textOf (reply, "version", "0");
        reportUpload (code, tag, textOf (reply, "message", ""));
    }));
}

void MyStockInterFaceBase::sendOrder()
{
    std::vector<int> ids;
    for (const auto& group : groups)
        ids.push_back (group.id);
    orderWaits = std::find (ids.begin(), ids.end(), 0) != ids.end();
    if (orderWaits)
        return;
    ++sentChanges;
    zxg::setGroupSort (user.id, signedInUser().token, ids, {});
}

// Posted, so that a caller has the result of its change before it hears of the server's.
void MyStockInterFaceBase::reportUpload (int code, int tag, const juce::String& text)
{
    callOwner (alive, [this, code, tag, text]
    {
        if (code == 0)
        {
            notifyListeners (accepted, {}, {}, tellListeners, tag);
            return;
        }
        if (! serverUnreadable)
            requestAll();
        if (text.isNotEmpty())
            notifyListeners (refused, text, {}, tellListeners, tag);
    });
}

void MyStockInterFaceBase::refuseWaiting (const juce::String& groupName, const juce::String& text)
{
    std::vector<Waiting> kept;
    for (auto& entry : waiting)
        if (groupName.isEmpty() || entry.group.name.equalsIgnoreCase (groupName))
            reportUpload (-1, entry.tag, text);
        else
            kept.push_back (std::move (entry));
    waiting = std::move (kept);
}

void MyStockInterFaceBase::refuseReplaced()
{
    refuseWaiting ({}, juce::String::fromUTF8 ("自选股已更新，刚才的修改未保存，请重试"));
}

//==============================================================================
void MyStockInterFaceBase::requestAll()
{
    if (user.id.empty())
        return;
    zxg::getAll (user.id, signedInUser().token,
                 bindReplyToMessageThread (alive, [this, asked = user, before = sentChanges] (std::string text, std::string, mdlink::getter_indicator)
    {
        if (isSameUser (asked))
            acceptAllReply (text, before);
    }));
}

void MyStockInterFaceBase::acceptAllReply (const std::string& text, unsigned sentBefore)
{
    const auto reply = parsed (text);
    if (reply.isVoid())
    {
        serverUnreadable = true;
        refuseWaiting ({}, juce::String::fromUTF8 ("自选股服务暂不可用，修改未同步"));
        askAgainLater();
    }
    else if (reply.isObject())
    {
        serverUnreadable = false;
        if (sentBefore == sentChanges)
            handleMessage (CommandMessage (CommandMessage::allGroups, text));
        else
            requestAll();                                // it would take the user's latest change back
    }
}

void MyStockInterFaceBase::handleMessage (const juce::Message& message)
{
    const auto* command = dynamic_cast<const CommandMessage*> (&message);
    if (command == nullptr)
        return;
    if (const auto content = parsed (command->text); content.isObject())
    {
        if (command->command == CommandMessage::allGroups)
            mergeAll (content);
        else if (command->command == CommandMessage::groupUploaded)
            takeUploadedGroup (content);
        else if (command->command == CommandMessage::pushed)
            takePush (content);
    }
}

// The server's list replaces the local one, group for group.
void MyStockInterFaceBase::mergeAll (const juce::var& reply)
{
    // It is asked for several times while somebody signs in.
    if (const auto text = juce::JSON::toString (reply, true); std::exchange (loggedGroups, text) != text)
        sys::logInfo ("get my stock data:" + text.toStdString());
    const auto* all = reply["data"].getArray();
    if (int (reply.getProperty ("code", 0)) != 0 || all == nullptr)
        return askAgainLater();

    groups.clear();
    refuseReplaced();
    for (const auto& entry : *all)
    {
        MyStockGroup group { .id = entry.getProperty ("groupId", 0), .name = entry["groupName"].toString(),
                             .codes = {}, .version = textOf (entry, "version", "0"), .fullVersion = textOf (entry, "fullVersion", "0") };
        if (group.name.isEmpty())
            continue;
        if (const auto codes = entry["codes"].toString(); codes.length() >= 6)
            for (const auto& code : juce::StringArray::fromTokens (codes, ",", ""))
                if (code.isNotEmpty())
                    group.codes.push_back (code);
        updateGroup (group, tellNobody);
    }

    const auto first = std::find_if (groups.begin(), groups.end(), [] (const auto& g) { return g.name == defaultGroupName(); });
    if (first != groups.end())
    {
        std::rotate (groups.begin(), first, first + 1);
        updateGroup (MyStockGroup (groups.front()), tellListeners);
    }
    else
    {
        const MyStockGroup standard { .name = defaultGroupName() };
        groups.insert (groups.begin(), standard);
        // Sent once for each load: a server that refuses it would be asked for ever.
        notifyListeners (groupAdded, standard.name, standard, std::exchange (defaultGroupSent, true) ? tellListeners : tellAll, -1);
    }
    if (subscriptionKey == user.id)
        pause = shortestPause;
    else
        subscribe();
}

void MyStockInterFaceBase::takeUploadedGroup (const juce::var& reply)
{
    auto name = reply["groupName"].toString();
    const auto* known = find (name);
    const int id = reply.getProperty ("id", known != nullptr ? known->id : 0);
    if (id == 0)
        return requestAll();                            // the list tells it
    const auto version = textOf (reply, "version", "0");

    // What was done to the group meanwhile can go out now. It may have been renamed on the way.
    std::vector<Waiting> kept, ready;
    for (auto& entry : waiting)
    {
        if (! entry.group.name.equalsIgnoreCase (name))
        {
            kept.push_back (std::move (entry));
            continue;
        }
        entry.group.id = id;
        entry.group.version = version;
        if (entry.change == groupChanged)
            name = entry.name;
        ready.push_back (std::move (entry));
    }
    waiting = std::move (kept);

    if (auto* group = find (name))
    {
        group->id = id;
        group->version = version;
        if (group->fullVersion.isEmpty())
            group->fullVersion = "1";
    }
    for (const auto& entry : ready)
        releaseModify (entry.change, entry.name, entry.group, entry.tag);
    if (orderWaits)
        sendOrder();
}

//==============================================================================
void MyStockInterFaceBase::subscribe()
{
    if (user.id.empty())
        return;
    subscriptionKey = user.id;
    zxg::subscribe (subscriptionKey, bindReplyToMessageThread (alive, [this, key = subscriptionKey] (std::string text, std::string, mdlink::getter_indicator status)
    {
        if (key != subscriptionKey)
            return;
        if (status == mdlink::indicatorBroken)
        {
            unsubscribe();
            askAgainLater();
        }
        else
            postMessage (new CommandMessage (CommandMessage::pushed, text));
    }));
}

// Longer after each time that it was in vain.
void MyStockInterFaceBase::askAgainLater()
{
    if (isTimerRunning())
        return;
    startTimer (pause);
    pause = std::min (pause * 2, longestPause);
}

void MyStockInterFaceBase::timerCallback()
{
    stopTimer();
    requestAll();
}

void MyStockInterFaceBase::unsubscribe()
{
    if (! subscriptionKey.empty())
        zxg::unsubscribe (std::exchange (subscriptionKey, {}));
}

void MyStockInterFaceBase::takePush (const juce::var& notice)
{
    sys::logInfo ("subscribe my stock data:" + juce::JSON::toString (notice, true).toStdString());
    const int code = notice.getProperty ("code", 0);
    const auto path = stockPath (notice);
    if (path.isEmpty())
        return;
    if (code == 1101 || code == 1103)
        requestAll();
    else if (code == 1102 && path[1] != defaultGroupName())
        deleteGroup (path[1], tellListeners);
}
