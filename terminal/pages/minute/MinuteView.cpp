/*
 * Puts a minute chart together from a price pane, indicator panes and one time axis, all reading
 * the same Min_Data. A stock comes in through setCode(), showHistory() or a message;
 * instrumentChanged() then brings every part over to it, and minDataChanged() hands on later data
 * from a given moment. Both refresh the time axis before the panes, which take their x positions
 * from it. A lite chart has no panel of figures, title buttons, indicator buttons or period tabs;
 * their pointers stay null, and code that both kinds run checks them. Indicators and the auction
 * mode are kept through CustomMgr.
 */
#include "pages/minute/MinuteView.h"

#include "data/minute/MinuteTime.h"
#include "data/mystock/my_stock_interface_mgr.h"
#include "data/quotes/CRecentBrowseDataMgr.h"
#include "frame/Commands.h"
#include "frame/Messages.h"
#include "frame/page/NeighbourStock.h"
#include "settings/Constants.h"
#include "settings/CustomMgr.h"
#include "sys/gui/Presses.h"
#include "widgets/curve/PixelFill.h"
#include "widgets/looks/Fonts.h"

static constexpr int axisHeight = 25, titleHeight = 24, callAuctionStatus = 2;

// The ids double as formula names, and selectIndicator() accepts no others.
static const std::vector<TabItem>& indicatorChoice()
{
    static const std::vector<TabItem> items { { "VOL", L"成交量" }, { "CJE", L"成交额" }, { "MACD", "MACD" } };
    return items;
}

MinuteView::MinuteView (const juce::String& name, const juce::String& second, const juce::StringArray& names) : BaseComponent (name, second)
{
    // Opaque means that nothing is painted behind this view, so paint() has to fill all of it.
    setOpaque (true);
    setWantsKeyboardFocus (true);
    mouse.look();
    addAndMakeVisible (price);
    for (const auto& indicator : names)
        addAndMakeVisible (*indicators.emplace_back (std::make_unique<SecondBlock> (minutes, timeAxis, indicator)));
    addAndMakeVisible (timeAxis);
    addAndMakeVisible (legend);
    addChildComponent (auctionTitle);
    addChildComponent (cross);
    cross.setAlwaysOnTop (true);
    addChildComponent (notice);

    // A moved scale puts the same price at another height, so the cross-hair has to be placed
    // again.
    price.onScaleMoved = [this]                                  { refreshCursor(); };
    price.onLegend = [this] (LegendItems items)                  { legend.setItems (std::move (items)); };
    legend.setToggleVisible (false);
    legend.onToggle = [this] { if (callbackC) callbackC (0); };
    auctionTitle.onClose = [this]                                { setAuctionMode (Min_Data::auctionOff); };
    auctionTitle.onSwitch = [this]
    {
        // Expanding the auction shifts the x of what comes after it, hence the full update from 0.
        timeAxis.toggleAuctionExpanded();
        auctionTitle.setExpanded (timeAxis.isAuctionExpanded());
        minDataChanged (0);
    };
    notice.setText (juce::String (L"抱歉,暂时没有该日的历史分时数据"), juce::dontSendNotification);
    notice.setFont (makeYaHeiFont (20.0f));
    notice.setJustificationType (juce::Justification::centred);
    notice.setInterceptsMouseClicks (false, false);
    // Sets the notice's colours for the first time. The class is named because a virtual call in a
    // constructor would not reach a subclass anyway.
    MinuteView::lookAndFeelChanged();
}

MinuteView::~MinuteView()
{
    cancelPendingUpdate();
    juce::PopupMenu::dismissAllActiveMenus();                    // theirs would act on a chart that is gone
}

