/*
 * Runs a formula over a K-line series and shows the result, with its own legend, axis and buttons
 * or bare over the price. setSource builds the chain: data calculates, view and axis read it,
 * context draws with both. Changes of the series enter through updateData, which either runs the
 * formula again or merely shows the existing results for the new window. Slow formulas are held
 * back by a timer and catch up later. The formula in stored gives the block its name, while data
 * may be showing a preview of another.
 */
#include "pages/kchart/indicator/CFormulaBlock.h"

#include "data/formula/FormulaErrors.h"
#include "pages/kchart/axes/CY_Coordinate.h"
#include "pages/kchart/indicator/CFormula_View.h"
#include "pages/kchart/indicator/CLegend.h"
#include "pages/kchart/indicator/CUniverseSymbol.h"
#include "pages/kchart/indicator/FormulaColours.h"
#include "pages/kchart/indicator/FormulaViewContext.h"
#include "pages/kchart/indicator/ServiceRestriction.h"
#include "widgets/buttons/LearnFormulaButton.h"
#include "widgets/looks/CImageMgr.h"
#include "widgets/looks/CLookAndFeelMgr.h"

static constexpr int paneTitleHeight = 20;
static constexpr double unnoticed = 20, restFactor = 10;        // milliseconds of a run; of its length

static double usedTime()                                        // by this thread, in milliseconds: others may keep it waiting
{
    timespec time {};
    clock_gettime (CLOCK_THREAD_CPUTIME_ID, &time);
    // 2 s and 500000000 ns give 2500 ms.
    return double (time.tv_sec) * 1e3 + double (time.tv_nsec) / 1e6;
}

CFormulaBlock::CFormulaBlock()
{
    useThemeForFormulas();
    // The block's own area lets clicks through to what lies beneath; its children still take them.
    setInterceptsMouseClicks (false, true);
}

CFormulaBlock::~CFormulaBlock()
{
    // Done in the body, while stored can still give the name.
    tellListener (getFormulaName(), 1);
}

void CFormulaBlock::tellListener (const juce::String& name, int leaves)
{
    // A block without a formula has an empty name and so reports nothing.
    if (listener != nullptr && ! compact && name.isNotEmpty())
        listener->onFormulaChanged (name, leaves);
}

//======================================================================================================================
bool CFormulaBlock::setFormula (CK_Data* series, const juce::String& name, CCalc_MaxMinValue* sharedRange)
{
    const auto formula = CFormulaMgr::getInstance()->findFormula (name.toStdString());
    if (series == nullptr || formula == nullptr)
        return false;
    // Builds everything but does not run the formula; the caller follows with recalculate.
    setSource (series, formula, sharedRange);
    updateSymbols();
    tellListener (name, 0);
    return true;
}

void CFormulaBlock::setSource (CK_Data* series, FormulaPtr formula, CCalc_MaxMinValue* sharedRange)
{
    // Context, axis and view hold on to the data, so they go before it is replaced below.
    context = nullptr;                               // readers first
    axis = nullptr;
    legend = nullptr;
    view = nullptr;
    data = std::make_unique<CFormula_Data> (*series, sharedRange);
    data->setFormula (formula);
    stored = std::move (formula);
    data->onLateResults = [this] { showLateResults(); };
    view = std::make_unique<CFormula_View> (*data);
    if (! simpleMode)
        buildPane();
    // Made last, since it needs the finished view and, in a pane, the axis; in simple mode it gets
    // null.
    context = std::make_unique<FormulaViewContext> (*view, axis.get());
    context->notice = [this]
    {
        // A restriction of the instrument or period comes before a run error, and an error is
        // shown only when there are bars. Over the price no restriction is looked up, as there is
        // no axis.
        const int code = axis == nullptr ? 0 : getServiceRestriction (getFormulaName());
        return code > 0 ? restrictionText (code) : data->getBarCount() > 0 && data->getRunError() != 0
            ? (juce::String::fromUTF8 (data->getMissingFormula().c_str()) + " " + formulaErrorText (data->getRunError())).trimStart() : juce::String();
    };
    addAndMakeVisible (*context);
    resized();
}

