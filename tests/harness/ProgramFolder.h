#pragma once

#include <cstdlib>
#include <string>

#include "BuildFolders.h"
#include "install/ProgramTree.h"
#include "sys/Writer.h"

namespace test {

// A program folder of its own for each run: what the program ships is linked, what a test writes vanishes afterwards. What somebody
// has made in the program that he built is not there. It stands beside that one: hard links need one file system, and a symbolic link
// would lead a program back to the original.
struct OwnProgramFolder
{
    OwnProgramFolder()
    {
        std::error_code error;
        linkTree (PROGRAM_FOLDER, folder, [] (const fs::path& path) { return isUsers (path) || path == "cef_cache"; });
        fs::current_path (folder, error);
    }

    ~OwnProgramFolder()
    {
        std::error_code error;
        sys::finishWriting();
        fs::current_path (before, error);
        fs::remove_all (folder, error);
    }

    std::string name = PROGRAM_FOLDER "/../terminal-XXXXXX";
    const fs::path before = fs::current_path(), folder = fs::canonical (::mkdtemp (name.data()));
};

}
