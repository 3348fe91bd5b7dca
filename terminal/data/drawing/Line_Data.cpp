#include "data/drawing/Line_Data.h"

#include <algorithm>
#include <charconv>
#include <limits>
#include <optional>

#include "data/kline/CK_Data.h"

using boost::property_tree::ptree;

void Line_Data::copyStyle (const Line_Data& other)
{
    static_cast<LineStyle&> (*this) = other;
    Text = other.Text;
    IsHide = other.IsHide;
}

void Line_Data::followExRights (const std::vector<v1::ExRight_t>& events)
{
    if (recoveryRight == CK_Data::forwardAdjusted)
        for (auto& point : keyPoints)
            point.Price = mdlink::helper::to_formaer_kline (events, point.Price, point.Time);
}

//======================================================================================================================
// Every value is a text in the file. One that is not wholly a number of its kind, and one that no chart could show, counts as
// missing.

static constexpr int farthest = 10000;                              // bars behind the newest one

static std::string textOf (const ptree& node, const char* key)
{
    const auto child = node.get_child_optional (key);
    return child ? child->data() : std::string();
}

template <class Number>
static Number numberOf (const ptree& node, const char* key, Number otherwise, Number most = std::numeric_limits<Number>::max())
{
    const auto text = textOf (node, key);
    Number value {};
    const auto [end, error] = std::from_chars (text.data(), text.data() + text.size(), value);
    return error == std::errc() && end == text.data() + text.size() && value >= std::numeric_limits<Number>::lowest() && value <= most ? value : otherwise;
}

static bool flagOf (const ptree& node, const char* key, bool otherwise)
{
    const auto text = textOf (node, key);
    return text == "true" || text == "1" ? true : text == "false" || text == "0" ? false : otherwise;
}

static juce::String stringOf (const ptree& node, const char* key)   { return juce::String::fromUTF8 (textOf (node, key).c_str()); }

void Line_Data::writeJson (ptree& parent) const
{
    if (keyPoints.empty())
        return;

    ptree line, points;
    line.put ("name", name.toStdString());
    line.put ("Id", Id);
    line.put ("Color", Color);
    line.put ("backgroundColor", backgroundColor);
    line.put ("Text", Text.toStdString());
    line.put ("Thick", Thick);
    line.put ("LineMode", LineMode);
    line.put ("nameFont", font.name.toStdString());
    line.put ("SizeFont", font.height);
    line.put ("BoldFont", font.bold);
    line.put ("ItalicFont", font.italic);
    line.put ("timePeriod", timePeriod);
    line.put ("recoveryRight", recoveryRight);
    line.put ("IsHide", IsHide);

    for (const auto& point : keyPoints)
    {
        ptree node;
        node.put ("Time", point.Time);
        node.put ("Price", point.Price);
        node.put ("Offset", point.Offset);
        points.push_back ({ "", node });
    }

    line.add_child ("KeyPoints", points);
    parent.push_back ({ "", line });
}

void Line_Data::readJson (const ptree& line)
{
    Id = numberOf (line, "Id", 0);
    Color = numberOf (line, "Color", std::uint32_t (0));
    backgroundColor = numberOf (line, "backgroundColor", std::uint32_t (0));
    Text = stringOf (line, "Text");
    Thick = float (numberOf (line, "Thick", 1u, thickest));
    LineMode = int (numberOf (line, "LineMode", 1u));
    font.name = stringOf (line, "nameFont");
    if (font.name.isEmpty())
        font.name = "Microsoft YaHei";
    font.height = float (numberOf (line, "SizeFont", 15u, tallest));
    font.bold = flagOf (line, "BoldFont", false);
    font.italic = flagOf (line, "ItalicFont", false);
    timePeriod = numberOf (line, "timePeriod", -1);
    recoveryRight = numberOf (line, "recoveryRight", -1);
    IsHide = flagOf (line, "IsHide", true);

    if (const auto points = line.get_child_optional ("KeyPoints"))
        for (const auto& [key, node] : *points)
        {
            KeyPoint point;
            point.Time = numberOf (node, "Time", std::int64_t (0));
            point.Price = numberOf (node, "Price", 0.0);
            point.Offset = std::max (0, numberOf (node, "Offset", 0, farthest));
            keyPoints.push_back (point);
        }
}
