#pragma once

// Instruments, sectors, search, recently viewed stocks, news, capital, trading days and stock pools.

#include <cstdint>
#include <functional>
#include <list>
#include <map>
#include <memory>
#include <string>
#include <unordered_map>
#include <utility>
#include <vector>

#include "mdlink/records.h"
#include "mdlink/types.h"

namespace v1 {
void QNdata_GetGoodsinfo (ObjInfo& out, const std::string& code, int step);    // step 0 this one, 1 next, -1 previous
std::string QNdata_GetCNName (const std::string& code);
std::string QNdata_getIndexStockWithCode (const std::string& code);            // index of its market
std::list<std::shared_ptr<Financial>> QNdata_getFin (const std::vector<std::string>& codes);

void QNdata_GetBlockInfo (const std::string& id, stBlock& out);                // block id, market code, sector or index code
int  QNdata_GetBlockInfoWithType (int type, std::vector<stBlock>& out);        // 1 industry, 2 concept, 3 region; count
void QNdata_getRelationBlockWithObj (const std::string& code, std::vector<stBlock>& out);
void QNdata_marketWithstock (const std::string& code, stBlock& out);
void QNdata_industryWithstock (const std::string& code, stBlock& out, bool reserved);   // reserved: false

void QNdata_updateFunctionKeyInfo (const std::vector<std::string>& keys, const std::vector<std::string>& captions, int category);
void QNdata_updateFormulaInfo (const std::vector<std::string>& initials, const std::vector<std::string>& names, int category);
std::vector<ObjInfo> QNdata_SpiritChange (const std::string& text, int limit, int mask);

void QNdata_getRecentBrowse (int weekday, std::vector<ObjInfo>& out, int limit);        // 0 = Sunday
void QNdata_putRecentBrowseInfo (int weekday, const std::vector<ObjInfo>&);
void QNdata_delRecentBrowse ();

// By the time of the day's bar in milliseconds since 1970: title and address, latest first.
using NewsAnswer = std::unordered_map<std::uint64_t, std::list<std::pair<std::string, std::string>>>;
void QNdata_getNews (const std::string& code, const std::function<void (const std::string& code, const NewsAnswer&)>&);
}
namespace mdlink {
std::int64_t QNdata_getCapital (const std::string& code, std::int64_t time);                        // circulating shares; 0 = unknown
void QNdata_getStockCapital (const std::string& code, std::map<std::string, std::int64_t>& out);    // "2023-06-01": shares from then on
}
namespace calendar {
void QNdata_getCalendarData (const std::string& from, const mdlink::ServiceCallback&);              // "2024-01-31"
void subscribe (const mdlink::ServiceCallback&);
}
namespace xldj {
void getResult (const mdlink::ServiceCallback&);
void getResultToBack (int resultId, const mdlink::ServiceCallback&);                                // 1 or more
}
