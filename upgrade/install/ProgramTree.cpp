#include "install/ProgramTree.h"

#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>

#include "sys/Files.h"

static const fs::path usersPaths[] = {
    "data", "logs", "UserCustom", "CustomCrashReports", "set.xml", "system/mdlink", "system/mdlink.ini",
    "Formula/customFormula.dat", "Formula/commonFormula.dat", "Formula/customParamter.dat", "qnBrowser/SQLite", "qnBrowser/download",
    "cef_cache/lx_storage.bin", "cef_cache/cookies" };

static bool lies (const fs::path& path, const fs::path& in)
{
    return std::mismatch (in.begin(), in.end(), path.begin(), path.end()).first == in.end();
}

bool isUsers (const fs::path& path)
{
    return std::any_of (std::begin (usersPaths), std::end (usersPaths), [&] (auto& users) { return lies (path, users); });
}

bool isClients (const fs::path& path)  { return isUsers (path) && path != "system/mdlink.ini"; }

bool holdsUsers (const fs::path& path)
{
    return std::any_of (std::begin (usersPaths), std::end (usersPaths), [&] (auto& users) { return lies (users, path); });
}

// A second name for the file; its copy where the system refuses that (files of others, too many names).
static bool linkFile (const fs::path& from, const fs::path& to)
{
    std::error_code error;
    if (fs::exists (fs::symlink_status (to, error)))
    {
        if (fs::equivalent (from, to, error))
            return true;
        if (! fs::remove (to, error))
            return false;
    }
    if (fs::is_symlink (from, error))
    {
        fs::copy_symlink (from, to, error);
        return ! error;
    }
    if (::link (from.c_str(), to.c_str()) == 0)
        return true;

    fs::copy_file (from, to, error);                        // with its permissions
    sys::passToOwner (to, from);
    return ! error;
}

static bool linkFolder (const fs::path& root, const fs::path& below, const fs::path& to, const std::function<bool (const fs::path&)>& leaveOut)
{
    const auto source = below.empty() ? root : root / below, target = below.empty() ? to : to / below;
    struct stat before {};
    if (::stat (source.c_str(), &before) != 0 || (::mkdir (target.c_str(), 0700) != 0 && errno != EEXIST))
        return false;
    sys::passToOwner (target, source);

    std::error_code error;
    bool done = true;
    for (fs::directory_iterator entries (source, error), end; ! error && entries != end; entries.increment (error))
    {
        const auto path = below / entries->path().filename();
        const auto status = entries->symlink_status (error);
        if (leaveOut && leaveOut (path))
            continue;
        if (fs::is_directory (status))
            done = linkFolder (root, path, to, leaveOut) && done;
        else if (fs::is_regular_file (status) || fs::is_symlink (status))
            done = linkFile (entries->path(), to / path) && done;
    }
    return ! error && ::chmod (target.c_str(), before.st_mode & 07777) == 0 && done;
}

bool linkTree (const fs::path& from, const fs::path& to, const std::function<bool (const fs::path&)>& leaveOut)
{
    return linkFolder (from, {}, to, leaveOut);
}

void carryUsers (const fs::path& from, const fs::path& to)
{
    std::error_code error;
    for (auto& users : usersPaths)
        if (fs::is_directory (from / users, error))
            linkTree (from / users, to / users);
        else if (isClients (users) && fs::exists (from / users, error))
            linkFile (from / users, to / users);
}

void removeTree (const fs::path& folder)
{
    std::error_code error;
    fs::remove_all (folder, error);
    if (! error)
        return;
    for (fs::recursive_directory_iterator entries (folder, error), end; ! error && entries != end; entries.increment (error))
        if (std::error_code ignored; entries->is_directory (ignored) && ! entries->is_symlink (ignored))
            fs::permissions (entries->path(), fs::perms::owner_all, fs::perm_options::add, ignored);
    fs::remove_all (folder, error);
}

bool clearFolder (const fs::path& program, const fs::path& folder)
{
    std::error_code error;
    bool done = true;
    for (fs::directory_iterator entries (program / folder, error), end; ! error && entries != end; entries.increment (error))
    {
        const auto path = folder / entries->path().filename();
        if (holdsUsers (path) && ! isUsers (path))
            done = clearFolder (program, path) && done;
        else if (! isUsers (path))
        {
            removeTree (program / path);
            done = ! fs::exists (fs::symlink_status (program / path)) && done;
        }
    }
    return done;
}
