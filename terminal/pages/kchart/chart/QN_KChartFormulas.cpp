// Where formulas land on the K-line chart, what is done with them, and the combinations of them.

#include "data/kline/CustomFormulaMgr.h"
#include "frame/PageServices.h"
#include "pages/kchart/chart/QN_KChart.h"
#include "pages/kchart/dialogs/CFormulaParamter.h"
#include "pages/kchart/dialogs/CKFormulaSave.h"
#include "pages/kchart/dialogs/KStyleSet.h"
#include "settings/OnceWritten.h"
#include "widgets/buttons/MenuItem.h"
#include "widgets/dialogs/CQNCommonDialog.h"
#include "widgets/dialogs/MessageComponents.h"
#include "widgets/dialogs/QNBubble.h"

// Decides where a formula lands on the chart and runs the dialogs that work on the ones shown. A
// name is looked up first, then goes over the price or into a pane of subCharts, the vector that
// owns the panes below. Changes end in formulasHaveChanged, which lays the panes out again when
// their number differs, brings the strip up to date and starts the settings timer. The selected
// pane decides where a chosen formula goes and what the formula actions work on. Dialogs run
// modally and answer through SafePointers, and combinations are compared as sets of names.
static constexpr const char* usualSubCharts[] { "VOL", "MACD", "DMA", "KDJ", "RSI", "CCI", "BIAS", "DMI" };
static constexpr int mostCombinations = 9, hourly = 4;
static const wchar_t* const hourlyStrategy = L"小时策略";

// Null when no formula has this name. Names also come from stored combinations and other pages, so
// callers test the result before they use it.
static FormulaPtr findFormula (const juce::String& name)        { return CFormulaMgr::getInstance()->findFormula (name.toStdString()); }

static bool isIndicatorBlock (const CFormulaBlock& block)       { return block.getFormulaKind() == CFormula::indicator; }

//======================================================================================================================
// Panes

std::unique_ptr<CFormulaBlock> QN_KChart::createSubChart (const juce::String& formula)
{
    auto block = std::make_unique<CFormulaBlock>();
    block->setListener (this);
    block->setCompact (lite);
    // A block that cannot take the formula is destroyed here and the caller gets null, so no pane
    // without a formula reaches subCharts.
    return block->setFormula (&price.getSeries(), formula, nullptr) ? std::move (block) : nullptr;
}

void QN_KChart::adoptSubChart (std::unique_ptr<CFormulaBlock> block)
{
    block->onClose = [this] (CFormulaBlock* closed)
    {
        subCharts.erase (std::remove_if (subCharts.begin(), subCharts.end(), [closed] (const auto& one) { return one.get() == closed; }), subCharts.end());
        formulasHaveChanged();
    };
    block->setButtonsVisible (! lite);
    addAndMakeVisible (*block);
    // A child just added lies in front of its siblings. The cross-hair, the values panel and the
    // line toolbar are therefore raised over the new pane again, the toolbar last so that it ends
    // on top.
    cursor.toFront();
    values.toFront (false);
    if (auto* toolbar = shownToolbar())
        toolbar->toFront (false);
    subCharts.push_back (std::move (block));
    layoutPanes();
    // The parameter was emptied by the move into subCharts, so the block is reached through the
    // vector from here on.
    subCharts.back()->recalculate();
}

void QN_KChart::addSubChart (const juce::String& formula)
{
    // At eight panes, or when the formula cannot be set, nothing is added and nobody is told. A
    // caller that has to know compares the number of panes before and after, as setChartCount
    // does.
    if (subCharts.size() >= mostSubCharts)
        return;
    if (auto made = createSubChart (formula))
    {
        adoptSubChart (std::move (made));
        formulasHaveChanged();
    }
}

void QN_KChart::removeSubCharts (size_t keep)
{
    // The last panes go first. Without the test a larger keep would make resize append null
    // pointers, which the loops over subCharts would then follow. The layout is left to
    // formulasHaveChanged, which sees that the number differs.
    if (subCharts.size() > keep)
        subCharts.resize (keep);
}

void QN_KChart::remakeStrip()
{
    if (strip != nullptr)
        strip->setCurrentTab (strip->getSelectedTabIndex());
}

