/*
 * Runs the overview page of simulated trades: summary cards on top, the list of trades in the
 * middle, buttons below. The member rows holds the trades with their figures, and its callbacks
 * refill the list, refresh its cells or rebuild the cards. Changes in the trade list manager and
 * the account session are passed to rows, so news reaches the screen by that one path. Actions on
 * single trades leave with an id, and the list follows when the manager reports back. The
 * constructor's subscriptions capture the page and must be undone in the destructor.
 */
#include "pages/strategy/StrategyTradeHome.h"

#include "data/account/CUserMgr.h"
#include "data/quotes/Numbers.h"
#include "data/strategy/StrategyFigures.h"
#include "data/strategy/TradeStrategyListMgr.h"
#include "data/trade/CTradeData.h"
#include "frame/Messages.h"
#include "pages/strategy/CreateTradeComponent.h"
#include "pages/strategy/TradeActions.h"
#include "pages/strategy/TradeCells.h"
#include "widgets/dialogs/QNBubble.h"
#include "widgets/looks/CImageMgr.h"
#include "widgets/looks/CLookAndFeelMgr.h"
#include "widgets/looks/Fonts.h"
#include "widgets/looks/Palette.h"

namespace {

constexpr int tableOfTrades = 72;
const juce::Colour white (0xffffffff), captionGrey (0xff777777), linkBlue (palette::blue);

const wchar_t* const explanation = L"交易总览：将已运行的所有交易策略盈亏数据进行合并，生成策略组合的交易总览。\n\n"
    L"今日收益率：所有运行策略今日收益之和/上个交易日总资产（交易日8:30前，展示上个交易日数据，8:30~9:15无数据，9:15以后展示当日数据）\n"
    L"累计收益率：所有运行策略累计收益之和/策略运行起始的总资产\n浮动盈亏：当日所有运行策略的持仓收益之和\n\n"
    L"交易总览数据为模拟结果，已计入模拟交易费用，与账户实际持仓无关";

// White, in every theme.
struct CreateMenuLook : juce::LookAndFeel_V1
{
    void drawPopupMenuBackground (juce::Graphics& g, int, int) override     { g.fillAll (juce::Colours::white); }
    juce::Font getPopupMenuFont() override                                  { return makeYaHeiFont (20.0f); }

    // Draws text and highlight only: a separator, a ticked item or a disabled one would look like
    // any other.
    void drawPopupMenuItem (juce::Graphics& g, const juce::Rectangle<int>& area, bool, bool, bool highlighted, bool, bool,
                            const juce::String& text, const juce::String&, const juce::Drawable*, const juce::Colour*) override
    {
        g.setColour (highlighted ? linkBlue : juce::Colour (0xff333333));
        g.setFont (getPopupMenuFont());
        g.drawFittedText (text, area.reduced (1, 0).withTrimmedLeft (15).withTrimmedRight (3), juce::Justification::centredLeft, 1);
    }
};

void styleButton (SubHvButton& button, pictures::Id picture, size_t frame)
{
    for (auto id : { colours::buttonText, colours::buttonTextOver, colours::buttonTextOn })
        button.setColour (id, white);

    button.setColour (colours::buttonBackground, linkBlue);
    button.setColour (colours::buttonBackgroundOver, juce::Colour (0xff3fa2ff));
    button.setColour (colours::buttonBackgroundDisabled, juce::Colour (0xff122647));
    button.setColour (colours::buttonTextDisabled, juce::Colour (0xffabaeb0));
    button.setCornerSize (1.5f);
    button.setFont (makeYaHeiFont (17.0f));

    // The chosen frame serves both with and without the mouse over it. If the set has too few
    // images, the button gets no picture from here.
    if (std::vector<juce::Image> images; CImageMgr::getInstance()->getImages (picture, images) && images.size() > frame)
        button.setImages (images[frame], images[frame], SubHvButton::imageLeft);
}

juce::Colour colourBySign (double value)
{
    // Values that neither rise nor fall are white on this page, not in the colour of a plain
    // figure.
    return riseFallColour (value) == plainFigure ? white : juce::Colour (riseFallColour (value));
}

NameValueItem shareCard (const wchar_t* name, const juce::String& share)
{
    if (share.isEmpty())
        return { white, "--", name };

    // Shares arrive here as fractions: "0.0123" becomes 1.23 percent. The cards of a single trade
    // get theirs in percent already.
    return { colourBySign (share.getDoubleValue()), formatStrategyValue (share.getDoubleValue() * 100, true, false), name };
}

NameValueItem moneyCard (const wchar_t* name, const juce::String& amount, bool bySign)
{
    if (amount.isEmpty())
        return { white, "--", name };

    return { bySign ? colourBySign (amount.getDoubleValue()) : white, formatStrategyValue (amount.getDoubleValue(), false, true), name };
}

NameValueItem accountCard (const wchar_t* name, double amount)
{
    // Zero and negative amounts count as unknown, like a missing value.
    return { white, hasValue (amount) && amount > 0 ? formatStrategyValue (amount, false, true) : juce::String ("--"), name };
}

}

