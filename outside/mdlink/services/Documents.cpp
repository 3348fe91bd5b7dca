#include "mdlink/services/Documents.h"

#include <unistd.h>

#include <algorithm>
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

bool fits (const json& value, const json& pattern)
{
    if (pattern.is_number())
        return value.is_number_integer();
    if (value.type() != pattern.type())
        return false;
    if (pattern.is_array())
    {
        const bool isList = pattern.size() == 1;
        for (std::size_t i = 0; i < value.size() && (isList || i < pattern.size()); ++i)
            if (! fits (value[i], pattern[isList ? 0 : i]))
                return false;
        return isList || value.size() == pattern.size();
    }
    if (pattern.is_object())
        for (const auto& [name, kind] : pattern.items())
        {
            if (name == "*")
                return std::all_of (value.begin(), value.end(), [&kind = kind] (const json& one) { return fits (one, kind); });
            const bool mayMiss = name.ends_with ('?');
            const auto member = value.find (mayMiss ? name.substr (0, name.size() - 1) : name);
            const bool isMissing = member == value.end() || (mayMiss && member->is_null());
            if (isMissing ? ! mayMiss : ! fits (*member, kind))
                return false;
        }
    return true;
}

struct Documents::Document : Kept
{
    using Kept::Kept;
    std::string text () const override                  { return content.dump (1, ' ', false, json::error_handler_t::replace); }
    void restore (const std::string& text) override     { content = parseJson (text); }

    json content;
};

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
    sys::tellUser ("自选股和策略数据已损坏，已恢复为初始状态；原文件已改名保留。");
}

std::shared_ptr<Documents::Document> Documents::read (const std::string& name, const json& pattern, const std::function<json()>& first) const
{
    const auto path = folder.empty() ? std::string() : pathOf (name);
    const auto document = std::make_shared<Document> (isWritable() ? path : std::string());
    std::error_code why;
    const auto text = path.empty() ? std::nullopt : sys::readFile (path, &why);
    if (why)
        throw std::runtime_error ("服务数据无法读取：" + sys::reasonText (why) + "：" + path);
    if (text)
        document->restore (*text);
    const bool isSound = fits (document->content, pattern);
    if (text && ! isSound && isWritable())
        putAside (path);
    if (! isSound)
        document->content = first();
    document->settle();
    document->isWritten = isSound;
    return document;
}

json& Documents::get (const std::string& name, const json& pattern, const std::function<json()>& first)
{
    auto& document = documents[name];
    if (document == nullptr)
        document = read (name, pattern, first);
    keeper.touched (document);
    return document->content;
}

}
