// Strategies, their trades and figures. The built-in service has none: every request fails.

#include "mdlink/messages.h"
#include "mdlink/services/Service.h"
#include "mdlink/strategy.h"

using mdlink::services::Service;

static void fail (const char* operation, const mdlink::Reply& reply)
{
    Service::get().ask (operation, {}, reply, [] (Service&) { return mdlink::services::failed; });
}

namespace strategy_mgr {
void getStrategyList (In, In, In, const Reply& r)                                              { fail ("strategy_mgr::getStrategyList", r); }
void saveStrategy (In, In, In, In, unsigned, In, In, In, In, In, const Reply& r)               { fail ("strategy_mgr::saveStrategy", r); }
void delStrategy (In, In, In, In, In, const Reply& r)                                          { fail ("strategy_mgr::delStrategy", r); }
void doBackTest (In, In, In, In, In, In, const Reply& r)                                       { fail ("strategy_mgr::doBackTest", r); }
}
namespace tradeStrategy_mgr {
void getStrategyList (In, In, In, const Reply& r)                                              { fail ("tradeStrategy_mgr::getStrategyList", r); }
void addStrategy (In, In, In, In, unsigned, unsigned, In, In, const Reply& r)                  { fail ("tradeStrategy_mgr::addStrategy", r); }
void modifyStrategy (In, In, In, In, In, unsigned, unsigned, In, In, const Reply& r)           { fail ("tradeStrategy_mgr::modifyStrategy", r); }
void delStrategy (In, In, In, const std::vector<std::pair<std::string, std::string>>&, In, const Reply& r)  { fail ("tradeStrategy_mgr::delStrategy", r); }
void oprStrategy (In, In, In, In, unsigned, In, const Reply& r)                                { fail ("tradeStrategy_mgr::oprStrategy", r); }
void stopAllStrategy (In, In, In, const Reply& r)                                              { fail ("tradeStrategy_mgr::stopAllStrategy", r); }
}
namespace strategyTrade_data {
void getTradeStrategyListData (In, In, In, const Reply& r)                                     { fail ("strategyTrade_data::getTradeStrategyListData", r); }
void getStrategyTradeData (In, In, In, In, const Reply& r)                                     { fail ("strategyTrade_data::getStrategyTradeData", r); }
void getStrategyEarnings (In, In, In, In, const Reply& r)                                      { fail ("strategyTrade_data::getStrategyEarnings", r); }
void getTradeLogsWithStrategy (In, In, In, In, In, unsigned, const Reply& r, unsigned, unsigned)  { fail ("strategyTrade_data::getTradeLogsWithStrategy", r); }
void getOrderListWithStrategy (In, In, In, const Reply& r)                                     { fail ("strategyTrade_data::getOrderListWithStrategy", r); }
}
namespace strategy_factor {
void getXgfactor (In, const Reply& r)                                                          { fail ("strategy_factor::getXgfactor", r); }
void getBuyPriority (In, const Reply& r)                                                       { fail ("strategy_factor::getBuyPriority", r); }
void getSellRule (In, const Reply& r)                                                          { fail ("strategy_factor::getSellRule", r); }
void getStockResult (In, In, const Reply& r)                                                   { fail ("strategy_factor::getStockResult", r); }
}
namespace xgcl {
void getRevenue (In, In, const std::vector<std::string>&, const Reply& r)                      { fail ("xgcl::getRevenue", r); }
void getProfitReport (In, In, In, const Reply& r)                                              { fail ("xgcl::getProfitReport", r); }
void getBackTest (In, In, In, const Reply& r)                                                  { fail ("xgcl::getBackTest", r); }
void getPosition (In, In, In, const Reply& r)                                                  { fail ("xgcl::getPosition", r); }
void getPositionHistory (In, In, In, In, In, In, bool, const Reply& r, int, int)               { fail ("xgcl::getPositionHistory", r); }
void getTradeDetail (In, In, In, In, In, In, bool, const Reply& r, int, int)                   { fail ("xgcl::getTradeDetail", r); }
void getTradeDetailHis (In, In, In, In, bool, In, In, const Reply& r, std::uint32_t, std::uint32_t)  { fail ("xgcl::getTradeDetailHis", r); }

void subSSE (In userId, In mac, const Event& event)
{
    Service::get().subscribe ("xgcl", userId, mac, event == nullptr ? Reply() : [event] (In text, In, mdlink::getter_indicator) { event (text); });
}
void unsubSE (In userId, In mac)                                                               { Service::get().unsubscribe ("xgcl", userId, mac); }
}
namespace yxhd { void QNdata_getZhanJi (std::int64_t, const mdlink::Reply& r)                  { fail ("yxhd::QNdata_getZhanJi", r); } }
