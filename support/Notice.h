#pragma once

// What the user has to know whatever he does at the moment: a damaged file that was put aside, changes that cannot be kept.
// Any thread may tell.

#include <functional>
#include <string>

namespace sys {

void tellUser (const std::string& text);
void tellOnce (const std::string& text);            // once a run: what is met again with every attempt
void onTellUser (std::function<void (const std::string&)>);     // one listener; he hears at once what was told before

}
