#pragma once

// Texts that pages keep by user and key, in one file that all browser programs share. Each change is merged into what the
// others have written. One thread.

#include <filesystem>
#include <map>
#include <string>
#include <system_error>

class TextStore final
{
public:
    explicit TextStore (const std::filesystem::path& file);

    bool put (const std::string& user, const std::string& key, const std::string& text);   // false: refused or not written
    std::string get (const std::string& user, const std::string& key);

private:
    using Users = std::map<std::string, std::map<std::string, std::string>>;

    bool load();                                    // false: the file is damaged; what could be read is there
    bool read();
    void loadIfChanged();
    bool save() const;

    const std::filesystem::path file;
    Users users, unsaved;                           // unsaved: what the file did not take, kept while this lives
    std::error_code unreadable;                     // why the file is left as it is
    std::string seen;                               // which state of the file `users` is
};

// Keeps other browser programs out while a shared file is read and written anew.
class SharedFileLock final
{
public:
    explicit SharedFileLock (const std::filesystem::path& sharedFile);
    ~SharedFileLock();

    SharedFileLock (const SharedFileLock&) = delete;
    SharedFileLock& operator= (const SharedFileLock&) = delete;

private:
    int descriptor;
};
