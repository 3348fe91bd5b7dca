#pragma once

// What a simulated run amounts to: yields, risks, winners and losers. Fractions and yuan; what does not exist is missing.

#include <map>
#include <string>

#include "mdlink/services/Simulation.h"

namespace mdlink::services {

struct Figures
{
    std::map<std::string, double> values;           // finite ones only
    std::map<std::string, std::string> texts;
    std::vector<double> yields, benchmark;          // since the beginning, for each day of the run
};

// benchmark: code of the index that the yield is compared with
Figures figuresOf (const Market&, const Run&, const std::string& benchmark);

// The same of what goes on: of fewer than 20 days it tells nothing that is reckoned for a year.
Figures figuresSoFar (const Market&, const Run&, const std::string& benchmark);

double priceOf (const Market&, const Run&, const Position&);                // now, or when the run was stopped

// An object of some of them: each key with the name of its figure.
struct Entry { const char* key; const char* figure; };
json pick (const Figures&, std::initializer_list<Entry>);

}
