#pragma once

// What follows from the broker that the installation serves.

#include <string>

#include <juce_core/juce_core.h>

std::string counterSystemOf (const std::string& channelId);             // named at the login

// The friendly text for an error that the broker's counter gives as a bare number; empty when there is none.
juce::String brokerErrorTextOf (const std::string& channelId, const std::string& errorCode);
