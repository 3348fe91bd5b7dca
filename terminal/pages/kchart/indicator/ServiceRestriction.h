#pragma once

// Which of the maker's indicators make no sense for an instrument and a period, and what the pane says then.

#include <juce_core/juce_core.h>

#include "data/kline/CK_Data.h"

int serviceRestriction (const juce::String& formulaName, const CK_Data&);      // 0: it can be shown
juce::String restrictionText (int code);
