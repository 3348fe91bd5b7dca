#pragma once

// Which pages belong to the program: those of the service and the files under "Page/html". Only they get the bridge and
// the user's data.

#include <filesystem>
#include <string>

namespace sys {

struct OwnPages
{
    std::string service;                        // base address of the service's pages
    std::filesystem::path htmlFolder;

    bool contains (const std::string& address) const;
};

std::string addressOf (const std::filesystem::path& file);              // "file:///…", whatever characters its folders have

// Links and ".." followed: where the file really lies.
bool isInside (const std::filesystem::path&, const std::filesystem::path& folder);

}
