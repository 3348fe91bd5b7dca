#pragma once

// A quotation list of codes that its owner hands over: a stock group, the result of a strategy. The market still sorts
// it: a ranking of all instruments runs beside the list, and the list takes its order from there.

#include "quotelist/CQuotationWithHistory.h"

class CQuotationViewWithResult : public CQuotationWithHistory
{
public:
    CQuotationViewWithResult (const juce::String& componentName, const juce::String& secondName,
                              PageState callback = {});
    ~CQuotationViewWithResult() override;

    std::function<void (const Codes&)> sortedCodesHandler;               // the whole list, after each new order
    std::function<void (const Codes&)> visibleCodesHandler;              // after scrolling
    // columns whose values only the owner has
    std::function<void (int fieldId, bool descending, Codes& out)> ownerSortHandler;

    void setStockList (const Codes&);
    void sortBy (int fieldId, bool descending);
    void setPageProperties (const juce::var&) override;

protected:
    void visibleRangeChanged() override;
    void tableSortOrderChanged (CTableView*, int columnId, bool forwards) override;

private:
    void requestServerSort (int fieldId, bool descending);
    void takeRanking();

    struct Ranking final : ns_quote::CQuotationData::Listener
    {
        explicit Ranking (CQuotationViewWithResult& l) : list (l) {}
        void rowsChanged() override                      { list.takeRanking(); }
        void quoteChanged (const std::string&) override  {}
        CQuotationViewWithResult& list;
    };

    Ranking ranking { *this };
    std::shared_ptr<ns_quote::CQuotationData> sortCache = std::make_shared<ns_quote::CQuotationData>();
};

// The list in the order of the ranking. Codes that the ranking lacks stand behind it, or in front.
std::vector<std::string> mergeSortOrder (std::vector<std::string> list, std::vector<std::string> ranking,
                                         bool rankedFirst);
