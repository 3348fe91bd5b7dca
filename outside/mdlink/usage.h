#pragma once

// Drawn lines in the cloud, usage records, update requests and the error log.

#include <cstdint>
#include <string>

#include "mdlink/service.h"

namespace hxfx {                              // drawn lines and line options; category always empty
void upload (mdlink::In category, mdlink::In key, std::int64_t milliseconds, mdlink::In content, const mdlink::Reply&);
}
namespace mdlink {
void QNdata_postAccRecords (In events);       // JSON array of up to 100 usage events; no reply
void QNdata_upload (In name, In text);        // diagnosis report; no reply
}
namespace upgrade { void requestUpgrade (mdlink::In request /* empty */, const mdlink::Reply&); }
namespace qnlog   { void QNLogErr (mdlink::In line); }
