#pragma once

// Answers to a question that a page asks again and again. One that is older than what is shown is dropped, and so is one about
// a user who has gone or a strategy that is no longer shown. Member of whoever asks; message thread.

#include <functional>
#include <memory>
#include <string>

#include "mdlink/types.h"

class StrategyRequests
{
public:
    // For one request. A failed one gives an empty text.
    mdlink::ServiceCallback next (std::function<void (const std::string& answer)>);
    mdlink::ServiceCallback latest (std::function<void (const std::string& answer)>);  // the answers to those before are dropped

    void forget()                       { taken = asked; }      // what was asked so far is about something else

private:
    int asked = 0, taken = 0;
    const std::shared_ptr<void> alive = std::make_shared<int>();
};
