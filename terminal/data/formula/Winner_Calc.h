#pragma once

// The chip distribution behind COST, WINNER and their kin: at which prices today's holders bought. Owned by a runner.

#include <vector>

#include "data/formula/CFormulaData.h"

class Winner_Calc
{
public:
    enum Question
    {
        cost,                                        // the price below which a percentage of the chips was bought
        winner,                                      // the part of the chips that is in profit at a price
        recentWinner,                                // the same among the chips bought within the last `age` bars
        olderWinner,                                 // and among those bought before
        olderPart                                    // the part of the chips bought before
    };

    // Asks at each bar from `first` on, with that bar's argument; gives the first valid bar of `out`, -1 for none.
    int compute (const FormulaBars&, double capital, Question, const double* arguments, int first, int age, double* out);

private:
    // Chips by price: bucket 0 begins at the lowest price of all bars.
    struct Distribution
    {
        std::vector<double> buckets;
        int lowestUsed = 0, highestUsed = 0;
        double total = 0;

        void clear (int count);
        void add (int first, int span, double rate);
        double upTo (int bucket) const;              // chips bought up to there
    };

    void prepare (const FormulaBars&, double capital);
    double rateOf (const FormulaBars&, int bar) const;
    void addBar (Distribution&, const FormulaBars&, int bar) const;
    double winnerAt (const Distribution&, double price) const;
    double winnerSince (const FormulaBars&, int from, int to, double price) const;
    double costAt (const Distribution&, double percent) const;

    double shares = 0, lowest = 0, width = 0;
    int count = 0;
    Distribution now, before;
};