StrategyTradeHome::StrategyTradeHome (const juce::String& name, const juce::String& second, PageState state)
    : FormPage (name, second, std::move (state)), infoIcon (pictures::tradeTip, explanation), list (name + "-list", tableOfTrades)
{
    setLookAndFeel (&CLookAndFeelMgr::getInstance()->getDarkLook());
    summary.setCardWidth (300);
    summary.setColour (NameValueCards::cardColourId, juce::Colour (0xff282828));
    // The list begins where the cards end, so a new height of the cards moves the whole page.
    summary.onHeightChanged = [this] { resized(); };
    addAndMakeVisible (summary);
    list.narrowWidths = { { "YeWuLeiXing", 75 }, { "YunXingZhuangTai", 90 }, { "PinLv", 55 }, { "ChiCangShiZhi", 100 }, { "ChiCangZhanBi", 80 },
                          { "FuDongYingKui", 95 } };
    addChildComponent (list);
    buildButtons();
    sendLookAndFeelChange();

    rows.onTotalsChanged = [this] { refreshSummary(); };
    bindList();
    Global_QuoteDataMgr::getInstance()->addListener (this);
    changeListener = TradeStrategyListMgr::getInstance()->onChanged.add ([this] (eType_Operator operation, unsigned result, auto&)
    {
        tradesChanged (operation, result);
    });

    editListener = TradeStrategyListMgr::getInstance()->onEdited.add ([this] { rows.reload(); });

    // There may be no session, so each use of it on this page checks for null.
    if (auto* session = CTradeData::getInstance())
        accountListener = session->onStateChanged.add ([this] { rows.figuresChanged(); });

    updateMarketState();
    refreshSummary();
    // Comes last, because its results arrive through the callbacks connected above.
    rows.reload();
}

StrategyTradeHome::~StrategyTradeHome()
{
    // These callbacks hold a bare pointer to the page and must not outlive it.
    TradeStrategyListMgr::getInstance()->onChanged.remove (changeListener);
    TradeStrategyListMgr::getInstance()->onEdited.remove (editListener);

    if (auto* session = CTradeData::getInstance())
        session->onStateChanged.remove (accountListener);

    Global_QuoteDataMgr::getInstance()->removeListener (this);
    setLookAndFeel (nullptr);
    // Runs from the message loop after the page is gone, which is why it captures nothing.
    juce::MessageManager::callAsync ([] { TradeStrategyListMgr::getInstance()->clearNewFlags(); });
}

void StrategyTradeHome::buildButtons()
{
    ImageSetMgr::setButtonImages (&addButton, pictures::addTradeStrgy);
    addButton.onClick = [this] { addTrade(); };

    styleButton (deleteButton, pictures::clear, 2);
    // Nothing is ticked yet; from here on updateCells switches the button.
    deleteButton.setEnabled (false);
    deleteButton.onClick = [this]
    {
        // Ids are collected instead of references to rows, since the rows can change before the
        // deletion is done.
        std::vector<juce::String> ids;

        for (auto& row : rows.selectedRows())
            ids.push_back (row.record.id);

        deleteTrades (ids);
    };

    styleButton (stopButton, pictures::messageStop, 0);
    stopButton.onClick = &stopAllTrades;

    createLink.reset (addBlueHvButton (this, L"去创建 >", makeYaHeiFont (18.0f), true));
    createLink->onClick = [this] { showCreateMenu(); };

    for (auto id : { colours::buttonText, colours::buttonTextOver })
        createLink->setColour (id, linkBlue);
    for (auto id : { colours::buttonBackground, colours::buttonBackgroundOver })
        createLink->setColour (id, juce::Colour (0x00000000));

    expandButton.setWantsKeyboardFocus (false);
    ImageSetMgr::setButtonImages (&expandButton, pictures::downExpand);
    expandButton.onClick = [this]
    {
        if (callbackC)
            callbackC (0);
    };

    infoIcon.setDarkTip (410);

    for (auto* child : std::initializer_list<juce::Component*> { &addButton, &deleteButton, &stopButton, &expandButton, &infoIcon })
        addAndMakeVisible (child);
}

