#include "UpgradeLog.h"

#include <ctime>
#include <fstream>
#include <mutex>

#include "sys/Files.h"

// Opened for each line: the folder is exchanged while the program runs.
void writeLog (const std::string& text)
{
    static std::mutex mutex;
    const std::lock_guard guard (mutex);
    const auto now = std::time (nullptr);
    std::tm local {};
    localtime_r (&now, &local);
    char day[32], moment[32];
    std::strftime (day, sizeof day, "%Y-%m-%d.txt", &local);
    std::strftime (moment, sizeof moment, "[%m-%d %H:%M:%S] ", &local);

    sys::keepPrivate ("logs");
    std::ofstream (sys::programFile ("logs") / day, std::ios::app) << moment << text << "\n";
}
