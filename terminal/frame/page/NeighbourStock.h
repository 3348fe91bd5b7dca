#pragma once

// The stock before or after the one that a page shows, in the order in which the user came to it: his group, the list that the
// page was opened from, else the market's own. Message thread.

#include "frame/page/PageParams.h"

void readOrigin (PageParams&, const juce::var& message);                    // where the message's stock was chosen; an earlier list stays when it brings none
juce::String neighbourStock (const PageParams&, int step);                  // 1 next, -1 previous; empty: there is none
