#pragma once

// Numbers as the user reads them, and back. Any thread.

#include <string>

#include <juce_core/juce_core.h>

// "1.23亿", "-5.60万", "3.00万亿", "12.30"; "--" for a missing integer. Numbers below 10,000 are whole unless asked
// otherwise.
juce::String formatAmountText (double value, int decimals, bool decimalsBelowTenThousand);
double readAmountText (const juce::String&);                 // "1.23万" = 12300; a text without a number = 0

std::string formatFixed (double value, int decimals);        // "1,234,567.89"
juce::String formatDecimals (double value, int decimals);    // "1234567.89"
double roundToDecimals (double value, int decimals);

bool hasValue (double);                                      // false for NaN, infinite, and the market's "no value"
