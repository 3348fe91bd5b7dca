#pragma once

// Where an update is prepared: beside the program folder, or inside where that cannot be. What a job that was ended has left there
// is removed at the client's next start.

#include <array>
#include <filesystem>
#include <string>

namespace sys {

inline std::array<std::filesystem::path, 2> updateFolders (const std::filesystem::path& program)
{
    return { program.parent_path() / std::string (".").append (program.filename().string()).append (".update"), program / ".update" };
}

}
