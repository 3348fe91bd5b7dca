/*
 * Ties a subscription to the life of an object: the constructor finds the stream for a request and
 * subscribes, the destructor unsubscribes with the key it got. A stream that cannot be opened is
 * logged and not thrown on, so the holder then exists without ever calling back. The aliases at
 * the end fix the kind of data.
 */
#pragma once

// Holds one live stream: open from construction to destruction. Owned by whoever shows its data; message thread.

#include <exception>
#include <memory>
#include <string>

#include "mdlink/quotes.h"
#include "sys/Log.h"

namespace ns_quote {

template <class Stream, class Callback = typename Stream::Callback>
class CNetQuoteMgr
{
public:
    CNetQuoteMgr (const std::string& code, Callback callback, const Title& fields)
    {
        open (la::Base (code), callback, fields);
    }

    CNetQuoteMgr (const la::Sort& request, Callback callback, const Title& fields = Title().set (16))
    {
        open (request, callback, fields);
    }

    ~CNetQuoteMgr()
    {
        // Both are tested because `stream` is set before subscribe, which may throw: then there is
        // a stream but no key to give back.
        if (stream != nullptr && ! key.empty())
            stream->unsubscribe (key);
    }

    // A copy would hold the same key and unsubscribe it a second time, cutting off the other
    // holder.
    CNetQuoteMgr (const CNetQuoteMgr&) = delete;
    CNetQuoteMgr& operator= (const CNetQuoteMgr&) = delete;

private:
    // Shared by both constructors; the request needs a `code` member for the log.
    template <class Request> void open (const Request& request, const Callback& callback, const Title& fields)
    {
        try
        {
            stream = Stream::get (request);
            key = stream->subscribe (callback, fields);
        }
        catch (const std::exception& failure)
        {
            sys::logError ("no stream for " + request.code + ": " + failure.what());
        }
    }

    std::shared_ptr<Stream> stream;
    std::string key;
};

using QuoteStream    = CNetQuoteMgr<IQuoteStock<mdlink::FetchFullQuote>>;
using FundFlowStream = CNetQuoteMgr<IQuoteStock<mdlink::FundFullQuote>>;
using SortStream     = CNetQuoteMgr<IQuoteStock<mdlink::UnionBlockSort>>;

}