//==============================================================================
// The list

void StrategyTradeHome::bindList()
{
    rows.onListChanged = [this] { fillList(); };
    rows.onPositionsChanged = [this] { updateCells(); };

    // The list knows only ids and row numbers; the content of its cells is fetched from rows. Both
    // must therefore keep the same order.
    list.onUserCell = [this] (int row, auto& key, auto& item) { fillTradeCell (rows.rowAt (row), key, item); };
    list.onOpenRow = [this] (auto& id) { viewTrade (getComponentName(), id); };
    list.onSelectRow = [this] (int row, auto&, auto&) { postLinkageMessage (getComponentName(), {}, rows.rowAt (row).record.zxfa); };
    list.onCellClick = [this] (int row, auto& key, int item, auto& id)
    {
        const auto shown = rows.rowAt (row).record.id;          // money goes by what the user sees in that row

        // List and rows disagree about this row, so the click is consumed without any action.
        if (shown != id)
            return true;

        if (key == "CheckBoxComponent")
            rows.toggleSelected (row);
        else if (key == "JiaoYiCaoZuo")
            runRowAction (shown, item);

        return true;
    };
    // The tick in the header applies to all rows at once.
    list.onTableEvent = [this] (auto& key, bool state, auto&)
    {
        if (key.contains ("CheckBoxComponent"))
            rows.selectAll (state);
    };
    // Sorting happens in rows, and the new order of ids goes back to the list. If the list sorted
    // by itself, a row number would mean different trades on the two sides.
    list.ownerSortHandler = [this] (int fieldId, bool descending, auto& ids)
    {
        rows.sortRows (fieldId, descending);
        ids = rows.rowIds();
    };
}

void StrategyTradeHome::fillList()
{
    const auto ids = rows.rowIds();
    // While the list is hidden, paint writes a hint in its place.
    list.setVisible (! ids.empty());
    list.setRows (ids);

    if (ids.empty())
        postLinkageMessage (getComponentName(), {});            // nothing to show for whoever follows the list

    // The wish is cleared only once its trade is in the list. If a stored selection arrives before
    // the trades do, it waits for a later fill.
    if (wantedTrade.isNotEmpty() && std::find (ids.begin(), ids.end(), wantedTrade.toStdString()) != ids.end())
        list.selectCode (std::exchange (wantedTrade, {}));

    updateCells();
    repaint();
}

void StrategyTradeHome::updateCells()
{
    list.figuresChanged();
    const auto ticked = rows.selectedRows().size();
    // The first condition keeps an empty list, where 0 equals 0, from showing the header tick.
    list.setAllTicked (ticked > 0 && ticked == rows.getRows().size());
    deleteButton.setEnabled (ticked > 0);
}

// From here on the trade is known by its id only: each action may ask, and the list goes on changing meanwhile.
void StrategyTradeHome::runRowAction (const juce::String& id, int action)
{
    // The values match the places that the buttons of TradeStrategyOperation report.
    enum { run, stop, view, remove };

    // Takes copies of the id and the page's name, not the page itself, which may be closed before
    // this runs.
    juce::MessageManager::callAsync ([id, action, name = getComponentName()]
    {
        switch (action)
        {
            case run:       return runTrade (id);
            case stop:      return stopTrade (id);
            case view:      return viewTrade (name, id);
            case remove:    return deleteTrade (id);
            default:        return;
        }
    });
}

