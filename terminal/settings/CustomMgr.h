#pragma once

// What a user arranged for himself, under keys of the callers' choosing: "UserCustom/<user>/customArchive.json".
// Follows the signed-in user by itself. Message thread.

#include <functional>

#include <juce_core/juce_core.h>

#include "settings/SingleInstance.h"
#include "sys/Files.h"

class CustomMgr final : public SingleInstance<CustomMgr>
{
public:
    static constexpr const char* fileName = "customArchive.json";

    static void useUserName (std::function<juce::String()>);        // who is signed in; empty: nobody

    void getValue (const juce::String& key, juce::var& value);      // a copy; void when there is none
    juce::var getObject (const juce::String& key);                  // the same, for what is to be changed: never anything but an object
    void setValue (const juce::String& key, const juce::var& value);    // keeps a copy and saves

    bool load();                                                    // of the user who is signed in now

private:
    friend class SingleInstance<CustomMgr>;
    CustomMgr() = default;

    void followUser();

    juce::var root;
    sys::fs::path source;

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (CustomMgr)
};
