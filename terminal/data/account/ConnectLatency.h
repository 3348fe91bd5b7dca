#pragma once

// How fast a site answers.

#include <functional>
#include <string>

// Time that a TCP connection takes; -1 when there is none within the limit. Blocks.
int measureConnectLatency (const std::string& host, int port, int timeoutMs);

// The same on a thread of its own; `done` is called there.
void startLatencyProbe (const std::string& host, int port, std::function<void (int milliseconds)> done);
