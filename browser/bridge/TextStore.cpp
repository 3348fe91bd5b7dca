#include "bridge/TextStore.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <charconv>
#include <optional>
#include <sstream>

#include "sys/Files.h"

static constexpr const char* formatNumber = "20181114";

SharedFileLock::SharedFileLock (const std::filesystem::path& sharedFile)
{
    sys::makeFolder (sharedFile.parent_path());
    descriptor = ::open ((sharedFile.string() + ".lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);

    if (descriptor >= 0)
    {
        sys::passToOwner (sharedFile.string() + ".lock", sharedFile.parent_path());
        ::flock (descriptor, LOCK_EX);
    }
}

SharedFileLock::~SharedFileLock()
{
    if (descriptor >= 0)
        ::close (descriptor);
}

static std::string stateOf (const std::filesystem::path& file)
{
    struct stat state {};

    if (::stat (file.c_str(), &state) != 0)
        return "missing";

    return std::to_string (state.st_ino) + "/" + std::to_string (state.st_size) + "/"
         + std::to_string (state.st_mtim.tv_sec) + "." + std::to_string (state.st_mtim.tv_nsec);
}

TextStore::TextStore (const std::filesystem::path& path) : file (path)
{
    loadIfChanged();
}

void TextStore::loadIfChanged()
{
    if (const auto state = stateOf (file); state != seen)
    {
        seen = state;
        load();
    }
}

bool TextStore::load()
{
    const bool isWhole = read();

    for (auto& [user, texts] : unsaved)
        for (auto& [key, text] : texts)
            users[user][key] = text;

    return isWhole;
}

bool TextStore::read()
{
    users.clear();
    const auto content = sys::readFile (file, &unreadable);

    if (! content)
        return true;

    std::istringstream lines (*content);
    const auto line = [&] () -> std::optional<std::string>
    {
        std::string text;
        return std::getline (lines, text) ? std::optional (text) : std::nullopt;
    };
    const auto number = [&] () -> std::optional<int>
    {
        const auto text = line();
        int value = 0;

        if (! text || std::from_chars (text->data(), text->data() + text->size(), value).ptr != text->data() + text->size())
            return {};

        return value;
    };

    line();                                         // the format number
    const auto userCount = number();

    for (int u = 0; u < userCount.value_or (0); ++u)
    {
        const auto user = line();
        const auto count = number();
        std::map<std::string, std::string> texts;
        bool isWhole = user && count;

        for (int i = 0; isWhole && i < *count; ++i)
        {
            const auto key = line(), text = line();

            if ((isWhole = key && text))
                texts[*key] = *text;
        }

        if (user)
            users.emplace (*user, std::move (texts));

        if (! isWhole)
            return false;
    }

    return userCount.has_value();
}

bool TextStore::save() const
{
    std::string content = std::string (formatNumber) + "\n" + std::to_string (users.size()) + "\n";

    for (auto& [user, texts] : users)
    {
        content += user + "\n" + std::to_string (texts.size()) + "\n";

        for (auto& [key, text] : texts)
            content += key + "\n" + text + "\n";
    }

    return sys::replaceFile (file, content + "-1");
}

bool TextStore::put (const std::string& user, const std::string& key, const std::string& text)
{
    if (user.empty() || key.empty() || text.empty())
        return true;

    for (auto* part : { &user, &key, &text })       // one would shift all lines behind it
        if (part->find ('\n') != part->npos)
            return false;

    const SharedFileLock lock (file);
    unsaved[user][key] = text;

    if (! load())
        sys::setAside (file);

    const bool isSaved = ! unreadable && save();
    seen = stateOf (file);

    if (isSaved)
        unsaved.clear();

    return isSaved;
}

std::string TextStore::get (const std::string& user, const std::string& key)
{
    loadIfChanged();
    const auto texts = users.find (user);

    if (texts == users.end())
        return {};

    const auto found = texts->second.find (key);
    return found != texts->second.end() ? found->second : std::string();
}
