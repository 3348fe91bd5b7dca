#pragma once

// Files of texts by key whose names the pages choose.

#include <filesystem>
#include <string>

bool putInArchive (const std::filesystem::path&, const std::string& key, const std::string& text);
std::string getFromArchive (const std::filesystem::path&, const std::string& key);
