#include "pages/drawing/layer/CLine_Manager.h"

#include "data/account/CUserMgr.h"
#include "pages/drawing/settings/CSet_Line.h"
#include "pages/drawing/toolbar/CDrawLineTools.h"
#include "pages/drawing/toolbar/DeleteLineComponent.h"
#include "widgets/dialogs/CQNCommonDialog.h"
#include "widgets/looks/CImageMgr.h"
#include "widgets/looks/CLookAndFeelMgr.h"

static constexpr int shortestDrag = 4;                          // pixels: the hand moves a little at a click, too

juce::MouseCursor makePenCursor()
{
    const auto image = getBuiltinImage (CLookAndFeelMgr::getInstance()->getStyleIndex(), pictures::Builtin::penCursor);
    return image.isValid() ? juce::MouseCursor (image, 0, image.getHeight() - 1) : juce::MouseCursor (juce::MouseCursor::CrosshairCursor);
}

CLine_Manager::CLine_Manager (LineChart& c)
    : chart (c),
      file ([] (int id) { auto* tool = findTool (id); return tool != nullptr ? tool->leastPoints() : 0; }),
      pen (makePenCursor())
{
    auto& tools = *CDrawLineTools::getInstance();
    toolListener = tools.onToolChosen.add ([this] (int type) { toolChosen (isToolbarHere() ? type : -1); });
    commandListener = tools.onCommand.add ([this] (int command) { if (isToolbarHere()) commandChosen (command); });

    shownListener = tools.onShown.add ([this] { updateToolbar(); });

    // Another user has other lines.
    userMonitor = CUserMgr::getInstance()->addMonitor ([this] (const auto& event, auto&, auto&)
    {
        if (event == CUserMgr::userChanged)
            loadLines (stockCode);
    });
}

CLine_Manager::~CLine_Manager()
{
    CUserMgr::getInstance()->removeMonitor (userMonitor);
    auto& tools = *CDrawLineTools::getInstance();
    tools.onToolChosen.remove (toolListener);
    tools.onCommand.remove (commandListener);
    tools.onShown.remove (shownListener);
}

//======================================================================================================================
// What the chart shows

void CLine_Manager::setPeriodAndAdjustment (int newPeriod, int newAdjustment)
{
    if (newPeriod == period && newAdjustment == adjustment)
        return;

    period = newPeriod;
    adjustment = newAdjustment;
    forgetGesture();
    select (nullptr);
    placeLines();
}

void CLine_Manager::setStockCode (const juce::String& code)
{
    if (code != stockCode)
        loadLines (code);
}

void CLine_Manager::loadLines (const juce::String& code)
{
    forgetGesture();
    lines.clear();
    stockCode = code;

    for (auto& stored : file.load (code))
        lines.push_back (std::make_shared<CLine> (*findTool (stored.Id), std::move (stored)));

    placeLines();
}

void CLine_Manager::saveLines()
{
    std::vector<const Line_Data*> stored;
    for (auto& line : lines)
        stored.push_back (&line->data);
    file.save (stored);
}

CLine_Manager::Scale CLine_Manager::getScale() const
{
    Scale now;
    float gap = 0;
    chart.getBarMetrics (now.barStep, gap);

    for (size_t i = 0; i < now.prices.size(); ++i)
    {
        KeyPoint point (0.0f, float (i) * area().getHeight() / 2.0f);
        chart.snapKeyPoint (point, false);
        now.prices[i] = point.Price;
        now.time = point.Time;
    }

    return now;
}

// Comes with every quote: mostly the newest bar has changed, and nothing else.
void CLine_Manager::updatePositions()
{
    const auto now = getScale();
    const bool isSame = now == scale && now.time != -1 && drawing == nullptr
                     && std::none_of (lines.begin(), lines.end(), [this] (auto& line) { return isShown (*line) && (line->tool.readsBars() || ! line->isPlaced()); });

    if (! isSame)
        placeLines();
}