//======================================================================================================================
void MinuteView::setPageProperties (const juce::var& entry)
{
    BaseComponent::setPageProperties (entry);
    // The order of the steps counts. isLite decides which parts are made; those must exist before
    // restoreSettings() selects an indicator; and the code comes last, because instrumentChanged()
    // looks at `place` and at the indicators.
    isLite = bool (entry["isLite"]);
    if (bool (entry["onlyIndexStock"]))
        minutes.showIndexInstead();
    if (isLite && bool (entry["onlyMainChart"]))
        price.setMainChartOnly();
    if (! isLite)
        makeFullChart (entry);
    restoreSettings (entry);
    // 0 shows the chosen stock itself, and n the one n places after it, as stockBeside() finds it.
    // `otherwise` is the code for when there is no such stock.
    place = juce::jlimit (0, 100, int (entry["place"]));
    otherwise = entry["otherwise"].toString();
    resized();
    if (const auto code = entry["defaultStock"].toString(); code.isNotEmpty())
        setCode (code);
}

void MinuteView::makeFullChart (const juce::var& entry)
{
    price.setLite (false);
    legend.setToggleVisible (callbackC != nullptr);

    tips = std::make_unique<MinuteTips> (minutes);
    tips->onLayoutChanged = [this] { placeTips(); };
    tips->setAlwaysOnTop (true);
    addChildComponent (*tips);

    // The button is brought up to date from this callback, not from the click below, so it follows
    // what the group really holds.
    groups = std::make_unique<StockGroups> (*this, [this] (int, auto&, auto&) { updateInMyStocks(); });
    titleButtons = std::make_unique<M_Title_Button>();
    titleButtons->myStock.onClick = [this]
    {
        sys::gui::endPress();
        const bool isIn = my_stock_interface_mgr::getInstance()->isInGroup (defaultGroupName(), getCurrentCode());
        isIn ? groups->remove ({ getCurrentCode() }, defaultGroupName()) : groups->add (getSecondName(), { getCurrentCode() }, defaultGroupName());
    };
    titleButtons->overlay.onClick = [this]                       { showMenu (makeOverlayMenu(), titleButtons->overlay.getScreenBounds()); };
    titleButtons->auction.onClick = [this]                       { showMenu (makeAuctionMenu(), titleButtons->auction.getScreenBounds()); };
    addAndMakeVisible (*titleButtons);

    indicatorButtons = std::make_unique<BtnContent>();
    indicatorButtons->paintBackground = true;
    indicatorButtons->setListener (this);
    indicatorButtons->setButtons (indicatorChoice(), false);
    addAndMakeVisible (*indicatorButtons);

    if (const auto tabs = entry["TabBarWithBorderLine"]; tabs.isObject())
    {
        periodTabs = std::make_unique<CTabBarWithBorderLine> (this);
        periodTabs->setOwnerName (getComponentName());
        periodTabs->setPageProperties (tabs);
        periodTabs->onCurrentTabClicked = [this] (CTabBarComponent* bar, const juce::String&, int index, const juce::String&)
        {
            // The last tab opens the menu of days instead of standing for a fixed number; the
            // others go back to one day.
            index == bar->getNumTabs() - 1 ? showDaysMenu (*bar) : setDays (1);
            return true;
        };
        addAndMakeVisible (*periodTabs);
    }
}

void MinuteView::restoreSettings (const juce::var& entry)
{
    // The auction mode is read ahead of the test for lite, so it holds for both kinds of chart.
    juce::var stored;
    CustomMgr::getInstance()->getValue (kMinuteArchiveName, stored);
    if (stored.isObject() && stored.hasProperty ("AuctionStatus"))
        minutes.setAuctionMode (stored["AuctionStatus"]);
    if (isLite)
        return;

    stored = juce::var();
    if (archiveName.isNotEmpty())
        CustomMgr::getInstance()->getValue (archiveName, stored);
    // Stored settings replace the page's as a whole and are not merged with them. Each
    // selectIndicator() call sets the last pane, so the last known name wins: with no pane yet,
    // "VOL" then "MACD" makes one pane that ends up as MACD.
    const auto& source = stored.isObject() ? stored : entry;
    selectIndicator (source["MainChart"].toString());
    if (const auto* names = source["SubChart"].getArray())
        for (const auto& name : *names)
            selectIndicator (name.toString());
    if (! indicators.empty())
        indicatorButtons->select ({ indicators.back()->getFormulaName() });
}

