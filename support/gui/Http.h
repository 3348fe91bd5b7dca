#pragma once

// Web addresses as streams. Any thread but the message thread.

#include <memory>

#include <juce_core/juce_core.h>

namespace sys::gui {

// http and https, 5 redirects, certificate checked, status 200; else null
std::unique_ptr<juce::InputStream> openHttp (const juce::String& address, int timeoutMs, juce::StringPairArray* headers = nullptr);

}