void CLine_Manager::placeLines()
{
    scale = getScale();

    if (const auto events = file.takeExRights(); ! events.empty())
        for (auto& line : lines)
            line->data.followExRights (events);

    for (auto& line : lines)
        if (isCurrent (*line) && line != held.line)             // a line that is being dragged knows better
        {
            line->updatePositions (chart);
            if (isShown (*line) && ! line->isPlaced())
                for (const auto& point : line->data.keyPoints)
                    chart.loadBackTo (point.Time);
        }

    if (drawing != nullptr)
        for (auto& point : drawing->data.keyPoints)
            chart.keyPointToPixel (point);

    linesChanged();
}

void CLine_Manager::linesChanged()
{
    resting.clear();
    updateToolbar();
    repaint();
}

bool CLine_Manager::isCurrent (const CLine& line) const
{
    return line.data.timePeriod == period && line.data.recoveryRight == adjustment;
}

CLine_Manager::LinePtr CLine_Manager::getSelectedLine() const
{
    for (auto& line : lines)
        if (line->selected && isShown (*line))
            return line;
    return nullptr;
}

void CLine_Manager::paintResting (juce::Graphics& g)
{
    for (auto& line : lines)
        if (isShown (*line) && ! line->selected)
            line->paint (g, chart, area());
}

void CLine_Manager::paint (juce::Graphics& g)
{
    resting.paint (g, getLocalBounds(), [this] (juce::Graphics& picture) { paintResting (picture); });

    if (const auto selected = getSelectedLine())                // above the others, as it is taken first
        selected->paint (g, chart, area());
    if (drawing != nullptr && isPlacing)
        drawing->paint (g, chart, area());
}

void CLine_Manager::lookAndFeelChanged()
{
    pen = makePenCursor();
    linesChanged();
}

//======================================================================================================================
// The mouse

bool CLine_Manager::isToolbarHere() const
{
    auto* host = CDrawLineTools::getInstance()->getParentComponent();
    return host != nullptr && host->isParentOf (this);
}

bool CLine_Manager::isDeleting() const
{
    return isToolbarHere() && CDrawLineTools::getInstance()->getSelectedToolType() == CDrawLineTools::deleteLine;
}

// The selected line comes first, then the newest.
CLine_Manager::Grip CLine_Manager::gripAt (Point p)
{
    auto order = lines;
    if (auto selected = getSelectedLine())
        order.push_back (selected);

    for (auto line = order.rbegin(); line != order.rend(); ++line)
        if (isShown (**line) && (*line)->isPlaced())
        {
            if (const int point = (*line)->indexOfPoint (p); point >= 0)
                return { *line, point };
            if ((*line)->getFigure (chart, area()).isHit (p))
                return { *line, -1 };
        }

    return {};
}

bool CLine_Manager::hitTest (int x, int y)
{
    return drawing != nullptr || held.line != nullptr || gripAt (Point (float (x), float (y))).line != nullptr;
}

bool CLine_Manager::isAnyLineUnderMouse()
{
    return isPressTaken || drawing != nullptr || gripAt (getMouseXYRelative().toFloat()).line != nullptr;
}

void CLine_Manager::updateCursor (const Grip& grip)
{
    if (drawing != nullptr)
        return setMouseCursor (pen);

    setMouseCursor (grip.line == nullptr    ? juce::MouseCursor::NormalCursor
                    : isDeleting()          ? juce::MouseCursor::TopEdgeResizeCursor
                    : ! grip.line->selected ? juce::MouseCursor::PointingHandCursor
                    : grip.point >= 0       ? juce::MouseCursor::UpDownLeftRightResizeCursor
                                            : juce::MouseCursor::DraggingHandCursor);
}

void CLine_Manager::mouseMove (const juce::MouseEvent& e)
{
    if (drawing != nullptr && isPlacing && ! drawing->data.keyPoints.empty())
        previewAt (e.position);

    updateCursor (drawing != nullptr ? Grip() : gripAt (e.position));
}