static void keep (const juce::String& key, const char* name, const juce::var& value)
{
    // The stored object is read first and one property changed, so whatever else is kept under the
    // key survives.
    const auto stored = CustomMgr::getInstance()->getObject (key);
    stored.getDynamicObject()->setProperty (name, value);
    CustomMgr::getInstance()->setValue (key, stored);
}

void MinuteView::saveArchive()
{
    if (isLite || archiveName.isEmpty())
        return;
    juce::Array<juce::var> names;
    for (const auto& block : indicators)
        names.add (block->getFormulaName());
    keep (archiveName, "SubChart", names);
}

//======================================================================================================================
void MinuteView::setCode (const juce::String& code)
{
    // The date is compared as well as the code: going back from a past day to the live ones of the
    // same stock leaves the code as it was, yet the chart has to start afresh.
    const auto before = minutes.getCode();
    const auto day = minutes.getHistoryDate();
    minutes.setCode (code);
    if (minutes.getCode() == before && day == minutes.getHistoryDate())
        return;
    pageParams.code = code;
    instrumentChanged();
    linkOthers();
}

void MinuteView::showHistory (const juce::String& code, std::int64_t day)
{
    // Unlike setCode(), this does not tell the rest of the page; a caller that wants that calls
    // linkOthers() itself.
    if (code.isEmpty() || day <= 0)
        return;
    minutes.requestHistory (code, day);
    pageParams.code = code;
    instrumentChanged();
}

void MinuteView::setDays (int count)
{
    if (count < 1 || count > Min_Data::mostDays)
        return;
    // This has to come before the number of days is set, since it may change the instrument's
    // data, and the tabs are brought up to date after both.
    if (! isLite)
        setCode (getCurrentCode());                              // from a past day back to the live ones
    minutes.setDays (count);
    setCrossMode (false);
    showDaysInTabs();
}

void MinuteView::instrumentChanged()
{
    setCrossMode (false);
    hideCursorValues();
    notice.setVisible (false);
    legend.setName (minutes.getName());
    timeAxis.refresh();
    price.instrumentChanged();
    for (auto& block : indicators)
        block->dataChanged (0);
    showDaysInTabs();

    // The volume of an index says little: its turnover stands in its place.
    if (! indicators.empty())
    {
        // Only the first pane is swapped, and only between these two: VOL becomes CJE for an index
        // and VOL again for a stock, while MACD stays. It happens before the buttons are selected
        // below, because with a single pane the first is also the one they show.
        auto& first = *indicators.front();
        const bool isIndex = minutes.getInfo().isIndex();
        if (first.getFormulaName() == (isIndex ? "VOL" : "CJE"))
            first.setFormula (isIndex ? "CJE" : "VOL");
    }
    if (! isLite)
    {
        indicatorButtons->select ({ indicators.empty() ? juce::String() : indicators.back()->getFormulaName() });
        if (place == 0)                                          // the user chose none of the others
            CRecentBrowseDataMgr::getInstance()->addRecentBrowse (minutes.getInfo());
        updateInMyStocks();
    }
}

void MinuteView::updateInMyStocks()
{
    if (titleButtons != nullptr)
        titleButtons->setInMyStocks (my_stock_interface_mgr::getInstance()->isInGroup (defaultGroupName(), getCurrentCode()));
}

void MinuteView::minDataChanged (std::int64_t since)
{
    notice.setVisible (false);
    // When the axis itself has changed, positions before `since` are no longer right either, so
    // everything is drawn again.
    if (timeAxis.refresh())
        since = 0;
    price.dataChanged (since);
    for (auto& block : indicators)
        block->dataChanged (since);
    legend.setPhase (minutes.getStatus() == callAuctionStatus);
    placeAuctionTitle();
    // Comes last, as the cross-hair needs the axis and the panes in their new state.
    refreshCursor();
}

