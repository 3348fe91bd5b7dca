#pragma once

// What a back-test runs with, and the indices that a strategy can be measured against.

#include <cstdint>

#include <juce_core/juce_core.h>

struct BacktestSettings
{
    juce::String benchmarkCode;                     // empty: none was chosen
    std::int64_t startTime = 0, endTime = 0;        // seconds since 1970 of the days' midnights, both days included; 0: unset
    int initialCapital = 0;                         // yuan
};

// The latest run of the strategy that is being built: its report comes back with the page, and belongs to what it was run with.
struct BacktestRun
{
    juce::String reportId, benchmarkCode;           // no id: the service has not accepted it yet
    juce::String from, to;                          // "2024-01-31"
    juce::String strategy;                          // as it was then; empty: there is no run
    bool isReady = false;                           // else it is still waited for
};

// A saved strategy holds the place of its index in this list, from 0.
struct BenchmarkIndex
{
    const wchar_t* name;
    const char* code;
};

inline constexpr BenchmarkIndex benchmarkIndices[] {
    { L"上证指数", "SH000001" }, { L"深证成指", "SZ399001" }, { L"创业板指", "SZ399006" },
    { L"上证50", "SH000016" },   { L"沪深300", "SH000300" },  { L"中证500", "SH000905" } };
