#pragma once

// Documents, addresses and folders, shown by the user's own programs. Never through a shell.

#include <filesystem>
#include <string>

namespace sys {

bool openDocument (const std::filesystem::path&);   // false: no such file, or no program for it
bool openAddress (const std::string&);              // http, https, mailto only
bool showInFolder (const std::filesystem::path&);   // file manager with the file selected, else the folder

}
