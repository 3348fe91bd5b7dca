#include "pages/drawing/toolbar/CDrawLineTools.h"

#include "data/drawing/LineOptionMgr.h"
#include "pages/drawing/toolbar/Brush.h"
#include "widgets/looks/CImageMgr.h"
#include "widgets/looks/CLookAndFeelMgr.h"
#include "widgets/looks/Colours.h"

// In the order of the toolbar. Each of the last group is an item of its own.
constexpr int singles = 11;
static const DrawToolInfo toolTable[] = {
    { "直线", 0, 2, 1 }, { "线段", 1, 1, 1 }, { "箭头", 2, 3, 1 }, { "射线", 3, 4, 1 }, { "水平线", 4, 7, 1 }, { "垂直线", 5, 8, 1 },
    { "平行直线", 7, 5, 2 }, { "价格通道线", 8, 6, 2 }, { "线性回归线", 9, 52, 2 }, { "线性回归带", 6, 53, 2 },
    { "回归通道", 10, 54, 2 }, { "标准差通道", 11, 55, 2 }, { "上升通道", 12, 56, 2 }, { "下降通道", 13, 57, 2 },
    { "三浪线", 15, 58, 3 }, { "五浪线", 16, 59, 3 }, { "八浪线", 17, 60, 3 }, { "头肩底", 18, 61, 3 }, { "M头W底", 14, 62, 3 },
    { "圆弧线", 19, 9, 4 }, { "圆或椭圆", 20, 10, 4 }, { "斐波纳契圆", 21, 11, 4 }, { "多圆弧", 22, 12, 4 },
    { "抛物线", 23, 13, 4 }, { "三点曲线", 24, 14, 4 }, { "正弦线", 25, 15, 4 }, { "对数螺旋线", 26, 16, 4 },
    { "黄金分割线", 27, 18, 5 }, { "黄金分割A", 28, 19, 5 }, { "黄金分割B", 29, 20, 5 }, { "百分比线", 30, 21, 5 },
    { "幅度尺", 31, 23, 5 }, { "波浪尺", 32, 17, 5 }, { "度量目标", 33, 25, 5 }, { "解消点", 34, 26, 5 },
    { "等周期线", 36, 37, 6 }, { "斐波拉契周期线", 37, 38, 6 }, { "自由斐氏线", 38, 39, 6 }, { "斐波纳契时间", 39, 40, 6 },
    { "自由周期", 40, 41, 6 }, { "时间尺", 41, 42, 6 }, { "周期尺", 42, 43, 6 }, { "对称线", 43, 44, 6 }, { "对称角度线", 35, 45, 6 },
    { "矩形", 44, 29, 7 }, { "时空矩形", 45, 30, 7 }, { "箱体线", 46, 31, 7 }, { "三角形", 47, 32, 7 }, { "平行四边形", 48, 33, 7 },
    { "江恩角度线", 49, 63, 8 }, { "江恩箱", 50, 64, 8 }, { "速阻线", 51, 65, 8 },
    { "安德鲁音叉线", 52, 66, 9 }, { "多通道线", 53, 67, 9 }, { "栅形线", 54, 68, 9 }, { "江恩网络", 55, 69, 9 },
    { "上涨标记", 56, 35, 10 }, { "下跌标记", 57, 36, 10 },
    { "文字标注", 58, 34, singles }, { "随笔", 64, CDrawLineTools::freePen, singles }, { "删除线", 59, CDrawLineTools::deleteLine, singles },
    { "删除所有线", 60, CDrawLineTools::deleteAll, singles }, { "隐藏|显示", 61, CDrawLineTools::hideLines, singles },
    { "样式切换", 62, CDrawLineTools::switchLayout, singles }, { "风格设置", 63, CDrawLineTools::settings, singles } };

constexpr int titleHeight = 30, margin = 8, gap = 6;

static CDrawItem::Icons loadIcons()
{
    const int style = CLookAndFeelMgr::getInstance()->getStyleIndex();
    return { getBuiltinImage (style, pictures::Builtin::drawingTools), getBuiltinImage (style, pictures::Builtin::drawingToolsHover), getBuiltinImage (style, pictures::Builtin::toolArrow), getBuiltinImage (style, pictures::Builtin::toolArrowHover) };
}

