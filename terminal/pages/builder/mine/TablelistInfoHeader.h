#pragma once

// Above a list of chosen stocks: the day that they were chosen for, and how many there are. Its owner holds the data. Message thread.

#include <functional>

#include "widgets/dates/CDateBarDyna.h"

class CreateStrategyData;

class TablelistInfoHeader : public juce::Component
{
public:
    explicit TablelistInfoHeader (const CreateStrategyData&);

    std::function<void()> onDateChanged;
    std::function<bool()> canOpenCalendar;                      // empty: always

    void setCountPrefix (const juce::String& prefix)            { countPrefix = prefix; }
    void showDay();                                             // that of the stocks
    juce::int64 getSelectedDate() const;                        // midnight; 0: the latest trading day
    void setResultCount (int);                                  // 0 hides it

    void resized() override;

private:
    const CreateStrategyData& data;
    juce::String countPrefix { L"选股结果数：" };
    juce::Label countLabel;
    CDateBarDyna dateBar;
};
