#pragma once

// Delivers texts between panels that know each other by name only. One for the program; message thread.

#include <map>

#include <juce_gui_basics/juce_gui_basics.h>

#include "settings/SingleInstance.h"

class BaseComponent;

// A command on its way: one JSON object with "FunctionNo", names of sender and receiver, and the command's own keys.
struct CallsMessage final : juce::Message
{
    explicit CallsMessage (const juce::String& json) : text (json) {}
    const juce::String text;
};

juce::String messageText (const juce::var& message);                        // as every sender writes it
juce::String messageText (std::initializer_list<std::pair<const char*, juce::var>> keys);

class ComponentRouter final : public SingleInstance<ComponentRouter>
{
public:
    void registerComponent (const juce::String& name, BaseComponent*);      // a later panel of that name takes it over
    void unregisterComponent (const juce::String& name, BaseComponent*);    // only while the name is still this panel's

    void sendMessage (const juce::String& text);                            // to "TO_COMPONENT_NAME"; unknown names are dropped
    bool broadcastMessage (const juce::String& text);                       // to all that follow the sender; false: nobody did
    void sendToWebBrowsers (const juce::String& text);                      // to every web panel and to the web dialog

private:
    std::map<juce::String, juce::WeakReference<BaseComponent>> components;
};
