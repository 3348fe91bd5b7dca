/*
 * Holds one subscription to the sorted share list and hands its completed answers to onQuotes.
 * startQuotes() replaces an earlier subscription, and a broken one is started again with the same
 * field and order.
 */
#include "data/trade/CQuotaData.h"

#include "data/Answer.h"

static const std::string allShares = "qn_1_sec_8";          // Shanghai and Shenzhen A shares

CQuotaData::~CQuotaData()
{
    // Goes first, so that a callback arriving during the unsubscribing already finds its owner
    // expired.
    livenessToken.reset();
    stopQuotes();
}

void CQuotaData::startQuotes (int sortField, bool descending)
{
    // Must come before stream and subscription are overwritten, as both are needed to unsubscribe.
    stopQuotes();

    la::Sort request;                                       // all rows, also of shares that are listed later
    request.code = allShares;
    request.sortField = sortField;
    request.descending = descending;
    stream = IQuoteStock<mdlink::UnionBlockSort>::get (request);
    if (stream == nullptr)
        return;

    subscription = stream->subscribe ([this, sortField, descending, owner = std::weak_ptr<void> (livenessToken)]
                                      (const mdlink::UnionBlockSort::ReturnT& prices, mdlink::getter_indicator indicator)
    {
        if (indicator == mdlink::indicatorBroken)
            callOwner (owner, [=, this] { startQuotes (sortField, descending); });
        else if (indicator == mdlink::indicatorDone && ! owner.expired())
            callOwner (owner, [this, prices] { if (onQuotes) onQuotes (prices); });
    }, Title().set (std::size_t (sortField)));
}

void CQuotaData::stopQuotes()
{
    if (stream != nullptr)
        stream->unsubscribe (subscription);
    // Makes a second stop do nothing.
    stream.reset();
}
