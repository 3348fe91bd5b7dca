// How CLine_Manager places the points of a new line, and moves those of a line that is there.

#include "data/drawing/LineOptionMgr.h"
#include "pages/drawing/layer/CLine_Manager.h"
#include "pages/drawing/toolbar/CDrawLineTools.h"

void CLine_Manager::toolChosen (int type)
{
    auto* tool = findTool (type);

    if (drawing == nullptr && tool == nullptr)
        return;

    drawing.reset();
    isPlacing = false;

    if (tool != nullptr)
    {
        select (nullptr);
        drawing = std::make_shared<CLine> (*tool);
        giveStyle (*drawing);
    }

    updateCursor ({});
    repaint();
}

// As the stock's other lines of this tool, else as the user last had it.
void CLine_Manager::giveStyle (CLine& line) const
{
    for (auto& other : lines)
        if (other->data.Id == line.data.Id)
        {
            static_cast<LineStyle&> (line.data) = other->data;
            return;
        }

    if (LineOption option; LineOptionMgr::getInstance()->getOption (line.data.Id, option))
        static_cast<LineStyle&> (line.data) = option;
}

void CLine_Manager::previewAt (Point p)
{
    const auto& tool = drawing->tool;
    KeyPoint mouse (p.x, p.y);

    if (convert (mouse, drawing->data.keyPoints.size() > 1 ? tool.hover : tool.drag))
    {
        drawing->preview (chart, area(), mouse);
        repaint();
    }
}

void CLine_Manager::placeAt (Point p, Place place)
{
    auto& points = drawing->data.keyPoints;
    const auto& tool = drawing->tool;
    KeyPoint point (p.x, p.y);

    if (! convert (point, place))
        return;

    if (points.size() == 1 && ! wasDragged && ! tool.isNote())  // a click: there is no line between its two points
    {
        forgetGesture();
        return repaint();
    }

    points.push_back (point);
    isPlacing = true;
    settle (*drawing, int (points.size()) - 1);

    if (int (points.size()) == tool.picks)
        finishDrawing();
    else
        previewAt (p);
}

void CLine_Manager::finishDrawing()
{
    const auto line = std::exchange (drawing, nullptr);
    isPlacing = false;

    if (line->tool.complete != nullptr)
    {
        const auto font = fontOf (line->data.font);
        Sketch sketch (chart, area(), font, line->data.keyPoints, false);
        line->tool.complete (sketch);
        line->data.keyPoints = sketch.points;
    }

    takeOver (*line);
    line->data.timePeriod = period;
    line->data.recoveryRight = adjustment;
    lines.push_back (line);
    saveLines();

    if (LineOption option; ! LineOptionMgr::getInstance()->getOption (line->data.Id, option))
        LineOptionMgr::getInstance()->setOption ({ line->data.Id, line->data });

    CDrawLineTools::getInstance()->releaseTool (line->data.Id);
    select (line);
    updateCursor ({ line, 0 });

    if (line->tool.isNote())                                    // its text is typed there
        juce::MessageManager::callAsync ([manager = juce::WeakReference<CLine_Manager> (this)] { if (manager != nullptr) manager->showLineSettings(); });
}

// What was begun belongs to the chart as it was; a tool that waits for its first press goes on waiting.
void CLine_Manager::forgetGesture()
{
    held = {};
    isPlacing = false;

    if (drawing != nullptr)
    {
        drawing->data.keyPoints.clear();
        drawing->changed();
    }
}

//======================================================================================================================
// Changing those that are there

bool CLine_Manager::convert (KeyPoint& point, Place place) const
{
    switch (place)
    {
        case Place::none:       return false;
        case Place::raw:        return true;
        case Place::bar:        chart.snapKeyPoint (point, false); break;
        case Place::price:      chart.snapKeyPoint (point, true); break;
        case Place::inside:     chart.pixelToKeyPoint (point); break;
        case Place::newest:
            chart.pixelToKeyPoint (point);
            point.Offset = 0;
            chart.keyPointToPixel (point);
            break;
    }

    return point.isPlaced() && point.Time != -1 && (place != Place::inside || point.Offset <= 0);
}

void CLine_Manager::settle (CLine& line, int moved) const
{
    if (line.tool.settle != nullptr)
    {
        const auto font = fontOf (line.data.font);
        Sketch sketch (chart, area(), font, line.data.keyPoints, false);
        line.tool.settle (sketch, moved);
        line.data.keyPoints = sketch.points;
    }

    line.changed();
}

void CLine_Manager::takeOver (CLine& line) const
{
    if (line.tool.end != Place::none && line.isPlaced())
        for (auto& point : line.data.keyPoints)
            if (auto converted = point; convert (converted, line.tool.end))
                point = converted;

    line.changed();
}

void CLine_Manager::dragPoint (Point p)
{
    auto& points = held.line->data.keyPoints;
    KeyPoint mouse (p.x, p.y);

    if (size_t (held.point) < points.size() && convert (mouse, held.line->tool.reshape))
    {
        points[size_t (held.point)] = mouse;
        settle (*held.line, held.point);
    }
}

void CLine_Manager::dragLine (Point p)
{
    auto& line = *held.line;
    const auto move = line.tool.move;
    KeyPoint mouse (p.x, p.y);

    if (move == Tool::onlyLast)                                 // a note's text; what it speaks of stays
    {
        line.data.keyPoints.back().x += p.x - lastPosition.x;
        line.data.keyPoints.back().y += p.y - lastPosition.y;
        lastPosition = p;
        return line.changed();
    }

    if (! convert (mouse, move == Tool::freely ? Place::bar : Place::inside))
        return;

    const auto step = Point (mouse.x, mouse.y) - lastPosition;
    auto points = line.data.keyPoints;

    for (auto& point : points)
    {
        point.x += step.x;
        point.y += step.y;

        if ((move == Tool::leftInside || move == Tool::allInside) && point.x < 0)
            return;
        if (auto test = point; move == Tool::allInside && ! convert (test, Place::inside))
            return;

        const float wanted = point.x;
        convert (point, Place::bar);

        if (std::abs (point.x - wanted) > scale.barStep)        // no bars there: the line would lose its form
            return;
    }

    line.data.keyPoints = std::move (points);
    lastPosition = { mouse.x, mouse.y };
    settle (line, -1);
}
