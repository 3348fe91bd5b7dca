#pragma once

// The program's daily log. Any thread may write; a line before the log is open is dropped.

#include <memory>
#include <source_location>
#include <string>
#include <string_view>

namespace spdlog { class logger; }

std::shared_ptr<spdlog::logger>& getDailyLogger();             // empty until openDailyLog

// level: 0 trace, 1 debug, 2 info, 3 warn, 4 error, 5 critical, 6 off
void openDailyLog (const std::string& loggerName, const std::string& fileName, int level);

namespace sys {

void logInfo  (std::string_view text, std::source_location = std::source_location::current());
void logError (std::string_view text, std::source_location = std::source_location::current());

}
