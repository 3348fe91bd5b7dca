#pragma once

// Where a page may read and write: names that it gives never lead out of their folder.

#include <filesystem>
#include <optional>
#include <string>

// The file that a page means, or none when it lies elsewhere.
std::optional<std::filesystem::path> fileIn (const std::filesystem::path& folder, const std::string& name);

// A table that the user takes along: anywhere but among the program's own files.
bool isTableFile (const std::filesystem::path&);

// The program's own entries of the browser folder, which no page may change.
bool isProgramsOwn (const std::filesystem::path&, const std::filesystem::path& browserFolder);

// Adds to the file or replaces it whole; makes the missing folders.
bool writeFile (const std::filesystem::path&, const std::string& bytes, bool append);

// A name for a download: the last part only, and never that of a file that is there.
std::filesystem::path freeDownloadName (const std::filesystem::path& folder, const std::string& suggested);
