/*
 * Runs a formula over a chart's series and keeps its outputs together with their range, colours
 * and legend names. calculate starts the run, onResults takes the outputs, and onWindowChanged
 * derives the range of the visible bars, which goes into the shared range where there is one.
 * During a run the getters for bars, finance and security data answer from the series or from the
 * history manager. When bars of another series are still coming, the object listens to the history
 * manager and calculates again.
 */
#include "data/kline/CFormula_Data.h"

#include <algorithm>
#include <cstdio>

#include "data/formula/FormulaMachine.h"
#include "data/kline/CK_HistoryDataMgr.h"
#include "data/kline/FinanceFigures.h"
#include "mdlink/instruments.h"

CFormula_Data::Theme CFormula_Data::theme;

namespace {

constexpr std::uint32_t firstLineColour = 0xA2000217, riseColour = 0xA2000207, fallColour = 0xA2000208;
constexpr int lineColours = 9, otherBars = 5000;     // of another stock or period
enum { colourStick = 3, volumeStick = 4 };           // styles of a line

const std::string hidden = "QNZB", industry = "INDUST";      // in an output's name: not in the legend; not shown of the name

// Opaque grey until the program has set a theme.
std::uint32_t themeColour (std::uint32_t id)         { return CFormula_Data::theme.colour != nullptr ? CFormula_Data::theme.colour (id) : 0xFF808080; }

std::uint32_t formulaColour (int rgb)
{
    // Without a theme only the low 24 bits count and the colour is made opaque: 0x123456 becomes
    // 0xFF123456.
    return CFormula_Data::theme.formulaColour != nullptr ? CFormula_Data::theme.formulaColour (rgb) : 0xFF000000u | std::uint32_t (rgb & 0xFFFFFF);
}

// Legend names and line numbers both rest on this test, so the nth name belongs to the nth output
// that indexOfShown counts. A negative firstValid stands for a line without any value.
bool isShown (const FormulaResult& result)
{
    return result.kind == FormulaResult::isLine && result.line != nullptr && result.line->values->firstValid >= 0
        && result.line->name.find (hidden) == std::string::npos;
}

// Which series of a drawing are prices. What stands nowhere in particular widens no range.
std::vector<int> priceSeries (int kind)
{
    // The numbers are places in the drawing's series; updateRange widens the range by each one
    // listed. Place 0 is listed for no kind, so it never stretches the axis.
    switch (kind)
    {
        case FormulaDraw::line:        return { 1, 3 };
        case FormulaDraw::stick:
        case FormulaDraw::region:
        case FormulaDraw::stickEx:
        case FormulaDraw::regionEx:
        case FormulaDraw::band:        return { 1, 2 };
        case FormulaDraw::kline:       return { 1, 2 };
        case FormulaDraw::icon:
        case FormulaDraw::polyline:
        case FormulaDraw::drawText:
        case FormulaDraw::number:
        case FormulaDraw::partLine:
        case FormulaDraw::slope:
        case FormulaDraw::stickUpDown: return { 1 };
        default:                       return {};
    }
}

}

CFormula_Data::CFormula_Data (CK_Data& series, CCalc_MaxMinValue* range)
    : owner (series), sharedRange (range)
{
    period = owner.getPeriod();
}

CFormula_Data::~CFormula_Data()
{
    // The listener captures this, so it has to be gone before the object is.
    waitForBars (false);
    // Otherwise the shared axis would go on making room for a series that no longer exists.
    if (sharedRange != nullptr && ! rangeName.empty())
        sharedRange->removeSeries (rangeName);
}

void CFormula_Data::setFormula (FormulaPtr newFormula)
{
    // Null keeps the current formula. setFormulaByName relies on it: an unknown name returns false
    // and changes nothing.
    if (newFormula == nullptr)
        return;
    // Entries are filed by formula name. Under a new name the old entry would stay behind; under
    // the same name the next updateRange overwrites it.
    if (sharedRange != nullptr && ! rangeName.empty() && rangeName != newFormula->getName())
        sharedRange->removeSeries (rangeName);
    formula = std::move (newFormula);
    rangeName = formula->getName();
    lastRun = {};                                    // it may refer to another one that the user has mended
}