// Where the user has moved a border it stays, as long as there are as many panes.
void QN_KChart::formulasHaveChanged()
{
    // Exchanging MACD for KDJ in one pane leaves the number as it was, so the borders stay. Going
    // from three panes to two lays out anew.
    if (laidOut != subCharts.size())
        layoutPanes();
    // While a state is being restored the panes are still laid out, but neither the strip nor the
    // settings timer reacts to the intermediate steps.
    if (restoring)
        return;
    if (strip != nullptr)
        strip->refreshSelection();
    // Each call starts the two seconds again, so a run of quick changes puts the timer callback
    // off until after the last of them.
    if (! lite)
        settingsChanged();
}

juce::StringArray QN_KChart::getShownFormulas() const
{
    // Takes every block over the price, whatever its kind, and drops repeated names, so the list
    // can be shorter than the number of blocks. For combinations, indicatorsOver and namesOf are
    // used instead.
    juce::StringArray names;
    for (const auto& block : price.getFormulaBlocks())
        names.addIfNotAlreadyThere (block->getFormulaName());
    for (const auto& chart : subCharts)
        names.addIfNotAlreadyThere (chart->getFormulaName());
    return names;
}

void QN_KChart::formulaBlockChanged (CFormula_Data* data)
{
    legend.setFormula (data);
    formulasHaveChanged();
}

// The block still stands while this is told.
void QN_KChart::formulaBlockRemoved (int kind)
{
    legend.removeFormula (kind);
    // Refreshing at once would still find the leaving block among the shown formulas, so it waits
    // for the next message. The chart itself may be deleted by then, hence the SafePointer.
    juce::MessageManager::callAsync ([chart = SafePointer<QN_KChart> (this)]
    {
        if (chart != nullptr)
            chart->formulasHaveChanged();
    });
}

//======================================================================================================================
// Selection

void QN_KChart::select (CFormulaBlock* subChart)
{
    // One pass both selects and deselects: the price is selected for null, and each pane compares
    // its own address with the one given.
    price.setSelected (subChart == nullptr);
    for (auto& chart : subCharts)
        chart->setDisplayFlag (chart.get() == subChart);
}

CFormulaBlock* QN_KChart::getMainIndicator() const
{
    // Selectors and traders can lie over the price too, so the first block is not necessarily the
    // indicator.
    for (const auto& block : price.getFormulaBlocks())
        if (isIndicatorBlock (*block))
            return block.get();
    return nullptr;
}

CFormulaBlock* QN_KChart::getSelectedBlock() const
{
    // Null has two causes: no pane is selected, or the price is selected and has no indicator.
    // With the price selected, its first indicator stands for it.
    if (isMainSelected())
        return getMainIndicator();
    for (const auto& chart : subCharts)
        if (chart->isSelected())
            return chart.get();
    return nullptr;
}

int QN_KChart::subChartIndexAt (juce::Point<int> p) const
{
    // The point is in the chart's own coordinates, as are the bounds of its children. The result
    // for a point outside the panes, -1, is also the number that menus use for the price.
    for (size_t i = 0; i < subCharts.size(); ++i)
        if (subCharts[i]->getBounds().contains (p))
            return int (i);
    return -1;
}

// The others keep their title rows, the price its place.
void QN_KChart::toggleSubChart (int index)
{
    static constexpr int titleHeight = 20;
    // A single pane has no others to shrink. The index test also turns away the -1 of
    // subChartIndexAt.
    if (subCharts.size() < 2 || ! juce::isPositiveAndBelow (index, int (subCharts.size())))
        return;
    const auto* chosen = subCharts[size_t (index)].get();
    if (maximised == chosen)
        return layoutPanes();
    layoutPanes();
    // With three panes from y 300 to 600 and index 1, the first gets 300 to 320, the last 580 to
    // 600 and the chosen one the 260 pixels between. The panes below are cut off from the bottom
    // up, so they keep their order.
    auto free = subCharts.front()->getBounds().withBottom (subCharts.back()->getBottom());
    for (int i = 0; i < index; ++i)
        subCharts[size_t (i)]->setBounds (free.removeFromTop (titleHeight));
    for (int i = int (subCharts.size()) - 1; i > index; --i)
        subCharts[size_t (i)]->setBounds (free.removeFromBottom (titleHeight));
    subCharts[size_t (index)]->setBounds (free);
    maximised = chosen;
    cursor.refresh();
}

//======================================================================================================================
// A formula finds its place

void QN_KChart::changeFormula (CFormulaBlock& block, const juce::String& name)
{
    if (block.notifyFormulaChanged (name))
        formulasHaveChanged();
}