void StrategyTradeHome::tradesChanged (eType_Operator operation, unsigned result)
{
    // Other operations have no text, and a failed one shows no tip from here.
    const auto* text = operation == strategyDeleted ? L"交易删除成功！" : operation == strategyStarted ? L" 交易运行成功！"
                     : operation == strategyStopped ? L"交易停止成功！" : nullptr;

    if (result == StrategyList::done && text != nullptr)
        QNBubble::showTipOver (this, text);

    rows.reload();                                              // after a failure too: what was refused has been undone
}

void StrategyTradeHome::setPageProperties (const juce::var& entry)
{
    FormPage::setPageProperties (entry);
    const auto state = callback ? callback() : juce::var();

    // Looks first at the state itself, then at the part stored under this page's name. The later
    // one wins if both hold an id, and an empty id never replaces one already wanted.
    for (auto& kept : { state, state["panels"][juce::Identifier (getComponentName())] })
        if (const auto id = kept["strategy_id_selected"].toString(); id.isNotEmpty())
            wantedTrade = id;

    // With rows present the selection is made now; otherwise fillList makes it when they come.
    if (! rows.getRows().empty())
        fillList();
}

juce::var StrategyTradeHome::getArchiveData()
{
    juce::DynamicObject::Ptr state (new juce::DynamicObject());
    state->setProperty ("strategy_id_selected", list.getSelectedCode());
    // The var takes its own reference to the object, so it stays alive when the local pointer
    // goes.
    return juce::var (state.get());
}

//==============================================================================
// Buttons

void StrategyTradeHome::addTrade()
{
    // Without an account user the click leads to the login and no trade is created.
    if (! CUserMgr::getInstance()->isAccountUser())
        return postOpenLoginDialog (getComponentName());

    // Posted, so that the button's click handler has returned before the dialog is built.
    juce::MessageManager::callAsync (&showCreateTradeDialog);
}

void StrategyTradeHome::showCreateMenu()
{
    // Static because the menu is shown asynchronously and still needs its look after this method
    // has returned.
    static CreateMenuLook look;
    juce::PopupMenu menu;
    menu.setLookAndFeel (&look);
    menu.addItem (1, L"创建选股策略");

    // The menu is anchored to a single pixel, 10 to the left of the link's upper right corner, in
    // screen coordinates.
    const auto corner = createLink->getScreenBounds().getTopRight().translated (-10, 0);
    menu.showMenuAsync (juce::PopupMenu::Options().withTargetScreenArea ({ corner.x, corner.y, 1, 1 }).withStandardItemHeight (32),
                        [name = getComponentName()] (int chosen)
    {
        // Closing the menu without a choice gives 0 and ends here.
        if (chosen != 1)
            return;

        if (CUserMgr::getInstance()->isVisitor())
            postOpenLoginDialog (L"创建选股策略");
        else
            openCreateStrategyPage (name, {});
    });
}

//==============================================================================
// Figures

void StrategyTradeHome::refreshSummary()
{
    const auto& top = rows.getTotals();
    const auto* session = CTradeData::getInstance();
    // The empty record stands in when there is no session. The reference avoids a copy and is
    // valid for this method only.
    const FundRecord none, &fund = session != nullptr ? session->getFundRecord() : none;

    // Shares and position figures come from the totals of rows, the two account amounts from the
    // session. Of the money figures only the floating profit is coloured by its sign.
    summary.setItems ({ shareCard (L"今日收益率", top.todayReturnRate),
                        shareCard (L"累计收益率", top.strategyReturnRate),
                        accountCard (L"总资产(元)", fund.grossAssetAmt),
                        accountCard (L"可用资金(元)", fund.cashAvailableAmt),
                        moneyCard (L"持仓资金(元)", top.positionValue, false),
                        moneyCard (L"浮动盈亏", top.floatProfit, true) });
}

