#include "frame/ComponentRouter.h"

#include "frame/Commands.h"
#include "frame/PageServices.h"
#include "frame/page/BaseComponent.h"
#include "frame/page/ReadJson.h"

juce::String messageText (const juce::var& message)
{
    return juce::JSON::toString (message, false, 20);
}

juce::String messageText (std::initializer_list<std::pair<const char*, juce::var>> keys)
{
    auto* object = new juce::DynamicObject();

    for (auto& [key, value] : keys)
        object->setProperty (key, value);

    return messageText (juce::var (object));
}

void ComponentRouter::registerComponent (const juce::String& name, BaseComponent* component)
{
    components[name] = component;
}

void ComponentRouter::unregisterComponent (const juce::String& name, BaseComponent* component)
{
    // A tab container builds the new panel before the old one of the same name goes.
    if (auto found = components.find (name); found != components.end() && found->second == component)
        components.erase (found);
}

void ComponentRouter::sendMessage (const juce::String& text)
{
    juce::var message;

    if (! readJson (text, message))
        return;

    if (auto found = components.find (message["TO_COMPONENT_NAME"].toString()); found != components.end())
        if (auto* component = found->second.get())
            component->postMessage (new CallsMessage (text));
}

bool ComponentRouter::broadcastMessage (const juce::String& text)
{
    juce::var message;

    if (! readJson (text, message))
        return false;

    const auto sender = message["BY_COMPONENT_NAME"].toString();
    const auto code = int (message["FunctionNo"]);
    bool sent = false;

    for (auto& [name, reference] : components)
        if (auto* component = reference.get(); component != nullptr && component->isSubscribed (code, sender))
        {
            component->postMessage (new CallsMessage (text));
            sent = true;
        }

    return sent;
}

void ComponentRouter::sendToWebBrowsers (const juce::String& text)
{
    for (auto& [name, reference] : components)
        if (name.contains ("WebBrowser"))
            if (auto* component = reference.get())
                component->postMessage (new CallsMessage (text));

    auto& services = pageServices();

    if (! services.isWebDialogUsed || ! services.isWebDialogUsed())
        return;

    juce::var message;

    if (readJson (text, message) && int (message["FunctionNo"]) == commands::browserEvent)
        return;

    callService ("web dialog", services.tellWebDialog, 209, text);
}
