#include "data/mystock/MyStockOperTessin.h"

#include <algorithm>

#include "data/Answer.h"
#include "data/account/CUserMgr.h"
#include "mdlink/my_stocks.h"
#include "settings/Constants.h"
#include "settings/ReadJson.h"
#include "sys/Log.h"

MyStockOperTessin::MyStockOperTessin()                  { channelId = "tessIn"; }

void MyStockOperTessin::requestAll()
{
    if (user.id.empty())
        return;
    zxg::getStockList (user.id, signedInUser().token, 0, channelId.toStdString(),
                       bindReplyToMessageThread (alive, [this, asked = user, before = sentChanges] (std::string text, std::string, mdlink::getter_indicator)
    {
        if (isSameUser (asked))
            acceptAllReply (text, before);
    }));
}

void MyStockOperTessin::handleMessage (const juce::Message& message)
{
    const auto* command = dynamic_cast<const CommandMessage*> (&message);
    if (command == nullptr || command->command != CommandMessage::allGroups)
        return;
    const auto reply = parseJson (juce::String (command->text));
    sys::logInfo ("get my stock data:" + command->text);
    const auto* items = reply["data"]["items"].getArray();
    if (int (reply.getProperty ("code", 0)) != 0 || items == nullptr)
        return;

    CodeList codes;
    for (const auto& item : *items)
        if (int (item["status"]) > 0)
            codes.push_back ((int (item["marketid"]) == 1 ? "SH" : "SZ") + item["scode"].toString());
    setDefaultGroupCodes (codes, tellListeners);
}

int MyStockOperTessin::setDefaultGroupCodes (const CodeList& codes, int flags)
{
    auto* group = find (defaultGroupName());
    if (group == nullptr)
        return noSuchGroup;
    group->codes = codes;
    notifyListeners (codesChanged, group->name, MyStockGroup (*group), flags, 0);
    return done;
}

int MyStockOperTessin::createGroup (MyStockGroup& wanted, bool add, int tag)
{
    const int result = MyStockInterFaceBase::createGroup (wanted, add, tag);
    if (result == done)
        save_mystock();
    return result;
}

int MyStockOperTessin::addStocks (const juce::String&, const CodeList& codes, const juce::String& groupName, int tag)
{
    auto* group = find (groupName);
    if (const int refusal = insertOnTop (codes, group))
        return refusal;
    notifyListeners (codesAdded, groupName, MyStockGroup (*group), tellAll, tag);
    return done;
}

int MyStockOperTessin::removeStocks (const CodeList& codes, const juce::String& groupName, int tag)
{
    auto* group = find (groupName);
    if (group == nullptr)
        return noSuchGroup;
    auto removed = *group;
    removed.codes.clear();
    for (const auto& code : codes)
    {
        const auto found = std::find_if (group->codes.begin(), group->codes.end(), [&] (const auto& c) { return c.equalsIgnoreCase (code); });
        if (found != group->codes.end())
        {
            removed.codes.push_back (*found);
            group->codes.erase (found);
        }
    }
    notifyListeners (codesRemoved, groupName, removed, tellAll, tag);
    return done;
}

bool MyStockOperTessin::notifyListeners (int change, const juce::String& name, const MyStockGroup& group, int flags, int tag)
{
    if (flags == tellNobody)
        return false;
    save_mystock();
    if ((flags & upload) != 0 && name == defaultGroupName())
        sendCodes (change, group.codes, tag);
    return MyStockInterFaceBase::notifyListeners (change, name, group, flags & ~upload, tag);
}

void MyStockOperTessin::sendCodes (int change, const CodeList& codes, int tag)
{
    if (user.id.empty() || (change != codesAdded && change != codesRemoved))
        return;
    if (serverUnreadable)
    {
        sys::logError ("interface error, MyStockOperTessin::sendCodes");
        reportUpload (-1, tag, juce::String::fromUTF8 ("自选股服务暂不可用，修改未同步"));
        return;
    }
    ++sentChanges;
    std::vector<std::string> texts;
    for (const auto& code : codes)
        texts.push_back (code.toStdString());
    (change == codesAdded ? zxg::addStock : zxg::removeStock) (user.id, signedInUser().token, texts, 0, channelId.toStdString(),
        bindReplyToMessageThread (alive, [this, tag, asked = user] (std::string text, std::string, mdlink::getter_indicator)
    {
        const auto reply = parseJson (juce::String (text));
        if (! isSameUser (asked))
            return;
        if (reply.isObject())
            reportUpload (reply.getProperty ("code", 0), tag, reply["msg"].toString());
        else
            reportUpload (-1, tag, juce::String::fromUTF8 ("自选股服务没有应答"));
    }));
}
