#pragma once

// The user's stock groups at the service, and their local copy.

#include <map>
#include <string>
#include <vector>

#include "mdlink/records.h"
#include "mdlink/service.h"

namespace zxg {
using mdlink::In; using mdlink::Reply;
enum operateType : int { groupAdded = 0, groupDeleted = 1, groupChanged = 2 };
void getAll (In userId, In token, const Reply&);
void uploadGroup (In userId, In token, operateType, int groupId, In name, In version, const Reply&);
void uploadStockList (In userId, In token, int groupId, In codes /* joined by ","; "," = none */, const Reply&);
void setGroupSort (In userId, In token, const std::vector<int>& groupIds, const Reply&);
// The broker channel's own list; the int is always 0, the channel "tessIn".
void getStockList (In userId, In token, int zero, In channel, const Reply&);
void addStock     (In userId, In token, const std::vector<std::string>& codes, int zero, In channel, const Reply&);
void removeStock  (In userId, In token, const std::vector<std::string>& codes, int zero, In channel, const Reply&);
void subscribe (In key /* the user id */, const Reply&);                              // repeated
void unsubscribe (In key);
}
namespace v1 {                                // local cache; key = user name; message thread, answers in place
using mdlink::In;
void QNdata_getMyStockGroups (In key, std::vector<std::string>& names);
void QNdata_getMyStockInfoWithName (In key, In group, int limit, std::vector<ObjInfo>&);
void QNdata_clearMyStockInfo (In key);
void QNdata_putMyStock (In key, const std::map<std::string, std::vector<Minimal>>& groups);  // replaces all at once
}
namespace mdlink { void QNdata_getLiShiShouYiTongJi (In code, const Reply&); }
