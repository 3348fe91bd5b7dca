#pragma once

// What the streams of a quotation list brought and the list does not show yet. Private to CQuotationData.

#include <mutex>

#include "data/quotes/CQuotationData.h"

namespace ns_quote {

inline const std::string& codeOf (const std::shared_ptr<quote_data::stFullQuote>& row)   { return row->dyna.code; }
inline const std::string& codeOf (const v1::FundFlow& flow)                              { return flow.code; }

// The newest record of each code, in the order in which the codes came.
template <class Record> class Latest
{
public:
    void put (Record record)
    {
        const auto [place, isNew] = places.try_emplace (codeOf (record), records.size());
        if (isNew)
            records.push_back (std::move (record));
        else
            records[place->second] = std::move (record);
    }

    void putAll (Latest&& other)
    {
        if (records.empty())
            *this = std::move (other);
        else
            for (auto& record : other.records)
                put (std::move (record));
    }

    const Record* find (const std::string& code) const
    {
        const auto place = places.find (code);
        return place == places.end() ? nullptr : &records[place->second];
    }

    std::vector<Record> records;

private:
    std::unordered_map<std::string, size_t> places;
};

struct CQuotationData::Updates
{
    Latest<std::shared_ptr<quote_data::stFullQuote>> quotes;
    Latest<v1::FundFlow> fundFlows;
    std::shared_ptr<mdlink::UnionBlockSort::ReturnT> ranking;
    std::uint64_t rankingNumber = 0;
    bool clear = false;
    double since = 0;                            // when the first of it came, in milliseconds; 0: there is none
};

struct CQuotationData::Inbox
{
    // On a stream's thread: notes what came, and calls the owner once for all that comes until it looks.
    template <class Note> void add (const std::weak_ptr<CQuotationData>& owner, Note note)
    {
        {
            const std::lock_guard guard (lock);
            note (content);
            if (std::exchange (announced, true))
                return;
            content.since = juce::Time::getMillisecondCounterHiRes();
        }
        juce::MessageManager::callAsync ([owner] { if (const auto alive = owner.lock()) alive->showWhenDue(); });
    }

    Updates take()
    {
        const std::lock_guard guard (lock);
        announced = false;
        return std::exchange (content, {});
    }

private:
    std::mutex lock;
    Updates content;
    bool announced = false;
};

}
