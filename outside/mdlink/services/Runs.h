#pragma once

// Runs of the users' strategies, kept while their documents and the day stay the same, and the reports of back-tests.

#include <memory>

#include "mdlink/services/Figures.h"
#include "mdlink/services/Service.h"

namespace mdlink::services {

// What is run: a copy, so that the state need not stay locked.
struct Plan
{
    std::string conditions, rules, benchmark;
    std::optional<Period> period;                   // none = that of the rules
    std::map<std::string, Members> groups;
};
Plan planOf (const User&, const json& strategy);
Members membersOf (const Plan&, const std::string& group);

std::optional<std::pair<Conditions, Rules>> read (const Plan&, std::string* why = nullptr);
std::shared_ptr<const Run> runOf (Service&, const Plan&);                  // null when a document cannot be read, or the service ends

json reportOf (const Market&, const Run&);

// The last back-tests of each user, in memory.
void keepReport (const std::string& user, const std::string& id, std::shared_ptr<const Run>);
std::shared_ptr<const Run> keptReport (const std::string& user, const std::string& id);

}
