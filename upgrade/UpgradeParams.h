#pragma once

// What the client wants updated, as it says on the command line: fields with "?" between them.

#include <filesystem>
#include <optional>
#include <string>
#include <vector>

struct UpgradeParams
{
    std::string pipeName;
    std::filesystem::path clientPath;                       // started again at the end; its folder is the program's
    std::string packageUrl, description, newVersion;
    int updateType = 0;
    std::vector<std::string> processNames { "Vorantis.exe", "ZP_Browser.exe" };      // ended before files are replaced
};

std::optional<UpgradeParams> parseCommandLine (const std::string&);