CDrawLineTools::CDrawLineTools()
{
    addAndMakeVisible (closeButton);
    closeButton.onClick = [this] { setVisible (false); };

    const auto icons = loadIcons();
    std::map<int, std::vector<DrawToolInfo>> groups;

    for (const auto& tool : toolTable)
        groups[tool.group < singles ? tool.group : singles + int (&tool - toolTable)].push_back (tool);

    for (auto& [group, tools] : groups)
    {
        auto& item = *items.emplace_back (std::make_unique<CDrawItem> (std::move (tools), icons));
        item.onClicked = [this] (CDrawItem& clicked) { itemClicked (clicked); };
        if (group >= singles)
            item.addMouseListener (this, true);                 // it can be dragged from there, too
        addAndMakeVisible (item);
    }

    loadImages();
    fitSize();
    setAlwaysOnTop (true);
}

CDrawLineTools::~CDrawLineTools()
{
    closePen();                                                 // it remembers its style
}

void CDrawLineTools::loadImages()
{
    const int style = CLookAndFeelMgr::getInstance()->getStyleIndex();
    const auto close = getBuiltinImage (style, pictures::Builtin::toolsClose), over = getBuiltinImage (style, pictures::Builtin::toolsCloseHover);
    closeButton.setImages (true, true, true, close, 1.0f, {}, over, 1.0f, {}, over, 1.0f, {});

    for (auto& item : items)
        item->setIcons (loadIcons());
}

void CDrawLineTools::lookAndFeelChanged()                       { loadImages(); }

//======================================================================================================================

int CDrawLineTools::getSelectedToolType()
{
    for (auto& item : items)
        if (item->isDown() && item->getType() != hideLines)
            return item->getType();
    return -1;
}

CDrawItem* CDrawLineTools::findItem (int type)
{
    for (auto& item : items)
        if (item->getType() == type)
            return item.get();
    return nullptr;
}

bool CDrawLineTools::isDown (int type)
{
    auto* item = findItem (type);
    return item != nullptr && item->isDown();
}

void CDrawLineTools::pressTool (int type)
{
    if (auto* item = findItem (type))
        item->setDown (true);
}

void CDrawLineTools::releaseTool (int type)
{
    for (auto& item : items)
        if (type == -1 || item->getType() == type)
            item->setDown (false);
    tellTool();
}

void CDrawLineTools::itemClicked (CDrawItem& clicked)
{
    if (isDragged)
        return clicked.setDown (! clicked.isDown());

    if (clicked.getType() == hideLines || clicked.isDown())
        for (auto& item : items)
            if (item.get() != &clicked)
                item->setDown (false);

    if (const int type = clicked.getType(); type == switchLayout || type == settings || type == deleteAll)
        clicked.setDown (false);                                // commands do not stay pressed

    tellTool();
    dispatch (clicked);
}

void CDrawLineTools::dispatch (CDrawItem& item)
{
    const int type = item.getType();

    if (brush != nullptr && type == freePen)
    {
        const bool wasVisible = brush->isVisible();
        if (! wasVisible || ! item.isDown())
            closePen();
        if (wasVisible)
            return;
        item.setDown (true);
    }
    else if (type != switchLayout && type != hideLines && type != settings && type != deleteAll)
        closePen();

    switch (type)
    {
        case switchLayout:
            isRow = ! isRow;
            fitSize();
            if (brush != nullptr)
                pressTool (freePen);
            return placePenPanel();

        case hideLines:
            onCommand.call (type);
            if (brush != nullptr)
            {
                const bool shows = ! brush->isVisible();
                if (shows)
                    pressTool (freePen);
                brush->setVisible (shows);
                penPanel->setVisible (shows);
            }
            return;

        case settings:
        case deleteAll:
            return onCommand.call (type);

        case freePen:
            if (item.isDown())
                openPen();
            return;

        default:
            return;
    }
}

void CDrawLineTools::setLines (bool inSight, bool hidden)
{
    hasLines = inSight;
    findItem (hideLines)->setDown (hidden);
    updateBin();
}

void CDrawLineTools::updateBin()                                // it takes what the pen has drawn, too
{
    findItem (deleteAll)->setEnabled (hasLines || brush != nullptr);
}

//======================================================================================================================
// The free-hand pen

void CDrawLineTools::openPen()
{
    auto* parent = getParentComponent();

    if (parent == nullptr)
        return;

    brush = std::make_unique<Brush>();
    brush->setAlwaysOnTop (true);
    parent->addAndMakeVisible (*brush);
    brush->setBounds (parent->getLocalBounds());
    brush->toBehind (this);

    penPanel = std::make_unique<CSetBrush> (*brush);
    penPanel->setAlwaysOnTop (true);
    parent->addAndMakeVisible (*penPanel);
    placePenPanel();
    updateBin();
}

