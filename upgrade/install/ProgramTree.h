#pragma once

// Which files of the program folder are the user's, and copies of the folder that cost no space.

#include <filesystem>
#include <functional>

namespace fs = std::filesystem;

bool isUsers (const fs::path& relative);                    // this file or folder, or one around it, is the user's
bool isClients (const fs::path& relative);                  // the client writes it for him: no package may
bool holdsUsers (const fs::path& relative);                 // the folder has such files in it

// Every file of `from` also stands in `to`: as a second name of the same file, where that is possible. `leaveOut` is asked with
// the path below `from`. False: something could not be copied.
bool linkTree (const fs::path& from, const fs::path& to, const std::function<bool (const fs::path&)>& leaveOut = {});

// What the user has written in one copy of the folder since it was made, into the other.
void carryUsers (const fs::path& from, const fs::path& to);

bool clearFolder (const fs::path& program, const fs::path& folder);     // but for what is the user's in it
void removeTree (const fs::path&);                          // also folders that nobody may write into
