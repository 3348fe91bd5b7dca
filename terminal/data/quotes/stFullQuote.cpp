#include "data/quotes/stFullQuote.h"

#include "data/quotes/Numbers.h"

const TitleCell& quote_data::stUserDefineOfTitleData::cell (int slot) const
{
    static const TitleCell empty;
    const auto found = written.find (slot);
    return found == written.end() ? empty : found->second;
}

bool RankOrder::operator() (double a, double b) const
{
    if (! hasValue (a) || ! hasValue (b))
        return hasValue (a) && ! hasValue (b);
    return descending ? a > b : a < b;
}
