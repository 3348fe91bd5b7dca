#pragma once

// The library's own log, apart from the program's. Any thread may write.

#include <source_location>
#include <string>

#include <spdlog/spdlog.h>

namespace qntd {

spdlog::logger& log();                                  // the console alone until tld_init

// The place in the source follows behind the text; foreign text is never taken as a format.
void logError (const std::string& text, std::source_location = std::source_location::current());

}
