#pragma once

// One live stream of the stock that somebody shows just now. What comes reaches its owner on the message thread, and never
// after the owner went on to another stock or is gone; failed updates are dropped. Message thread.

#include <functional>
#include <memory>
#include <string>

#include "data/Answer.h"
#include "data/quotes/CNetQuoteMgr.h"

template <class Kind>
class StockStream
{
public:
    using Record = typename Kind::ReturnT;

    void follow (const std::string& code, std::function<void (const Record&)> take)
    {
        stop();
        token = std::make_shared<int>();
        stream = std::make_unique<Stream> (code, [owner = std::weak_ptr<void> (token), take = std::make_shared<decltype (take)> (std::move (take))]
                                           (const Record& record, mdlink::getter_indicator indicator)
        {
            if (indicator == mdlink::indicatorDone)
                callOwner (owner, [take, record] { (*take) (record); });
        }, Title().set());
    }

    void stop()
    {
        token.reset();
        stream.reset();
    }

private:
    using Stream = ns_quote::CNetQuoteMgr<IQuoteStock<Kind>>;

    std::shared_ptr<void> token;
    std::unique_ptr<Stream> stream;
};
