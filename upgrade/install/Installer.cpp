#include "install/Installer.h"

#include <fcntl.h>
#include <stdio.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <sys/statvfs.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <utility>

#include "install/Archive.h"
#include "install/ProgramTree.h"
#include "install/Signature.h"
#include "sys/Files.h"
#include "sys/UpdateFolders.h"

static bool exchange (const fs::path& a, const fs::path& b)
{
    return ::renameat2 (AT_FDCWD, a.c_str(), AT_FDCWD, b.c_str(), RENAME_EXCHANGE) == 0;
}

static fs::path insideOf (const fs::path& program)      { return sys::updateFolders (program)[1]; }

static void writeOut (const fs::path& folder)           // what was written must be on the disk before anything relies on it
{
    const int descriptor = ::open (folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (descriptor < 0)
        return;
    ::syncfs (descriptor);
    ::close (descriptor);
}

static bool canExchange (const fs::path& work, const fs::path& program)
{
    struct stat here {}, there {};
    if (::stat (work.c_str(), &here) != 0 || ::stat (program.c_str(), &there) != 0 || here.st_dev != there.st_dev)
        return false;
    std::error_code error;
    const auto a = work / "a", b = work / "b";
    fs::create_directory (a, error);
    fs::create_directory (b, error);
    const bool can = exchange (a, b);
    fs::remove (a, error);
    fs::remove (b, error);
    return can;
}

Installer::Lock::Lock (const fs::path& folder)
    : descriptor (::open (folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC)), error (::flock (descriptor, LOCK_EX | LOCK_NB) == 0 ? 0 : errno)
{
}

Installer::Lock::~Lock()
{
    if (descriptor >= 0)
        ::close (descriptor);
}

static fs::path realPath (const fs::path& path)
{
    std::error_code error;
    const auto real = fs::weakly_canonical (path, error);
    return error ? path : real;
}

static void removeWork (const fs::path& program)
{
    for (const auto& place : sys::updateFolders (program))
        removeTree (place);
}

Installer::Installer (const fs::path& c) : client (realPath (c)), program (client.parent_path()), lock (program)
{
    if (isTaken())
        return;

    removeWork (program);
    for (const auto& place : sys::updateFolders (program))
    {
        if (::mkdir (place.c_str(), 0700) != 0)
            continue;
        sys::passToOwner (place, program);
        beside = place != insideOf (program);
        if (! beside || canExchange (place, program))
        {
            work = place;
            made = work / "new";
            return;
        }
        removeTree (place);
    }
}

Installer::~Installer()
{
    if (! work.empty())
        removeTree (work);
}

void Installer::removeRemains (const fs::path& program)
{
    if (const Lock lock (program); lock.error == 0)
        removeWork (program);
}

//==============================================================================
// The new files

bool Installer::hasRoomFor (std::uint64_t bytes) const
{
    struct statvfs disk {};
    return ::statvfs (work.c_str(), &disk) != 0 || std::uint64_t (disk.f_bavail) * disk.f_frsize > bytes;
}

bool Installer::backUp (const std::set<fs::path>& c)
{
    cleared = c;
    if (work.empty())
        return false;

    removeTree (made);
    if (! beside)
        return ! sys::makeFolder (made, 0700);              // the old files are kept one by one, while they are replaced

    return linkTree (program, made, [this] (const fs::path& path)
    {
        const bool unwanted = std::any_of (cleared.begin(), cleared.end(), [&] (auto& folder)
        {
            return std::mismatch (folder.begin(), folder.end(), path.begin(), path.end()).first == folder.end();
        });
        return unwanted && ! isUsers (path) && ! holdsUsers (path);
    });
}

// "a/../b", "/b" and names that a link leads elsewhere are no places for a file.
static bool isInside (const fs::path& root, const fs::path& path)
{
    if (path.empty() || path.is_absolute())
        return false;
    auto at = root;
    for (auto& part : path)
    {
        std::error_code error;
        if (part == ".." || part == "." || fs::is_symlink (at, error))
            return false;
        at /= part;
    }
    return true;
}

static bool writeFile (const fs::path& path, mode_t mode, const Archive& archive, const Archive::Entry& entry)
{
    std::error_code error;
    sys::makeFolder (path.parent_path());
    if (fs::is_directory (path, error) || (::unlink (path.c_str()) != 0 && errno != ENOENT))
        return false;                                       // never into the old file: the old folder has it too

    const int file = ::open (path.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, 0600);
    if (file < 0)
        return false;
    sys::passToOwner (path, path.parent_path());

    bool isProgram = false, isFirst = true;
    const bool written = archive.extract (entry, [&] (std::string_view piece)
    {
        if (std::exchange (isFirst, false))
            isProgram = piece.starts_with ("\x7f""ELF") || piece.starts_with ("#!");
        while (! piece.empty())
        {
            const auto size = ::write (file, piece.data(), piece.size());
            if (size < 0 && errno == EINTR)
                continue;
            if (size <= 0)
                return false;
            piece.remove_prefix (std::size_t (size));
        }
        return true;
    });
    const bool hasMode = ::fchmod (file, mode | (isProgram ? 0111 : 0)) == 0;
    return ::close (file) == 0 && written && hasMode;
}

// A package as it is built names no key. Without the installed one there would never be another update.
static bool wouldLoseKey (const Archive& archive, const fs::path& path)
{
    if (path != "upgrade/config")
        return false;
    const auto config = archive.read (path.string());
    return config && keyIn (*config).empty();
}

bool Installer::unpack (std::string_view package)
{
    failed.clear();
    const Archive archive (package);
    std::uint64_t total = 0;
    for (auto& entry : archive.getEntries())
        total += entry.size;

    if (work.empty() || archive.getEntries().empty() || ! hasRoomFor (total))
        return false;

    for (auto& entry : archive.getEntries())
    {
        const auto path = fs::path (entry.isFolder() ? entry.name.substr (0, entry.name.size() - 1) : entry.name);
        const auto target = made / path;

        if (! isInside (made, path) || ! isInside (program, path) || entry.isLink())
            failed.push_back (entry.name);
        else if (isClients (path) || wouldLoseKey (archive, path))
            continue;                                       // never a package's to write
        else if (entry.isFolder())
        {
            if (sys::makeFolder (target))
                failed.push_back (entry.name);
        }
        else
        {
            struct stat before {};
            const bool isNew = ::stat ((program / path).c_str(), &before) != 0;
            const auto mode = (isNew ? 0644 : before.st_mode & 0777) | (entry.mode & 0111);
            if ((! isNew && S_ISDIR (before.st_mode)) || ! writeFile (target, mode, archive, entry))
                failed.push_back (entry.name);
        }
    }
    return failed.empty();
}

//==============================================================================
// Into their place

static std::vector<fs::path> filesIn (const fs::path& folder)
{
    std::vector<fs::path> files;
    std::error_code error;
    for (fs::recursive_directory_iterator entries (folder, error), end; ! error && entries != end; entries.increment (error))
        if (std::error_code ignored; ! entries->is_directory (ignored) || entries->is_symlink (ignored))
            files.push_back (entries->path().lexically_relative (folder));
    return files;
}

namespace {

// A job inside the program folder. "new": files that still have to move; "old": those that they replaced, the client among them
// from the first move on.
struct Moves
{
    explicit Moves (const fs::path& c) : client (c), program (c.parent_path()), work (insideOf (program)), made (work / "new"), old (work / "old") {}

    bool begin() const
    {
        auto error = sys::makeFolder (old);
        if (! fs::exists (made / client.filename(), error))
            fs::create_hard_link (client, made / client.filename(), error);         // there is always a client to end with
        if (! error)
            fs::create_hard_link (client, old / client.filename(), error);
        if (! error)
            fs::copy_file ("/proc/self/exe", work / "starter", error);
        if (error || ::chmod ((work / "starter").c_str(), 0755) != 0)
            return false;
        writeOut (work);
        return ::rename ((work / "starter").c_str(), client.c_str()) == 0;          // from here on the next start goes on
    }

    bool run() const
    {
        std::error_code error;
        if (fs::exists (work / "back", error))
            return undo();
        for (auto& path : filesIn (made))
            if (path != client.filename() && ! move (path))
                return undo();
        writeOut (program);
        return ::rename ((made / client.filename()).c_str(), client.c_str()) == 0 || undo();
    }

    bool move (const fs::path& path) const
    {
        const auto target = program / path, kept = old / path;
        auto error = sys::makeFolder (target.parent_path());
        if (! error)
            error = sys::makeFolder (kept.parent_path());
        if (! error && fs::exists (target, error) && ! fs::exists (kept, error))
            fs::create_hard_link (target, kept, error);
        return ! error && ::rename ((made / path).c_str(), target.c_str()) == 0;
    }

    // Once begun, it is gone through with: what went back is no longer in "new". The client goes last. Files that only the new
    // version has may stay, nobody reads them.
    bool undo() const
    {
        std::error_code error;
        fs::create_directory (work / "back", error);
        for (auto& path : filesIn (old))
            if (path != client.filename())
                ::rename ((old / path).c_str(), (program / path).c_str());
        ::rename ((old / client.filename()).c_str(), client.c_str());
        return false;
    }

    const fs::path client, program, work, made, old;
};

}

bool Installer::moveIn()
{
    std::vector<fs::path> unwanted;
    std::error_code error;
    for (auto& folder : cleared)
        for (auto& file : filesIn (program / folder))
            if (const auto path = folder / file; ! isUsers (path) && ! fs::exists (made / path, error))
                unwanted.push_back (program / path);

    const Moves moves (client);
    if (! moves.begin() || ! moves.run())
        return false;
    for (auto& file : unwanted)
        fs::remove (file, error);
    return true;
}

bool Installer::putInPlace()
{
    if (work.empty())
        return false;
    if (! beside)
        return moveIn();

    writeOut (work);
    if (! exchange (program, made))
        return false;
    writeOut (program.parent_path());
    carryUsers (made, program);                             // the client may have run once more in the meantime
    return true;
}

bool Installer::finishMoves (const fs::path& client)
{
    const Lock lock (client.parent_path());
    const Moves moves (client);
    std::error_code error;
    if (lock.isTaken() || ! fs::exists (moves.work / "old" / client.filename(), error))
        return false;
    moves.run();
    const bool isThere = ! fs::equivalent (client, "/proc/self/exe", error);
    if (isThere)
        removeTree (moves.work);
    return isThere;
}
