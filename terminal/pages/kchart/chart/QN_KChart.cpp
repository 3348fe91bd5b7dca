#include "pages/kchart/chart/QN_KChart.h"

#include "data/account/CUserMgr.h"
#include "data/kline/CChipCalc.h"
#include "data/kline/CustomFormulaMgr.h"
#include "data/mystock/my_stock_interface_mgr.h"
#include "data/quotes/CRecentBrowseDataMgr.h"
#include "data/quotes/GoodsInfo.h"
#include "frame/Commands.h"
#include "frame/Messages.h"
#include "frame/PageServices.h"
#include "frame/SearchKeys.h"
#include "frame/page/NeighbourStock.h"
#include "frame/page/ReadJson.h"
#include "pages/kchart/chart/PaneLayout.h"
#include "pages/kchart/chips/CChipGraph.h"
#include "settings/Constants.h"
#include "settings/CustomMgr.h"
#include "sys/gui/Presses.h"
#include "widgets/curve/PixelFill.h"
#include "widgets/dialogs/CQNMessageBox.h"
#include "widgets/dialogs/QNBubble.h"

static constexpr int titleRowHeight = 24, liteBars = 60;
static const wchar_t* const pageTitle = L"K线浏览";

QN_KChart::QN_KChart (const juce::String& name, const juce::String& page) : BaseComponent (name, page)
{
    setWantsKeyboardFocus (true);
    price.setListener (this);
    price.addMouseListener (this, true);                        // a drawn line or a tool may have the mouse
    price.addComponentListener (this);
    legend.setListener (this);
    legend.setSideButtonCallback ([this]
    {
        if (const auto toggle = callbackC)
            toggle (0);
    });
    cursor.onMoved = [this] { crossHairMoved(); };
    historyMinute.onArrow = [this] (const juce::KeyPress& key) { return keyPressed (key); };
    for (juce::Component* child : std::initializer_list<juce::Component*> { &price, &timeAxis, &legend })
        addAndMakeVisible (child);
    addChildComponent (values);
    seriesConnection = price.getSeries().changed.add ([this] (int change) { onSeriesChanged (change); });
    myStockListener = my_stock_interface_mgr::getInstance()->addListener (
        [this] (int change, const juce::String&, const juce::String&, int tag) { onMyStockChange (change, tag); });
}

// The readers of the series go before the price block, as the members stand; what is shared with other charts stays.
QN_KChart::~QN_KChart()
{
    my_stock_interface_mgr::getInstance()->removeListener (myStockListener);
    if (! lite)
    {
        saveArchive();
        callService ("usage events", pageServices().endPage, juce::String (pageTitle));
    }
    price.getSeries().changed.remove (seriesConnection);
    CChipCalc::getInstance()->dropSource (&price.getSeries());
    price.removeComponentListener (this);
    price.removeMouseListener (this);
    price.setListener (nullptr);
    for (auto& chart : subCharts)
        chart->setListener (nullptr);
    for (auto& block : price.getFormulaBlocks())
        block->setListener (nullptr);
    if (auto* toolbar = shownToolbar())
        removeChildComponent (toolbar);
    juce::PopupMenu::dismissAllActiveMenus();
}

void QN_KChart::setPageProperties (const juce::var& entry)
{
    BaseComponent::setPageProperties (entry);
    lite = bool (entry["isLite"]);
    hasMainIndex = bool (entry["mainIndexFunction"]);
    maximisable = bool (entry["maximizeForWeb"]);
    legend.setLiteMode (lite);

    if (! lite || hasMainIndex)
    {
        buttons = std::make_unique<Title_Buttons> (lite);
        buttons->setListener (this);
        addAndMakeVisible (*buttons);
    }
    if (lite)
    {
        price.setDefaultBarCount (hasMainIndex ? CK_MainBlock::usualBars : liteBars);
        price.setMainFormula ("MA");
        if (! hasMainIndex)
            addSubChart ("VOL");
        return resized();
    }

    callService ("usage events", pageServices().enterPage, juce::String (pageTitle));
    if (entry["TabBarWithBorderLine"].isObject())
    {
        periodBar = std::make_unique<CTabBarWithBorderLine> (this);
        periodBar->setOwnerName (componentName);
        periodBar->setPageProperties (entry["TabBarWithBorderLine"]);
        addAndMakeVisible (*periodBar);
    }
    price.createLineLayer();
    price.createNewsStrip();
    price.setDefaultBarCount (CK_MainBlock::usualBars);
    strip = std::make_unique<CK_FormulaTools>();
    strip->setListener (this);
    strip->onCustom = [this] { showCombinationMenu(); };
    addAndMakeVisible (*strip);
    loadArchive (entry);
    resized();
}

