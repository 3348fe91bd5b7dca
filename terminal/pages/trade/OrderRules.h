#pragma once

// What the exchanges allow: price types, lots and limits of each board, the most that can be bought. No windows; any thread.

#include <string>
#include <vector>

#include <juce_core/juce_core.h>

#include "mdlink/records.h"
#include "pages/trade/EOperateSimTradeType.h"

namespace trade {

enum class Board { main, gem, star };
Board boardOf (const v1::ObjInfo&);
bool isShanghai (const juce::String& quoteCode);

// Price types by the text that the user chooses; an order carries two codes for each.
struct PriceType { juce::String name; std::string priceCode, marketCode; };
extern const juce::String limitOrder;
juce::StringArray priceTypesFor (const juce::String& quoteCode);
const PriceType& priceTypeOf (const juce::String& name);
juce::String priceTypeText (const std::string& marketCode);         // as the order carries it; empty: unknown

struct Steps { double minimum = 100, floor = 0, step = 100; bool single = false; };     // of the quantity
Steps stepsOf (Board);
juce::int64 mostInOneOrder (Board, bool isLimit);
juce::int64 largestPurchase (double funds, double price);           // whole lots, with room for fees; -1: nothing to go by

juce::int64 quantityOfPart (Board, juce::int64 most, int divisor);  // "全仓", "1/2" and so on

struct OrderDraft
{
    EOperateSimTradeType side = EOperateSimTradeType::buy;
    Board board = Board::main;
    bool isLimit = true, hasPrice = true;                           // no price: a market order without a protecting limit
    double price = 0, limitUp = 0, limitDown = 0;
    juce::int64 quantity = 0, held = 0;                             // held: what may be sold
};
juce::String refusalOfPrice (const OrderDraft&);                    // empty: it may go out
juce::String refusalOfQuantity (const OrderDraft&);

juce::String rejectionText (const juce::String& message);           // the broker's reason as the user reads it

}
