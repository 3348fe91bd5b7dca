#include "data/kline/CGraphBasicData.h"

#include "mdlink/instruments.h"

void CGraphBasicData::setCode (const juce::String& newCode)
{
    if (newCode.isEmpty())
        return;
    code = newCode;
    instrument = {};                                 // an unknown code must not keep another one's decimals and limits
    v1::QNdata_GetGoodsinfo (instrument, code.toStdString(), 0);
}

void CGraphBasicData::reset()
{
    rangeMax = rangeMin = noValue;
    first = 0;
    last = -1;
}
