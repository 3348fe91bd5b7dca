// Requests with one answer: K-lines, money-flow bars, past minutes, calendar, time.

#include "mdlink/market/Requests.h"

#include "mdlink/instruments.h"
#include "mdlink/kline.h"
#include "mdlink/market/Bars.h"
#include "mdlink/mdlink.h"

namespace mdlink {

using namespace market;

void market::answerText (const char* operation, const std::string& code, const ServiceCallback& callback,
                         std::function<std::pair<std::string, getter_indicator>()> make)
{
    if (callback == nullptr)
        return;
    BuiltInMarket::get().answer<std::string> ({ 0, operation, code, {} },
        [callback] (const std::string& text, getter_indicator indicator) { callback (text, {}, indicator); },
            std::move (make));
}

void GetKline (const la::OnceCandlestick& request, const KlineCallback& callback)
{
    auto& market = BuiltInMarket::get();
    market.answer<veltra::CandleStick> ({ 0, "GetKline", request.head.code, request }, callback,
                                        [request, now = market.moment()]
    {
        const auto bars = barsOf (now, request.head, { request.count, request.time });
        return std::pair (toCandles (now, request.head, bars), bars.older ? indicatorDone : indicatorFailed);
    });
}

void GetFundK (const la::OnceCandlestick& request, const FundKCallback& callback)
{
    auto& market = BuiltInMarket::get();
    market.answer<veltra::FundFlowCandleStickResponse> ({ 0, "GetFundK", request.head.code, request }, callback,
                                                        [request, now = market.moment()]
    {
        const auto bars = barsOf (now, request.head, { request.count, request.time, 0, true });
        return std::pair (toFlows (now, request.head, bars), bars.older ? indicatorDone : indicatorFailed);
    });
}

void getHisMin (const std::string& code, std::int64_t day, const MinCallback& callback)
{
    auto& market = BuiltInMarket::get();
    market.answer<veltra::MinChart> ({ 0, "getHisMin", code, {} }, callback, [code, day, now = market.moment()]
    {
        return std::pair (pastMinutes (now, code, day), indicatorDone);
    });
}

void QNdata_getTime (const ServiceCallback& callback)
{
    answerText ("QNdata_getTime", "", callback,
                [now = BuiltInMarket::get().now()] { return std::pair (std::to_string (now), indicatorDone); });
}

}

namespace calendar {

using namespace mdlink::market;

static std::string tradingDays (std::int64_t from, int last)
{
    int day = days::upTo (from);
    if (day < 0 || days::midnight (day) < midnightOf (from))
        ++day;
    std::string text;
    for (; day <= last; ++day)
        text += (text.empty() ? "\"" : ",\"") + dateText (days::midnight (day)) + "\"";
    return "{\"data\":[" + text + "]}";
}

void QNdata_getCalendarData (const std::string& from, const mdlink::ServiceCallback& callback)
{
    answerText ("calendar::QNdata_getCalendarData", "", callback,
                [from = timeFrom (from), day = BuiltInMarket::get().moment().phase.day]
    {
        return std::pair (tradingDays (from, day), mdlink::indicatorDone);
    });
}

namespace {

class NewDays final : public Subscription
{
public:
    explicit NewDays (const mdlink::ServiceCallback& c) : callback (c) {}

    void advance (const Moment& to) override
    {
        if (to.phase.day > day)
            answerText ("calendar::subscribe", "", callback,
                        [last = to.phase.day] { return std::pair (tradingDays (0, last), mdlink::indicatorDone); });
        day = to.phase.day;
    }
    std::type_index kind () const override                     { return typeid (NewDays); }
    void push (const void*, mdlink::getter_indicator) override {}

    const mdlink::ServiceCallback callback;
    int day = 0;
};

}

void subscribe (const mdlink::ServiceCallback& callback)
{
    auto& market = BuiltInMarket::get();
    const auto subscription = std::make_shared<NewDays> (callback);
    subscription->day = market.moment().phase.day;
    market.add (subscription);
}

}
