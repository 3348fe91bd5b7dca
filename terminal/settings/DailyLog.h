#pragma once

// Opens the daily log "logs/daily_<date>.txt" with the level that the setting "log_level" names. Once, at start.

void setUpDailyLog();
