#include "pages/kchart/price/CK_AddBlock.h"

CK_AddBlock::CK_AddBlock (CK_Data& main, CCalc_MaxMinValue& sharedRange, const juce::String& code, int colourId)
    : series (sharedRange, main)
{
    setInterceptsMouseClicks (false, false);
    view.colourOverride = colourId;
    view.setScaleMode (ChartScale::percent);
    series.setCode (code);
    series.setPeriod (main.getPeriod());
    series.setExRight (main.getExRight());
    series.changed.add ([this] (int)
    {
        view.invalidate();
        repaint();
    });
    series.load();
}

void CK_AddBlock::applyPeriod (int period)
{
    series.setPeriod (period);
    series.load();
}

void CK_AddBlock::applyExRight (int mode)
{
    series.setExRight (mode);
    series.load();
}
