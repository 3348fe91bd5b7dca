#pragma once

// What the cells of strategy lists read from their data: several texts by place.

#include "widgets/table/BaseCellComponent.h"

// The texts of a cell with at least so many; none when it holds another kind of value, or too few.
juce::StringArray itemTexts (const std::shared_ptr<CCellBase>&, int atLeast);
