#pragma once

// Puts a package into the program folder, whole or not at all: a new folder is built beside the old one and takes its place in one
// step. Where the disk cannot do that (or the folder around is not ours), the new files wait inside and move in one after the
// other; meanwhile a starter stands in the client's place, which finishes the moves before the client runs. So the program
// starts after a loss of power or a kill at any moment, in its old version or in the new one. One job; any thread.

#include <cerrno>
#include <filesystem>
#include <set>
#include <string>
#include <string_view>
#include <vector>

namespace fs = std::filesystem;

class Installer
{
public:
    explicit Installer (const fs::path& client);                // the program that the user starts; its folder is the program's
    ~Installer();                                               // removes all that is not needed any more

    bool isTaken() const                        { return lock.isTaken(); }          // another job is at work on the folder
    const fs::path& getWorkFolder() const       { return work; }        // empty: there is no place to work in

    // `cleared`: folders whose old content is not wanted any more; what is the user's in them stays.
    bool backUp (const std::set<fs::path>& cleared = {});
    bool unpack (std::string_view package);
    bool putInPlace();                                          // false: every old file is where it was

    const std::vector<std::string>& getFailed() const           { return failed; }      // entries that could not be written

    // For the starter: finishes the moves that a job before it began. False: the client is not there yet.
    static bool finishMoves (const fs::path& client);
    static void removeRemains (const fs::path& program);        // of jobs that were ended; nothing while one runs

private:
    bool hasRoomFor (std::uint64_t bytes) const;
    bool moveIn();

    // One job at a time on a program folder, where its disk can tell.
    struct Lock
    {
        explicit Lock (const fs::path& folder);
        ~Lock();
        bool isTaken() const                    { return error == EWOULDBLOCK; }        // somebody else has it
        const int descriptor, error;
    };

    const fs::path client, program;
    const Lock lock;
    fs::path work, made;                                        // `made`: where the new files are
    std::set<fs::path> cleared;
    bool beside = false;
    std::vector<std::string> failed;
};
