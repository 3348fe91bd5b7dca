/*
 * Keeps one stream open per index code and turns its updates into entries of a shared map. A
 * stream callback writes market status and time straight into atomics, then passes the quote
 * through callOwner to be stored under quotesLock. Listeners are told the code alone and fetch the
 * figures with getQuote.
 */
#include "data/quotes/Global_QuoteDataMgr.h"

#include <algorithm>

#include "data/Answer.h"
#include "data/quotes/RowFields.h"
#include "mdlink/kline.h"
#include "mdlink/QuoteField.h"
#include "settings/Constants.h"

void Global_QuoteDataMgr::subscribeIndexQuotes()
{
    const auto take = [this, weak = std::weak_ptr<MarketState> (market)] (const veltra::FullQuote& update, auto)
    {
        const auto state = weak.lock();
        if (state == nullptr)
            return;

        const auto dyna = mdlink::helper::to_dyna (update);
        // Status and time follow this one index; updates of the other codes leave both as they
        // are.
        if (dyna.code == "SZ399001")
        {
            state->status = mdlink::helper::to_status (update);
            state->time = dyna.time;
        }
        callOwner (weak, [this, dyna] { storeIndexQuote (dyna); });
    };

    // The reference is the map slot itself, null on first use, so a repeated call opens no second
    // stream.
    for (auto& code : indexCodes)
        if (auto& subscription = subscriptions[code]; subscription == nullptr)
            subscription = std::make_shared<ns_quote::QuoteStream> (code, take, QuoteRequestMask);
}

void Global_QuoteDataMgr::storeIndexQuote (const v1::Dyna& dyna)
{
    {
        // The lock ends with this block, before listeners are told: the mutex is not recursive,
        // and a listener calling getQuote would deadlock.
        const std::lock_guard guard (quotesLock);
        quotes[dyna.code] = { dyna.code,
                              dyna.name,
                              getDynaField (dyna, QuoteField::lastPrice),
                              getDynaField (dyna, QuoteField::previousClose),
                              getDynaField (dyna, QuoteField::change),
                              getDynaField (dyna, QuoteField::changeRatio),
                              getDynaField (dyna, QuoteField::amount) };
    }
    const auto told = listeners;                 // one may leave while it is told
    for (auto* listener : told)
        if (std::find (listeners.begin(), listeners.end(), listener) != listeners.end())
            listener->onIndexQuote (dyna.code);
}

void Global_QuoteDataMgr::getQuote (const std::string& code, IndexQuote& out) const
{
    const std::lock_guard guard (quotesLock);
    if (const auto found = quotes.find (code); found != quotes.end())
        out = found->second;
}

void Global_QuoteDataMgr::addListener (Listener* listener)
{
    // Duplicates are refused, so a listener is told once per quote.
    if (listener != nullptr && std::find (listeners.begin(), listeners.end(), listener) == listeners.end())
        listeners.push_back (listener);
}

void Global_QuoteDataMgr::removeListener (Listener* listener)
{
    std::erase (listeners, listener);
}
