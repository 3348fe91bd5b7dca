/*
 * Declares requests about a user's messages, compliance reports and marketing content, and a
 * download into a folder. Most of them return nothing and hand the answer, with a status, to a
 * Reply. The message stream differs: it passes bare text to an Event, so no status arrives with
 * it.
 */
#pragma once

// Message center, message options, compliance, downloads and marketing content.

#include <cstdint>
#include <string>
#include <tuple>
#include <utility>
#include <vector>

#include "mdlink/service.h"

namespace zp_xxzx {                           // message center
using mdlink::In; using mdlink::Reply; using mdlink::Event;
void subSSE  (In userId /* may be empty */, In mac, const Event&);
// Two std::function objects cannot be compared, so only userId and mac can tell which subscription
// is meant.
void unsubSE (In userId, In mac, const Event&);
void requestXxzxData (In userId, In userName, In token, In kind, In keyword, const Reply&);
void clearData (In userId, In userName, In token, const Reply&);
void requestChangeRemind (In userId, In userName, In token, const Reply&);
}
namespace xxzx {                              // option = (identifier, name shown, not 0 = on)
using Options = std::vector<std::tuple<std::string, std::string, std::int32_t>>;
// Takes the same list type that getMsgOption returns, so a list read there can be edited and
// passed back.
void setMsgOption (mdlink::In token, const Options&, const mdlink::Reply&);
Options getMsgOption (mdlink::In token);      // answers in place
}
namespace hgfk {                              // compliance
using mdlink::In; using mdlink::Reply;
void queryRiskRule (In userId, In userName, In token, const Reply&);
// The user id travels inside fields here, not as an argument of its own.
void uploadFileReport (const std::pair<std::string, std::string>& file,               // ("file", full path)
                       const std::vector<std::pair<std::string, std::string>>& fields,// [("userId", user id)]
                       In userName, In token, const Reply&);
void getUploadReportStatus (In userId, In userName, In token, const Reply&);
void getDownloadAddress (In userId, In userName, In token, const Reply&);
}
namespace mdlink { void QNdata_download (In address, In folder, const Reply&, bool reserved /* false */); }
namespace yxhd {                              // marketing content
// The user id is a number here, not text as in the calls above, and no token goes with it.
void QNdata_getZhanJi (std::int64_t userId, const mdlink::Reply&);
void QNdata_getADWithZhanJi (std::int64_t userId, const mdlink::Reply&);
}
