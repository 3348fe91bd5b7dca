#pragma once

// Writes a report file when the program crashes.

#include <filesystem>
#include <string>

namespace sys {

bool watchCrashes (const std::filesystem::path& folder, const std::string& head);   // `head` opens every report
void stopWatchingCrashes();

}
