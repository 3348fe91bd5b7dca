#include "qntd/Log.h"

#include <atomic>
#include <filesystem>

#include <spdlog/sinks/daily_file_sink.h>
#include <spdlog/sinks/stdout_color_sinks.h>

#include "qntd/qntd.h"

namespace qntd {
namespace {

constexpr auto loggerName = "vrk";

// Never registered: the process has one registry, and its levels are the program's. Never deleted: the network thread
// writes until the end.
std::atomic<spdlog::logger*> current { nullptr };

spdlog::sink_ptr consoleSink()
{
    auto sink = std::make_shared<spdlog::sinks::stderr_color_sink_mt>();
    sink->set_level (spdlog::level::info);
    sink->set_pattern ("[%Y-%m-%d %H:%M:%S.%e] [%t] [%^%l%$] %v");
    return sink;
}

void setupLog (const std::string& name, spdlog::level::level_enum sinkLevel, spdlog::level::level_enum flushLevel)
{
    if (current.load() != nullptr)
    {
        logError (fmt::format ("Log init failed : logger with name '{}' already exists", loggerName));
        return;
    }

    std::error_code error;
    const auto folder = std::filesystem::absolute ("logs", error);      // the working folder may change before the next day
    std::filesystem::create_directory (folder, error);
    if (error)
        logError (fmt::format ("Create 'logs' directory failed. {}", error.message()));

    try
    {
        auto file = std::make_shared<spdlog::sinks::daily_file_sink_mt> ((folder / (name + ".log")).string(), 2, 30);
        file->set_level (sinkLevel);
        file->set_pattern ("[%Y-%m-%d %H:%M:%S.%e] [%t] [%l] %v");

        auto logger = std::make_unique<spdlog::logger> (loggerName, spdlog::sinks_init_list { file, consoleSink() });
        logger->set_level (spdlog::level::debug);
        logger->flush_on (flushLevel);
        current = logger.release();
        log().info ("{1}{0}{1}{0}{1}{0}{1}{0}{1}{0}{1}{0}{1}", name, "==========");
    }
    catch (const std::exception& e)
    {
        logError (fmt::format ("Log init failed : {}", e.what()));
    }
}

}

spdlog::logger& log()
{
    if (auto* logger = current.load())
        return *logger;
    static auto& console = *new spdlog::logger ("console", consoleSink());
    return console;
}

void logError (const std::string& text, std::source_location where)
{
    const std::string file = where.file_name();
    log().error ("{}\tmdlink <{}:{}>", text, file.substr (file.find_last_of ('/') + 1), where.line());
}

void tld_init (const std::string& name)
{
    setupLog (name.empty() ? "qntd" : name, spdlog::level::info, spdlog::level::warn);
}

}
