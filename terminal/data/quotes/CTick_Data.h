#pragma once

// Every trade of one stock's day, the oldest first, and the page of them that its panel shows. Owned by the panel; message thread.

#include <vector>

#include "data/quotes/RowWindow.h"
#include "data/quotes/StockStream.h"

class CTick_Data
{
public:
    struct Listener
    {
        virtual ~Listener() = default;
        virtual void onTickDataChanged() = 0;
    };

    virtual ~CTick_Data() = default;

    void setListener (Listener* panel)              { listener = panel; }
    void subscribe (const std::string& code);       // forgets the stock before; an empty code changes nothing

    void setRowCount (int rowsOfAPage)              { tell (window.setRows (rowsOfAPage, count())); }
    void pageUp()                                   { tell (window.pageUp (count())); }         // to older trades
    void pageDown()                                 { tell (window.pageDown (count())); }
    bool isAtTop() const                            { return window.isAtTop(); }
    bool isAtEnd() const                            { return window.isAtEnd (count()); }
    int getWindowStart() const                      { return window.getStart(); }
    virtual int count() const                       { return int (ticks.size()); }
    bool isWithoutTrades() const                    { return known && count() == 0; }           // not merely loading

    std::vector<v1::Tick> getVisibleTicks();
    double getPreClose() const                      { return preClose; }
    const v1::ObjInfo& getObjInfo() const           { return info; }
    juce::int64 handsOf (std::int64_t shares) const;            // rounded

    // Takes the place of what is stored between its first and its last trade.
    void mergeTicks (const std::vector<v1::Tick>& batch);

protected:
    virtual void openStream (const std::string& code);
    virtual void clear();
    void tell (bool changed)                        { if (changed && listener != nullptr) listener->onTickDataChanged(); }

    Listener* listener = nullptr;
    v1::ObjInfo info;
    double preClose = 0;
    bool known = false;                             // the market has answered
    RowWindow window;

private:
    std::vector<v1::Tick> ticks;
    StockStream<mdlink::FetchTicks> stream;
};