//======================================================================================================================
// What the user set. Other settings stand under the same name: they stay.

static juce::var namesOf (const juce::StringArray& names)
{
    juce::var list { juce::Array<juce::var>() };
    for (const auto& name : names)
        list.append (name);
    return list;
}

static juce::StringArray readNames (const juce::var& list)
{
    juce::StringArray names;
    if (const auto* all = list.getArray())
        for (const auto& name : *all)
            names.add (name.toString());
    return names;
}

void QN_KChart::saveArchive()
{
    stopTimer();
    // A page closes after the next user has signed in: he has settings of his own.
    if (archiveName.isEmpty() || lite || settingsUser != CUserMgr::getInstance()->getUserName())
        return;
    juce::StringArray main, below;
    for (const auto& block : price.getFormulaBlocks())
        main.add (block->getFormulaName());
    for (const auto& chart : subCharts)
        below.add (chart->getFormulaName());

    const auto settings = CustomMgr::getInstance()->getObject (archiveName);
    auto& object = *settings.getDynamicObject();
    object.setProperty ("Period", price.getSeries().getPeriod());
    object.setProperty ("recoverRight", price.getSeries().getExRight());
    object.setProperty ("FormulaGroup", strip != nullptr ? strip->getSelectedTabIndex() : 0);
    object.setProperty ("MainChart", namesOf (main));
    object.setProperty ("SubChart", namesOf (below));
    const auto styles = price.getView().getCandleStyles();
    object.setProperty ("YinKStyle", styles.first);
    object.setProperty ("YangKStyle", styles.second);
    if (limitColours)
    {
        object.setProperty ("ZTKColour", limitColours->first.toString());
        object.setProperty ("DTKColour", limitColours->second.toString());
    }
    CustomMgr::getInstance()->setValue (archiveName, settings);
}

void QN_KChart::timerCallback()                                 { saveArchive(); }

void QN_KChart::loadArchive (const juce::var& entry)
{
    juce::var settings;
    settingsUser = CUserMgr::getInstance()->getUserName();
    if (archiveName.isNotEmpty())
        CustomMgr::getInstance()->getValue (archiveName, settings);
    if (! settings.isObject() || ! settings.hasProperty ("Period"))
        settings = entry;
    const juce::ScopedValueSetter<bool> quiet (restoring, true);
    auto& series = price.getSeries();

    series.setPeriod (readInt (settings["Period"], 0, int (PERIOD_NAMES.size()) - 1, series.getPeriod()));
    if (periodBar != nullptr)
        periodBar->setCurrentTab (series.getPeriod() + 1, false);
    series.setExRight (readInt (settings["recoverRight"], CK_Data::unadjusted, CK_Data::backwardAdjusted, series.getExRight()));
    for (const auto& name : readNames (settings["MainChart"]))
        price.setMainFormula (name);
    for (const auto& name : readNames (settings["SubChart"]))
        addSubChart (name);
    strip->setCurrentTab (readInt (settings["FormulaGroup"], 0, CK_FormulaTools::tabCount - 1, CK_FormulaTools::common));

    const int yin = readInt (settings["YinKStyle"], 0, CK_View::solid), yang = readInt (settings["YangKStyle"], 0, CK_View::solid);
    if (yin > 0 && yang > 0)
        price.setCandleStyles ({ yin, yang });
    if (settings.hasProperty ("ZTKColour") && settings.hasProperty ("DTKColour"))
        limitColours = { juce::Colour::fromString (settings["ZTKColour"].toString()), juce::Colour::fromString (settings["DTKColour"].toString()) };
    applyLimitColours();
}

// They are the look's own: another theme brings others, until the user's stand there, too.
void QN_KChart::applyLimitColours()
{
    if (! limitColours)
        return;
    auto& look = juce::LookAndFeel::getDefaultLookAndFeel();
    look.setColour (colours::candleLimitUp, limitColours->first);
    look.setColour (colours::candleLimitDown, limitColours->second);
    price.repaint();
}

void QN_KChart::lookAndFeelChanged()                            { applyLimitColours(); }

