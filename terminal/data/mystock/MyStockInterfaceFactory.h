#pragma once

// Picks the store of the stock groups by the broker channel that the program was installed for.

#include <memory>

#include "data/mystock/MyStockInterFaceBase.h"

struct MyStockInterfaceFactory
{
    static std::shared_ptr<MyStockInterFaceBase> create();
};
