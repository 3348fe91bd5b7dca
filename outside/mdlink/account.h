#pragma once

// Account service, sign-in, connection, ciphers, sites and agreements.

#include <cstdint>
#include <functional>
#include <string>

#include "mdlink/service.h"

namespace mdlink {
void QNdata_post (In host, std::uint32_t port, In path, In body, const Reply&);       // body: form text
void QNdata_get  (In host, std::uint32_t port, In pathAndQuery, const Reply&);
void QNdata_getTagWithUser2 (In phone, const Reply&);
void QNdata_getRefineTag (In userId, const Reply&);
// token: may be one that the program made itself; product: fixed text of the program, not looked at;
// seconds: longest wait (20); networkType: which of two ways, both work here.
void WaitForConnected2 (In token, In product, const std::function<void (bool connected)>&,
                        std::int64_t seconds, bool networkType);
void QNdata_initStex (const std::function<void (bool ready)>&, int seconds);          // pre-market data; 600
std::string sm4Encrypt (In plain);            // printable text
std::string sm4Decrypt (In cipher);           // broken text: ""; both answer in place
}
namespace credit {
using mdlink::In; using mdlink::Reply;
void login (In userName, In password, In tradeAccount, In channel, In deviceId, In mac, const Reply&);
void refreshToken (In userId, In refreshToken, In tradeAccount, In channel, In deviceId, const Reply&);
}
namespace broker  { void getTradeAccount (mdlink::In userId, const mdlink::Reply&); }
namespace zp_site {
void getSiteList (int kind /* 1 quote, 2 trade */, const mdlink::Reply&, unsigned page = 1, unsigned size = 100);
}
namespace zp_agreement {
using mdlink::In; using mdlink::Reply;
void getAgreement  (In userId, In userName, In token, const Reply&);
void signAgreement (In userId, In userName, In token, const Reply&);                  // signs all of them
}
