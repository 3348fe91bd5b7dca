/*
 * Gives the built-in indicators their common tools and makes them by name. A compute calls begin,
 * derives its series from the bars and adds lines or drawings to results, in the order in which
 * the chart finds them.
 */
#include "data/kline/QNFormula.h"

#include "data/kline/BuiltinIndicators.h"

// Old results go even when parameters are missing, so a compute that stops at false shows nothing
// rather than the day before.
bool QNFormula::begin (size_t wantedParams)
{
    results.clear();
    times.clear();
    for (const auto& bar : bars)
        times.push_back (bar.time);
    return params.size() >= wantedParams;
}

Series QNFormula::column (double v1::HisQuote::* field) const
{
    Series values;
    values.reserve (bars.size());
    for (const auto& bar : bars)
        values.push_back (bar.*field);
    return values;
}

// The reference is to the shared object, not to an element of results, so it stays good while
// further lines are added, until results is cleared.
QNFormulaLine& QNFormula::addLine (const std::string& name, Series values, std::uint32_t colour, std::int32_t style)
{
    auto line = std::make_shared<QNFormulaLine>();
    line->name = name;
    line->values = std::move (values);
    line->colour = colour;
    line->style = style;
    results.push_back ({ line, nullptr });
    return *line;
}

QNFormulaDraw& QNFormula::addDraw (std::int32_t kind, Series condition, Series price)
{
    auto draw = std::make_shared<QNFormulaDraw>();
    draw->kind = kind;
    draw->condition = std::move (condition);
    draw->price = std::move (price);
    results.push_back ({ nullptr, draw });
    return *draw;
}

//==============================================================================
namespace {

template <class Indicator>
std::shared_ptr<QNFormula> make (bool withParameters)
{
    // Without the flag params stays empty, and begin with a wanted number fails until someone
    // fills it.
    auto made = std::make_shared<Indicator>();
    if (withParameters)
        made->params = made->defaultParams();
    return made;
}

constexpr struct { const char* name; std::shared_ptr<QNFormula> (*make) (bool); bool withParameters; } indicators[] = {
    { "MA",      make<MA>,      true },  { "BOLL",     make<BOLL>,     true },  { "VOL",     make<VOL>,          false },
    { "MACD",    make<MACD>,    true },  { "DMA",      make<DMA>,      true },  { "RSI",     make<RSI>,          true },
    { "BIAS",    make<BIAS>,    true },  { "CJE",      make<CJE>,      false }, { "AVERAGE", make<AVERAGE>,      false },
    { "LINGXIAN", make<LINGXIAN>, false }, { "DKX",    make<DKX>,      false }, { "FIFLOW",  make<QN_FundsFlow>, false },
    { "STZF",    make<STZF>,    false }, { "BDJX",     make<BDJX>,     false }, { "BDJX_MAIN", make<BDJX_MAIN>,  true }
};

}

std::shared_ptr<QNFormula> createBuiltinFormula (const std::string& name)
{
    // Compares whole names, case included, so "BDJX" does not catch "BDJX_MAIN".
    for (const auto& one : indicators)
        if (name == one.name)
            return one.make (one.withParameters);
    return nullptr;
}