// The notice stays until data arrives or another instrument is set.
void MinuteView::noMinData()                         { notice.setVisible (true); }

//======================================================================================================================
void MinuteView::buttonClicked (const juce::String& name)
{
    // Saving is done here and not in selectIndicator(), so a formula that comes with a message or
    // from the settings does not overwrite what the user chose.
    selectIndicator (name);
    saveArchive();
}

void MinuteView::selectIndicator (const juce::String& name)
{
    // An unknown or empty name changes nothing, so callers can pass on a missing setting or
    // message field as it is.
    if (std::ranges::none_of (indicatorChoice(), [&] (const TabItem& item) { return item.id == name; }))
        return;
    if (indicators.empty())
    {
        // A new pane has missed the data that is already there, so it gets a full update, and
        // resized() then gives it its place.
        addAndMakeVisible (*indicators.emplace_back (std::make_unique<SecondBlock> (minutes, timeAxis, name)));
        indicators.back()->dataChanged (0);
        resized();
    }
    else
        indicators.back()->setFormula (name);
    if (indicatorButtons != nullptr)
        indicatorButtons->select ({ name });
}

void MinuteView::setAuctionMode (int mode)
{
    // The mode is read back from `minutes`, so what is stored is what is in force.
    minutes.setAuctionMode (mode);
    keep (kMinuteArchiveName, "AuctionStatus", minutes.getAuctionMode());        // for all charts that are opened from now on
}

//======================================================================================================================
void MinuteView::handleMessage (const juce::Message& message)
{
    BaseComponent::handleMessage (message);
    juce::var data;
    if (! getMessageData (data))
        return;
    const auto code = data["Code"].toString();
    switch (int (data["FunctionNo"]))
    {
        case commands::stockChosen:
            // The origin must be read before stockBeside() is asked, which searches the list in
            // pageParams. With a time above 0 a past day of the stock itself is shown, whatever
            // `place` says, and showHistory() leaves the linking to this code.
            readOrigin (pageParams, data);
            pageParams.stamp = data["Time"];
            selectIndicator (data["extend"]["Formula"].toString());
            if (pageParams.stamp > 0)
            {
                showHistory (code, pageParams.stamp);
                linkOthers();
            }
            else
                setCode (place > 0 ? stockBeside (code) : code);
            break;

        case commands::showIndicator:
            if (isMainModule())
                selectIndicator (data["FormulaKey"].toString());
            break;

        case commands::showPastDay: showHistory (code, juce::int64 (data["HistoryDate"])); break;

        default: break;
    }
}

// What stands beside a stock: those that come after it in the list or group that it was chosen in.
juce::String MinuteView::stockBeside (const juce::String& chosen) const
{
    // If the fallback is the chosen stock itself, SH000300 takes its turn, so that the same chart
    // does not stand there twice.
    const auto index = otherwise == chosen ? juce::String ("SH000300") : otherwise;
    // The steps below change the code on a copy; pageParams keeps the chart's own.
    auto page = pageParams;
    page.code = chosen;
    if (page.typeLinkage != 1 && ! page.stockList.contains (chosen))
        return index;
    // In a list A, B, C with A chosen, place 2 steps to B and then to C. An empty code, or
    // arriving at the chosen stock again, means that there are too few, and the fallback is used.
    for (int i = 0; i < place; ++i)
        if (page.code = neighbourStock (page, 1); page.code.isEmpty() || page.code == chosen)
            return index;
    return page.code;
}

// The rest of the page follows its main chart.
void MinuteView::linkOthers()
{
    // Charts that are not the main module stay silent here, so they follow the page without
    // steering it.
    if (isMainModule())
        postLinkageMessage (getComponentName(), getCurrentCode(), {}, pageParams.sourceLinkage, pageParams.typeLinkage);
}

//======================================================================================================================
void MinuteView::paint (juce::Graphics& g)           { PixelFill (g).all (findColour (colours::panel)); }

