#pragma once

// Settings of this installation, whoever is signed in: "UserCustom/config". Saved after every change. Message thread.

#include <juce_core/juce_core.h>

#include "settings/SingleInstance.h"

class AppConfig final : public SingleInstance<AppConfig>
{
public:
    juce::var getValue (const juce::Identifier& name) const;        // void when there is none
    void setValue (const juce::String& name, const juce::var& value);

private:
    friend class SingleInstance<AppConfig>;
    AppConfig();

    juce::var settings;

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (AppConfig)
};
