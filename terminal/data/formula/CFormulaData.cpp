#include "data/formula/CFormulaData.h"

#include <algorithm>

FormulaBars::FormulaBars (const std::vector<v1::HisQuote>& bars, const std::vector<v1::FundFlow>& flow)
{
    const size_t count = bars.size();
    time.resize (count);
    for (auto& column : values)
        column.resize (count);
    for (size_t i = 0; i < count; ++i)
    {
        const auto& bar = bars[i];
        time[i] = bar.time;
        values[open][i] = bar.open;
        values[high][i] = bar.high;
        values[low][i] = bar.low;
        values[close][i] = bar.close;
        values[volume][i] = double (bar.volume);
        values[amount][i] = bar.amount;
    }

    if (flow.empty() || bars.empty())
        return;

    // Money flow is known from some day on: it is matched to the bars from the newest one back.
    for (auto& column : moneyFlow)
        column.assign (count, CDataArray::missing);
    for (size_t i = count, j = flow.size(); i > 0 && j > 0; --i)
    {
        while (j > 0 && flow[j - 1].time > time[i - 1])
            --j;
        if (j == 0 || flow[j - 1].time != time[i - 1])
            continue;
        const auto& one = flow[j - 1];
        const std::int64_t figures[flows] = { one.superLarge.in, one.superLarge.out, one.large.in, one.large.out,
                                              one.middle.in, one.middle.out, one.small.in, one.small.out };
        for (size_t k = 0; k < flows; ++k)
            moneyFlow[k][i - 1] = double (figures[k]);
    }
}

std::shared_ptr<const FormulaBars> FormulaBars::stillComing()
{
    static const auto record = []
    {
        auto made = std::make_shared<FormulaBars>();
        made->coming = true;
        return made;
    }();
    return record;
}

void FormulaBars::highLow (int last, double& lowest, double& highest) const
{
    if (size() == 0)
        return;
    const int end = last < 0 || last >= size() ? size() : last + 1;
    lowest = *std::min_element (column (low), column (low) + end);
    highest = *std::max_element (column (high), column (high) + end);
}

CFormulaData::CFormulaData()
    : bars (std::make_shared<const FormulaBars>())
{
}

void CFormulaData::setRequest (const std::string& newCode, int newPeriod, int newMode)
{
    code = newCode;
    period = newPeriod;
    mode = newMode;
}

void CFormulaData::setBars (std::shared_ptr<const FormulaBars> newBars)
{
    static const auto none = std::make_shared<const FormulaBars>();
    bars = newBars != nullptr ? std::move (newBars) : none;
}

void CFormulaData::setBars (const std::vector<v1::HisQuote>& newBars, const std::vector<v1::FundFlow>& moneyFlow)
{
    bars = std::make_shared<const FormulaBars> (newBars, moneyFlow);
}

void CFormulaData::setExtraSeries (std::vector<double> first, std::vector<double> second)
{
    extra = { std::move (first), std::move (second) };
}

void CFormulaData::setLevels (const std::vector<double>& first, const std::vector<double>& second)
{
    levels.assign (std::min (first.size(), second.size()), {});
    for (size_t i = 0; i < levels.size(); ++i)
    {
        levels[i].values[0] = first[i];
        levels[i].values[1] = second[i];
    }
}

const stFinance_t& CFormulaData::getFinance (const std::string& wantedCode)
{
    const auto& wanted = wantedCode.empty() ? code : wantedCode;
    if (financeSource != nullptr && (finance.code.empty() || finance.code != wanted))
    {
        finance = {};                                // an unknown code must not show another security's figures
        financeSource (wanted, finance);
        finance.code = wanted;
    }
    return finance;
}
