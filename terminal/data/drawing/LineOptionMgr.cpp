#include "data/drawing/LineOptionMgr.h"

#include <algorithm>

#include "data/account/CUserMgr.h"
#include "data/drawing/DrawLineFile.h"
#include "settings/ReadJson.h"
#include "sys/Writer.h"

void LineOptionMgr::load()
{
    user = CUserMgr::getInstance()->getUserName();
    file = getDrawLineDir (user) / "LineOption.json";
    options.clear();
    juce::var root { juce::Array<juce::var>() };
    mayWrite = sys::readKept (file, "画线设置", [&root] (const std::string& text)
    {
        const auto stored = parseJson (juce::String::fromUTF8 (text.c_str()));
        if (stored.isArray())
            root = stored;
        return stored.isArray();
    });

    for (const auto& item : *root.getArray())
    {
        const auto value = [&item] (const char* key, juce::var otherwise) { return item.getProperty (key, otherwise); };
        LineOption option;
        option.id = value ("LINEID", -1);
        option.backgroundColor = std::uint32_t (juce::int64 (value ("BACKGROUDCOLOR", 0)));
        option.Color = std::uint32_t (juce::int64 (value ("COLOUR", 0)));
        option.font.name = value ("TYPEFACENAME", "Microsoft YaHei").toString();
        option.font.height = juce::jlimit (1.0f, float (LineStyle::tallest), float (value ("FONTHEIGHT", 15)));
        option.font.bold = (int (value ("STYLEFLAGS", 0)) & 1) != 0;
        option.font.italic = value ("FONTITALIC", false);
        option.Thick = float (juce::jlimit (0, int (LineStyle::thickest), int (value ("LINETHICK", 1))));
        option.LineMode = value ("LINEMODE", 1);
        options.push_back (option);
    }
}

void LineOptionMgr::save() const
{
    juce::Array<juce::var> items;

    for (const auto& option : options)
    {
        auto* item = new juce::DynamicObject();
        item->setProperty ("LINEID", option.id);
        item->setProperty ("BACKGROUDCOLOR", int (option.backgroundColor));
        item->setProperty ("COLOUR", int (option.Color));
        item->setProperty ("TYPEFACENAME", option.font.name);
        item->setProperty ("FONTHEIGHT", option.font.height);
        item->setProperty ("STYLEFLAGS", (option.font.bold ? 1 : 0) | (option.font.italic ? 2 : 0));
        item->setProperty ("FONTITALIC", option.font.italic);
        item->setProperty ("LINETHICK", int (option.Thick));
        item->setProperty ("LINEMODE", option.LineMode);
        items.add (item);
    }

    const auto text = juce::JSON::toString (items, false, 20).toStdString();

    if (! mayWrite || sys::readFile (file) == text)
        return;

    sys::writeLater (file, text);
    uploadDrawing (user, "LineOption", text);
}

void LineOptionMgr::followUser()
{
    if (user != CUserMgr::getInstance()->getUserName())
        load();
}

bool LineOptionMgr::getOption (int id, LineOption& out)
{
    followUser();
    const auto found = std::find_if (options.begin(), options.end(), [id] (auto& option) { return option.id == id; });

    if (found == options.end())
        return false;

    out = *found;
    return true;
}

void LineOptionMgr::setOption (const LineOption& option)
{
    followUser();
    const auto found = std::find_if (options.begin(), options.end(), [&] (auto& other) { return other.id == option.id; });

    if (found == options.end())
        options.push_back (option);
    else
        *found = option;
    save();
}