void CLine_Manager::mouseDown (const juce::MouseEvent& e)
{
    isPressTaken = true;

    if (drawing != nullptr)
    {
        if (! e.mods.isLeftButtonDown() || isPlacing)
            return;

        const auto& tool = drawing->tool;
        wasDragged = false;

        if (tool.picks > 1 || tool.release == Place::none)
            return placeAt (e.position, tool.press);

        isPlacing = true;                                       // its only point is placed by the release
        return previewAt (e.position);
    }

    auto grip = gripAt (e.position);

    if (grip.line == nullptr)
        return select (nullptr);

    if (e.mods.isLeftButtonDown() && isDeleting())
    {
        remove (grip.line);
        return CDrawLineTools::getInstance()->releaseTool (CDrawLineTools::deleteLine);
    }

    if (! grip.line->selected)                                  // selected by the release, moved by the next press
        return select (e.mods.isLeftButtonDown() ? nullptr : grip.line);

    if (! e.mods.isLeftButtonDown())
        return;

    KeyPoint start (e.position.x, e.position.y);
    if (grip.line->tool.move != Tool::onlyLast && ! convert (start, grip.line->tool.move == Tool::freely || grip.line->tool.move == Tool::leftInside ? Place::bar : Place::inside))
        return;

    held = std::move (grip);
    lastPosition = { start.x, start.y };
    wasDragged = false;
}

void CLine_Manager::mouseDrag (const juce::MouseEvent& e)
{
    if (drawing != nullptr)
    {
        wasDragged = wasDragged || e.getDistanceFromDragStart() >= shortestDrag;
        if (isPlacing)
            previewAt (e.position);
    }
    else if (held.line != nullptr && e.mouseWasDraggedSinceMouseDown())
    {
        wasDragged = true;
        held.point >= 0 && held.line->tool.reshape != Place::none ? dragPoint (e.position) : dragLine (e.position);
        repaint();
    }
}

void CLine_Manager::mouseUp (const juce::MouseEvent& e)
{
    isPressTaken = false;

    if (drawing != nullptr)
    {
        if (isPlacing && e.mods.isLeftButtonDown())
            placeAt (e.position, drawing->tool.release);
        return;
    }

    if (const auto moved = std::exchange (held, {}).line)
    {
        if (wasDragged)
        {
            takeOver (*moved);
            saveLines();
        }
        repaint();
    }
    else if (e.mods.isPopupMenu())
    {
        if (hasSelectedLine())
            showMenu();
    }
    else if (const auto grip = gripAt (e.position); grip.line != nullptr)
        select (grip.line);

    updateCursor (gripAt (e.position));
}

void CLine_Manager::mouseDoubleClick (const juce::MouseEvent& e)
{
    if (const auto grip = gripAt (e.position); drawing == nullptr && grip.line != nullptr && grip.line->tool.isNote() && e.mods.isLeftButtonDown())
    {
        select (grip.line);
        forgetGesture();
        juce::MessageManager::callAsync ([manager = juce::WeakReference<CLine_Manager> (this)] { if (manager != nullptr) manager->showLineSettings(); });
    }
}

void CLine_Manager::PressElsewhere::mouseDown (const juce::MouseEvent& e)
{
    auto* pressed = e.originalComponent;
    auto* plot = manager.getParentComponent();

    if (pressed == &manager || plot == nullptr || ! (plot->isParentOf (pressed) || pressed->isParentOf (&manager))
        || ! manager.area().contains (e.getEventRelativeTo (&manager).position))
        return;
    if (manager.hasSelectedLine())
        manager.select (nullptr);
    if (manager.isDeleting())                                   // else a later press would delete without a warning
        CDrawLineTools::getInstance()->releaseTool (CDrawLineTools::deleteLine);
}

//======================================================================================================================
// Choosing and deleting

void CLine_Manager::select (const LinePtr& chosen)
{
    for (auto& line : lines)
        line->selected = line == chosen;
    linesChanged();
}

void CLine_Manager::remove (const LinePtr& line)
{
    std::erase (lines, line);
    held = {};
    saveLines();
    linesChanged();
}

bool CLine_Manager::keyPressed (const juce::KeyPress& key)
{
    if (key != juce::KeyPress::deleteKey || ! hasSelectedLine())
        return false;

    menuChosen (CDrawLineTools::deleteLine);
    return true;
}

void CLine_Manager::showMenu()
{
    juce::PopupMenu menu;
    juce::PopupMenu::Item item (juce::String (L"删除"));
    item.itemID = CDrawLineTools::deleteLine;
    item.shortcutKeyDescription = "Delete";
    menu.addItem (item);
    menu.addItem (CDrawLineTools::settings, juce::String (L"设置"));
    menu.showMenuAsync ({}, [manager = juce::WeakReference<CLine_Manager> (this)] (int chosen)
    {
        if (manager != nullptr)
            manager->menuChosen (chosen);
    });
}

