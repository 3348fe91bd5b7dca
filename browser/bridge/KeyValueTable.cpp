#include "bridge/KeyValueTable.h"

#include <sqlite3.h>

#include "sys/Files.h"

static constexpr int longestValue = 52428799;
static constexpr int patience = 3000;                   // ms: other browser programs write to the same file

KeyValueTable::KeyValueTable (const std::filesystem::path& folder)
{
    sys::makeFolder (folder);

    if (sqlite3_open_v2 ((folder / "SQLiteDB.db").c_str(), &database,
                         SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE | SQLITE_OPEN_FULLMUTEX, nullptr) != SQLITE_OK)
    {
        sqlite3_close (database);
        database = nullptr;
        return;
    }

    sys::passToOwner (folder / "SQLiteDB.db", folder);
    sqlite3_busy_timeout (database, patience);
    sqlite3_exec (database, "create table if not exists qnTPW(key text not null primary key, value text not null);", nullptr, nullptr, nullptr);
}

KeyValueTable::~KeyValueTable()
{
    sqlite3_close (database);
}

std::optional<std::string> KeyValueTable::run (const char* text, const std::string& first, const std::string* second)
{
    sqlite3_stmt* statement = nullptr;

    if (database == nullptr || sqlite3_prepare_v2 (database, text, -1, &statement, nullptr) != SQLITE_OK)
        return {};

    sqlite3_bind_text (statement, 1, first.data(), int (first.size()), SQLITE_TRANSIENT);

    if (second != nullptr)
        sqlite3_bind_text (statement, 2, second->data(), int (second->size()), SQLITE_TRANSIENT);

    std::optional<std::string> result;
    const int state = sqlite3_step (statement);

    if (state == SQLITE_ROW)
    {
        const auto* value = reinterpret_cast<const char*> (sqlite3_column_text (statement, 0));
        result.emplace (value, size_t (std::min (sqlite3_column_bytes (statement, 0), longestValue)));
    }
    else if (state == SQLITE_DONE)
        result.emplace();

    sqlite3_finalize (statement);
    return result;
}

void KeyValueTable::replace (const std::string& key, const std::string& value)  { run ("insert or replace into qnTPW (key, value) values (?1, ?2)", key, &value); }
void KeyValueTable::insert (const std::string& key, const std::string& value)   { run ("insert into qnTPW (key, value) values (?1, ?2)", key, &value); }
void KeyValueTable::update (const std::string& key, const std::string& value)   { run ("update qnTPW set value = ?2 where key = ?1", key, &value); }
void KeyValueTable::remove (const std::string& key)                             { run ("delete from qnTPW where key = ?1", key); }
std::optional<std::string> KeyValueTable::select (const std::string& key)       { return run ("select value from qnTPW where key = ?1", key); }
