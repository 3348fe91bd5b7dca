#include "pages/drawing/layer/CLine.h"

#include "widgets/looks/Colours.h"

juce::Font fontOf (const LineFont& font)
{
    return { font.name, font.height, (font.bold ? juce::Font::bold : 0) | (font.italic ? juce::Font::italic : 0) };
}

CLine::CLine (const Tool& t) : tool (t)
{
    data.name = juce::String::fromUTF8 (t.name);
    data.Id = t.id;
    data.Color = t.colour != 0 ? t.colour
                               : juce::LookAndFeel::getDefaultLookAndFeel().findColour (colours::chartLine1 + juce::Random::getSystemRandom().nextInt (9)).getARGB();
    if (t.hasText)
        data.font.name = juce::String (L"微软雅黑");
}

CLine::CLine (const Tool& t, Line_Data stored) : tool (t), data (std::move (stored))
{
    data.name = juce::String::fromUTF8 (t.name);
}

void CLine::updatePositions (LineChart& chart)
{
    for (auto& point : data.keyPoints)
        chart.keyPointToPixel (point);
    changed();
}

bool CLine::isPlaced() const
{
    return ! data.keyPoints.empty() && std::all_of (data.keyPoints.begin(), data.keyPoints.end(), [] (auto& point) { return point.isPlaced(); });
}

int CLine::indexOfPoint (Point p) const
{
    for (size_t i = 0; i < data.keyPoints.size(); ++i)
        if (data.keyPoints[i].hitTest (p.x, p.y))
            return int (i);
    return -1;
}

void CLine::build (LineChart& chart, juce::Rectangle<float> area, std::vector<KeyPoint> points, bool isPreview)
{
    figure = {};
    isFigureReady = true;
    const auto font = fontOf (data.font);
    Sketch sketch (chart, area, font, std::move (points), isPreview);

    if (isPreview && tool.settle != nullptr)
        tool.settle (sketch, sketch.count() - 1);
    if (isPreview && tool.complete != nullptr && sketch.count() == tool.picks)
        tool.complete (sketch);

    if (tool.isNote())
        drawNote (sketch, figure, data);
    else
        tool.draw (sketch, figure);

    if (! isPreview)
        for (int i = 0; i < sketch.count(); ++i)
            figure.handles.push_back (sketch.at (i));
}

const Figure& CLine::getFigure (LineChart& chart, juce::Rectangle<float> area)
{
    if (! isFigureReady)
    {
        if (isPlaced())
            build (chart, area, data.keyPoints, false);
        else
            figure = {};
        isFigureReady = true;
    }
    return figure;
}

void CLine::preview (LineChart& chart, juce::Rectangle<float> area, const KeyPoint& mouse)
{
    auto points = data.keyPoints;
    points.push_back (mouse);
    build (chart, area, std::move (points), true);
}

juce::Colour readableInk (const Line_Data& data, juce::Colour paper)
{
    const juce::Colour stored (data.Color);
    const float ground = paper.overlaidWith (juce::Colour (data.backgroundColor)).getPerceivedBrightness();
    const auto farthest = ground > 0.5f ? juce::Colours::black : juce::Colours::white;
    auto ink = stored.withAlpha (1.0f);
    for (float part = 0.1f; std::abs (ink.getPerceivedBrightness() - ground) < 0.4f; part += 0.1f)
        ink = stored.withAlpha (1.0f).interpolatedWith (farthest, part);
    return ink.withAlpha (stored.getAlpha());
}

void CLine::paint (juce::Graphics& g, LineChart& chart, juce::Rectangle<float> area)
{
    const auto panel = juce::LookAndFeel::getDefaultLookAndFeel().findColour (colours::panel);
    getFigure (chart, area).paint (g, area, readableInk (data, panel), data.Thick, data.LineMode, fontOf (data.font));

    if (! selected || tool.release == Place::none)              // marks are too small for handles
        return;

    g.setColour (juce::LookAndFeel::getDefaultLookAndFeel().findColour (colours::drawingHandle));
    for (const auto& handle : figure.handles)
        g.fillRect (juce::Rectangle<float> (10.0f, 10.0f).withCentre (handle));
}