void StrategyTradeHome::updateMarketState()
{
    const auto* market = Global_QuoteDataMgr::getInstance();
    const auto seconds = market->getMarketTime();

    if (seconds <= 0)                                           // nobody has told yet
        return;

    // juce::Time counts in milliseconds, the market time in seconds.
    const juce::Time time (seconds * 1000);
    // The time of day as one number, hours first: 11:30:05 becomes 113005.
    const int clock = time.getHours() * 10000 + time.getMinutes() * 100 + time.getSeconds(), status = market->getMarketStatus();
    // The midday break is found by the clock, whatever the status says. Both limits are exclusive,
    // so 11:30:00 and 13:00:00 themselves still count as trading.
    const bool isTrading = (status == 2 || status == 4) && ! (clock > 113000 && clock < 130000);
    const auto date = time.formatted ("%Y-%m-%d"), state = juce::String (isTrading ? L"(开盘中)" : L"(已休市)");

    // Saves a repaint when neither text has changed.
    if (date == dateText && state == stateText)
        return;

    dateText = date;
    stateText = state;
    stateColour = isTrading ? juce::Colour (0xff22a975) : captionGrey;
    // Only the strip above the cards, where date and state are drawn; resized leaves the same 47
    // pixels free.
    repaint (0, 0, getWidth(), 47);
}

//==============================================================================
void StrategyTradeHome::paint (juce::Graphics& g)
{
    const auto left = juce::Justification::centredLeft;
    g.fillAll (juce::Colours::black);
    g.setColour (white);
    g.setFont (makeYaHeiFont (20.0f, juce::Font::bold));
    g.drawText (juce::String (L"交易总览"), 20, 12, getWidth(), 24, left);

    g.setFont (makeYaHeiFont (15.0f));
    // By now resized has cut the two buttons off the band, so this text stands to the right of
    // them.
    g.drawText (juce::String (L"策略不满意？"), bottomBand.reduced (20, 0), left);
    g.setColour (captionGrey);
    g.drawText (dateText, 145, 17, getWidth(), 20, left);
    g.setColour (stateColour);
    g.drawText (stateText, 242, 17, getWidth(), 20, left);

    if (list.isVisible())
        return;

    const auto* trades = TradeStrategyListMgr::getInstance();
    const bool isAccount = CUserMgr::getInstance()->isAccountUser();
    const auto area = list.getBounds();
    g.setColour (captionGrey);
    g.setFont (makeYaHeiFont (18.0f));
    // Three cases: without an account user it invites to log in, before the trades are loaded it
    // says so and leaves the second line empty, and after that it explains how to add one.
    g.drawText (isAccount && ! trades->isLoaded() ? L"交易列表加载中..." : L"暂无交易", area.withTrimmedBottom (area.getHeight() / 2), juce::Justification::centredBottom);
    g.setFont (makeYaHeiFont (15.0f));
    g.drawText (! isAccount ? L"登录后，可以用选股策略模拟交易（不提交真实委托）" : trades->isLoaded() ? L"点击“添加交易”，用选股策略模拟交易（不提交真实委托）" : L"",
                area.withTrimmedTop (area.getHeight() / 2 + 6), juce::Justification::centredTop);
}

void StrategyTradeHome::resized()
{
    // Space is handed out in a fixed order: title strip, cards at the height they need for this
    // width, 70 for the bottom band, and the rest to the list.
    auto area = getLocalBounds().withTrimmedTop (47).reduced (20, 0);
    const int iconSize = infoIcon.getNormalImage().getWidth();
    infoIcon.setBounds (110, 17, iconSize, iconSize);
    stopButton.setBounds (getWidth() - 110, 12, 90, 28);
    summary.setBounds (area.removeFromTop (summary.layoutForWidth (getWidth() - 40)));
    bottomBand = area.removeFromBottom (70);
    list.setBounds (area.withTrimmedTop (5));

    // Each call cuts its width off the band itself, so the order of the calls is the order from
    // left to right. After 98, 20 and 85 the band begins at 223 instead of 20, and the link, 90
    // further on, at 313.
    const auto place = [this] (int width) { return bottomBand.removeFromLeft (width).withSizeKeepingCentre (width, 28); };
    addButton.setBounds (place (98));
    bottomBand.removeFromLeft (20);
    deleteButton.setBounds (place (85));
    createLink->setBounds (bottomBand.withTrimmedLeft (90).removeFromLeft (98).withSizeKeepingCentre (98, 28));
    expandButton.setBounds (getLocalBounds().removeFromBottom (10).withSizeKeepingCentre (64, 10));

    // The answer to -1 picks the arrow, while a click passes 0. Asking at each layout brings the
    // picture up to date when the page's size changes.
    if (callbackC)
        ImageSetMgr::setButtonImages (&expandButton, callbackC (-1) ? pictures::downExpand : pictures::upExpand);
}
