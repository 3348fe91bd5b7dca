#pragma once

// Cancels orders that the user has chosen. Message thread.

#include "pages/trade/TradeRows.h"

namespace trade {

// False: he did not want to, or the page has gone. What became of them is told; `changed` is called after the last answer, if any was cancelled.
bool askToCancel (const std::vector<OrderInfo>&, juce::Component& page, const std::function<void()>& changed = {});

}
