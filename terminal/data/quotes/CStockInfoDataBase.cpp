#include "data/quotes/CStockInfoDataBase.h"

#include "mdlink/instruments.h"

CStockInfoDataBase::~CStockInfoDataBase()
{
    lifeToken.reset();
    stock.end();
    block.end();
}

void CStockInfoDataBase::setStockCode (const std::string& code, bool)
{
    if (code.empty()) return;
    stock.end();
    clearQuote();
    v1::ObjInfo found;
    v1::QNdata_GetGoodsinfo (found, code, 0);
    const std::lock_guard guard (lock);
    objInfo = std::move (found);
}

void CStockInfoDataBase::setBlockCode (const std::string& code)
{
    if (code.empty()) return;
    block.end();
    clearBlockQuote();
    v1::stBlock found;
    v1::QNdata_GetBlockInfo (code, found);
    const std::lock_guard guard (lock);
    blockInfo = std::move (found);
}

void CStockInfoDataBase::Subscription::begin (const std::string& code, const Stream::Callback& callback, const Title& columns)
{
    end();
    stream = Stream::get (code);
    if (stream != nullptr) id = stream->subscribe (callback, columns);
}

void CStockInfoDataBase::Subscription::end()
{
    if (stream != nullptr && ! id.empty()) stream->unsubscribe (id);
    id.clear();
    stream.reset();
}
