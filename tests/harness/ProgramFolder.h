#pragma once

#include <set>
#include <string>

#include "BuildFolders.h"
#include "sys/Files.h"
#include "sys/Processes.h"
#include "sys/Writer.h"

namespace test {

// A program folder of its own for each run: what the program ships is linked, what a test writes vanishes afterwards.
struct OwnProgramFolder
{
    OwnProgramFolder()
    {
        std::error_code error;
        link (PROGRAM_FOLDER, folder, { "UserCustom", "logs", "set.xml", "system" });
        sys::fs::create_directory (folder / "system", error);
        link (sys::fs::path (PROGRAM_FOLDER) / "system", folder / "system", { "mdlink", "mdlink.ini" });
        sys::fs::current_path (folder, error);
    }

    static void link (const sys::fs::path& from, const sys::fs::path& to, const std::set<std::string>& without)
    {
        std::error_code error;
        for (const auto& entry : sys::fs::directory_iterator (from, error))
            if (const auto name = entry.path().filename(); ! without.contains (name.string()))
                sys::fs::create_symlink (entry.path(), to / name, error);
    }

    ~OwnProgramFolder()
    {
        std::error_code error;
        sys::finishWriting();
        sys::fs::current_path (before, error);
        sys::fs::remove_all (folder, error);
    }

    const sys::fs::path before = sys::fs::current_path(), folder = sys::privateFolder();
};

}
