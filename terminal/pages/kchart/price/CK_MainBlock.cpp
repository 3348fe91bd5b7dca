#include "pages/kchart/price/CK_MainBlock.h"

#include <algorithm>

#include "data/quotes/GoodsInfo.h"
#include "frame/PageServices.h"
#include "widgets/dialogs/CQNCommonDialog.h"
#include "widgets/dialogs/MessageComponents.h"
#include "widgets/curve/KeptPicture.h"
#include "widgets/dialogs/QNBubble.h"
#include "widgets/looks/Palette.h"

CK_MainBlock::CK_MainBlock()
{
    setInterceptsMouseClicks (false, true);
    setOpaque (true);
    setCachedComponentImage (new KeptPicture (*this));
    addAndMakeVisible (axis);
    addAndMakeVisible (viewport);
    series.changed.add ([this] (int change) { onSeriesChanged (change); });
}

// Whatever reads the series goes before it.
CK_MainBlock::~CK_MainBlock()
{
    news.reset();
    lines.reset();
    overlays.clear();
    formulas.clear();
}

void CK_MainBlock::createLineLayer()
{
    if (const auto& make = pageServices().chartLines.makeLineLayer)
        lines = make (candles);
    else
        noteMissingService ("lines drawn on charts");
    if (lines == nullptr)
        return;
    addAndMakeVisible (*lines);
    resized();
}

void CK_MainBlock::createNewsStrip()
{
    news = std::make_unique<InfoLandMine> (series);
    addAndMakeVisible (*news);
    resized();
}

//======================================================================================================================
void CK_MainBlock::setCode (const juce::String& code, int period)
{
    for (size_t i = 0; i < overlays.size(); ++i)
    {
        if (overlays[i]->getCode() != code)
            continue;
        suspendedOverlays.addIfNotAlreadyThere (code);
        dropOverlay (i);
        overlaysHaveChanged();
        break;
    }

    if (code.isNotEmpty() && (code != series.getCode() || period != series.getPeriod()))
    {
        series.setCode (code);
        series.setPeriod (period);
        if (lines != nullptr)
        {
            lines->setPeriodAndAdjustment (period, series.getExRight());
            lines->setStockCode (code);
        }
        for (auto& overlay : overlays)
            overlay->applyPeriod (period);
        series.subscribe (series.getMaxVisibleCount());
        series.changed.call (CGraphBasicData::barsLoaded);      // nothing of the stock before stays on the screen
    }

    if (news != nullptr)
        news->requestNews();
    for (const auto& one : juce::StringArray (suspendedOverlays))
        if (one != code)
        {
            suspendedOverlays.removeString (one);
            if (overlays.size() < mostOverlays)                 // else the user has put another one there
                addOverlay (one);
        }
    recheckStrategies();
}

void CK_MainBlock::setPeriod (int period)
{
    if (period == series.getPeriod())
        return;
    series.setPeriod (period);
    if (lines != nullptr)
        lines->setPeriod (period);
    series.subscribe (series.getMaxVisibleCount());
    if (news != nullptr)
        news->requestNews();
    for (auto& overlay : overlays)
        overlay->applyPeriod (period);
    series.changed.call (CGraphBasicData::barsLoaded);
    recheckStrategies();
}

// Dates and zoom stay.
void CK_MainBlock::setExRight (int mode)
{
    if (mode == series.getExRight())
        return;
    const auto place = series.getPlace();
    series.setExRight (mode);
    if (lines != nullptr)
        lines->setAdjustment (mode);
    series.subscribe (place.count);
    series.goTo (place);
    for (auto& overlay : overlays)
        overlay->applyExRight (mode);
    series.changed.call (CGraphBasicData::barsLoaded);
    recheckStrategies();
}

void CK_MainBlock::setScaleMode (int mode)
{
    axis.setScaleMode (mode);
    candles.setScaleMode (mode);
    for (auto& formula : formulas)
        formula->setCoordinateType (mode);
    for (auto& overlay : overlays)
        overlay->getView().setScaleMode (mode);
    if (lines != nullptr)
        lines->updatePositions();
    repaint();
    if (listener != nullptr)
        listener->priceRangeChanged();
}

void CK_MainBlock::setCandleStyles (CK_View::Styles styles)
{
    candles.setCandleStyles (styles);
    for (auto& formula : formulas)
        formula->setRiseFallStyles (styles);
    repaint();
}

void CK_MainBlock::setSelected (bool is)
{
    if (std::exchange (selected, is) == is)
        return;
    for (auto& formula : formulas)
        formula->setDisplayFlag (is);
    repaint();
}

