#include "data/drawing/DrawLineFile.h"

#include <sstream>

#include <boost/property_tree/json_parser.hpp>

#include "data/account/CUserMgr.h"
#include "mdlink/usage.h"
#include "sys/Log.h"
#include "sys/Nesting.h"

using boost::property_tree::ptree;

sys::fs::path getDrawLineDir (const juce::String& user)
{
    const auto folder = sys::userFolder (user.toStdString()) / "DrawLine";
    std::error_code error;
    sys::fs::create_directories (folder, error);

    if (error)
        sys::logError ("Failed to create directory: " + folder.string());

    return folder;
}

void uploadDrawing (const juce::String& user, const juce::String& key, const sys::fs::path& file, const std::string& content)
{
    auto& users = *CUserMgr::getInstance();

    if (users.getCurrentUser() == nullptr || users.isVisitor() || users.getUserName() != user)
        return;

    const juce::File written (file.string());
    const auto time = written.existsAsFile() ? written.getLastModificationTime() : juce::Time::getCurrentTime();
    hxfx::upload ("", key.toStdString(), time.toMilliseconds(), content, [] (auto&&...) {});
}

//======================================================================================================================

std::optional<ptree> DrawLineFile::read() const
{
    auto text = sys::readFile (file);

    if (! text)
    {
        sys::logError ("can`t open file: " + file.string());
        return {};
    }

    if (text->starts_with ("\xef\xbb\xbf"))
        text->erase (0, 3);

    try
    {
        if (sys::isJsonTooDeep (*text))
            throw std::runtime_error ("nested too deep");
        ptree tree;
        std::istringstream stream (*text);
        boost::property_tree::read_json (stream, tree);
        return tree;
    }
    catch (const std::exception& error)
    {
        sys::logError (std::string ("read JSON fail: ") + error.what());
        return {};
    }
}

static bool hasContent (const sys::fs::path& file)
{
    std::error_code error;
    return sys::fs::exists (file, error) && sys::fs::file_size (file, error) > 0;
}

std::vector<Line_Data> DrawLineFile::load (const juce::String& stock)
{
    code = stock;
    user = CUserMgr::getInstance()->getUserName();
    foreign.clear();
    damaged = false;
    std::vector<Line_Data> lines;

    if (code.isEmpty())
        return lines;

    file = getDrawLineDir (user) / (sys::pathPart (code.toStdString()) + ".json");

    if (! hasContent (file))
        return lines;

    const auto tree = read();
    const auto stored = tree ? tree->get_child_optional ("qn_lines") : boost::optional<const ptree&>();
    damaged = ! stored;

    if (tree && ! stored)
        sys::logError ("no lines in " + file.string());

    if (stored)
        for (const auto& element : *stored)
        {
            Line_Data line;
            line.readJson (element.second);
            const int least = leastPoints (line.Id);

            if (least == 0)
                foreign.push_back (element);
            else if (int (line.keyPoints.size()) >= least)
                lines.push_back (std::move (line));
        }

    return lines;
}

bool DrawLineFile::save (const std::vector<const Line_Data*>& lines)
{
    if (code.isEmpty())
        return false;

    ptree tree, array;
    for (auto* line : lines)
        line->writeJson (array);
    array.insert (array.end(), foreign.begin(), foreign.end());

    if (array.empty())
    {
        if (damaged || ! hasContent (file))
            return ! damaged;

        std::error_code error;
        if (! sys::fs::remove (file, error))
        {
            sys::logError ("Failed to delete file: " + file.string());
            return false;
        }

        uploadDrawing (user, code, file, {});
        return true;
    }

    tree.put ("version", 1.0f);
    tree.add_child ("qn_lines", array);

    if (hasContent (file))
    {
        const auto stored = damaged ? std::nullopt : read();

        if (stored == tree)
            return true;

        if (! stored && ! sys::setAside (file))
            return false;
    }

    std::ostringstream text;
    boost::property_tree::write_json (text, tree);
    getDrawLineDir (user);

    if (! sys::replaceFile (file, text.str()))
    {
        sys::logError ("Failed to replace original file: " + file.string());
        return false;
    }

    damaged = false;
    uploadDrawing (user, code, file, text.str());
    return true;
}
