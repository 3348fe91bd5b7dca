/*
 * Joins the chips, their figures and the profit tip in one panel that lines up with the price
 * block. Being visible drives the work: while it shows, the panel is attached to the calculator
 * and hands each status to the chips and the figures. The chart's messages bring a height and the
 * cross-hair, which goes through the chips to the tip.
 */
#include "pages/kchart/chips/CChipGraph.h"

#include "frame/Commands.h"
#include "pages/kchart/price/CK_MainBlock.h"

static const juce::String explanation (
    L"解释说明\r\n"
    L"筹码分布记录了某一特定时刻的市场流通筹码分布情况，称为“流通股票持仓成本分布”；\r\n"
    L"每一根筹码线对应一个价格，筹码线长度表示该价位的流通筹码大小；\r\n"
    L"蓝色筹码线：高于当前价位的套牢筹码；\r\n"
    L"白色筹码线：当前市场的平均筹码价格；\r\n"
    L"红色筹码线：低于当前价位的获利筹码；\r\n"
    L"获利比例：红色筹码占所有筹码比例，当前价位以下的筹码占全部流通筹码的比例，获利比例较高时，表明大部分筹码处于浮盈状态;\r\n"
    L"平均成本：当前流通筹码的平均持仓价格；\r\n"
    L"价格区间和集中度（90%/70%）：筹码所有的价格区间和集中度分布，集中度数值越小，表明筹码越集中。");

static constexpr int figuresHeight = 193;

// One pointer shared by all panels; the last followPrice wins. It turns null when the block is
// deleted, so nobody is left with a dangling one.
static juce::Component::SafePointer<CK_MainBlock>& priceBlock()
{
    static juce::Component::SafePointer<CK_MainBlock> block;
    return block;
}

void CChipGraph::followPrice (CK_MainBlock* block)              { priceBlock() = block; }

CChipGraph::CChipGraph (const juce::String& name, const juce::String& second)
    : BaseComponent (name, second), question (explanation)
{
    chip.placeOf = [this] (double price)
    {
        auto* block = getPriceBlock();
        const float y = block != nullptr ? block->getView().getScale().yOf (price) : ChartScale::noPlace;
        // The scale counts from the top of the plot, the chips from the top of the block, so the
        // offset is added. noPlace goes through unshifted, or the chips would take it for a real
        // place.
        return y > ChartScale::noPlace ? y + float (block->getPlotArea().getY()) : y;
    };
    chip.onCursorMoved = [this] (double y, double profit, double price) { tip.setValues (y, profit, price); };
    viewport.setViewedComponent (&figures, false);
    viewport.setScrollBarThickness (6);
    viewport.setScrollBarsShown (true, false);
    addAndMakeVisible (chip);
    addAndMakeVisible (viewport);
    addChildComponent (tip);
    addAndMakeVisible (question);
}

CChipGraph::~CChipGraph()
{
    // The calculator's callback captures this, so it must be gone before the panel is.
    CChipCalc::getInstance()->detach (this);
}

void CChipGraph::visibilityChanged()
{
    // Also reached from parentHierarchyChanged. The attached flag makes repeated calls attach or
    // detach just once.
    if (isShowing() && ! attached)
        handleCommandMessage (readChips);
    else if (! isShowing() && std::exchange (attached, false))
        CChipCalc::getInstance()->detach (this);     // nobody looks: nothing needs to be worked out
}

void CChipGraph::handleCommandMessage (int command)
{
    if (command != readChips)
        return;
    attached = true;
    resized();                                       // the chart may have changed while nobody looked
    if (CChipCalc::getInstance()->attach (this, [this] (ChipStatus status) { onChipStatus (status); }))
        CChipCalc::getInstance()->update();
}

void CChipGraph::onChipStatus (ChipStatus status)
{
    chip.setData (status);
    figures.setStatus (status);
}

void CChipGraph::handleMessage (const juce::Message& message)
{
    BaseComponent::handleMessage (message);
    juce::var data;
    if (! getMessageData (data))
        return;
    const int function = data["FunctionNo"];
    if (function == commands::chartHeight)
    {
        // Used only while no price block shows beside the panel.
        priceHeight = data["Size"];
        resized();
    }
    else if (function == commands::chartCursor)
        onCursor (data.getProperty ("Value1", -1), data.getProperty ("Value2", 0));
}

CK_MainBlock* CChipGraph::getPriceBlock() const
{
    auto* block = priceBlock().getComponent();
    // A block that is hidden or in another window has no common ground with this panel, so it
    // counts as none.
    return block != nullptr && block->isShowing() && block->getTopLevelComponent() == getTopLevelComponent() ? block : nullptr;
}

juce::Rectangle<int> CChipGraph::getPricePlace() const
{
    // Only the vertical extent is taken from the block; left edge and width are the panel's own.
    if (auto* block = getPriceBlock())
        return getLocalArea (block, block->getLocalBounds()).withX (0).withWidth (getWidth());
    return { 0, 0, getWidth(), priceHeight > 0 ? priceHeight : getHeight() - figuresHeight };
}

// The rows line up with the price block; the figures take what is left below, or the bottom of the panel.
void CChipGraph::resized()
{
    const auto place = getPricePlace();
    const int height = getHeight(), chart = place.getBottom();
    chip.setBounds (place);
    // The figures follow the chart only if it ends within the last 193 pixels and leaves more than
    // 30. In a height of 700, a chart ending at 600 puts them at 600 with 100 pixels; one ending
    // at 400 or 680 leaves them at 507, over whatever is there.
    const bool below = chart > height - figuresHeight && chart < height - 30;
    viewport.setBounds (0, below ? chart : height - figuresHeight, juce::jmin (getWidth(), ChipDataView::fullWidth), below ? height - chart : figuresHeight);
    // Ends just above the figures; jmax keeps the height from going negative where they start
    // higher than the chips.
    tip.setBounds (place.withBottom (juce::jmax (place.getY(), viewport.getY() - 1)));
    const auto normal = question.getNormalImage();
    question.setBounds (getWidth() - 27, 2, normal.getWidth(), normal.getHeight());
}
