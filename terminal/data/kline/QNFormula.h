#pragma once

// The indicators of the minute chart: written in code, made by name, one trading day at a time. The chart fills the inputs,
// calls compute and copies the results before the next day. Owned by whoever made it; message thread.

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "data/kline/SeriesFunctions.h"
#include "mdlink/records.h"

struct QNPoint { double x = 0, y = 0; };             // where the chart draws a value; filled by the chart

struct QNFormulaLine
{
    enum Style : std::int32_t { line = 0, sticks = 1, volumeSticks = 2 };
    static constexpr std::uint32_t defaultColour = 0xFFFFFFFF;             // the chart's own line colour

    std::string name;                                // in the legend; some lines have none
    std::int32_t style = line;
    std::uint32_t colour = defaultColour;            // ARGB
    Series values;
    Series second;                                   // volume sticks: the price that decides their colour
    Series third, fourth;                            // VOL: the volume with after-hours trades, and those alone
    std::vector<std::int32_t> markers;               // VOL: side of the call auction's rest: 1, 0, or -1 for none
    std::vector<QNPoint> points, extraPoints;
};

struct QNFormulaDraw
{
    enum Kind : std::int32_t { text = 1, tradeMark = 3 };

    std::string name;
    std::int32_t kind = 0;
    Series condition;                                // above 0: it stands at this bar
    Series price, value2, value3;
    std::vector<QNPoint> points;
    double code = 0;                                 // trade marks: 1 buy, 2 sell
    std::string label;
    std::uint32_t colour = 0;
};

struct QNFormulaResult                               // one of the two
{
    std::shared_ptr<QNFormulaLine> line;
    std::shared_ptr<QNFormulaDraw> draw;
};

class QNFormulaEnvironment
{
public:
    using Bars = std::vector<v1::HisQuote>;

    void setBars (const Bars& day, const Bars& auction)                     { bars = day; auctionBars = auction; }
    void setBarRange (Bars::const_iterator from, Bars::const_iterator to)   { bars.assign (from, to); }
    void setFundFlows (const std::vector<v1::FundFlow>& flows)              { fundFlows = flows; }
    void setDate (std::int32_t key)                                         { date = key; }

    Bars bars, auctionBars;                          // the minutes of one day, and what came before the session
    std::vector<v1::FundFlow> fundFlows;
    std::vector<std::int32_t> params;
    std::int32_t date = -1;                          // the chart's key of the day
};

class QNFormula : public QNFormulaEnvironment
{
public:
    virtual ~QNFormula() = default;

    virtual const std::vector<QNFormulaResult>& compute() = 0;
    virtual const std::vector<std::int32_t>& defaultParams() const = 0;

    // What minutes do not carry. Keys: "CirculateEquityA" and "PreClose" with the day's key, "BDJXGDZ" with a level from 0 to 3,
    // "BDJXPX" with a minute's time. Unset: all of them are 0.
    std::function<double (const std::string& key, int argument)> valueProvider;

    std::vector<QNFormulaResult> results;
    std::vector<std::int64_t> times;

protected:
    bool begin (size_t wantedParams = 0);            // no results, and the times of the bars; false: parameters are missing
    Series column (double v1::HisQuote::* field) const;
    QNFormulaLine& addLine (const std::string& name, Series values, std::uint32_t colour = QNFormulaLine::defaultColour,
                            std::int32_t style = QNFormulaLine::line);
    QNFormulaDraw& addDraw (std::int32_t kind, Series condition, Series price);
};

// "MA", "BOLL", "VOL", "MACD", "DMA", "RSI", "BIAS", "CJE", "AVERAGE", "LINGXIAN", "DKX", "FIFLOW", "STZF", "BDJX", "BDJX_MAIN";
// null for any other name.
std::shared_ptr<QNFormula> createBuiltinFormula (const std::string& name);