void QN_KChart::placeFormula (const juce::String& name, Origin origin)
{
    // This entry of the strip is no formula; it has to be caught before the lookup, which would
    // treat it as an unknown name.
    if (name == CK_FormulaTools::moreIndicators)
        return openManager();
    if (name == hourlyStrategy)
    {
        // The check is off only while the period changes. On leaving the block the flag becomes
        // true, whatever it was before.
        const juce::ScopedValueSetter<bool> unchecked (price.strategyCheckEnabled, false, true);
        switchPeriod (hourly);
    }
    const auto formula = findFormula (name);
    if (formula == nullptr)
    {
        // Nothing was placed, so the strip is made to mark again what is really shown.
        if (strip != nullptr)
            strip->refreshSelection();
        return;
    }
    // getSelectedBlock would return the price's indicator when the price is selected. Null here
    // keeps that case apart, so that the formula's own type decides between the price and the last
    // pane.
    auto* selected = isMainSelected() ? nullptr : getSelectedBlock();
    // The order of the cases matters. Selectors and traders go over the price even when a pane
    // below is selected; after that a selected pane takes any formula, even one meant for the
    // price. With the price selected and VOL and KDJ below, choosing MACD replaces KDJ, the last
    // pane.
    if (formula->getKind() == CFormula::selector || formula->getKind() == CFormula::trader || (origin == Origin::strip && name == "vado"))
        price.setMainFormula (name);
    else if (selected != nullptr)
        changeFormula (*selected, name);
    else if (formula->isMainChart())
        price.setMainFormula (name);
    else if (subCharts.empty())
        addSubChart (name);
    else
        changeFormula (*subCharts.back(), name);
    if (origin == Origin::manager)
        remakeStrip();
}

// From another page: what is there already stays where it is.
void QN_KChart::applyNames (const juce::StringArray& names, size_t firstPane)
{
    bool mainPlaced = false, any = false;
    // With VOL and RSI below, firstPane 1 and the names MACD and DMI, MACD replaces RSI in pane 1
    // and DMI, being past the last pane, is added as a third. Unknown names are skipped and use up
    // no pane.
    size_t next = firstPane;
    for (const auto& name : names)
    {
        const auto formula = findFormula (name);
        if (formula == nullptr)
            continue;
        any = true;
        // Only the first such formula goes over the price; later ones are treated like those for
        // the panes below.
        const bool isMain = formula->isMainChart() || formula->getKind() != CFormula::indicator;
        if (isMain && ! mainPlaced)
        {
            mainPlaced = true;
            price.setMainFormula (name);
            continue;
        }
        // A formula already shown is not moved or loaded twice, but still counts as a place: with
        // MACD and KDJ below, the single name KDJ changes nothing.
        const bool isShown = std::any_of (subCharts.begin(), subCharts.end(), [&name] (const auto& chart) { return chart->getFormulaName() == name; });
        if (next >= subCharts.size())
            addSubChart (name);
        else if (! isShown)
            changeFormula (*subCharts[next], name);
        ++next;
    }
    if (any && strip != nullptr)
        strip->setCurrentTab (CK_FormulaTools::makers);
}

void QN_KChart::applyFormulas (const juce::StringArray& main, const juce::StringArray& below)
{
    auto names = main;
    names.addArray (below);
    // Unlike applyNames this starts from nothing: the indicator over the price and all panes go
    // before the new ones are placed.
    price.removeFormulaBlockOfKind (CFormula::indicator);
    removeSubCharts();
    bool mainPlaced = false;
    for (const auto& name : names)
    {
        const auto formula = findFormula (name.trim());
        // The exchange comes last in the condition, so it runs only for a formula that belongs
        // over the price. The first finds false and is placed there; a second finds true and gets
        // a pane below.
        if (formula != nullptr && formula->isMainChart() && ! std::exchange (mainPlaced, true))
            price.setMainFormula (name.trim());
        else if (formula != nullptr)
            addSubChart (name.trim());
    }
    // Removing panes tells nobody. If no name led to a new pane, this call is what lays out the
    // emptied chart.
    formulasHaveChanged();
}

