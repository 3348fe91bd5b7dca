/*
 * Shows one trade and keeps it in step with two shared lists. setStrategy() and changes in the
 * trade list both lead to followPlan(), which updates the title and, when the trade runs another
 * plan, replaces the data object whose callbacks fill the overview and the curve. Changes in the
 * strategy list just refresh the title, which may take the plan's name from there. When the
 * overview reports a change, the page is asked for a new layout, as the total height depends on
 * it.
 */
#include "pages/strategy/CTradeStrategyDetailCom.h"

#include "data/strategy/StrategyListMgr.h"
#include "data/strategy/TradeStrategyListMgr.h"
#include "frame/CurveSeries.h"
#include "frame/Messages.h"
#include "frame/PageServices.h"
#include "pages/strategy/CRenameStrategy.h"
#include "widgets/dialogs/QNBubble.h"
#include "widgets/looks/CImageMgr.h"
#include "widgets/looks/CLookAndFeelMgr.h"
#include "widgets/looks/Fonts.h"
#include "widgets/looks/Palette.h"

namespace {

// The overview receives values as a plain list without names, so the order here matters.
const std::vector<juce::String> figureNames {
    L"今日收益(元)", L"策略收益(元)", L"策略收益率", L"基准收益率", L"最大回撤", L"策略年化收益率", L"基准年化收益率", L"超额收益率", L"年化超额收益率",
    L"胜率", L"日胜率", L"盈利次数", L"亏损次数", L"平仓次数", L"夏普比率", L"索提诺比率", L"卡玛比率", L"开始运行时间" };

// What resized() puts around the overview in height: 55 above it, 10 and the curve's 345, 15 and
// the heading's 22, 8 and the positions' 360, and 10 at the bottom, 825 in all. Change it together
// with those numbers.
constexpr int belowOverview = 825;

std::unique_ptr<CImageHvBtn> makeButton (pictures::Id picture, const wchar_t* text)
{
    std::vector<juce::Image> images;
    CImageMgr::getInstance()->getImages (picture, images);
    // Both images are read below, so a picture that yields fewer than two is filled up with null
    // images.
    images.resize (juce::jmax (size_t (2), images.size()));
    auto button = std::make_unique<CImageHvBtn> (images[0], images[1], text, true);
    button->setFont (makeYaHeiFont (16.0f));
    return button;
}

// Null means that there is nothing to tell the user: success and results without a text of their
// own both end there.
const wchar_t* renameFault (int result)
{
    switch (result)
    {
        case StrategyList::nameTaken:               return L"交易名称已存在";
        case StrategyList::nameHasBadCharacter:     return L"不支持特殊字符";
        case StrategyList::noSuchStrategy:          return L"该交易已被删除";
        case StrategyList::nameTooLong:             return L"不能超过20个字符！";
        default:                                    return nullptr;
    }
}

}

// The positions come from a service that may give none, so each use of them tests for null.
CTradeStrategyDetailCom::CTradeStrategyDetailCom()
    : overview (figureNames),
      curve ({ L"策略收益", juce::Colour (0xfff04848) }, { L"沪深300收益", juce::Colour (palette::blue) }, { L"超额收益", juce::Colour (0xffff7700) }),
      positions (callService ("positions", pageServices().makePositions)),
      infoIcon (pictures::infoTip, L"今日收益(元)：数据更新说明，交易日8:30前，展示上个交易日数据，8:30~9:15无数据，9:15以后展示当日数据\n\n"
                     L"交易数据为模拟结果，已计入模拟交易费用，与账户实际持仓无关")
{
    // Set before the children exist; sendLookAndFeelChange() further down tells them of it once
    // they have been added.
    setLookAndFeel (&CLookAndFeelMgr::getInstance()->getDarkLook());
    buildHeader();
    curve.titleX = 0;
    curve.titleY = 15;
    curve.graph->setWheelZoomEnabled (true);
    orders.setTabPosition (15, 15);
    overview.onChanged = [this] { if (onLayoutChanged) onLayoutChanged(); };

    infoIcon.setDarkTip (400);
    infoIcon.setNoShift();
    infoIcon.getTip().setColour (colours::tipOutline, juce::Colour (0x00000000));

    // Later children lie in front, so the icon comes last: it stands on top of the overview.
    for (auto* child : std::initializer_list<juce::Component*> { &overview, &curve, &orders, &sectionLabel, positions.get(), &infoIcon })
        if (child != nullptr)
            addAndMakeVisible (child);

    if (positions != nullptr)
        positions->onStockChosen = [] (const juce::String& code)
        {
            PageParams params;
            params.code = code;
            openStockDetail ({}, params);
        };

    sendLookAndFeelChange();
    changeListener = TradeStrategyListMgr::getInstance()->onChanged.add ([this] (eType_Operator operation, unsigned result, auto&)
    {
        // The plan id can be the same after a start, and followPlan() would then keep the figures.
        // Asking here first covers that case; data is null until a trade has been set.
        if (operation == strategyStarted && result == StrategyList::done && data != nullptr)
            data->setStrategy (planId);                         // its curve may begin anew

        followPlan();
    });
    // The title may show a name from this list, so a renamed plan has to reach it.
    planListener = StrategyListMgr::getInstance()->onChanged.add ([this] (auto&&...) { showTitle(); });
}

