/*
 * Turns a record into card items by walking a table of names, member pointers and form flags.
 */
#pragma once

// A table of figures as the items of name-value cards.

#include <vector>

#include "data/strategy/StrategyFigures.h"
#include "widgets/cards/NameValueComponent.h"

namespace mine {

// The values from percent on are bits to combine: percent | bySign is 5. ratio has no bit and
// means a plain number.
enum FigureForm { ratio = 0, percent = 1, money = 2, bySign = 4, bright = 8 };     // a percentage comes as a fraction

template <class Record>
struct CardFigure { const wchar_t* name; double Record::* member; int form; };

template <class Record, size_t count>
std::vector<NameValueItem> cardItems (const CardFigure<Record> (&figures)[count], const Record& record)
{
    std::vector<NameValueItem> items;
    for (const auto& [name, member, form] : figures)
    {
        const auto value = record.*member;
        // bySign wins over bright. The colour comes from the raw value, while 0.25 with percent is
        // formatted as 25.
        items.push_back ({ form & bySign ? juce::Colour (riseFallColour (value)) : form & bright ? juce::Colours::white : juce::Colour (plainFigure),
                           formatStrategyValue (form & percent ? value * 100 : value, form & percent, form & money), name });
    }
    return items;
}

}