void QN_KChart::setChartCount (int count)
{
    if (! juce::isPositiveAndNotGreaterThan (count, int (mostSubCharts)))
        return;
    // The digit of a combination's shortcut is one more than the count: a count of 3 applies the
    // one whose shortcut ends in 4. An empty shortcut reads as 0 and cannot match, since the least
    // number looked for is 1.
    for (const auto& one : CustomFormulaMgr::getInstance()->getCombinations())
        if (! lite && one.shortcut.getTrailingIntValue() == count + 1)
            return applyFormulas (one.mainFormulas, one.subFormulas);

    const auto isShown = [this] (const char* name)
    { return std::any_of (subCharts.begin(), subCharts.end(), [name] (const auto& chart) { return chart->getFormulaName() == name; }); };
    removeSubCharts (size_t (count));
    while (int (subCharts.size()) < count)
    {
        // The search starts at the entry for the new pane's position and passes over formulas
        // already shown, going round at the end. With VOL and DMA kept and a count of 3, it starts
        // at DMA, finds it shown and takes KDJ. The table needs an entry for each of the
        // mostSubCharts positions.
        size_t candidate = subCharts.size();
        for (size_t tries = 0; tries < mostSubCharts && isShown (usualSubCharts[candidate]); ++tries)
            candidate = (candidate + 1) % mostSubCharts;
        const auto before = subCharts.size();
        addSubChart (usualSubCharts[candidate]);
        // The number did not grow, so the formula could not be added; another round would try the
        // same one forever.
        if (subCharts.size() == before)
            break;
    }
    formulasHaveChanged();
}

//======================================================================================================================
// The formula manager and editor run modally; the chart may be gone when they answer.

struct QN_KChart::FormulaLink final : FormulaMainComponentListener, FormulaEditorListener
{
    // Lives on the stack of the method that opens the dialog, so it must not be used after that
    // call returns. Chart and block are tested separately, because a block can be replaced or
    // closed while its chart goes on. The block is null from the start when none is selected.
    FormulaLink (QN_KChart& c, CFormulaBlock* b) : chart (&c), block (b) {}

    void refreshLegend()
    {
        if (chart == nullptr || block == nullptr)
            return;
        // Only blocks over the price have an entry in the legend that needs replacing; for a pane
        // below the loop finds nothing.
        for (const auto& one : chart->price.getFormulaBlocks())
            if (one.get() == block)
                chart->legend.setFormula (one->getData());
        chart->formulasHaveChanged();
    }

    void commonChanged (const FormulaPtr&, bool) override
    {
        if (chart != nullptr)
            chart->remakeStrip();
    }
    void formulaChosen (const juce::String& name) override
    {
        if (chart != nullptr)
            chart->placeFormula (name, Origin::manager);
    }
    bool hasNodeNamed (const juce::String&) override            { return false; }
    juce::String getSelectedText() override                     { return block != nullptr ? block->getFormulaName() : juce::String(); }
    void previewFormula (const FormulaPtr& copy) override
    {
        if (block != nullptr)
            block->onCodeChanged (copy);
        refreshLegend();
    }
    void formulaRenamed (const juce::String& name) override
    {
        if (block != nullptr)
            block->notifyFormulaChanged (name);
        refreshLegend();
    }
    void formulaChangedByEditor() override                      { reload(); }
    // A preview may have put an edited copy into the block, so closing without saving needs the
    // reload as much as saving does.
    void editorClosedUnsaved() override                         { reload(); }
    void reload()
    {
        if (block != nullptr)
            block->reloadFormula();
        refreshLegend();
    }

    SafePointer<QN_KChart> chart;
    SafePointer<CFormulaBlock> block;
};

void QN_KChart::openManager()
{
    FormulaLink link (*this, getSelectedBlock());
    callService ("formula manager", pageServices().showFormulaManager, &link);
}

void QN_KChart::changeFormulaRequested (CFormulaBlock& block)
{
    // Has to come first: openManager takes the block from the selection, and a formula chosen
    // there is placed by the selection too.
    select (&block);
    openManager();
}

void QN_KChart::editFormula (CFormulaBlock& block)
{
    const auto formula = findFormula (block.getFormulaName());
    if (formula == nullptr)
        return;
    FormulaLink link (*this, &block);
    callService ("formula editor", pageServices().showFormulaEditor, formula->getKind(), formula, &link);
}

void QN_KChart::showNotes (CFormulaBlock& block)
{
    juce::TextEditor notes;
    notes.setMultiLine (true, true);
    notes.setReadOnly (true);
    notes.setFont (makeYaHeiFont (16.0f));
    notes.setColour (juce::TextEditor::backgroundColourId, juce::Colours::white);
    notes.setColour (juce::TextEditor::textColourId, juce::Colour (0xff333333));
    notes.setText (juce::String::fromUTF8 (block.getData()->getFormula()->getDescription().c_str()));
    notes.setSize (400, 300);
    CQNCommonDialog (juce::String (L"用法注释"), &notes).runModal();
}