void CLine_Manager::menuChosen (int item)
{
    if (item == CDrawLineTools::deleteLine)
        remove (getSelectedLine());
    else if (item == CDrawLineTools::settings)
        showLineSettings();
}

//======================================================================================================================
// Commands of the toolbar

void CLine_Manager::commandChosen (int command)
{
    auto& tools = *CDrawLineTools::getInstance();

    if (command == CDrawLineTools::hideLines)
    {
        // Where all are hidden already, a press that would hide them again shows them.
        const bool anyShown = std::any_of (lines.begin(), lines.end(), [this] (auto& line) { return isShown (*line); });
        const bool anyHidden = std::any_of (lines.begin(), lines.end(), [this] (auto& line) { return isCurrent (*line) && ! isShown (*line); });
        const bool hides = tools.isDown (command) && (anyShown || ! anyHidden);

        for (auto& line : lines)
            if (isCurrent (*line))
            {
                line->data.IsHide = hides;
                line->selected = line->selected && ! hides;
            }

        if (! hides)
            tools.releaseTool (command);
        saveLines();
        linesChanged();
    }
    else if (command == CDrawLineTools::deleteAll)
    {
        const juce::WeakReference<CLine_Manager> self (this);
        DeleteLineComponent question;

        if (showComponentDialog (question, juce::String (L"提示")) != 1 || self == nullptr)
            return;

        std::erase_if (lines, [this] (auto& line) { return isInSight (*line); });      // else he does not know of it
        held = {};
        saveLines();
        tools.closePen();
        linesChanged();
    }
    else if (command == CDrawLineTools::settings)
        showLineSettings();
}

void CLine_Manager::updateToolbar()
{
    const auto any = [this] (auto test) { return std::any_of (lines.begin(), lines.end(), [&] (auto& line) { return test (*line); }); };
    if (isToolbarHere())
        CDrawLineTools::getInstance()->setLines (any ([this] (auto& line) { return isInSight (line); }),
                                                 any ([this] (auto& line) { return isCurrent (line) && line.data.IsHide; }));
}

void CLine_Manager::showLineSettings()
{
    // The chart may show another stock before the dialog is closed: it gets copies, and the lines are asked for anew.
    std::vector<CSet_Line::Row> rows;
    std::vector<std::pair<std::weak_ptr<CLine>, Line_Data>> before;

    for (auto& line : lines)
    {
        before.push_back ({ line, line->data });
        if (isCurrent (*line))
            CSet_Line::addRow (rows, line->data, line->selected);
    }

    if (rows.empty())
    {
        juce::Label nothing ({}, juce::String (L"抱歉,暂时没有画线需要设置。"));
        nothing.setFont (makeYaHeiFont (18.0f));
        nothing.setJustificationType (juce::Justification::centred);
        nothing.setColour (juce::Label::textColourId, juce::Colour (0xff333333));
        nothing.setColour (juce::Label::backgroundColourId, juce::Colour (0xfffafafa));
        nothing.setSize (420, 310);
        showComponentDialog (nothing, juce::String (L"画线设置"));
        return;
    }

    const juce::WeakReference<CLine_Manager> self (this);
    CSet_Line content (std::move (rows), [self] (const Line_Data& style)
    {
        if (self != nullptr)
            self->applyStyleToType (style.Id, style);
    });
    const bool isAccepted = showComponentDialog (content, juce::String (L"画线设置")) == CSet_Line::accepted;

    for (auto& [line, old] : before)
        if (const auto living = line.lock())
        {
            if (! isAccepted)
                living->data.copyStyle (old);
            if (living->tool.isNote() && living->data.Text.isEmpty())
                living->data.Text = juce::String (L"输入文字");
            living->changed();
        }

    if (self != nullptr)
    {
        saveLines();
        linesChanged();
    }
}

void CLine_Manager::applyStyleToType (int type, const Line_Data& style)
{
    for (auto& line : lines)
        if (line->data.Id == type && (! line->tool.isNote() || line->selected))
        {
            line->data.copyStyle (style);
            line->changed();
        }
    linesChanged();
}
