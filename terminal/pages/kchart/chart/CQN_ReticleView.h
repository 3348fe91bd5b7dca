#pragma once

// The small panel with the values of the bar under the cross-hair. The user drags it about in the chart, which owns it and
// keeps the series alive. Message thread.

#include <vector>

#include "data/kline/CK_Data.h"
#include "widgets/looks/Fonts.h"

class CQN_ReticleView : public juce::Component
{
public:
    struct Row { juce::String caption, text; int colourId = 0; };

    explicit CQN_ReticleView (const CK_Data&);

    void update();                                              // another bar is marked; without one nothing changes
    void refreshRows();                                         // another instrument: it may have other rows
    int getPanelWidth() const;
    int getPanelHeight() const;
    bool isPlacedByUser() const                                 { return dragged; }
    const std::vector<Row>& getRows() const                     { return rows; }
    const juce::String& getTimeText() const                     { return timeText; }

    void mouseDown (const juce::MouseEvent&) override;
    void mouseDrag (const juce::MouseEvent&) override;
    void paint (juce::Graphics&) override;

private:
    std::vector<Row> rowsOf (const KBar&, int index) const;

    const CK_Data& series;
    const juce::Font font { makeYaHeiFont (17.0f) };
    juce::String timeText;
    std::vector<Row> rows;
    juce::ComponentBoundsConstrainer limits;
    juce::ComponentDragger dragger;
    bool dragged = false;
};

juce::String percentText (double part, double whole);           // "1.24%"; "--" of nothing