void QN_KChart::openParameters (const juce::StringArray& names)
{
    if (names.isEmpty())
        return;
    CFormulaParamter panel;
    panel.setTabs (names);
    // Runs while the dialog is open, so the charts follow each change. Blocks are recalculated
    // before the legend takes their data, and the legend's values are refreshed once, at the end.
    panel.setChangeCallback ([chart = SafePointer<QN_KChart> (this)] (const juce::String&)
    {
        if (chart == nullptr)
            return;
        for (const auto& block : chart->price.getFormulaBlocks())
        {
            block->recalculate();
            chart->legend.setFormula (block->getData());
        }
        for (const auto& block : chart->subCharts)              // any may refer to the one whose parameters these are
            block->recalculate();
        chart->legend.refreshValues();
    });
    panel.setSize (400, 460);
    CQNCommonDialog (juce::String (L"指标参数设置"), &panel).runModal();
    if (! CFormulaMgr::getInstance()->saveParameterFile())      // however it was closed: the charts show them already
        showErrorMessage (L"保存失败");
}

void QN_KChart::onParametersRequested()
{
    juce::StringArray names;
    for (const auto& block : price.getFormulaBlocks())
        names.add (block->getFormulaName());
    openParameters (names);
}

void QN_KChart::formulaAction (int action)
{
    auto* block = getSelectedBlock();
    if (block == nullptr)
        return;
    switch (action)
    {
        case 0: showNotes (*block); break;
        case 1: openParameters ({ block->getFormulaName() }); break;
        case 2: editFormula (*block); break;
        case 3: case 4:
            // 3 takes the formula out of the common ones, 4 puts it in; the strip is then made
            // anew.
            CFormulaMgr::getInstance()->setCommonByName (block->getFormulaName().toStdString(), action == 4);
            remakeStrip();
            break;
        default: break;
    }
}

void QN_KChart::openStyleDialog()
{
    KStyleSet panel;
    panel.setStyles (price.getView().getCandleStyles());
    const SafePointer<QN_KChart> alive (this);
    const int result = CQNCommonDialog (juce::String (L"风格设置"), &panel).runModal();
    // The chart may have been deleted while the dialog ran, so this test comes before any member
    // is touched. The panel is a local and can still be read.
    if (alive == nullptr || result <= 0)
        return;
    if (panel.hasChosenColours())
        limitColours = { panel.getLimitUpColour(), panel.getLimitDownColour() };
    // When no colours were chosen this time, an earlier choice is still in limitColours and is
    // applied again.
    applyLimitColours();
    // The result holds two styles in one number: 131075 is 2 * 65536 + 3 and gives 2 and 3.
    price.setCandleStyles ({ result / 65536, result % 65536 });
    settingsChanged();
}

void QN_KChart::onDrawingRequested()
{
    auto* toolbar = callService ("drawing toolbar", pageServices().chartLines.getLineToolbar);
    if (toolbar == nullptr)
        return;
    // A second request hides the toolbar. If it is hidden or sits on another component, it is
    // brought here instead, as adding it takes it from its former parent.
    if (toolbar->getParentComponent() == this && toolbar->isVisible())
        return toolbar->setVisible (false);
    addAndMakeVisible (toolbar);
    toolbar->setBounds (toolbar->getBounds().withPosition (price.getPosition().translated (0, 18)).constrainedWithin (getLocalBounds()));
    toolbar->toFront (false);
    placeValues();
}

//======================================================================================================================
// Combinations

static std::set<juce::String> setOf (const juce::StringArray& main, const juce::StringArray& below)
{
    // Order, repetition and the side a name is on do not count: VOL and MACD below equal MACD and
    // VOL below.
    std::set<juce::String> names (main.begin(), main.end());
    names.insert (below.begin(), below.end());
    return names;
}

static juce::StringArray indicatorsOver (const CK_MainBlock& price)
{
    juce::StringArray names;
    for (const auto& block : price.getFormulaBlocks())
        if (isIndicatorBlock (*block))
            names.add (block->getFormulaName());
    return names;
}

static juce::StringArray namesOf (const std::vector<std::unique_ptr<CFormulaBlock>>& blocks)
{
    // Keeps order and repetitions, so that a stored combination brings back the panes as they
    // were.
    juce::StringArray names;
    for (const auto& block : blocks)
        names.add (block->getFormulaName());
    return names;
}

