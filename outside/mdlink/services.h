#pragma once

// Control of the built-in services: what they ask, which answers they give next, what they were asked. For tests.

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "mdlink/kline.h"
#include "mdlink/quotes.h"
#include "mdlink/records.h"
#include "mdlink/types.h"

namespace mdlink::services {

struct Market {                               // what the services and the trade server ask; an empty member = the built-in market
    std::function<std::int64_t ()> now;
    std::function<veltra::FullQuote (const std::string& code)> quote;
    std::function<std::vector<v1::HisQuote> (const std::string& code, int count)> bars;   // day bars, forward adjusted, oldest first
    std::function<std::vector<v1::FundFlow> (const std::string& code, int count)> flows;  // of the same days
    std::function<double (const std::string& code, std::int64_t time, std::int64_t asOf)> price {};   // within a day, as the bars of the day asOf have it
    std::function<std::int64_t (const std::string& code, double price, std::int64_t from, std::int64_t until)> timeBelow {};    // within a day; 0 = never
    std::function<void (const std::string& code, std::vector<v1::ExRight_t>&)> exRights {};   // all so far, oldest first
};
struct Options {
    Market market;
    int tradePort = 0;                        // 0 = the rule above; -1 = any free port, told by getSiteList; -2 = no server
    std::string tradePasswordKey;             // the program's setting; empty = its default
};
void setOptions (const Options&);             // before the first call of any operation, or after mdl_fini

struct Call {
    std::uint64_t number = 0;                 // 1, 2, … since the start; 0 = none
    std::string operation;                    // "zxg::getAll"
    std::vector<std::string> arguments;       // as passed; numbers as decimal text, lists joined by ","
};
void record (bool on);                        // calls are kept only while on: they hold passwords
std::vector<Call> calls (const std::string& operation = {});            // empty = all
Call waitForCall (const std::string& operation, std::uint64_t after, int milliseconds);

// The next `times` calls of the operation get this answer and are not carried out.
void answerNext (const std::string& operation, const std::string& text, getter_indicator = indicatorDone, int times = 1);

void pushEvent (const std::string& userId, const std::string& json, bool messageStream = false);    // "data:" is put before it
void pushStocks (const std::string& userId, const std::string& json);   // to zxg::subscribe
void breakStocks (const std::string& userId);                           // status 4
}
