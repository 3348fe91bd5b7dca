#pragma once

// A strategy's figures as tiles: each value above its label, as many in a line as the width allows. Its owner sizes it by
// getHeightForWidth and lays itself out anew when it is told of other values.

#include <functional>
#include <memory>
#include <utility>
#include <vector>

#include <juce_gui_basics/juce_gui_basics.h>

struct OverviewValue
{
    juce::String text { "--" };
    juce::Colour colour { 0xfff0f0f0 };
};

class CStrategyOverviewPart : public juce::Component
{
public:
    using Change = std::pair<int, OverviewValue>;

    CStrategyOverviewPart (std::vector<juce::String> labels, int wideIndex);

    void setValues (std::vector<OverviewValue>);
    void updateValues (const std::vector<Change>&);
    void setColumnWidth (int width)             { columnWidth = width; }
    int getHeightForWidth (int width) const;

    void paint (juce::Graphics&) override;

    std::function<void()> onChanged;

private:
    struct Tile { int index, x, y, width; };
    std::vector<Tile> layOut (int available) const;
    OverviewValue valueAt (int index) const;

    const std::vector<juce::String> labels;
    const int wideIndex;                        // the tile that grows with its texts
    std::vector<OverviewValue> values;
    int columnWidth = 180;
};

class CStrategyOverview : public juce::Component
{
public:
    CStrategyOverview (std::vector<juce::String> labels, int wideIndex = -1);

    void setValues (std::vector<OverviewValue> values)                      { part->setValues (std::move (values)); }
    void updateValues (const std::vector<CStrategyOverviewPart::Change>& c) { part->updateValues (c); }
    void setColumnWidth (int width)                                         { part->setColumnWidth (width); }
    int getHeightForWidth (int width) const;

    void paint (juce::Graphics&) override;
    void resized() override;

    std::function<void()> onChanged;

protected:
    int marginLeft = 20;
    static constexpr int marginTop = 20;

private:
    const std::shared_ptr<CStrategyOverviewPart> part;
};

// With the first value large in a column of its own.
class CStrategyDetailOverview : public CStrategyOverview
{
public:
    explicit CStrategyDetailOverview (std::vector<juce::String> labels);

    void setValues (std::vector<OverviewValue>);
    void paint (juce::Graphics&) override;

private:
    OverviewValue headline;
};
