#include "data/kline/CShapeOverlay_Data.h"

#include <algorithm>

CShapeOverlay_Data::CShapeOverlay_Data (CCalc_MaxMinValue& range, CK_Data& mainSeries)
    : CK_Data (&range), main (mainSeries), connection (main.changed.add ([this] (int) { barsChanged (true); }))
{
    withMoneyFlow = false;
}

CShapeOverlay_Data::~CShapeOverlay_Data()            { main.changed.remove (connection); }

bool CShapeOverlay_Data::load()                      { return subscribe (main.getVisibleCount()) && requestAll(); }

void CShapeOverlay_Data::barsChanged (bool)
{
    align();
    calcMaxMin();
    changed.call (barsLoaded);
}

void CShapeOverlay_Data::align()
{
    aligned.clear();
    if (! bars.isEmpty() && main.getLastIndex() >= 0 && bars.timeAt (bars.size() - 1) >= main.getTime (main.getFirstIndex()))
        for (int i = main.getFirstIndex(); i <= main.getLastIndex(); ++i)
            aligned.push_back (bars.indexOfTime (main.getTime (i)));
    first = 0;
    last = int (aligned.size()) - 1;
}

bool CShapeOverlay_Data::getBar (int index, KBar& out) const
{
    if (index < 0 || index >= int (aligned.size()))
        return false;
    out = aligned[size_t (index)] < 0 ? KBar() : bars[aligned[size_t (index)]];
    return true;
}

void CShapeOverlay_Data::calcMaxMin()
{
    rangeMax = rangeMin = base = noValue;
    for (const int i : aligned)
    {
        if (i < 0)
            continue;
        const double high = bars.at (FormulaBars::high, i), low = bars.at (FormulaBars::low, i);
        if (! isValue (high) || ! isValue (low))
            continue;
        if (! isValue (base))
            base = bars.at (FormulaBars::close, i);
        rangeMax = std::max (rangeMax, high);
        rangeMin = isValue (rangeMin) ? std::min (rangeMin, low) : low;
    }
    sharedRange->updateSeries (code.toStdString(), rangeMax, rangeMin, CCalc_MaxMinValue::inPercent, base);
}

void CShapeOverlay_Data::getValueRange (double& max, double& min) const
{
    const double mainBase = sharedRange->mainBase();
    const bool comparable = isValue (base) && isValue (mainBase) && mainBase != 0;
    max = comparable ? sharedRange->getMax() / mainBase * base : noValue;
    min = comparable ? sharedRange->getMin() / mainBase * base : noValue;
}