//======================================================================================================================
void CK_MainBlock::onSeriesChanged (int change)
{
    const auto shown = candles.getScale();
    for (auto& formula : formulas)
        formula->updateData (change);
    fitViews();

    const int changed = series.getFirstChanged() - series.getFirstIndex();
    if (news != nullptr && changed < 1)
        news->onDataChanged();
    if (changed < 1 || ! (candles.getScale() == shown))
    {
        layoutViews();
        repaint();
        return;
    }
    if (lines != nullptr)
        lines->updatePositions();                               // some read the newest bar
    viewport.repaint (viewport.getLocalBounds().withLeft (int (shown.xOf (changed) - shown.getStep())));
}

// Overlays and formulas enter their ranges one after the other; only the last word counts.
void CK_MainBlock::rangeChanged (CCalc_MaxMinValue&)
{
    const auto& shown = candles.getScale();
    if (shown.getMax() != range.getMax() || shown.getMin() != range.getMin())
    {
        layoutViews();
        repaint();
    }
    if (listener != nullptr)
        listener->priceRangeChanged();
}

void CK_MainBlock::fitViews()
{
    axis.refresh();
    candles.invalidate();
}

void CK_MainBlock::layoutViews()
{
    fitViews();
    for (auto& formula : formulas)
        formula->refreshView();
    for (auto& overlay : overlays)
        overlay->updateView();
    if (lines != nullptr)
        lines->updatePositions();
}

//======================================================================================================================
int CK_MainBlock::barOffsetAt (juce::Point<float> p, bool clamp) const
{
    return candles.barIndexAtX (p.x - float (viewport.getX()), clamp);
}

juce::Point<float> CK_MainBlock::getBarPoint (int offset) const
{
    const auto p = candles.getBarPoint (offset);
    return p.x < 0 ? p : p + viewport.getPosition().toFloat();
}

void CK_MainBlock::scrollBars (int n, bool stepByBars)
{
    const int places = series.getVisibleCount();
    const bool toOlder = n < 0;
    if (n == 0 || (toOlder ? series.isAtOldest() : series.isAtLatest()))
        return;
    series.scroll (toOlder, stepByBars && places <= series.getVisibleBarCount() ? std::abs (n) : places);
}

bool CK_MainBlock::keyPressed (const juce::KeyPress& key, bool centred)
{
    if (key.isKeyCode (juce::KeyPress::deleteKey))
    {
        if (lines != nullptr && lines->keyPressed (key))
            return true;
        const auto chosen = std::find_if (formulas.begin(), formulas.end(), [] (const auto& f) { return f->getViewState(); });
        if (chosen == formulas.end())
            return false;
        removeFormulaBlockOfKind ((*chosen)->getFormulaKind());
        return true;
    }
    if (key.isKeyCode (juce::KeyPress::downKey))
        return series.zoomOut (centred), false;
    if (key.isKeyCode (juce::KeyPress::upKey))
        return series.zoomIn (centred), false;
    if (! key.isKeyCode (juce::KeyPress::tabKey))
        return false;

    for (auto& formula : formulas)
    {
        if (formula->getFormulaKind() == CFormula::indicator)
            showIndicator (*formula, ! formula->isVisible());
    }
    repaint();
    return true;
}

void CK_MainBlock::showIndicator (CFormulaBlock& block, bool should)
{
    block.setVisible (should);
    if (listener != nullptr)
        listener->indicatorsShown (should);
}

void CK_MainBlock::mouseMove (const juce::MouseEvent& event)
{
    for (auto& formula : formulas)
        formula->mouseMove (event.getEventRelativeTo (formula.get()));
}

void CK_MainBlock::mouseExit (const juce::MouseEvent& event)
{
    for (auto& formula : formulas)
        formula->mouseExit (event.getEventRelativeTo (formula.get()));
}

void CK_MainBlock::mouseDown (const juce::MouseEvent& event)
{
    for (auto& formula : formulas)
    {
        formula->mouseDown (event.getEventRelativeTo (formula.get()));
        formula->setDisplayFlag (true);
    }
}

//======================================================================================================================
std::unique_ptr<CFormulaBlock> CK_MainBlock::makeFormulaBlock()
{
    auto block = std::make_unique<CFormulaBlock>();
    block->setListener (dynamic_cast<CFormulaBlock::CListener*> (getParentComponent()));
    block->setSimpleMode (true);
    return block;
}

