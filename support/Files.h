#pragma once

// The program's folder: paths from names, files that are written whole or not at all, secrets, shipped settings.

#include <sys/types.h>

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <system_error>

namespace sys {

namespace fs = std::filesystem;

void enterProgramFolder();                          // first line of main: the programs' own folder becomes the working one
fs::path programFile (std::string_view name);       // "\UserCustom\config" and "./res/a.png" alike
std::string pathPart (std::string_view name);       // any text as one part of a path: "/", "\", ".." and control characters encoded
fs::path userFolder (const std::string& user);      // "UserCustom" or "UserCustom/<user>", made when missing

void keepPrivate (std::string_view name);            // a folder of the program, made when missing, that no other user can look into

std::error_code makeFolder (const fs::path&, mode_t newMode = 0777);    // and those on the way to it, where they are missing
std::error_code tryPlace (const fs::path&);         // why this file could not be written; its folder is made, for its user alone
// An administrator who starts the program once must not take the user's files from him: what he makes belongs to whom the folder
// (or the file before it) does.
void passToOwner (const fs::path& made, const fs::path& of);

// Owner and rights stay those of the file before. False: the old content is still there, and `why` says why.
bool replaceFile (const fs::path&, std::string_view bytes, mode_t newMode = 0644, std::error_code* why = nullptr);

// The first half of that, for files that change together: the new content is on the disk beside the file, without an error.
// It goes again unless it takes the file's place.
class NextContent
{
public:
    NextContent (const fs::path&, std::string_view bytes, mode_t newMode = 0644);
    NextContent (const NextContent&) = delete;
    ~NextContent();
    std::error_code takePlace();

    std::error_code error;

private:
    fs::path target;
    std::string written;
    bool isInPlace = false;
};

// The whole file, or none. `why` stays without an error when the file is missing: only then may a new one take its place.
std::optional<std::string> readFile (const fs::path&, std::error_code* why = nullptr);
std::string reasonText (std::error_code);           // for the user: "磁盘已满"
bool setAside (const fs::path&);                    // renames a damaged file beside itself
void removeLeftovers (const fs::path& folder);      // of writes that were cut short, all but this second's

std::string protect (std::string_view secret);      // readable again by the same user only
std::optional<std::string> unprotect (std::string_view text);

struct BrokerChannel { std::string id, flag, name; int first = 0; };
const BrokerChannel& brokerChannel();               // channel.ini
const std::string& setting (std::string_view name); // "system/settings.json", shipped, never written; missing = ""

}
