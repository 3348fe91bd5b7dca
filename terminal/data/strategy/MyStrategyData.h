#pragma once

// The rows of "我的策略": the user's selection strategies with what they have earned, which of them are ticked, and in which order
// they stand. Lives as long as the program; its figures stay between visits of the page. Message thread.

#include <functional>
#include <limits>
#include <memory>
#include <string>
#include <vector>

#include "data/CallbackList.h"
#include "data/strategy/StrategyRequests.h"
#include "data/strategy/XgStrategyRecord.h"
#include "settings/SingleInstance.h"

struct MyStrategyItem : XgStrategyRecord
{
    static constexpr double unknown = std::numeric_limits<double>::quiet_NaN();

    MyStrategyItem() = default;
    explicit MyStrategyItem (const XgStrategyRecord& record) : XgStrategyRecord (record)    {}

    bool ticked = false;
    double todayYield = unknown, yield = unknown, maxRetreat = unknown;             // fractions
};

class MyStrategyData final : public SingleInstance<MyStrategyData>
{
public:
    using Codes = std::vector<std::string>;

    CallbackList<> onRowsChanged;
    CallbackList<int> onRowChanged;
    CallbackList<> onFiguresChanged;                            // of all rows: their order may rest on them

    void reload();                                              // from the user's list; then asks for the figures
    void requestRevenue();                                      // those of this moment
    Codes getCodes() const;                                     // in the order of the rows
    const MyStrategyItem& getItem (int row) const;              // an empty one outside the list
    const MyStrategyItem& findByCode (const juce::String& id) const;
    void sort (int fieldId, bool largestFirst);

    void setAllTicked (bool);
    void toggleTicked (int row);
    bool isAllTicked() const                                    { return allTicked; }
    std::vector<MyStrategyItem> getTicked() const;

private:
    friend class SingleInstance<MyStrategyData>;
    MyStrategyData();

    void takeRevenue (const std::string& answer);

    std::vector<MyStrategyItem> rows;
    bool allTicked = false;
    StrategyRequests revenueRequests;

    std::shared_ptr<void> alive = std::make_shared<int>();      // for the list of strategies
};
