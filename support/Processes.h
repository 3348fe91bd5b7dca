#pragma once

// Other programs of the same user: found, started, ended, waited for.

#include <sys/types.h>

#include <chrono>
#include <filesystem>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <system_error>
#include <vector>

namespace sys {

namespace fs = std::filesystem;
using std::chrono::milliseconds;

struct Process { pid_t id; fs::path program; };

// Every other program of this user with that file name (a missing ".exe" counts as equal). With `below`, those inside
// that folder; without it, those on the same display.
std::vector<Process> findProcesses (std::string_view name, const fs::path& below = {});

bool endProcess (pid_t, milliseconds patience);      // SIGTERM, wait, SIGKILL; true = gone
bool waitForEnd (pid_t, milliseconds limit);         // true = gone; reaps an own child

// At once: started or not. `channel` becomes descriptor 3 of the new program, all others are closed there.
std::optional<pid_t> startProgram (const fs::path&, const std::vector<std::string>& arguments, int channel = -1);

int quitSignal();                                    // descriptor, readable after SIGTERM or SIGHUP
void requestQuit();                                  // as if this program had got one
bool isOnlyInstance (std::string_view name);         // false: on this display the user runs one that has asked under this name before

// The next start asks the one that runs under this name whether it may go, and that one its user. One that does not answer may go.
int hearNextInstance (std::string_view name);        // descriptor, readable when it asks
void answerNextInstance (int descriptor, const std::function<bool()>& mayEnd);
bool mayReplaceInstance (std::string_view name, milliseconds patience);

// Keeps a folder for this program alone, until it closes this descriptor or ends. None: another one has it. -1, and `why`: nothing
// can be written there.
std::optional<int> takeFolder (const fs::path&, std::error_code& why);
fs::path privateFolder();                            // a new folder that only this user can enter

}
