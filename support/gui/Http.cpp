#include "sys/gui/Http.h"

namespace sys::gui {

std::unique_ptr<juce::InputStream> openHttp (const juce::String& address, int timeoutMs, juce::StringPairArray* headers)
{
    if (! address.startsWithIgnoreCase ("http://") && ! address.startsWithIgnoreCase ("https://"))
        return nullptr;
    int status = 0;
    auto stream = juce::URL::createWithoutParsing (address).createInputStream (
        juce::URL::InputStreamOptions (juce::URL::ParameterHandling::inAddress)
            .withConnectionTimeoutMs (timeoutMs).withNumRedirectsToFollow (5)
            .withResponseHeaders (headers).withStatusCode (&status));
    return status == 200 ? std::move (stream) : nullptr;
}

}