//======================================================================================================================
void QN_KChart::setCode (const juce::String& code)
{
    if (code.isEmpty())
        return;
    const auto& info = goodsInfoOf (code.toStdString());
    auto& series = price.getSeries();
    const bool isOther = code != series.getCode();
    if (isOther)
    {
        area.cancel();
        hideCrossHair();
    }
    pageParams.code = code;
    price.setWholeNumberLabels (info.isIndex());
    legend.setInstrumentName (juce::String::fromUTF8 (info.name.c_str()));
    legend.setPeriodText (PERIOD_NAMES[size_t (series.getPeriod())]);
    historyMinute.setCode (code);
    price.setCode (code, series.getPeriod());
    if (isOther)
        values.refreshRows();
    if (buttons != nullptr)
    {
        buttons->setExRightVisible (! info.isIndex());
        buttons->setExRightCaption (series.getExRight());
        buttons->resized();
    }
    if (lite)
        return;
    CChipCalc::getInstance()->setSource (&series);
    CChipGraph::followPrice (&price);
    CChipCalc::getInstance()->update();
    if (! info.code.empty())
        CRecentBrowseDataMgr::getInstance()->addRecentBrowse (info);
    refreshMyStockFlag();
}

void QN_KChart::switchPeriod (int period)
{
    if (! juce::isPositiveAndBelow (period, int (PERIOD_NAMES.size())))
        return;
    if (periodBar != nullptr)
        periodBar->setCurrentTab (period + 1, false);
    if (period == price.getSeries().getPeriod())
        return;
    area.cancel();
    hideCrossHair();
    price.setPeriod (period);
    legend.setPeriodText (PERIOD_NAMES[size_t (period)]);
    settingsChanged();
}

void QN_KChart::stepPeriod (bool forward)
{
    const int periods = int (PERIOD_NAMES.size()), now = price.getSeries().getPeriod();
    switchPeriod (forward ? (now + 1) % periods : now - 1);
}

void QN_KChart::setAdjustment (int mode)
{
    price.setExRight (mode);
    if (buttons != nullptr)
        buttons->setExRightCaption (mode);
    settingsChanged();
}

void QN_KChart::stepInstrument (int direction)
{
    const auto next = getCurrentCode().isEmpty() ? juce::String() : neighbourStock (pageParams, direction);
    if (next.isEmpty() || next == getCurrentCode())
        return;
    setCode (next);
    if (componentName == "KChart")
        postLinkageMessage (componentName, next, {}, pageParams.sourceLinkage);
}

void QN_KChart::shareInstrument()
{
    if (componentName == "KChart" && mainModule && pageParams.code.isNotEmpty())
        postLinkageMessage (componentName, pageParams.code, {}, pageParams.sourceLinkage, pageParams.typeLinkage, pageParams.stamp);
}

void QN_KChart::openMinutes()
{
    if (getCurrentCode().isEmpty())
        return;
    if (! lite)
        return postOpenStockDetail (0);
    auto* extend = new juce::DynamicObject();
    extend->setProperty ("Period", price.getSeries().getPeriod());
    pageParams.code = getCurrentCode();
    openStockDetailType1 (componentName, pageParams, extend);
}

// The first tab leads to the minutes, the others are the periods.
void QN_KChart::tabChanged (CTabBarComponent* bar, const juce::String& id, int index, const juce::String& text)
{
    if (bar != periodBar.get() || (id.isEmpty() && text.isEmpty()))
        return;
    if (index > 0)
        return switchPeriod (index - 1);
    periodBar->setCurrentTab (price.getSeries().getPeriod() + 1, false);
    openMinutes();
}

//======================================================================================================================
void QN_KChart::handleMessage (const juce::Message& received)
{
    BaseComponent::handleMessage (received);
    juce::var message;
    if (! getMessageData (message))
        return;
    if (const int key = message["KEYCODE"]; key > 0)
    {
        keyPressed ({ key, juce::ModifierKeys (int (message["KEYMODIFIERS"])), 0 });
        return;
    }

    const bool isTool = mainModule && strip != nullptr;
    switch (int (message["FunctionNo"]))
    {
        case commands::stockChosen:
            if (! hasMainIndex)                                 // shows the index that is chosen in it
                takeLinkage (message);
            break;
        case commands::showIndicator:
            if (const auto name = message["FormulaKey"].toString(); isTool && name.isNotEmpty())
            {
                placeFormula (name, Origin::strip);
                strip->showTabOf (name);
            }
            break;
        case commands::periodKey: switchPeriod (message["shortcut"].toString().getIntValue() - firstPeriodKey); break;
        case commands::combinationsChanged:
            if (const auto group = message["GroupName"].toString(); isTool && group.isNotEmpty())
                combinationClicked (group);
            else if (isTool)
                reloadFormulas();
            break;
        case commands::formulasChanged: reloadFormulas(); break;
        case commands::userChanged: case commands::commonFormulasChanged:
            remakeStrip();
            break;
        case commands::resetCursors:
            cursor.hideLabels();
            if (! cursor.isShown())
                showCrossHair();
            break;
        case commands::minimisePanel:
            if (maximisable)
                toggleMaximised();
            break;
        default: break;
    }
}

