#include "sys/gui/CopyData.h"

namespace sys::gui {

void postCopyData (juce::Component& receiver, int code, const juce::String& text)
{
    juce::MessageManager::callAsync ([target = juce::Component::SafePointer<juce::Component> (&receiver), code, text]
    {
        if (auto* alive = dynamic_cast<CopyDataReceiver*> (target.getComponent()))
            alive->handleCopyData (code, text);
    });
}

}
