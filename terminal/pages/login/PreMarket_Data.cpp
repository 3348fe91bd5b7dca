#include "pages/login/PreMarket_Data.h"

#include "data/Answer.h"
#include "mdlink/account.h"

static constexpr int longestDownload = 600;     // seconds

// The library does the work on threads of its own and gives it up when it ends: nobody has to wait for it here.
void PreMarket_Data::start()
{
    current = std::make_shared<char>();
    const auto answer = [this, request = std::weak_ptr<void> (current)] (bool ok)
    {
        callOwner (request, [this, ok] { finish (ok); });
    };
    try
    {
        mdlink::QNdata_initStex (answer, longestDownload);
    }
    catch (const std::exception&)
    {
        answer (false);
    }
}

void PreMarket_Data::finish (bool ok)
{
    if (listener != nullptr)
        ok ? listener->onPremarketLoaded() : listener->onPremarketFailed();
}
