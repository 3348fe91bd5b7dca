#include "mdlink/services/Documents.h"

#include <unistd.h>

#include <stdexcept>

#include "sys/Files.h"
#include "sys/Log.h"
#include "sys/Nesting.h"
#include "sys/Notice.h"
#include "sys/Processes.h"

namespace mdlink::services {

json parseJson (const std::string& text)
{
    return sys::isJsonTooDeep (text) ? json (json::value_t::discarded) : json::parse (text, nullptr, false);
}

struct Documents::Document : Kept
{
    using Kept::Kept;
    std::string text () const override                  { return content.dump (1, ' ', false, json::error_handler_t::replace); }
    void restore (const std::string& text) override     { content = parseJson (text); }

    json content;
};

// Of the thread that carries a request out: several do at a time.
static thread_local std::string lastAskedFor;

void Documents::open (const std::string& f)
{
    close();
    folder = f;
    if (folder.empty())
        return;
    std::error_code why;
    sys::makeFolder (folder, 0700);
    lock = sys::takeFolder (folder, why).value_or (-1);
    if (why)                                        // the program has told its user at the start
        sys::logError ("the services keep nothing in " + folder + ": " + why.message());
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

static void putAside (const std::string& path)
{
    if (! sys::setAside (path))
        throw std::runtime_error ("服务数据已损坏：" + path);
    sys::tellUser ("服务数据已损坏，原文件已改名保留，现从初始状态开始：" + path);
}

std::shared_ptr<Documents::Document> Documents::read (const std::string& name, const std::function<json()>& first) const
{
    const auto path = folder.empty() ? std::string() : pathOf (name);
    const auto document = std::make_shared<Document> (isWritable() ? path : std::string());
    std::error_code why;
    const auto text = path.empty() ? std::nullopt : sys::readFile (path, &why);
    if (why)
        throw std::runtime_error ("服务数据无法读取：" + sys::reasonText (why));
    if (text)
        document->restore (*text);
    const bool isSound = document->content.is_object();
    if (text && ! isSound && isWritable())
        putAside (path);
    if (! isSound)
        document->content = first();
    document->settle();
    document->isWritten = isSound;
    return document;
}

json& Documents::get (const std::string& name, const std::function<json()>& first)
{
    lastAskedFor = name;
    auto& document = documents[name];
    if (document == nullptr)
        document = read (name, first);
    keeper.touched (document);
    return document->content;
}

void Documents::forgetLast ()  { lastAskedFor.clear(); }

void Documents::blameLast ()
{
    const auto found = documents.find (lastAskedFor);
    if (found == documents.end() || found->second == nullptr)
        return;
    const auto document = found->second;
    document->restore (document->settled);              // else the keeper would write it once more
    document->isWritten = true;
    documents.erase (found);
    if (! document->path.empty())
        putAside (document->path);
}

}