// Both lists outlive this component and their listeners hold its pointer, so they are removed
// before anything else is taken down.
CTradeStrategyDetailCom::~CTradeStrategyDetailCom()
{
    TradeStrategyListMgr::getInstance()->onChanged.remove (changeListener);
    StrategyListMgr::getInstance()->onChanged.remove (planListener);
    setLookAndFeel (nullptr);
}

void CTradeStrategyDetailCom::buildHeader()
{
    backButton = makeButton (pictures::back, L"返回");
    renameButton = makeButton (pictures::edit, L"修改名称");
    const juce::Colour blue (palette::blue), dark (0xff1b1d21), lit (0xfff0f0f0), grey (0xffabaeb0);
    const std::pair<int, juce::Colour> backColours[] {
        { colours::buttonBackground, dark }, { colours::buttonBackgroundOver, dark }, { colours::buttonText, juce::Colour (0xff6f7680) },
        { colours::buttonTextOver, blue }, { colours::buttonTextOn, blue } };
    const std::pair<int, juce::Colour> renameColours[] {
        { colours::buttonBackground, blue.withAlpha (0.3f) }, { colours::buttonBackgroundOver, blue }, { colours::buttonText, blue },
        { colours::buttonTextOver, lit }, { colours::buttonTextOn, lit } };

    for (auto& [id, colour] : backColours)      backButton->setColour (id, colour);
    for (auto& [id, colour] : renameColours)    renameButton->setColour (id, colour);

    backButton->onClick = [] { postOpenStockPage ("mainComponent", "trade_strategy.json", "SH600000", 0, {}, {}, {}, {}); };
    renameButton->onClick = [this] { rename(); };
    addAndMakeVisible (*backButton);
    addAndMakeVisible (*renameButton);

    const struct { juce::Label& label; const wchar_t* text; juce::Colour colour; float height; int style; } labels[] {
        { breadcrumbLabel, L"策略交易", grey, 18.0f, juce::Font::plain }, { separatorLabel, L">", grey, 16.0f, juce::Font::plain },
        { titleLabel, L"", lit, 18.0f, juce::Font::plain }, { sectionLabel, L"普通持仓", juce::Colours::white, 25.0f, juce::Font::bold } };

    for (auto& l : labels)
    {
        l.label.setText (l.text, juce::dontSendNotification);
        l.label.setFont (makeYaHeiFont (l.height, l.style));
        l.label.setColour (juce::Label::textColourId, l.colour);
        l.label.setJustificationType (juce::Justification::centredLeft);
        l.label.setBorderSize ({});
        addAndMakeVisible (l.label);
    }
}

//==============================================================================
void CTradeStrategyDetailCom::setStrategy (const juce::String& id, const juce::String& name)
{
    tradeId = id;
    tradeName = name;
    followPlan();
}

// The trade's name and plan as the list has them now. Its figures are asked for once it runs another plan.
void CTradeStrategyDetailCom::followPlan()
{
    // An unknown id is recognised by the empty id of the record that comes back.
    const auto& trade = TradeStrategyListMgr::getInstance()->getStrategyById (tradeId);

    if (trade.id.isNotEmpty() || ! TradeStrategyListMgr::getInstance()->isLoaded())      // else it has been deleted
        tradeName = trade.jymc;                                                          // another user may read no name

    showTitle();

    // The same plan keeps its figures and curve; the orders alone are asked for again. The null
    // test lets the first call through even when the trade has no plan, since planId starts out
    // empty as well.
    if (data != nullptr && trade.zxfa == planId)
    {
        orders.setStrategy (planId);
        return;
    }

    planId = trade.zxfa;
    // Blanks the old plan's numbers at once, so that they don't stand under the new title until an
    // answer comes.
    clearFigures();
    // The former object goes here together with its callbacks, so a plan left behind can no longer
    // fill the page through them. The new callbacks may hold this, as the component owns the
    // object.
    data = std::make_unique<CTradeStrategyDetailData> (planId);
    data->onMetrics = [this] (auto& figures)
    {
        std::vector<OverviewValue> values;

        for (auto& [text, colour] : figures)
            values.push_back ({ text, juce::Colour (colour) });

        overview.setValues (std::move (values));
    };
    // The two numbers that come with the curves are not used, and the graph gets zeros in their
    // place.
    data->onCurve = [this] (auto& strategy, auto& benchmark, auto& excess, double, double)
    {
        curve.setData (seriesOf (strategy), seriesOf (benchmark), seriesOf (excess), 0, 0, {});
    };
    orders.setStrategy (planId);
}

