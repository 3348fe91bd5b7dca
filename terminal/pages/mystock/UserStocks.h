#pragma once

// The user's groups and stocks, as these pages ask for them. Message thread.

#include "data/mystock/my_stock_interface_mgr.h"

inline my_stock_interface_mgr& store()           { return *my_stock_interface_mgr::getInstance(); }
