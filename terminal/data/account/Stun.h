#pragma once

// Asks a STUN server from which public address and port it sees this computer. Blocks: not for the message thread.

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

struct MappedAddress { std::string address; std::uint16_t port = 0; };

std::optional<MappedAddress> askStunServer (const std::string& host, std::uint16_t port, int timeoutMs);

// The answer to the request with this 12-byte id; none when it is not that, or names no port.
std::optional<MappedAddress> readStunAnswer (std::string_view packet, std::string_view id);