void CDrawLineTools::closePen()
{
    penPanel.reset();
    brush.reset();
    updateBin();
}

void CDrawLineTools::placePenPanel()
{
    if (auto* item = findItem (freePen); penPanel != nullptr && item != nullptr)
    {
        // Beside its item, and never outside of the chart, where nobody could reach it.
        const auto corner = isRow ? juce::Point<int> (getX() + item->getX(), getBottom()) : juce::Point<int> (getRight(), getY() + item->getY());
        penPanel->setBounds (juce::Rectangle<int> (corner.x, corner.y, 84, 66).constrainedWithin (getParentComponent()->getLocalBounds()));
    }
}

//======================================================================================================================

// As a row or as two columns; as more of them where the chart is too small.
void CDrawLineTools::fitSize()
{
    const auto* parent = getParentComponent();
    const auto room = parent != nullptr ? parent->getLocalBounds() : juce::Rectangle<int> (10'000, 10'000);
    const int count = int (items.size());
    int width = 0, height = 0;
    if (isRow)
    {
        int x = margin, y = titleHeight + margin;
        for (auto& item : items)
        {
            if (x > margin && x + item->getItemWidth() + gap + 2 > room.getWidth())
            {
                x = margin;
                y += CDrawItem::iconSize + margin;
            }
            item->setBounds (x, y, item->getItemWidth(), CDrawItem::iconSize);
            x += item->getItemWidth() + gap;
            width = juce::jmax (width, x + 2);
        }
        height = y + CDrawItem::iconSize + margin;
    }
    else
    {
        constexpr int columnWidth = 39, rowHeight = 40;
        const int rows = juce::jlimit (1, (count + 1) / 2, (room.getHeight() - titleHeight) / rowHeight), columns = (count + rows - 1) / rows;
        for (int i = 0; i < count; ++i)
            items[size_t (i)]->setBounds (6 + i % columns * columnWidth, titleHeight + i / columns * rowHeight + margin,
                                          items[size_t (i)]->getItemWidth(), CDrawItem::iconSize);
        width = columns * columnWidth + 2;
        height = titleHeight + rows * rowHeight;
    }
    setBounds (juce::Rectangle<int> (getX(), getY(), width, height).constrainedWithin (room));
}

void CDrawLineTools::parentSizeChanged()
{
    fitSize();
    if (brush != nullptr)
        brush->setBounds (getParentComponent()->getLocalBounds());
    placePenPanel();
}

void CDrawLineTools::resized()
{
    limits.setMinimumOnscreenAmounts (getHeight(), getWidth(), getHeight(), getWidth());
    closeButton.setBounds (getWidth() - 27, 1, 26, 26);
}

void CDrawLineTools::paint (juce::Graphics& g)
{
    auto area = getLocalBounds();
    g.fillAll (findColour (colours::drawingBody));
    g.setColour (findColour (colours::drawingTitle));
    g.fillRect (area.removeFromTop (titleHeight));
    g.setColour (findColour (colours::drawingTitleText));
    g.setFont (makeYaHeiFont (19.0f));
    g.drawText (juce::String (L"画线"), 12, 0, getWidth() - 40, titleHeight, juce::Justification::centredLeft);
    g.setColour (findColour (colours::drawingBorder));
    g.drawRect (getLocalBounds());
}

void CDrawLineTools::mouseDown (const juce::MouseEvent& e)      { dragger.startDraggingComponent (this, e); }
void CDrawLineTools::mouseUp (const juce::MouseEvent&)          { isDragged = false; }

void CDrawLineTools::mouseDrag (const juce::MouseEvent& e)
{
    isDragged = e.mouseWasDraggedSinceMouseDown();
    if (isDragged)
        dragger.dragComponent (this, e, &limits);
}

void CDrawLineTools::visibilityChanged()
{
    if (isVisible())
        return onShown.call();

    closePen();
    if (isDown (freePen))
        releaseTool (freePen);
}

// Another chart shows it now: what was chosen holds there.
void CDrawLineTools::parentHierarchyChanged()
{
    if (getParentComponent() == nullptr)
        closePen();
    fitSize();
    tellTool();
    onShown.call();
}