void QN_KChart::toggleMaximised()
{
    sizeMode = sizeMode == 2 ? 1 : 2;
    if (parentContent != nullptr)
        parentContent->relayoutPage();
}

void QN_KChart::takeLinkage (const juce::var& message)
{
    pageParams.code = message["Code"].toString();
    pageParams.stamp = message["Time"];
    readOrigin (pageParams, message);
    const auto extend = message["extend"];
    if (extend.hasProperty ("Period"))
        switchPeriod (readInt (extend["Period"], -1, 1000, -1));
    takeFormulas (extend["Formula"]);
    if (message["BY_COMPONENT_NAME"] == "KEYBOARDSPIRIT" && pageParams.code == getCurrentCode())
        price.getSeries().goTo ({ 0, 0, price.getSeries().getVisibleCount() });      // typed anew: old prices would look like today's
    setCode (pageParams.code);
    takeLeftWindow (extend["Window"]);
    shareInstrument();
}

juce::var QN_KChart::getArchiveData()
{
    if (lite || getCurrentCode().isEmpty())
        return {};
    const auto place = price.getSeries().getPlace();
    auto* window = new juce::DynamicObject();
    juce::Array<juce::var> overlays;
    for (const auto& one : price.getOverlayLegend())
        overlays.add (one.code);
    for (const auto& [name, value] : std::initializer_list<std::pair<const char*, juce::var>> {
             { "Code", getCurrentCode() }, { "Period", price.getSeries().getPeriod() }, { "End", juce::int64 (place.end) },
             { "Newer", place.newer }, { "Count", place.count }, { "Overlays", overlays }, { "Scale", price.getScaleMode() } })
        window->setProperty (name, value);
    auto* state = new juce::DynamicObject();
    state->setProperty ("Window", window);
    return state;
}

// Another stock or period opens at its newest bars.
void QN_KChart::takeLeftWindow (const juce::var& state)
{
    auto& series = price.getSeries();
    if (! state.isObject() || state["Code"] != series.getCode() || int (state["Period"]) != series.getPeriod())
        return;
    series.goTo ({ juce::int64 (state["End"]), state["Newer"], state["Count"] });
    if (const auto* overlays = state["Overlays"].getArray())
        for (const auto& code : *overlays)
            price.addOverlay (code.toString());
    price.setScaleMode (state["Scale"]);
}

void QN_KChart::takeFormulas (const juce::var& formula)
{
    if (formula.isArray())
    {
        auto names = readNames (formula);
        names.removeDuplicates (false);
        return applyNames (names);
    }
    const auto name = formula.toString();
    if (formula.isVoid() || name.isEmpty())
        return;
    for (const auto& one : CustomFormulaMgr::getInstance()->getCombinations())
        if (one.name == name)
            return applyFormulas (one.mainFormulas, one.subFormulas);
    applyNames ({ name }, subCharts.empty() ? 0 : subCharts.size() - 1);
}

// All of them: any may refer to the one that has changed in the store.
void QN_KChart::reloadFormulas()
{
    price.reloadFormulaBlocks();
    std::erase_if (subCharts, [] (const auto& chart) { return ! chart->reloadFormula(); });
    remakeStrip();
    formulasHaveChanged();
}

//======================================================================================================================
void QN_KChart::refreshMyStockFlag()
{
    if (buttons != nullptr)
        buttons->setMyStockState (my_stock_interface_mgr::getInstance()->isInGroup (defaultGroupName(), getCurrentCode()));
}