void MinuteView::resized()
{
    BaseComponent::resized();
    // Each part cuts its strip off what the earlier ones left, so the order of the calls is the
    // layout. With period tabs the legend moves to a second row below them.
    auto area = getLocalBounds();
    if (tabBar != nullptr)
        tabBar->setBounds (tabBar->getPosition() == 1 ? area.removeFromTop (tabBar->getTabHeight()) : area.removeFromBottom (tabBar->getTabHeight()));
    if (indicatorButtons != nullptr)
        indicatorButtons->setBounds (area.removeFromBottom (indicatorButtons->getBarHeight()));

    auto title = area.removeFromTop (titleHeight);
    if (titleButtons != nullptr)
        titleButtons->setBounds (title.removeFromRight (M_Title_Button::width));
    if (periodTabs != nullptr)
    {
        periodTabs->setBounds (title);
        title = area.removeFromTop (titleHeight);
    }
    legend.setBounds (title);
    // Passing -1 asks whether the side is open; a click on the toggle passes 0 instead.
    if (callbackC)
        legend.setSideOpen (callbackC (-1));
    // Set before the time axis takes its strip, so the notice covers the axis too.
    notice.setBounds (area);
    timeAxis.setBounds (area.removeFromBottom (axisHeight));
    // The area is passed by value and is still whole afterwards, so the cross-hair spans all
    // panes. The auction title and the figures go by the bounds set up to here and are therefore
    // placed after them.
    layOutBlocks (area);
    cross.setBounds (area.reduced (BasicXCoordinate::margin, 0));
    placeAuctionTitle();
    placeTips();
    refreshCursor();
}

void MinuteView::layOutBlocks (juce::Rectangle<int> area)
{
    // The price pane's share with 0, 1, 2 and 3 or more indicators. At a height of 500 with two,
    // it gets 300 and each indicator 100.
    static constexpr double priceShares[] { 1.0, 0.7, 0.6, 0.4 };
    const int count = int (indicators.size()), height = area.getHeight();
    price.setBounds (area.removeFromTop (int (height * priceShares[juce::jmin (count, 3)])));
    // Dividing what is left by the panes still to come loses no pixel: 301 for three gives 100,
    // 100 and 101.
    for (int i = 0; i < count; ++i)
        indicators[size_t (i)]->setBounds (area.removeFromTop (area.getHeight() / (count - i)));
}

void MinuteView::placeAuctionTitle()
{
    // The title lies over the shaded strip of the auction. The bounds are set first, because
    // hasRoom() is asked right after.
    auctionTitle.setBounds (BasicXCoordinate::margin + 1, price.getY() + 1, timeAxis.getAuctionAreaWidth(), 22);
    auctionTitle.setVisible (! isLite && minutes.isCallAuctionShown() && auctionTitle.hasRoom());
}

void MinuteView::placeTips()
{
    if (tips == nullptr)
        return;
    if (tips->isAuctionLayout())
        tips->setBounds (BasicXCoordinate::margin + timeAxis.getAuctionAreaWidth() + 3, price.getY(), 130, 142);
    else
    {
        // Over the axis, but not over the price that the cross-hair tells there.
        static constexpr int height = 260, room = 10;
        // The panel stands at the top unless the cross-hair's row comes within it or 10 pixels
        // below, and moves down only if it clears the row there as well. With top 24 and the axis
        // at 624, `low` is 364: row 200 sends it down, row 400 leaves it at the top. In a chart
        // too short for either it stays at the top.
        const int row = cross.getY() + cross.getPoint().y, top = price.getY(), low = timeAxis.getY() - height;
        tips->setBounds (0, row < top + height + room && row < low - room ? low : top, 49, height);
    }
}

void MinuteView::lookAndFeelChanged()
{
    // A label keeps the colours it was given, so they have to be set again whenever the look
    // changes.
    notice.setColour (juce::Label::backgroundColourId, findColour (colours::panel));
    notice.setColour (juce::Label::textColourId, findColour (colours::minuteTitle));
    price.updateLegend();
    repaint();
}