bool CFormula_Data::setFormulaByName (const std::string& name)
{
    const auto found = CFormulaMgr::getInstance()->findFormula (name);
    setFormula (found);
    return found != nullptr;
}

//==============================================================================
bool CFormula_Data::calculate()
{
    // These copies are taken before the run because the callbacks compare with them: getBars
    // decides by code and period whether the chart's own bars are meant.
    period = owner.getPeriod();
    code = owner.getCode();
    instrument = owner.getObjInfo();
    reset();
    results.clear();
    if (formula == nullptr || owner.getBarCount() <= 0)
    {
        waitForBars (false);
        return false;
    }

    const std::tuple wanted (formula->getRevision(), code, period);
    const int before = getRunError();
    // std::exchange stands first, so the new key is stored whatever the test gives. The run is
    // skipped only if revision, code and period are unchanged and the last error was one of these
    // two; results stay empty then, as they were cleared above.
    if (std::exchange (lastRun, wanted) == wanted && (before == formula_errors::tooSlow || before == formula_errors::broken))
        return true;                                 // out of time or memory: every new price would hold up the program again
    execute (formula.get(), code.toStdString(), period, owner.getExRight());
    runner->setBars (nullptr);                       // the series changes its bars in place while nobody shares them
    // Asked after the run, so each calculation decides anew whether to go on listening.
    waitForBars (getRunError() == formula_errors::barsComing);
    return true;
}

bool CFormula_Data::onResults (const CFormula&, const std::string&, const CResults& given)
{
    results = given;
    // The range depends on the outputs as well as on the window, so new outputs need it worked out
    // again.
    onWindowChanged();
    return true;
}

void CFormula_Data::onWindowChanged()
{
    if (results.empty())
        return;
    first = owner.getFirstIndex();
    last = owner.getLastIndex();
    updateRange();
}

// While the formula waits it is told of all bars that come, and looks whether they are its own.
void CFormula_Data::waitForBars (bool should)
{
    // Set before the early return, since the listener below reads it. The return keeps repeated
    // calls from registering twice: a listenerId of 0 or more means registered.
    waiting = should;
    if (should == (listenerId >= 0))
        return;
    auto& listeners = CK_HistoryDataMgr::getInstance()->listeners;
    if (! should)
    {
        listeners.remove (listenerId);
        listenerId = -1;
        return;
    }
    // A run that still lacks bars stays silent; onLateResults is called once the formula no longer
    // waits.
    listenerId = listeners.add ([this]
    {
        calculate();
        if (onLateResults && ! waiting)
            onLateResults();
    });
}

