// Drawn lines in the cloud, usage records, diagnosis reports, updates and the error log.

#include "mdlink/usage.h"

#include <filesystem>
#include <fstream>

#include "mdlink/market/BuiltInMarket.h"
#include "mdlink/market/Configuration.h"
#include "mdlink/market/TradingDays.h"
#include "mdlink/services/Service.h"
#include "sys/Files.h"

using namespace mdlink::services;

namespace hxfx {

void upload (mdlink::In category, mdlink::In key, std::int64_t milliseconds, mdlink::In content,
             const mdlink::Reply& reply)
{
    Service::get().ask ("hxfx::upload", { category, key, std::to_string (milliseconds), content }, reply,
                        [&] (Service& s)
    {
        const auto user = s.signedIn();
        if (! user)
            return refused (4, "请先登录");
        s.keepFile ("user/" + user.id() + "/cloud/" + sys::pathPart (key), content.empty() ? std::nullopt : std::optional (content));
        return accepted();
    });
}

}

namespace mdlink {

// They hold phone numbers: nothing is kept.
void QNdata_postAccRecords (In events)
{
    Service::get().tell ("QNdata_postAccRecords", { events }, [&] (Service&)
    {
        if (! json::parse (events, nullptr, false).is_array())
            qnlog::QNLogErr ("usage records are no JSON array");
    });
}

void QNdata_upload (In name, In text)
{
    Service::get().tell ("QNdata_upload", { name, text }, [&] (Service& s)
    {
        s.keepFile ("diagnosis/" + sys::pathPart (name), text);
    });
}

}

namespace upgrade {

void requestUpgrade (mdlink::In request, const mdlink::Reply& reply)
{
    Service::get().ask ("upgrade::requestUpgrade", { request }, reply,
                        [] (Service&)
    {
        // upgrade={"code":0,"data":{"sjb":{…}}} under [services]: an offer, for tests
        const auto offer = json::parse (mdlink::market::configured ("services", "upgrade"), nullptr, false);
        return offer.is_object() ? offer : json { { "code", 0 }, { "data", json::object() } };
    });
}

}

namespace qnlog {

// Called from anywhere, also while the layer ends: writes and never asks the service.
void QNLogErr (mdlink::In line)
{
    static std::mutex mutex;
    constexpr std::uintmax_t largest = 1 << 20;
    auto& market = mdlink::market::BuiltInMarket::unstarted();
    const auto file = market.file ("errors.log");
    if (file.empty())
        return;
    std::lock_guard lock (mutex);
    std::error_code error;
    sys::makeFolder (std::filesystem::path (file).parent_path());
    if (const auto size = std::filesystem::file_size (file, error); ! error && size > largest)
        std::filesystem::rename (file, file + ".old", error);
    auto text = mdlink::market::timeText (market.now()) + " " + line;
    for (char& c : text)
        if (c == '\n' || c == '\r')
            c = ' ';
    std::ofstream (file, std::ios::app) << text << "\n";
}

}
