/*
 * Joins two stores into one list of options. The message service decides which kinds there are and
 * whether they are received; the user's own settings add popup and duration under "kind" plus the
 * id. Single questions about a kind build the list anew, so they see the latest state of both.
 */
#include "data/message/MessageOptions.h"

#include "data/message/MsgOptionMgr.h"
#include "settings/CustomMgr.h"

static const juce::String settingsKey ("messagePopups");

std::vector<MessageOption> getMessageOptions()
{
    MsgOptionMgr::Options known;
    MsgOptionMgr::getInstance()->getOptions (known);
    juce::var popups;
    CustomMgr::getInstance()->getValue (settingsKey, popups);

    std::vector<MessageOption> options;
    for (const auto& [id, name, on] : known)
    {
        // Popup on and 5 seconds hold for a kind that has nothing kept yet.
        MessageOption option { juce::String::fromUTF8 (id.c_str()), on != 0, true, "5", juce::String::fromUTF8 (name.c_str()) };
        if (const auto kept = popups[juce::Identifier ("kind" + option.id)]; kept.isObject())
        {
            option.popup = kept["popup"];
            // Kept between 1 and 10, so 0 becomes 1 and 60 becomes 10. A 0 would read as "must not
            // come up" in getPopupSeconds.
            option.stayTime = juce::String (juce::jlimit (1, 10, int (kept["seconds"])));
        }
        options.push_back (option);
    }
    return options;
}

void setMessageOptions (const std::vector<MessageOption>& options, std::function<void()> refused)
{
    MsgOptionMgr::Options before, wanted;
    MsgOptionMgr::getInstance()->getOptions (before);
    juce::DynamicObject::Ptr popups (new juce::DynamicObject);
    for (const auto& option : options)
    {
        wanted.emplace_back (option.id.toStdString(), option.typeName.toStdString(), option.receive ? 1 : 0);
        juce::DynamicObject::Ptr kept (new juce::DynamicObject);
        kept->setProperty ("popup", option.popup);
        kept->setProperty ("seconds", option.stayTime.getIntValue());
        popups->setProperty ("kind" + option.id, kept.get());
    }
    CustomMgr::getInstance()->setValue (settingsKey, popups.get());
    // Only the service's part is compared, so a change of just the seconds sends nothing. The
    // order counts too, as these are lists.
    if (wanted != before)
        MsgOptionMgr::getInstance()->setOptions (wanted, [refused] (bool accepted) { if (! accepted && refused) refused(); });
}

// A kind that the service does not name is received like any other.
static MessageOption optionOf (const juce::String& kind)
{
    for (const auto& option : getMessageOptions())
        if (option.id == kind)
            return option;
    return {};
}

bool isMessageReceived (const juce::String& kind)
{
    return optionOf (kind).receive;
}

int getPopupSeconds (const juce::String& kind)
{
    const auto option = optionOf (kind);
    return option.receive && option.popup ? option.stayTime.getIntValue() : 0;
}
