// Until the services have landed: calls that answer nothing.

#include "mdlink/account.h"

using mdlink::In;
using mdlink::Reply;
#define NOT_YET __attribute__ ((weak))

namespace mdlink {
NOT_YET void QNdata_post (In, std::uint32_t, In, In, const Reply&) {}
NOT_YET void QNdata_get (In, std::uint32_t, In, const Reply&) {}
NOT_YET void QNdata_getTagWithUser2 (In, const Reply&) {}
NOT_YET void QNdata_getRefineTag (In, const Reply&) {}
NOT_YET void WaitForConnected2 (In, In, const std::function<void (bool)>&, std::int64_t, bool) {}
NOT_YET std::string sm4Encrypt (In plain) { return plain; }
NOT_YET std::string sm4Decrypt (In cipher) { return cipher; }
}
namespace credit {
NOT_YET void login (In, In, In, In, In, In, const Reply&) {}
NOT_YET void refreshToken (In, In, In, In, In, const Reply&) {}
}
namespace broker { NOT_YET void getTradeAccount (In, const Reply&) {} }
namespace zp_site { NOT_YET void getSiteList (int, const Reply&, unsigned, unsigned) {} }
