#pragma once

// Strategies, their trades, catalogues, selection and figures.
// mac: network adapter address, hexadecimal digits, may be empty

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "mdlink/service.h"

namespace strategy_mgr {                      // selection strategies and back-tests
using mdlink::In; using mdlink::Reply;
void getStrategyList (In userId, In userName, In token, const Reply&);
void saveStrategy (In userId, In userName, In token, In name, unsigned kind, In tiaoJianTree, In huiCeTree,
                   In tiaoJianSelectTree, In standardLine, In mac, const Reply&);     // adds, or changes by name
void delStrategy (In userId, In userName, In token, In strategyId, In mac, const Reply&);
void doBackTest (In userId, In userName, In token, In conditions, In rules, In mac, const Reply&);
}
namespace tradeStrategy_mgr {                 // trades; zxfa = id of the selection strategy that the trade runs
using mdlink::In; using mdlink::Reply;
void getStrategyList (In userId, In userName, In token, const Reply&);
void addStrategy (In userId, In userName, In token, In jymc, unsigned xzlj, unsigned ywlx, In zxfa, In mac, const Reply&);
void modifyStrategy (In userId, In userName, In token, In id, In jymc, unsigned xzlj, unsigned ywlx, In zxfa,
                     In mac, const Reply&);
void delStrategy (In userId, In userName, In token,
                  const std::vector<std::pair<std::string, std::string>>& idAndZxfa, In mac, const Reply&);
void oprStrategy (In userId, In userName, In token, In id, unsigned start /* 1, stop 0 */, In mac, const Reply&);
void stopAllStrategy (In userId, In userName, In token, const Reply&);
}
namespace strategyTrade_data {                // figures of running trades; planId = zxfa, may be empty
using mdlink::In; using mdlink::Reply;
void getTradeStrategyListData (In userId, In userName, In token, const Reply&);
void getStrategyTradeData (In userId, In userName, In token, In planId, const Reply&);
void getStrategyEarnings  (In userId, In userName, In token, In planId, const Reply&);
void getTradeLogsWithStrategy (In userName, In token, In planId, In date, In startDate,
                               unsigned levels /* 1 INFO, 2 WARNING, 4 ERROR */, const Reply&,
                               unsigned page, unsigned size);                         // 1, 20000
void getOrderListWithStrategy (In userName, In token, In planId, const Reply&);
}
namespace strategy_factor {                   // catalogues and stock selection
using mdlink::In; using mdlink::Reply;
void getXgfactor    (In userId, const Reply&);
void getBuyPriority (In userId, const Reply&);
void getSellRule    (In userId, const Reply&);
void getStockResult (In userId, In conditions, const Reply&);
}
namespace xgcl {                              // figures of selection strategies; dates "2024-01-05" or empty
using mdlink::In; using mdlink::Reply; using mdlink::Event;
void getRevenue (In userName, In token, const std::vector<std::string>& ids, const Reply&);
void getProfitReport (In userName, In token, In id, const Reply&);
void getBackTest (In userName, In token, In reportId, const Reply&);
void getPosition (In userName, In token, In id, const Reply&);
void getPositionHistory (In userName, In token, In id, In from, In to, In sortField, bool ascending,
                         const Reply&, int page, int size);                           // "buyTime", 1, 2000
void getTradeDetail     (In userName, In token, In id, In from, In to, In sortField, bool ascending,
                         const Reply&, int page, int size);                           // "ctime", 1, 2000
void getTradeDetailHis (In userName, In token, In reportId, In sortKey, bool ascending, In from, In to,
                        const Reply&, std::uint32_t page, std::uint32_t size);        // size 10
void subSSE  (In userId, In mac, const Event&);                                       // repeated
void unsubSE (In userId, In mac, const Event&);                                       // never called back
}
