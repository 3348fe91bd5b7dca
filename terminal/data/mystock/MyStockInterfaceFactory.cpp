/*
 * Chooses the store by the broker channel's flag, or by its id where the flag is empty; other
 * channels get the base class.
 */
#include "data/mystock/MyStockInterfaceFactory.h"

#include "data/mystock/MyStockOperTessin.h"
#include "sys/Files.h"

std::shared_ptr<MyStockInterFaceBase> MyStockInterfaceFactory::create()
{
    const auto& channel = sys::brokerChannel();
    if ((channel.flag.empty() ? channel.id : channel.flag) == "tessin")
        return std::make_shared<MyStockOperTessin>();
    return std::make_shared<MyStockInterFaceBase>();
}