//==============================================================================
void CFormula_Data::updateRange()
{
    // Starts from nothing on each call, so the range can also shrink when the window moves.
    rangeMax = rangeMin = noValue;
    if (last < 0)
        return;
    // Returns before the shared range is touched; these kinds take the range of the bars and add
    // no entry.
    if (formula->getKind() == CFormula::selector || formula->getKind() == CFormula::trader)
        return owner.getValueRange (rangeMax, rangeMin);         // marks at the bars themselves

    // Widens the range by the visible part of one series. A window of bars 0 to 99 and a first
    // valid value at 19 looks at 19 to 99; a series without a value there changes nothing.
    const auto include = [this] (const CDataArray& values, bool fromZero)
    {
        double min = 0, max = 0;
        if (values.firstValid < 0 || ! values.minMax (min, max, std::max (first, values.firstValid), std::min (last, values.count - 1))
            || ! isValue (min))
            return;
        // Sticks stand on the zero line: visible volumes from 300 to 900 need an axis from 0 to
        // 900.
        if (fromZero)
            min = std::min (min, 0.0);
        // Until a series has counted, rangeMax is noValue and is replaced, not compared.
        rangeMax = isValue (rangeMax) ? std::max (rangeMax, max) : max;
        rangeMin = isValue (rangeMin) ? std::min (rangeMin, min) : min;
    };
    for (const auto& result : results)
    {
        if (result.kind == FormulaResult::isLine && result.line != nullptr)
            include (*result.line->values, result.line->style == volumeStick);
        else if (result.kind == FormulaResult::isDrawing && result.drawing != nullptr)
            for (const int which : priceSeries (result.drawing->kind))
                include (result.drawing->series[size_t (which)], false);
    }
    if (! isValue (rangeMax))
        return;

    // What is traded after hours stands on top of the day's bar.
    if (const int kind = getVolumeKind(); kind != noVolume && instrument.checkType (v1::objAfterHours))
    {
        // Adds the largest after-hours value in the window to the highest bar, even if they fall
        // on different days. That is enough room for each stack: 900 and 50 give 950.
        double highest = 0;
        for (int bar = first; bar <= last; ++bar)
            if (const double more = owner.getValue (bar, kind == inShares ? "PanHouLiang" : "PanHouJinE"); isValue (more))
                highest = std::max (highest, more);
        rangeMax += highest;
    }
    // Needs no base, as recompute uses an entry's own base only for percent series.
    if (sharedRange != nullptr)
        sharedRange->updateSeries (rangeName, rangeMax, rangeMin, CCalc_MaxMinValue::inPrice, noValue);
}

void CFormula_Data::getValueRange (double& max, double& min) const
{
    // The shared range comes first because it also covers the other series on the same axis.
    max = sharedRange != nullptr ? sharedRange->getMax() : rangeMax;
    min = sharedRange != nullptr ? sharedRange->getMin() : rangeMin;
}

int CFormula_Data::getDecimals() const
{
    static const std::string whole[] = { "VOL", "成交量", "AMOUNT", "成交额", "RSI" };
    return std::find (std::begin (whole), std::end (whole), getFormulaName()) != std::end (whole) ? 0 : 2;
}

int CFormula_Data::getVolumeKind() const
{
    // The name decides, in either language; updateRange uses the answer to pick shares or money
    // for the after-hours part.
    return getFormulaName() == "VOL" || getFormulaName() == "成交量" ? inShares : getFormulaName() == "AMOUNT" || getFormulaName() == "成交额" ? inYuan : noVolume;
}

//==============================================================================
void CFormula_Data::getLineNames (std::vector<std::string>& out) const
{
    out.clear();
    const bool isAverage = formula != nullptr && CFormulaMgr::getInstance()->isShippedAverage (*formula);
    for (size_t i = 0; i < results.size(); ++i)
    {
        if (! isShown (results[i]))
            continue;
        std::string name = results[i].line->name;
        // Output i is matched with parameter i, so the label follows what the user has set: 5
        // gives MA5. Outputs beyond the parameters keep their own names.
        if (isAverage && i < formula->getParams().size())
        {
            char text[32];
            std::snprintf (text, sizeof text, "MA%g", double (formula->getParams()[i].getValue()));
            name = text;
        }
        // Takes out each occurrence; the loop ends because every pass shortens the name.
        for (size_t at; (at = name.find (industry)) != std::string::npos;)
            name.erase (at, industry.size());
        out.push_back (name);
    }
}

int CFormula_Data::indexOfShown (int line) const
{
    for (size_t i = 0; i < results.size(); ++i)
        if (isShown (results[i]) && line-- == 0)
            return int (i);
    return -1;
}

std::uint32_t CFormula_Data::getColour (int output) const
{
    // The output must be a valid index; nothing is checked here.
    const auto& result = results[size_t (output)];
    const int own = result.kind == FormulaResult::isLine ? result.line->colour : result.drawing != nullptr ? result.drawing->colour : -1;
    // A colour below 0 means none of its own. The theme's line colours then repeat after nine:
    // output 10 gets the second.
    return own >= 0 ? formulaColour (own) : themeColour (firstLineColour + std::uint32_t (output % lineColours));
}

