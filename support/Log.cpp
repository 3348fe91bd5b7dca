#include "sys/Log.h"

#include <ctime>

#include <spdlog/sinks/daily_file_sink.h>
#include <spdlog/spdlog.h>

#include "sys/Files.h"

std::shared_ptr<spdlog::logger>& getDailyLogger()
{
    static std::shared_ptr<spdlog::logger> logger;
    return logger;
}

// A log's day stands at the end of its name.
static bool isOld (const std::string& log)
{
    constexpr std::size_t length = 10;
    constexpr double kept = 30 * 24 * 60 * 60;
    std::tm day {};
    return log.size() >= length && ::strptime (log.c_str() + log.size() - length, "%Y-%m-%d", &day) != nullptr
        && std::difftime (std::time (nullptr), std::mktime (&day)) > kept;
}

void openDailyLog (const std::string& loggerName, const std::string& fileName, int level)
{
    spdlog::set_level (static_cast<spdlog::level::level_enum> (level));
    spdlog::set_pattern ("[%Y-%m-%d %H:%M:%S.%e] [%t] [%l] %v");
    try
    {
        spdlog::drop (loggerName);
        auto logger = spdlog::daily_logger_mt (loggerName, fileName, 2, 30);
        logger->flush_on (spdlog::level::info);
        spdlog::set_default_logger (logger);
        getDailyLogger() = logger;
        std::error_code error;
        const auto folder = sys::fs::path (fileName).parent_path();
        for (const auto& file : sys::fs::directory_iterator (folder, error))        // the trade protocol's and the updates', too
            if (std::error_code failure; isOld (file.path().stem())) sys::fs::remove (file.path(), failure);
            else                                                     sys::passToOwner (file.path(), folder);
    }
    catch (const spdlog::spdlog_ex& error)
    {
        std::fprintf (stderr, "no log: %s\n", error.what());
    }
}

namespace sys {

static void write (spdlog::level::level_enum level, std::string_view text, const std::source_location& where)
{
    const auto& logger = getDailyLogger();
    if (logger == nullptr || ! logger->should_log (level))
        return;
    std::string_view file = where.file_name();
    file.remove_prefix (file.rfind ('/') + 1);
    logger->log (level, "{}\t\t\t\t\t<{}:{}>", text, file, where.line());
}

void logInfo  (std::string_view text, std::source_location where)  { write (spdlog::level::info, text, where); }
void logError (std::string_view text, std::source_location where)  { write (spdlog::level::err, text, where); }

}