CFormulaBlock* CK_MainBlock::showFormulaBlock (std::unique_ptr<CFormulaBlock> made)
{
    auto* block = made.get();
    formulas.push_back (std::move (made));
    block->onClose = [this] (CFormulaBlock* closed) { removeFormulaBlock (closed); };
    block->setRiseFallStyles (candles.getCandleStyles());
    block->setCoordinateType (getScaleMode());
    addAndMakeVisible (block, lines != nullptr ? getIndexOfChildComponent (lines.get()) : -1);
    resized();
    block->recalculate();
    layoutViews();
    if (listener != nullptr)
        listener->formulaBlockChanged (block->getData());
    if (block->getFormulaKind() == CFormula::indicator)
        showIndicator (*block, true);
    return block;
}

void CK_MainBlock::setMainFormula (const juce::String& name)
{
    if (name.isEmpty())
        return;
    auto* block = findFormulaBlockOfKind (name);
    if (block == nullptr)
        createFormulaBlock (name);
    else if (! checkStrategyIndicator (name, false) && block->notifyFormulaChanged (name))
    {
        if (listener != nullptr)
            listener->formulaBlockChanged (block->getData());
        if (block->getFormulaKind() == CFormula::indicator)
            showIndicator (*block, true);                       // hidden by a key before
    }
}

CFormulaBlock* CK_MainBlock::createFormulaBlock (const juce::String& name)
{
    if (checkStrategyIndicator (name, true))
        return nullptr;
    auto block = makeFormulaBlock();
    return block->setFormula (&series, name, &range) ? showFormulaBlock (std::move (block)) : nullptr;
}

CFormulaBlock* CK_MainBlock::findFormulaBlockOfKind (const juce::String& name) const
{
    const auto formula = CFormulaMgr::getInstance()->findFormula (name.toStdString());
    for (auto& block : formulas)
        if (formula != nullptr && block->getFormulaKind() == formula->getKind())
            return block.get();
    return nullptr;
}

void CK_MainBlock::removeFormulaBlock (CFormulaBlock* block)
{
    const auto place = std::find_if (formulas.begin(), formulas.end(), [block] (const auto& f) { return f.get() == block; });
    if (place == formulas.end())
        return;
    const auto name = block->getFormulaName().toStdString();
    formulas.erase (place);
    range.removeSeries (name);
    repaint();
}

void CK_MainBlock::removeFormulaBlockOfKind (int kind)
{
    for (auto& block : formulas)
        if (block->getFormulaKind() == kind)
        {
            if (listener != nullptr)
                listener->formulaBlockRemoved (kind);           // first: a legend reads the block's data
            return removeFormulaBlock (block.get());
        }
}

void CK_MainBlock::reloadFormulaBlocks()
{
    for (size_t i = formulas.size(); i-- > 0;)
    {
        auto& block = *formulas[i];
        if (! block.reloadFormula())
            removeFormulaBlockOfKind (block.getFormulaKind());
        else if (listener != nullptr)
            listener->formulaBlockChanged (block.getData());
    }
}

//======================================================================================================================
// Of the maker's strategies each is meant for some instruments and periods. The last rule that holds gives the reason.
bool CK_MainBlock::checkStrategyIndicator (const juce::String& name, bool quietForHourly)
{
    const auto& info = series.getObjInfo();
    if (! strategyCheckEnabled || info.code.empty())
        return false;

    const auto isOneOf = [&name] (std::initializer_list<const wchar_t*> names)
    { return std::any_of (names.begin(), names.end(), [&name] (const wchar_t* one) { return name == one; }); };
    const bool daily = isOneOf ({ L"技术策略", L"vado", L"红绿箭头", L"寻龙点金" }), needsHistory = isOneOf ({ L"寻龙点金" });
    const bool isBShare = info.checkType (v1::objBShare);
    const int bars = series.getBarCount();

    const wchar_t* const instrument = L"本指标不适用于当前品种";
    const wchar_t* const period = L"本指标不适用于当前周期";
    const wchar_t* reason = nullptr;
    if ((daily && (isBShare || info.isIndex())) || (isOneOf ({ L"BS操盘" }) && isBShare)
        || (isOneOf ({ L"逃顶策略", L"抄底策略" }) && (isBShare || info.checkType (v1::objAfterHours))))
        reason = instrument;
    if (daily && series.getPeriod() != 5)
        reason = period;
    if (needsHistory && ((bars > 0 && bars < 80) || series.getExRight() == CK_Data::backwardAdjusted))
        reason = instrument;
    if (! quietForHourly && isOneOf ({ L"小时策略" }) && series.getPeriod() != 4)
        reason = period;

    if (reason != nullptr)
        QNBubble::showTipOver (this, reason);
    return reason != nullptr;
}

void CK_MainBlock::recheckStrategies()
{
    for (auto& block : formulas)
        if (checkStrategyIndicator (block->getFormulaName(), false))
            return;
}

