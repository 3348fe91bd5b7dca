#pragma once

// Content of the window "区域统计": what an interval of bars amounts to, and four buttons that move its ends. Whoever opened it
// hears of them and gives it the bars anew. Message thread.

#include <functional>
#include <memory>
#include <vector>

#include "data/kline/CK_Data.h"
#include "widgets/looks/Fonts.h"

class QN_KStatistics : public juce::Component
{
public:
    enum Direction { startEarlier = 2, startLater, endEarlier, endLater };

    explicit QN_KStatistics (const v1::ObjInfo&);

    std::function<void (int direction)> onDirection;
    void setBars (std::vector<KBar>, int exRight);              // oldest first; none: nothing changes. CK_Data::ExRight of their prices
    juce::String getText (const juce::String& caption) const;   // as shown beside it

    void paint (juce::Graphics&) override;
    void resized() override;

private:
    struct Row { juce::String caption, text; juce::Colour colour; };

    const v1::ObjInfo instrument;
    std::vector<Row> rows;                                      // two dates, the number of bars, the figures
    std::vector<std::unique_ptr<juce::ArrowButton>> arrows;
    const juce::Font font { makeYaHeiFont (16.0f) };
};
