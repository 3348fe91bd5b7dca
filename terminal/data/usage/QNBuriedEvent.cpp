#include "data/usage/QNBuriedEvent.h"

#include <openssl/evp.h>

#include <juce_cryptography/juce_cryptography.h>

#include "data/BlockCipher.h"
#include "data/account/CUserMgr.h"
#include "data/usage/UsageLabels.h"
#include "sys/Files.h"
#include "sys/Log.h"

static const char* const extraKeys[] = { "sc", "sn", "vi", "vtt", "lst", "like", "rmk", "fb", "fp" };

juce::String encryptBuriedField (const juce::String& text)
{
    if (text.isEmpty())
        return {};

    const auto& key = sys::setting ("usageKey");
    if (key.size() != 16)
    {
        sys::logError ("the setting usageKey is not a key of 16 characters");
        return {};
    }

    return encipherBlocks (EVP_aes_128_ecb(), text.toStdString(), key);
}

static int categoryOf (int level)
{
    static const std::map<int, int> categories { { 2, 2 }, { 16, 3 }, { 32, 4 }, { 64, 5 }, { 128, 6 }, { 256, 8 } };
    const auto found = categories.find (level);
    return found != categories.end() ? found->second : 1;
}

QNBuriedEvent::QNBuriedEvent (const juce::String& l, int k)
    : label (l), code (usageCodeOf (l.toStdString())), kind (k), start (juce::Time::currentTimeMillis())
{
    takeCurrentUser();
}

void QNBuriedEvent::takeCurrentUser()
{
    auto* users = CUserMgr::getInstance();
    const auto* user = users->getCurrentUser();
    if (user == nullptr)
        return;

    userId = user->id;
    userName = encryptBuriedField (user->name);
    phone = encryptBuriedField (user->phone);
    deviceId = users->getDeviceId();
    userCategory = categoryOf (users->getUserLevel());
    isSigned = true;
}

void QNBuriedEvent::readValues (const juce::var& json)
{
    label = json["ome"].toString();
    code = json["omd"].toString();
    kind = json.hasProperty ("ote") ? int (json["ote"]) : int (visit);
    start = json["iae"];
    end = json["oae"];

    for (auto* key : extraKeys)
        if (const auto text = json[key].toString(); text.isNotEmpty())
            extra[key] = text;
}

QNBuriedEvent QNBuriedEvent::fromPage (const juce::var& json)
{
    QNBuriedEvent event;
    event.readValues (json);
    event.takeCurrentUser();
    return event;
}

QNBuriedEvent QNBuriedEvent::fromFile (const juce::var& json)
{
    QNBuriedEvent event;
    event.readValues (json);
    event.userId = json["uid"].toString();
    event.userName = json["une"].toString();
    event.phone = json["phe"].toString();
    event.deviceId = json["dc"].toString();
    event.userCategory = json["ut"];
    event.isSigned = event.deviceId.isNotEmpty();
    return event;
}

juce::var QNBuriedEvent::toJson() const
{
    juce::DynamicObject::Ptr json = new juce::DynamicObject;
    const auto set = [&] (const char* key, const juce::var& value) { json->setProperty (key, value); };
    set ("uid", userId);
    set ("une", userName);
    set ("ut", userCategory);
    set ("phe", phone);
    set ("clt", 1);
    set ("dc", deviceId);
    set ("ote", kind);
    set ("omd", code);
    set ("ome", label);
    set ("iae", start);
    set ("oae", end);

    for (auto* key : extraKeys)
        if (const auto found = extra.find (key); found != extra.end())
            set (key, found->second);

    const juce::String time (juce::Time::currentTimeMillis());
    const auto text = time.toStdString() + (isSigned ? sys::setting ("usageSignText") : std::string());
    set ("ts", time);
    set ("sg", juce::MD5 (text.data(), text.size()).toHexString());
    return json.get();
}
