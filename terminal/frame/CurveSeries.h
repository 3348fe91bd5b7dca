#pragma once

// A strategy's curve as the charts take it.

#include "data/strategy/BenchmarkComparison.h"
#include "widgets/curve/ReturnSeries.h"

inline DataSeries seriesOf (const ReturnCurve& curve)
{
    DataSeries series;
    for (const auto& [time, value] : curve)
        series.push_back ({ time, value });
    return series;
}