//======================================================================================================================
void CK_MainBlock::addOverlay (juce::String code)
{
    if (overlays.size() >= mostOverlays)
    {
        PromptComp prompt (juce::String (L"为不影响浏览效果，最多叠加三种产品"));
        prompt.setSize (420, 260);
        showComponentDialog (prompt, juce::String (L"提示"));
        return;
    }
    if (code.isEmpty())
    {
        const SafePointer<juce::Component> alive (this);
        code = callService ("choice of a stock", pageServices().chooseStock, juce::String (L"选择股票"));
        if (alive == nullptr || code.isEmpty())
            return;
    }
    const auto has = [&code] (const auto& overlay) { return overlay->getCode() == code; };
    if (code == series.getCode() || std::any_of (overlays.begin(), overlays.end(), has))
        return;

    int colourId = 0;
    for (const int id : { colours::chartOverlay3, colours::chartOverlay2, colours::chartOverlay1 })
        if (std::none_of (overlayLegend.begin(), overlayLegend.end(), [id] (const auto& e) { return e.colourId == id; }))
            colourId = id;
    overlayLegend.push_back ({ juce::String::fromUTF8 (goodsInfoOf (code.toStdString()).name.c_str()), colourId, code });
    overlays.push_back (std::make_unique<CK_AddBlock> (series, range, code, colourId));
    addAndMakeVisible (*overlays.back(), lines != nullptr ? getIndexOfChildComponent (lines.get()) : -1);
    resized();
    setScaleMode (ChartScale::percent);                         // else the two could not be compared
    overlaysHaveChanged();
}

void CK_MainBlock::removeOverlay (int n)
{
    if (n < 1)
    {
        while (! overlays.empty())
            dropOverlay (overlays.size() - 1);
        suspendedOverlays.clear();
    }
    else if (size_t (n) <= overlays.size())
    {
        suspendedOverlays.removeString (overlays[size_t (n) - 1]->getCode());
        dropOverlay (size_t (n) - 1);
    }
    overlaysHaveChanged();
}

void CK_MainBlock::dropOverlay (size_t index)
{
    const auto code = overlays[index]->getCode().toStdString();
    overlays.erase (overlays.begin() + long (index));
    overlayLegend.erase (overlayLegend.begin() + long (index));
    range.removeSeries (code);
}

void CK_MainBlock::overlaysHaveChanged()
{
    if (overlays.empty() && getScaleMode() == ChartScale::percent)
        setScaleMode (ChartScale::linear);
    juce::StringArray codes;
    for (const auto& overlay : overlays)
        codes.add (overlay->getCode());
    series.setOverlays (codes);
    if (listener != nullptr)
        listener->overlaysChanged();
}

//======================================================================================================================
void CK_MainBlock::resized()
{
    const auto area = getLocalBounds();
    const auto plot = area.withTrimmedLeft (1).withTrimmedRight (getAxisWidth());
    axis.setBounds (area.withLeft (plot.getRight()));
    viewport.setBounds (plot);
    candles.setBounds (viewport.getLocalBounds());
    for (auto& overlay : overlays)
        overlay->setBounds (plot);
    for (auto& formula : formulas)
        formula->setBounds (plot);
    if (lines != nullptr)
        lines->setBounds (plot);
    if (news != nullptr)
        news->setBounds (plot.withHeight (InfoLandMine::height));
    layoutViews();
}

void CK_MainBlock::paint (juce::Graphics& g)                    { PixelFill (g).all (findColour (colours::panel)); }

void CK_MainBlock::ViewContext::paint (juce::Graphics& g)
{
    block.axis.paintGrid (g, getWidth());

    const auto& levels = block.series.getPriceLevels();
    for (const double level : levels)
    {
        const float y = block.candles.getScale().yOf (level);
        if (y > ChartScale::noPlace)
            PixelFill (g).dashes (0, getWidth(), int (y), 5, 5, juce::Colour (level == levels.front() ? palette::blue : 0xffffb43d));
    }

    const auto hidesCandles = [] (const auto& formula)
    {
        const auto* data = formula->getData();
        return formula->isVisible() && data != nullptr && data->getFormula() != nullptr && ! data->getFormula()->areKLinesShown();
    };
    if (std::none_of (block.formulas.begin(), block.formulas.end(), hidesCandles))
        block.candles.paint (g);
}

void CK_MainBlock::paintOverChildren (juce::Graphics& g)
{
    g.setColour (findColour (colours::chartGrid));
    g.fillRect (0, 0, getWidth(), 1);
    if (selected)
    {
        g.setColour (findColour (colours::chartAxisFocus));
        g.drawRect (axis.getBounds());
    }
}
