#include <stdexcept>
#include <type_traits>

#include "mdlink/market/BuiltInMarket.h"
#include "mdlink/market/Feeds.h"

namespace mdlink::market {

namespace {

template <class T> class StreamSubscription final : public Subscription
{
public:
    using Record = typename T::ReturnT;
    using Callback = typename IQuoteStock<T>::Callback;

    StreamSubscription (const typename T::Request& r, const Callback& c) : request (r), callback (c)  { code = r.code; }

    void advance (const Moment& to) override
    {
        const std::lock_guard lock (serving);
        if (served && (to.phase.day < last.phase.day || (to.phase.day == last.phase.day && to.phase.second <= last.phase.second)))
            return;
        Record record;
        getter_indicator indicator = indicatorDone;
        if (feed.next (request, served ? &last : nullptr, to, record, indicator))
            deliver (std::make_shared<const Record> (std::move (record)), indicator);
        last = to;
        served = true;
    }

    std::type_index kind () const override                             { return typeid (T); }
    void push (const void* record, getter_indicator indicator) override
    {
        deliver (std::make_shared<const Record> (*static_cast<const Record*> (record)), indicator);
    }

private:
    void deliver (std::shared_ptr<const Record> record, getter_indicator indicator)
    {
        if (callback == nullptr)
            return;
        auto item = std::make_shared<WaitingFor<Record>> (callback,
                [record, indicator] { return std::pair (*record, indicator); });
        item->info.operation = Feed<T>::name;
        item->info.code = code;
        if constexpr (std::is_same_v<T, FetchCandleStick>)
            item->info.kline.head = request;
        item->alive = alive;
        BuiltInMarket::get().deliveries.add (std::move (item));
    }

    const typename T::Request request;
    const Callback callback;
    std::mutex serving;
    Feed<T> feed;
    Moment last;
    bool served = false;
};

template <class T> class Stream final : public IQuoteStock<T>
{
public:
    explicit Stream (const typename T::Request& r) : request (r) {}

    std::string subscribe (const typename IQuoteStock<T>::Callback& callback, const Title&) override
    {
        auto& market = BuiltInMarket::get();
        auto subscription = std::make_shared<StreamSubscription<T>> (request, callback);
        if (! std::is_same_v<T, FetchCandleStick>)
        {
            if (market.running())
                subscription->advance (market.moment());
            return market.add (subscription);
        }

        // The bars of an index are sums over its members: whoever subscribes does not wait for them.
        const auto id = market.add (subscription);
        if (! market.running())
            return id;
        auto& deliveries = market.deliveries;
        deliveries.expect();
        const std::shared_ptr<void> done (nullptr, [&deliveries] (void*) { deliveries.fulfilled(); });
        deliveries.run ([subscription, done, now = market.moment()]
        {
            if (*subscription->alive)
                subscription->advance (now);
        });
        return id;
    }

    void unsubscribe (const std::string& id) override                  { BuiltInMarket::get().remove (id); }

private:
    const typename T::Request request;
};

}

template <class T> std::shared_ptr<IQuoteStock<T>> openStream (const typename T::Request& request)
{
    if (BuiltInMarket::get().refused (Feed<T>::name, request.code))
    {
        if (std::is_same_v<T, FetchCandleStick> || std::is_same_v<T, FetchMinData>)
            return nullptr;
        throw std::runtime_error (std::string (Feed<T>::name) + " refused");
    }
    return std::make_shared<Stream<T>> (request);
}

template <class T> void push (const std::string& code, const typename T::ReturnT& record, getter_indicator indicator)
{
    for (const auto& stream : BuiltInMarket::get().subscriptions())
        if (stream->kind() == typeid (T) && stream->code == code)
            stream->push (&record, indicator);
}

template void push<FetchFullQuote>   (const std::string&, const veltra::FullQuote&, getter_indicator);
template void push<FundFullQuote>    (const std::string&, const veltra::BaseFundFlow&, getter_indicator);
template void push<FetchMinData>     (const std::string&, const veltra::MinChart&, getter_indicator);
template void push<FetchTicks>       (const std::string&, const veltra::Ticks&, getter_indicator);
template void push<FetchPriVol>      (const std::string&, const veltra::PriceVolume&, getter_indicator);
template void push<FetchCandleStick> (const std::string&, const veltra::CandleStick&, getter_indicator);
template void push<UnionBlockSort>   (const std::string&, const UnionBlockSort::ReturnT&, getter_indicator);

}

template <class T> std::shared_ptr<IQuoteStock<T>> IQuoteStock<T>::get (const typename T::Request& request)
{
    return mdlink::market::openStream<T> (request);
}

template struct IQuoteStock<mdlink::FetchFullQuote>;
template struct IQuoteStock<mdlink::FundFullQuote>;
template struct IQuoteStock<mdlink::FetchMinData>;
template struct IQuoteStock<mdlink::FetchTicks>;
template struct IQuoteStock<mdlink::FetchPriVol>;
template struct IQuoteStock<mdlink::FetchCandleStick>;
template struct IQuoteStock<mdlink::UnionBlockSort>;