void CTradeStrategyDetailCom::clearFigures()
{
    overview.setValues (std::vector<OverviewValue> (figureNames.size() + 1));
    curve.setData ({}, {}, {}, 0, 0, {});
}

void CTradeStrategyDetailCom::showTitle()
{
    // A copy, so the plan's name can be filled in below without touching the list.
    auto [plan, planName] = TradeStrategyListMgr::getInstance()->getStrategyPlan (tradeId);

    // The trade's own record of the plan's name wins; the strategy list is asked when that is
    // empty and the trade does have a plan.
    if (planName.isEmpty() && plan.isNotEmpty())
        planName = StrategyListMgr::getInstance()->getStrategyName (plan);

    titleLabel.setText (juce::String (L"“") + tradeName + L"”交易详情（策略名称：" + planName + L"）", juce::dontSendNotification);
    // The title's width decides where the rename button stands.
    resized();
}

// The dialog renames the trade that it was opened for, whatever the page shows by then.
void CTradeStrategyDetailCom::rename()
{
    // Runs from the message loop after the click has been handled, because the dialog blocks until
    // it is answered. It captures copies and not this, so the component may be gone by then.
    juce::MessageManager::callAsync ([id = tradeId, name = tradeName]
    {
        openRenameDialog (name, [id] (const juce::String& newName)
        {
            // A refusal shows as a tip; a success needs nothing here, as the list's change brings
            // the new name to the title.
            if (const auto* fault = renameFault (TradeStrategyListMgr::getInstance()->renameStrategy (id, newName, true)))
                QNBubble::showTip (fault);
        });
    });
}

//==============================================================================
int CTradeStrategyDetailCom::getContentHeight (int width) const
{
    // Must subtract the same 30 as resized(), or the overview would be measured at one width and
    // laid out at another.
    return overview.getHeightForWidth (width - 30) + belowOverview;
}

void CTradeStrategyDetailCom::paint (juce::Graphics& g)
{
    g.fillAll (juce::Colours::black);
    g.setColour (juce::Colour (0xff282828));
    g.fillRect (0, curve.getY() - 1, getWidth(), 1);
    g.fillRect (0, curve.getBottom(), getWidth(), 1);
}

void CTradeStrategyDetailCom::resized()
{
    const int width = getWidth() - 30;
    const auto widthOf = [] (const juce::Label& label) { return textWidth (label.getFont(), label.getText()) + 1; };
    juce::Rectangle<int> row (15, 15, width, 24);
    backButton->setBounds (row.removeFromLeft (60));
    row.removeFromLeft (20);
    breadcrumbLabel.setBounds (row.removeFromLeft (juce::jmax (58, widthOf (breadcrumbLabel))));
    row.removeFromLeft (8);
    separatorLabel.setBounds (row.removeFromLeft (10));
    row.removeFromLeft (5);
    // Keeps 89 free for the gap of 5 and the button of 84: with 600 left in the row, a long title
    // gets 511 at most and is cut there, and the button stays in view.
    titleLabel.setBounds (row.removeFromLeft (juce::jmin (widthOf (titleLabel), row.getWidth() - 89)));
    row.removeFromLeft (5);
    renameButton->setBounds (row.removeFromLeft (84));

    overview.setBounds (15, 55, width, overview.getHeightForWidth (width));
    // The curve and the orders share the row: at a width of 1000 each gets (1000 - 40) / 2 = 480,
    // the curve from 15 to 495 and the orders from 495 to 975.
    curve.setBounds (15, overview.getBottom() + 10, (getWidth() - 40) / 2, 345);
    orders.setBounds (curve.getBounds().withX (curve.getRight()));
    sectionLabel.setBounds (15, curve.getBottom() + 15, 175, 22);

    if (positions != nullptr)
        positions->setBounds (5, sectionLabel.getBottom() + 8, width + 18, 360);

    const auto icon = infoIcon.getNormalImage();
    infoIcon.setBounds (overview.getX() + 21, overview.getY() + 21, icon.getWidth(), icon.getHeight());
}
