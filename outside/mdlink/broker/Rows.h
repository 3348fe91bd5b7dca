#pragma once

// The entries of a book as the protocol's details name them. A row holds more than any one detail takes.

#include "mdlink/broker/Account.h"

namespace mdlink::services::broker {

Values rowOf (const Account&, const Order&);
Values rowOf (const Account&, const Match&);
Values rowOf (const Account&, const Transfer&);
Values positionRow (const Account&, const std::string& stock, const Position&, double lastPrice);
Values fundRow (const Account&, double marketValue);
std::vector<Values> shareholderRows (const Account&);
Values bankRow (const Account&);

// Between the dates, both included, and with the asked texts where a text is asked for.
bool fits (const Values& row, const Fields& request, const std::string& dateField);

}
