#include "bridge/ArchiveFile.h"

#include <boost/archive/binary_oarchive.hpp>
#include <boost/serialization/map.hpp>
#include <boost/serialization/string.hpp>

#include <optional>
#include <sstream>

#include "bridge/TextStore.h"
#include "sys/ArchiveReader.h"
#include "sys/Files.h"

using TextsByKey = std::map<std::string, std::string>;

// None: there is a file, but no archive in it. `why`: it cannot be read.
static std::optional<TextsByKey> readArchive (const std::filesystem::path& file, std::error_code* why = nullptr)
{
    const auto content = sys::readFile (file, why);
    TextsByKey texts;

    if (! content || content->empty())
        return texts;

    try
    {
        std::istringstream stream (*content);
        sys::ArchiveReader (stream) >> texts;
        return texts;
    }
    catch (const std::exception&)
    {
        return {};
    }
}

bool putInArchive (const std::filesystem::path& file, const std::string& key, const std::string& text)
{
    const SharedFileLock lock (file);
    std::error_code why;
    auto texts = readArchive (file, &why);

    if (why)
        return false;

    if (! texts)
    {
        sys::setAside (file);
        texts.emplace();
    }

    (*texts)[key] = text;
    std::ostringstream stream;
    {
        boost::archive::binary_oarchive archive (stream);
        const auto& content = *texts;
        archive << content;
    }
    return sys::replaceFile (file, stream.str());
}

std::string getFromArchive (const std::filesystem::path& file, const std::string& key)
{
    const auto texts = readArchive (file).value_or (TextsByKey());
    const auto found = texts.find (key);
    return found != texts.end() ? found->second : std::string();
}