double CFormula_Data::getOutputValue (int output, int bar, const juce::String& key) const
{
    if (key == "ShiJian" && ! results.empty())
        return owner.getValue (bar, key);

    // These two keys count the legend's lines and pass over hidden outputs; other keys count every
    // output.
    const bool shown = key == "LColor" || key == "LFormulaData";
    const int index = shown ? indexOfShown (output) : output;
    // Also catches the -1 of indexOfShown and an empty result list.
    if (! juce::isPositiveAndBelow (index, int (results.size())))
        return noValue;
    const auto& line = results[size_t (index)].kind == FormulaResult::isLine ? results[size_t (index)].line : nullptr;

    // With LColor the index came through indexOfShown, so the output is a line and the pointer is
    // not null. A line colour of its own goes before rise and fall.
    if (key == "LColor" && line->style == colourStick && line->colour < 0)
    {
        const double value = line->values->at (bar);
        // Zero counts as rise; a bar without a value gets the first line colour.
        return themeColour (! isValue (value) ? firstLineColour : value < 0 ? fallColour : riseColour);
    }
    if (key == "LColor" || key == "Color")
        return getColour (index);
    const double value = line != nullptr && line->values->firstValid >= 0 ? line->values->at (bar) : noValue;
    return isValue (value) ? value : noValue;
}

//==============================================================================
int CFormula_Data::getKLines (const std::string&, int, int, std::vector<v1::HisQuote>&, std::vector<v1::FundFlow>&)
{
    return 0;                                        // getBars answers
}

std::shared_ptr<const FormulaBars> CFormula_Data::getBars (const std::string& wanted, int wantedPeriod, int mode)
{
    if (wanted == code.toStdString() && wantedPeriod == period)
        return owner.getBars().share();

    auto* history = CK_HistoryDataMgr::getInstance();
    KBars bars;
    if (history->getHistory (juce::String::fromUTF8 (getFormulaName().c_str()), wanted, wantedPeriod, mode, otherBars, bars) > 0)
        return bars.share();
    // Three answers: bars if the history has some, the stillComing marker while they load, and
    // null if nothing is on its way.
    return history->isLoading (juce::String::fromUTF8 (getFormulaName().c_str()), wanted, wantedPeriod, mode) ? FormulaBars::stillComing() : nullptr;
}

std::string CFormula_Data::getOverlay (int which)
{
    return owner.getOverlays()[which].toStdString();
}

void CFormula_Data::getFinance (const std::string& wanted, stFinance_t& out)
{
    // An empty code means the chart's own stock.
    readFinanceFigures (wanted.empty() ? code.toStdString() : wanted, out);
}

void CFormula_Data::getSecurityInfo (const std::string& wanted, FormulaSecurityInfo& out)
{
    // For another instrument the output stays as the caller passed it.
    if (wanted != instrument.code)
        return;
    out.code = instrument.code;
    out.name = instrument.name;
    out.indexCode = wanted.find ("SH") != std::string::npos ? "SH000001" : "SZ399001";
    // The first match wins: a stock that also matches objAfterHours gets 3, not 1.
    out.category = instrument.checkType (v1::objIndex) || instrument.checkType (v1::objStock) ? 3
                 : instrument.checkType (v1::objBShare) ? 2 : instrument.checkType (v1::objAfterHours) ? 1 : 0;
    if (const auto records = v1::QNdata_getFin ({ wanted }); ! records.empty() && records.front() != nullptr)
        out.capital = records.front()->floatShares;
}

double CFormula_Data::getSystemParameter (int which)
{
    // These are places of bars, not prices. For 3 and 4 getBar fills the bar before its price is
    // read, and 0 is returned when it fails.
    const auto [highest, lowest] = owner.getHighLowIndexes();
    KBar bar;
    switch (which)
    {
        case 1:  return owner.getFirstIndex();
        case 2:  return owner.getLastIndex();
        case 3:  return owner.getBar (highest, bar) ? bar.high : 0;
        case 4:  return owner.getBar (lowest, bar) ? bar.low : 0;
        default: return 0;
    }
}
