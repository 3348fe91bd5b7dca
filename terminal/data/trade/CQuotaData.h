#pragma once

// Last prices of all A shares, for the value of what the trade session holds. Owned by the session; message thread.

#include <functional>
#include <memory>
#include <string>

#include "mdlink/quotes.h"

class CQuotaData
{
public:
    ~CQuotaData();

    void startQuotes (int sortField, bool descending);      // an earlier subscription ends
    void stopQuotes();

    std::function<void (const mdlink::UnionBlockSort::ReturnT&)> onQuotes;

private:
    std::shared_ptr<int> livenessToken = std::make_shared<int>();
    std::shared_ptr<IQuoteStock<mdlink::UnionBlockSort>> stream;
    std::string subscription;
};