// True: done. The user is told why not.
bool QN_KChart::changeMyStock (bool add, const juce::String& group)
{
    const auto code = getCurrentCode();
    if (code.isEmpty() || group.isEmpty())
        return false;
    auto& groups = *my_stock_interface_mgr::getInstance();
    const int result = add ? groups.addStock (secondName, code, group, myStockListener) : groups.removeStock (code, group, myStockListener);
    if (result == MyStockInterFaceBase::signInFirst)
        postOpenLoginDialog (L"自选股");
    else if (result == MyStockInterFaceBase::limitReached)
        showMessageBox (L"提示", L"自选股组合最多可添加200只股票！");
    return result == MyStockInterFaceBase::done;
}

bool QN_KChart::toggleMyStock (bool add)
{
    sys::gui::endPress();
    return changeMyStock (add, defaultGroupName());
}

void QN_KChart::onMyStockChange (int change, int tag)
{
    using Base = MyStockInterFaceBase;
    if (change == Base::orderChanged || lite)
        return;
    refreshMyStockFlag();
    if (tag == myStockListener && change == Base::accepted && isShowing())
        QNBubble::showTipOver (this, L"操作成功");
}

void QN_KChart::refreshData()
{
    refreshMyStockFlag();
    remakeStrip();
}

bool QN_KChart::onUserChanged()
{
    refreshData();
    return BaseComponent::onUserChanged();
}

//======================================================================================================================
void QN_KChart::onSeriesChanged (int change)
{
    for (auto& chart : subCharts)
        chart->updateData (change);
    legend.refreshValues();
    timeAxis.repaint();
    cursor.refresh();
    area.onSeriesChanged (change);
    if (! lite)
        CChipCalc::getInstance()->update();
}

void QN_KChart::priceRangeChanged()
{
    cursor.refresh();
    if (! lite)
        CChipCalc::getInstance()->update();                     // its rows stand beside the prices
}

void QN_KChart::componentMovedOrResized (juce::Component&, bool, bool)
{
    ComponentRouter::getInstance()->sendMessage (messageText ({
        { "FunctionNo", commands::chartHeight }, { "BY_COMPONENT_NAME", componentName }, { "TO_COMPONENT_NAME", "MAINCOMPONENT" }, { "Size", price.getHeight() } }));
}

//======================================================================================================================
juce::Rectangle<int> QN_KChart::getPaneArea() const
{
    auto free = getLocalBounds();
    if (tabBar != nullptr)
        tabBar->getPosition() == 1 ? free.removeFromTop (tabBar->getTabHeight()) : free.removeFromBottom (tabBar->getTabHeight());
    free.removeFromTop (buttons != nullptr ? 2 * titleRowHeight : titleRowHeight);
    if (strip != nullptr)
        free.removeFromBottom (strip->getBarHeight());
    return free.withTrimmedBottom (CX_Coordinate::preferredHeight);
}

void QN_KChart::resized()
{
    BaseComponent::resized();
    const auto panes = getPaneArea();
    auto free = getLocalBounds();
    if (tabBar != nullptr)
        tabBar->setBounds (tabBar->getPosition() == 1 ? free.removeFromTop (tabBar->getTabHeight()) : free.removeFromBottom (tabBar->getTabHeight()));
    if (buttons != nullptr)
    {
        auto row = free.removeFromTop (titleRowHeight);
        buttons->setBounds (row.removeFromRight (buttons->getPreferredWidth()));
        if (periodBar != nullptr)
            periodBar->setBounds (row);
    }
    legend.setBounds (free.removeFromTop (titleRowHeight));
    if (callbackC)
        legend.setSideOpen (callbackC (-1));
    if (strip != nullptr)
        strip->setBounds (free.removeFromBottom (strip->getBarHeight()));
    timeAxis.rightReserve = price.getAxisWidth();
    timeAxis.setBounds (free.removeFromBottom (CX_Coordinate::preferredHeight));
    layoutPanes();
    cursor.setBounds (panes);
    values.setTopLeftPosition (juce::jlimit (0, juce::jmax (0, getWidth() - values.getWidth()), values.getX()),
                               juce::jlimit (0, juce::jmax (0, getHeight() - values.getHeight()), values.getY()));
}

void QN_KChart::layoutPanes()
{
    maximised = nullptr;
    laidOut = subCharts.size();
    const auto panes = splitPanes (getPaneArea(), int (subCharts.size()));
    price.setBounds (panes[0]);
    for (size_t i = 0; i < subCharts.size(); ++i)
        subCharts[i]->setBounds (panes[i + 1]);
    cursor.refresh();
}

void QN_KChart::paint (juce::Graphics& g)                       { PixelFill (g).all (findColour (colours::panel)); }
