#pragma once

// The number or text that a column's field id stands for in the records of a row. A field without a source gives 0.

#include <juce_core/juce_core.h>

#include "data/quotes/stFullQuote.h"

double getDynaField (const v1::Dyna&, int fieldId);
double getFundFlowField (const v1::FundFlow&, int fieldId);
bool isFundFlow (int fieldId);                 // it comes with the money flow, not with the quote
double getHotWheelValue (const quote_data::stFullQuote::Signal&, int fieldId);
double getExtraFieldValue (const quote_data::stUserDefineOfTitleData&, int fieldId);
juce::String getExtraFieldText (const quote_data::stUserDefineOfTitleData&, int fieldId);