// A pane of its own.
void CFormulaBlock::buildPane()
{
    axis = std::make_unique<CY_SelfCoordinate> (*data);
    axis->setTopMargin (ChartScale::tightTop);
    view->setTopMargin (ChartScale::tightTop);
    addAndMakeVisible (*axis);
    legend = std::make_unique<CLegend>();
    addAndMakeVisible (*legend);
    legend->update (data.get());
    // A second setSource renews axis and legend but keeps the buttons, which do not depend on the
    // data.
    if (closeButton != nullptr)
        return;

    closeButton = std::make_unique<juce::ImageButton>();
    closeButton->onClick = [this]
    {
        // Posted, because the owner may delete the block in onClose and the button must first be
        // done with its click. The safe pointer covers a block that is gone before the message
        // arrives.
        juce::MessageManager::callAsync ([block = SafePointer<CFormulaBlock> (this)]
        {
            // Calls a copy: the member would be destroyed together with the block while still
            // running.
            if (block != nullptr && block->onClose)
                std::function (block->onClose) (block);          // it ends the block, with the function that stands there
        });
    };
    addChildComponent (*closeButton);
    if (! compact)
    {
        learnButton = std::make_unique<LearnFormulaButton> (LearnFormulaButton::learn);
        changeButton = std::make_unique<LearnFormulaButton> (LearnFormulaButton::change);
        changeButton->onClick = [this]
        {
            if (listener != nullptr)
                listener->changeFormulaRequested (*this);
        };
        addChildComponent (*learnButton);
        addAndMakeVisible (*changeButton);
    }
    CFormulaBlock::lookAndFeelChanged();
    updateButtons();
}

// The sign column exists once it was needed.
void CFormulaBlock::updateSymbols()
{
    const bool wanted = getFormulaName() == symbolFormula && getServiceRestriction (symbolFormula) == 0;
    if (wanted && symbols == nullptr)
    {
        symbols = std::make_unique<CUniverseSymbol>();
        addChildComponent (*symbols);
    }
    if (symbols != nullptr)
        symbols->setVisible (wanted);
    // The view gets a plain pointer, and null as soon as another formula is shown; the column
    // itself is kept for later use.
    if (view != nullptr)
        view->setSymbols (wanted ? symbols.get() : nullptr);
}

void CFormulaBlock::updateButtons()
{
    if (closeButton != nullptr)
        closeButton->setVisible (buttonsVisible);
    if (learnButton != nullptr)
        learnButton->setVisible (buttonsVisible && data != nullptr && data->getFormula()->isIndicator());
    // Hidden buttons take no room in the title, so a change of visibility needs a new layout.
    resized();
}

//======================================================================================================================
bool CFormulaBlock::notifyFormulaChanged (const juce::String& name)
{
    const auto formula = CFormulaMgr::getInstance()->findFormula (name.toStdString());
    if (data == nullptr || formula == nullptr)
        return false;
    // Must come before stored is replaced, because getFormulaName reads the old name from it.
    tellListener (getFormulaName(), 1);
    stored = formula;
    onCodeChanged (formula);
    tellListener (name, 0);
    return true;
}

void CFormulaBlock::onCodeChanged (FormulaPtr formula)
{
    if (data == nullptr)
        return;
    // Leaves stored alone; that is how a preview keeps the block's name, and how reloadFormula
    // finds the way back.
    data->setFormula (std::move (formula));
    recalculate();
    updateButtons();
}

bool CFormulaBlock::reloadFormula()
{
    // Looks up the stored name, so a preview ends here too.
    if (data == nullptr || ! data->setFormulaByName (stored->getName()))
        return false;
    stored = data->getFormula();
    recalculate();
    return true;
}

juce::String CFormulaBlock::getFormulaName() const
{
    return stored == nullptr ? juce::String() : juce::String::fromUTF8 (stored->getName().c_str());
}

int CFormulaBlock::getFormulaKind() const
{
    // Tells of the formula in data, so during a preview it can differ from what getFormulaName
    // stands for.
    return data == nullptr ? -1 : data->getFormula()->getKind();
}

int CFormulaBlock::getServiceRestriction (const juce::String& name) const
{
    return data == nullptr ? 0 : serviceRestriction (name, data->getOwner());
}

//======================================================================================================================
void CFormulaBlock::recalculate()
{
    if (data == nullptr)
        return;
    run();
    updateAll();
}

