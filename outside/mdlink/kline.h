#pragma once

// Requests for bars, money-flow bars and past minutes, and the converters of all answers into records.

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "mdlink/quotes.h"

namespace mdlink {
using KlineCallback = IQuoteStock<FetchCandleStick>::Callback;
using MinCallback   = IQuoteStock<FetchMinData>::Callback;
using FundKCallback = std::function<void (const veltra::FundFlowCandleStickResponse&, getter_indicator)>;

void GetKline  (const la::OnceCandlestick&, const KlineCallback&);
void GetFundK  (const la::OnceCandlestick&, const FundKCallback&);             // an empty callback is allowed
void getHisMin (const std::string& code, std::int64_t day, const MinCallback&);  // day: any second of it

namespace helper {                       // pure functions, any thread
v1::Dyna                  to_dyna (const veltra::FullQuote&);
v1::FiveOrder             to_fiveorder (const veltra::FullQuote&);
int                       to_status (const veltra::FullQuote&);                // trading status
bool                      is_time2clear (const veltra::FullQuote&);
v1::FundFlow              to_fundflow (const veltra::BaseFundFlow&);
std::vector<v1::FundFlow> to_fundflow (const veltra::FundFlowMinChart&);
std::vector<v1::FundFlow> to_fundflow (const veltra::FundFlowCandleStickResponse&);
v1::MinHead               to_minhead (const veltra::MinChart&);
v1::MinHead               to_minhead (const veltra::FundFlowMinChart&);
std::vector<v1::HisQuote> to_min (const veltra::MinChart&);
std::vector<v1::HisQuote> to_minCallAuction (const veltra::MinChart&);
TickHead                  to_tickhead (const veltra::Ticks&);
std::vector<v1::Tick>     to_tick (const veltra::Ticks&);
PriVolHead                to_pvhead (const veltra::PriceVolume&);
std::vector<v1::stPriVol> to_privol (const veltra::PriceVolume&);

la::Candlestick           to_khead (const veltra::CandleStick&);               // head of the request
std::vector<v1::HisQuote> to_kline (const veltra::CandleStick&);               // bars as delivered
std::vector<v1::HisQuote> to_former_kline (const veltra::CandleStick&);        // forward adjusted
std::vector<v1::HisQuote> to_latter_kline (const veltra::CandleStick&);        // backward adjusted
void   get_exright_stock (const std::string& code, std::vector<v1::ExRight_t>& out);              // oldest first
double to_formaer_kline (const std::vector<v1::ExRight_t>&, double price, std::int64_t time);     // spelt so
double to_latter_kline  (const std::vector<v1::ExRight_t>&, double price, std::int64_t time);
}}
