#pragma once

// The stocks that a selection service chose, with what it says of each. Held by a shared pointer; message thread.

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "data/quotes/stFullQuote.h"
#include "mdlink/types.h"

class StockPoolData : public std::enable_shared_from_this<StockPoolData>
{
public:
    virtual ~StockPoolData() = default;

    std::function<void()> onDataReady;           // after each answer

    virtual void requestResult (int resultId);   // 0: the stocks of today; else an earlier result, kept as its text
    mdlink::ServiceCallback makeResultHandler(); // for other requests whose answers are stocks too

    void sortRecords (int fieldId, bool descending);         // positions and trades, 294 to 308
    void reorderByCodes (const std::vector<std::string>& codes);
    std::vector<std::string> getCodes() const;
    std::vector<std::shared_ptr<quote_data::stFullQuote>> getRows() const;
    const std::string& getResultText() const     { return resultText; }

protected:
    quote_data::QuoteRows records;
    std::string resultText;

private:
    mdlink::ServiceCallback bind (void (StockPoolData::*store) (const std::string&));
    void storeRecords (const std::string& answer);
    void storeText (const std::string& answer)   { resultText = answer; }
};