void CFormulaBlock::run()
{
    // Any run does the work a waiting timer was meant to do, and it also makes that timer fire
    // once only.
    stopTimer();
    const double before = usedTime();
    data->calculate();
    const double took = usedTime() - before;
    // A run of 50 ms is followed by 500 ms of rest, which keeps the formula to about a tenth of
    // the thread's time. Below 20 ms restsUntil is 0 and the next price runs at once.
    restsUntil = took < unnoticed ? 0 : juce::Time::getMillisecondCounterHiRes() + took * restFactor;
    updateSymbols();
}

// One that takes long would keep the window busy if it ran at every price.
bool CFormulaBlock::mustRest()
{
    const double left = restsUntil - juce::Time::getMillisecondCounterHiRes();
    // A running timer is left as it is; restarting it at each price could put the run off again
    // and again. The extra millisecond keeps it from firing before the rest is over, as 0.4 ms
    // left would round to 0.
    if (left > 0 && ! isTimerRunning())
        startTimer (juce::roundToInt (left) + 1);
    return left > 0;
}

void CFormulaBlock::timerCallback()
{
    run();
    showLateResults();
}

// Nothing else in the chart has changed, but its range and legends tell of this formula, too.
void CFormulaBlock::showLateResults()
{
    updateAll();
    // Comes after the block's own update, so the owner works with the new results.
    data->getOwner().updateRange();
}

void CFormulaBlock::updateData (int change)
{
    if (data == nullptr)
        return;
    const bool isNewPrice = data->getOwner().getFirstChanged() > 0;
    // Only new prices can be put off. A change that reaches back to the first bar, with
    // getFirstChanged at 0, runs the formula even during a rest. While resting, the code below
    // shows the old results and the timer brings the new ones.
    if (change != CGraphBasicData::windowMoved && ! (isNewPrice && mustRest()))
        return takeNewBars();
    data->onWindowChanged();
    if (symbols != nullptr)
        symbols->hideStrip();
    refreshView();
    refreshLegend();
}

// A new price paints its own bar, and whatever the formula says otherwise since.
void CFormulaBlock::takeNewBars()
{
    const int unchanged = data->getOwner().getFirstChanged();
    // Not even the first bar stands, so there is nothing to compare with.
    if (unchanged == 0)
        return recalculate();
    // Values and scale must be taken before run, which replaces the results they come from.
    const auto before = shownValues();
    const auto scale = view->getScale();
    run();
    if (legend != nullptr)
        legend->update (data.get());
    fitView();

    const auto after = shownValues();
    const int bars = data->getVisibleBarCount();
    // Another scale moves every point, and an empty list means that the drawing cannot be compared
    // bar by bar; both need the whole plot painted.
    if (before.size() != after.size() || after.empty() || ! (view->getScale() == scale))
        return context->repaint();
    int first = unchanged - data->getFirstIndex();
    for (size_t i = 0; i < after.size(); i += size_t (bars))
        for (int bar = 0; bar < first; ++bar)
            if (before[i + size_t (bar)] != after[i + size_t (bar)])
                first = bar;
    // Starts one bar earlier, since the stroke into the first changed bar begins there, and one
    // pixel more for the rounding; never left of the plot.
    context->repaint (context->getLocalBounds().withLeft (juce::jmax (0, int (scale.xOf (first - 1)) - 1)));
}

// What is drawn, one line after the other; empty where a drawing may stand anywhere.
std::vector<double> CFormulaBlock::shownValues() const
{
    std::vector<double> all;
    for (const auto& result : data->getResults())
    {
        if (result.kind != FormulaResult::isLine || result.line == nullptr)
            return {};
        // Each line adds one value per visible bar, so three lines over 100 bars give 300 values
        // and the second line starts at 100.
        for (int bar = data->getFirstIndex(); bar <= data->getLastIndex(); ++bar)
            all.push_back (result.line->values->at (bar));
    }
    return all;
}

void CFormulaBlock::updateAll()
{
    if (legend != nullptr)
        legend->update (data.get());
    refreshView();
}

void CFormulaBlock::refreshView()
{
    // setSource makes view and context together, so this test covers the context as well.
    if (view == nullptr)
        return;
    fitView();
    context->repaint();
}

// The lines stand where the axis says.
void CFormulaBlock::fitView()
{
    view->invalidate();
    if (axis != nullptr)
    {
        // The axis must refresh first, as the view takes its range from it. In simple mode there
        // is no axis and the view is only invalidated.
        axis->refresh();
        view->useRange (axis->getScale().getMax(), axis->getScale().getMin());
    }
}

void CFormulaBlock::refreshLegend()
{
    if (legend != nullptr)
        legend->refresh();
}

