#pragma once

// Texts that pages keep by key, in one SQLite table that all browser programs share. One thread.

#include <filesystem>
#include <optional>
#include <string>

struct sqlite3;

class KeyValueTable final
{
public:
    explicit KeyValueTable (const std::filesystem::path& folder);   // without a database every call does nothing
    ~KeyValueTable();

    KeyValueTable (const KeyValueTable&) = delete;
    KeyValueTable& operator= (const KeyValueTable&) = delete;

    void replace (const std::string& key, const std::string& value);
    void insert (const std::string& key, const std::string& value);     // an existing row stays as it is
    void update (const std::string& key, const std::string& value);     // an existing row only
    void remove (const std::string& key);
    std::optional<std::string> select (const std::string& key);         // empty text: no such row; none: failed

private:
    std::optional<std::string> run (const char* statement, const std::string& first, const std::string* second = nullptr);

    sqlite3* database = nullptr;
};
