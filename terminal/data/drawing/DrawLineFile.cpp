#include "data/drawing/DrawLineFile.h"

#include <sstream>

#include <boost/property_tree/json_parser.hpp>

#include "data/account/CUserMgr.h"
#include "data/kline/KBars.h"
#include "mdlink/kline.h"
#include "mdlink/usage.h"
#include "settings/CustomMgr.h"
#include "sys/Log.h"
#include "sys/Nesting.h"
#include "sys/Writer.h"

using boost::property_tree::ptree;

sys::fs::path getDrawLineDir (const juce::String& user)
{
    const auto folder = sys::userFolder (user.toStdString()) / "DrawLine";

    if (const auto error = sys::makeFolder (folder))
        sys::logError ("Failed to create directory: " + folder.string() + ": " + error.message());

    return folder;
}

void uploadDrawing (const juce::String& user, const juce::String& key, const std::string& content)
{
    auto& users = *CUserMgr::getInstance();

    if (users.getCurrentUser() != nullptr && ! users.isVisitor() && users.getUserName() == user)
        hxfx::upload ("", key.toStdString(), juce::Time::currentTimeMillis(), content, [] (auto&&...) {});
}

//======================================================================================================================

static bool parse (std::string text, ptree& tree)
{
    if (text.starts_with ("\xef\xbb\xbf"))
        text.erase (0, 3);

    if (sys::isJsonTooDeep (text))
        return false;

    try
    {
        std::istringstream stream (text);
        boost::property_tree::read_json (stream, tree);
        return tree.get_child_optional ("qn_lines").has_value();
    }
    catch (const std::exception& error)
    {
        sys::logError (std::string ("read JSON fail: ") + error.what());
        return false;
    }
}

// The files of lines don't tell from when their prices are. The user's archive does, by stock.
static const char* const exRightKey = "line_exright";

static juce::var knownExRights()        { return CustomMgr::getInstance()->getObject (exRightKey); }

std::vector<v1::ExRight_t> DrawLineFile::takeExRights()
{
    std::vector<v1::ExRight_t> events;
    mdlink::helper::get_exright_stock (code.toStdString(), events);
    std::erase_if (events, [this] (const auto& event) { return event.time <= exRight; });
    if (! events.empty())
        exRight = events.back().time;
    return events;
}

std::vector<Line_Data> DrawLineFile::load (const juce::String& stock)
{
    code = stock;
    user = CUserMgr::getInstance()->getUserName();
    foreign.clear();
    stored.clear();
    std::vector<Line_Data> lines;

    if (code.isEmpty())
        return lines;

    file = getDrawLineDir (user) / (sys::pathPart (code.toStdString()) + ".json");
    mayWrite = sys::readKept (file, "画线", [this] (const std::string& text)
    {
        ptree tree;
        const bool isSound = parse (text, tree);
        stored = isSound ? tree : ptree();
        return isSound;
    });

    if (const auto elements = stored.get_child_optional ("qn_lines"))
        for (const auto& element : *elements)
        {
            Line_Data line;
            line.readJson (element.second);
            const int least = leastPoints (line.Id);

            if (least == 0)
                foreign.push_back (element);
            else if (int (line.keyPoints.size()) >= least)
                lines.push_back (std::move (line));
        }

    exRight = juce::int64 (knownExRights().getProperty (code, juce::int64 (newestExRight (code.toStdString()))));
    const auto later = takeExRights();
    for (auto& line : lines)
        line.followExRights (later);
    return lines;
}

void DrawLineFile::save (const std::vector<const Line_Data*>& lines)
{
    ptree tree, array;
    for (auto* line : lines)
        line->writeJson (array);
    array.insert (array.end(), foreign.begin(), foreign.end());

    if (! array.empty())
    {
        tree.put ("version", 1.0f);
        tree.add_child ("qn_lines", array);
    }

    if (code.isEmpty() || ! mayWrite || tree == stored)
        return;

    stored = tree;
    const auto known = knownExRights();
    known.getDynamicObject()->setProperty (code, juce::int64 (exRight));
    CustomMgr::getInstance()->setValue (exRightKey, known);
    std::ostringstream text;

    if (tree.empty())
        sys::removeLater (file);
    else
    {
        boost::property_tree::write_json (text, tree);
        sys::writeLater (file, text.str());
    }

    uploadDrawing (user, code, text.str());
}
