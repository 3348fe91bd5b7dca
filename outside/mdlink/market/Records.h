#pragma once

#include "mdlink/market/World.h"
#include "mdlink/records.h"

namespace mdlink::market {

v1::ObjInfo infoOf (const World&, int index);        // the record that callers get of an instrument

}