void QN_KChart::saveCombination()
{
    const auto main = indicatorsOver (price), below = namesOf (subCharts);
    const auto shown = setOf (main, below);
    if (lite || shown.empty())
        return;
    auto& store = *CustomFormulaMgr::getInstance();
    auto all = store.getCombinations();
    if (int (all.size()) >= mostCombinations)
        return QNBubble::showTipOver (this, L"最多添加9个组合");

    juce::String name;
    juce::StringArray used;
    for (const auto& one : all)
    {
        used.add (one.name);
        // The same formulas may already be stored under some name. That name is then reported and
        // nothing is written.
        if (setOf (one.mainFormulas, one.subFormulas) == shown)
            name = one.name;
    }
    // Handed to the store as well and may be called after this method has returned, so it holds
    // the chart by SafePointer.
    const auto tell = [self = SafePointer<QN_KChart> (this)] (const juce::String& saved)
    {
        if (self != nullptr)
            QNBubble::showTipOver (self, "\"" + saved + "\" " + L"已保存");
    };
    if (name.isNotEmpty())
        return tell (name);

    // Takes the lowest free number: with 1 and 3 in use, the first round gives 1, which is taken,
    // and the second ends with 2.
    for (int i = 1; name.isEmpty() || used.contains (name); ++i)
        name = L"组合" + juce::String (i);
    all.push_back ({ name, main, below, false, {}, {} });
    if (! store.saveCombinations (all, onceWritten ([tell, name] { tell (name); })))
        return QNBubble::showTipOver (this, L"保存失败", QNBubble::bad);
    remakeStrip();
}

bool QN_KChart::isCombinationShown (const FormulaCombination& one) const
{
    return setOf (one.mainFormulas, one.subFormulas) == setOf (indicatorsOver (price), namesOf (subCharts));
}

void QN_KChart::combinationClicked (const juce::String& name)
{
    for (const auto& one : CustomFormulaMgr::getInstance()->getCombinations())
        if (one.name == name)
            return applyFormulas (one.mainFormulas, one.subFormulas);
}

void QN_KChart::showCombinationMenu()
{
    // The combinations count up from 101, clear of the two fixed entries, so 103 is all[2]. A
    // dismissed menu gives 0, which fits none of them.
    enum { save = 98, manage = 99, first = 101 };
    const auto all = CustomFormulaMgr::getInstance()->getCombinations();
    juce::PopupMenu menu;
    for (size_t i = 0; i < all.size(); ++i)
        addMenuItem (menu, first + int (i), all[i].name, all[i].shortcut.isEmpty() ? juce::String() : "Alt+" + all[i].shortcut, isCombinationShown (all[i]));
    menu.addSeparator();
    addMenuItem (menu, save, L"保存组合", "Ctrl+S");
    menu.addItem (manage, juce::String (L"管理组合"));

    auto target = strip->getScreenBounds();
    // Ends 12 pixels before the strip's right edge: with that edge at 800 the target runs from 688
    // to 788.
    target = target.withX (target.getRight() - 112).withWidth (100);
    // The callback holds its own copy of the list, so an index still means the entry that was
    // displayed, even if the stored combinations change while the menu is open.
    menu.showMenuAsync (juce::PopupMenu::Options().withTargetScreenArea (target).withMinimumWidth (100).withStandardItemHeight (28),
                        [chart = SafePointer<QN_KChart> (this), all] (int id)
                        {
                            if (chart == nullptr)
                                return;
                            if (id == save)
                                chart->saveCombination();
                            else if (id == manage)
                                chart->openCombinationManager();
                            else if (id >= first && id - first < int (all.size()))
                                chart->applyFormulas (all[size_t (id - first)].mainFormulas, all[size_t (id - first)].subFormulas);
                        });
}

void QN_KChart::openCombinationManager()
{
    // Combinations can be applied while the dialog is open, and the chart can go meanwhile. The
    // inner block destroys the panel first; then the strip is remade, if the chart is still there.
    const SafePointer<QN_KChart> alive (this);
    {
        CKFormulaSave panel;
        panel.isShown = [alive] (const FormulaCombination& one) { return alive != nullptr && alive->isCombinationShown (one); };
        panel.onApplyCombination = [alive] (const juce::StringArray& main, const juce::StringArray& below)
        {
            if (alive != nullptr)
                alive->applyFormulas (main, below);
        };
        panel.loadRows();
        CQNCommonDialog (juce::String (L"管理指标"), &panel).runModal();
    }
    if (alive != nullptr)
        remakeStrip();
}
