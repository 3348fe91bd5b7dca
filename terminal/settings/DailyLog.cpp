/*
 * Turns the setting "log_level" into a number and opens the log with it; without a setting, "off"
 * is stored and used.
 */
#include "settings/DailyLog.h"

#include "settings/AppConfig.h"
#include "sys/Files.h"
#include "sys/Log.h"

void setUpDailyLog()
{
    static const juce::StringArray levels { "trace", "debug", "info", "warn", "err", "critical", "off" };
    const int off = levels.size() - 1;

    const auto setting = AppConfig::getInstance()->getValue ("log_level").toString();
    if (setting.isEmpty())
        AppConfig::getInstance()->setValue ("log_level", levels[off]);
    // The position in the list is the level: "warn" gives 3. An unknown or empty name gives -1 and
    // falls back to off, which must stay last.
    const int level = levels.indexOf (setting);
    openDailyLog ("log_name", sys::programFile ("logs/daily.txt").string(), level < 0 ? off : level);
}