//======================================================================================================================
bool CFormulaBlock::getViewState() const             { return view != nullptr && view->isSelected(); }
int CFormulaBlock::getAxisWidth() const              { return axis != nullptr ? axis->getWidth() : 0; }
juce::Rectangle<int> CFormulaBlock::getPlotArea() const { return context != nullptr ? context->getBounds() : juce::Rectangle<int>(); }

void CFormulaBlock::setDisplayFlag (bool should)
{
    if (std::exchange (selected, should) != should && ! simpleMode)
        repaint();
}

void CFormulaBlock::setButtonsVisible (bool should)
{
    buttonsVisible = should;
    updateButtons();
}

void CFormulaBlock::setCoordinateType (int mode)
{
    if (view == nullptr)
        return;
    view->setScaleMode (mode);
    // Both need the same mode, or the lines would not stand at the values written on the axis.
    if (axis != nullptr)
        axis->setScaleMode (mode);
    refreshView();
}

void CFormulaBlock::setRiseFallStyles (std::pair<int, int> styles)
{
    if (view == nullptr)
        return;
    view->setCandleStyles (styles);
    context->repaint();
}

void CFormulaBlock::lookAndFeelChanged()
{
    // Also reached before a pane is built, and in simple mode, where there is no button.
    if (closeButton == nullptr)
        return;
    const int theme = CLookAndFeelMgr::getInstance()->getStyleIndex();
    const auto normal = getBuiltinImage (theme, pictures::Builtin::chartClose), over = getBuiltinImage (theme, pictures::Builtin::chartCloseHover);
    closeButton->setImages (false, true, true, normal, 1.0f, {}, over, 1.0f, {}, over, 1.0f, {});
}

void CFormulaBlock::resized()
{
    // buildPane comes here through updateButtons before the context exists; setSource lays out
    // again once it does.
    if (context == nullptr)
        return;
    auto area = getLocalBounds();
    if (! simpleMode)
    {
        auto title = area.removeFromTop (paneTitleHeight);
        // Legend, axis and close button are used unchecked: buildPane made them under the same
        // flag, so simpleMode must be settled before the source is set.
        legend->setBounds (title.withTrimmedRight (91));
        closeButton->setBounds (title.removeFromRight (20));
        // Placed from right to left: close, then learn, then change, each after a gap of 5. In a
        // title 600 wide, close takes 580 to 600 and the next button ends at 575.
        for (auto* button : { learnButton.get(), changeButton.get() })
            if (button != nullptr && button->isVisible())
            {
                title.removeFromRight (5);
                button->setBounds (title.removeFromRight (button->getPreferredWidth()).withTrimmedTop (1));
            }
        axis->setBounds (area.removeFromRight (CY_Coordinate::getPreferredWidth()));
        area = area.withTrimmedLeft (1).reduced (0, 1);          // as wide as the price's plot: bars stand below bars
    }
    context->setBounds (area);
    if (symbols != nullptr)
        symbols->setBounds (area.reduced (simpleMode ? 1 : 0));
    // The range has to be fitted again, because the plot may have another height now.
    refreshView();
}

void CFormulaBlock::paintOverChildren (juce::Graphics& g)
{
    if (simpleMode)
        return;
    // Painted over the children, so that neither the top line nor the focus frame is covered by
    // legend or axis.
    g.setColour (findColour (colours::chartGrid));
    g.fillRect (0, 0, getWidth(), 1);
    if (selected && axis != nullptr)
    {
        g.setColour (findColour (colours::chartAxisFocus));
        g.drawRect (axis->getBounds());
    }
}

//======================================================================================================================
void CFormulaBlock::mouseMove (const juce::MouseEvent& event)
{
    // Signs hidden for another formula must not react to the mouse.
    if (symbols != nullptr && symbols->isVisible())
        symbols->mouseMove (event);
}

void CFormulaBlock::mouseExit (const juce::MouseEvent& event)
{
    if (symbols != nullptr)
        symbols->mouseExit (event);
}

void CFormulaBlock::mouseDown (const juce::MouseEvent& event)
{
    if (view == nullptr)
        return;
    const bool before = view->isSelected();
    // The click is turned into the plot's coordinates first. A miss also repaints if a line was
    // selected before, to take its marks away.
    if (view->selectAt (event.getEventRelativeTo (context.get()).getPosition()) || before)
        context->repaint();
}
