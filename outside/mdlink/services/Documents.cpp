#include "mdlink/services/Documents.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <filesystem>

#include "sys/Files.h"
#include "sys/Log.h"
#include "sys/Nesting.h"

namespace mdlink::services {

namespace fs = std::filesystem;

json parseJson (const std::string& text)
{
    return sys::isJsonTooDeep (text) ? json (json::value_t::discarded) : json::parse (text, nullptr, false);
}

static void makePrivateFolder (const fs::path& path)
{
    std::error_code error;
    if (! path.empty() && fs::create_directories (path, error))
        fs::permissions (path, fs::perms::owner_all, error);
}

bool writePrivate (const std::string& path, const std::string& text)
{
    makePrivateFolder (fs::path (path).parent_path());
    return sys::replaceFile (path, text, 0600);
}

Documents::~Documents ()  { close(); }

void Documents::open (const std::string& f)
{
    close();
    folder = f;
    if (folder.empty())
        return;
    makePrivateFolder (folder);
    lock = ::open ((folder + "/lock").c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0600);
    if (lock >= 0 && ::flock (lock, LOCK_EX | LOCK_NB) != 0)
    {
        ::close (lock);
        lock = -1;
    }
}

void Documents::close ()
{
    documents.clear();
    if (lock >= 0)
        ::close (lock);
    lock = -1;
}

std::string Documents::pathOf (const std::string& name) const
{
    const auto slash = name.rfind ('/');
    const auto parent = slash == std::string::npos ? std::string() : name.substr (0, slash + 1);
    return folder + "/" + parent + sys::pathPart (name.substr (slash + 1)) + ".json";
}

json& Documents::get (const std::string& name, const std::function<json()>& first)
{
    const auto [found, isNew] = documents.try_emplace (name);
    auto& document = found->second;
    if (! isNew)
        return document.content;
    if (! folder.empty())
        if (const auto text = sys::readFile (pathOf (name)))
        {
            document.content = parseJson (*text);
            document.kept = *text;
            if (document.content.is_object())
                return document.content;
            if (isWritable())
                sys::setAside (pathOf (name));
            document.kept.clear();
            sys::logError ("a damaged file of the service was set aside: " + name);
        }
    return document.content = first();
}

std::vector<Documents::File> Documents::takeChanged ()
{
    std::vector<File> changed;
    if (isWritable())
        for (auto& [name, document] : documents)
        {
            const auto text = document.content.dump (1, ' ', false, json::error_handler_t::replace);
            if (text != document.kept)
                changed.push_back ({ pathOf (name), document.kept = text });
        }
    return changed;
}

void Documents::write (const std::vector<File>& files)
{
    for (const auto& file : files)
        if (! writePrivate (file.path, file.text))
            sys::logError ("the service could not keep " + file.path);
}

}
