#include "bridge/PageFiles.h"

#include <algorithm>
#include <fstream>

#include "sys/Files.h"
#include "sys/OwnPages.h"

namespace fs = std::filesystem;

static fs::path withSlashes (std::string name)
{
    std::replace (name.begin(), name.end(), '\\', '/');
    return name;
}

std::optional<fs::path> fileIn (const fs::path& folder, const std::string& name)
{
    const auto file = folder / withSlashes (name);              // an absolute name stands for itself

    if (folder.empty() || name.find ('\0') != name.npos || ! sys::isInside (file, folder))
        return {};

    return file;
}

bool isTableFile (const fs::path& file)
{
    auto ending = file.extension().string();
    std::transform (ending.begin(), ending.end(), ending.begin(), [] (unsigned char c) { return char (std::tolower (c)); });
    return ending == ".xls" || ending == ".xlsx" || ending == ".csv";
}

bool isProgramsOwn (const fs::path& file, const fs::path& browserFolder)
{
    for (auto* entry : { "ZP_Browser", "extension", "loadError", "SQLite" })
        if (sys::isInside (file, browserFolder / entry))
            return true;

    return false;
}

bool writeFile (const fs::path& file, const std::string& bytes, bool append)
{
    if (! append)
        return sys::replaceFile (file, bytes);

    sys::makeFolder (file.parent_path());
    std::ofstream stream (file, std::ios::binary | std::ios::app);
    return stream.write (bytes.data(), std::streamsize (bytes.size())).flush().good();
}

fs::path freeDownloadName (const fs::path& folder, const std::string& suggested)
{
    const fs::path name = sys::pathPart (withSlashes (suggested).filename().string());
    std::error_code error;
    auto file = folder / name;

    for (int number = 1; fs::exists (file, error) && number < 10000; ++number)
        file = folder / (name.stem().string() + "(" + std::to_string (number) + ")" + name.extension().string());

    return file;
}
