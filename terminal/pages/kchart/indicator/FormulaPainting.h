#pragma once

// How the outputs of a formula are drawn into a pane: what all of them need, and one function for each kind of output.

#include <functional>
#include <utility>
#include <vector>

#include "data/kline/CFormula_Data.h"
#include "pages/kchart/axes/ChartScale.h"
#include "widgets/curve/ChartLine.h"

struct FormulaPane
{
    juce::Graphics& g;
    const ChartScale& scale;
    const CFormula_Data& data;
    const std::function<juce::Colour (int id)>& theme;
    int first, last;                                            // visible bars
    int from, to;                                               // of which these have to be painted
    std::pair<int, int> candleStyles;

    juce::Colour colour;                                        // of the output that is being drawn
    bool selected = false;

    float x (int bar) const                                     { return scale.xOf (bar - first); }
    float y (double value) const                                { return scale.yOf (value); }
    juce::Rectangle<int> plot() const                           { return scale.getPlot(); }

    // Bars closer than half a pixel share one.
    int barsPerPlace() const
    {
        const float step = scale.getStep();
        return step > 0.5f || step <= 0 ? 1 : int (0.5f / step) + 1;
    }
    template <typename F> void eachBar (F&& draw) const
    {
        const int group = barsPerPlace();
        for (int bar = from; bar <= to; ++bar)
            if (bar == first || bar % group == 0)
                draw (bar);
    }
};

inline bool hasPlace (float y)                                  { return y > ChartScale::noPlace && std::isfinite (y); }

void drawLine (FormulaPane&, const FormulaLine&);               // in its style
void drawDrawing (FormulaPane&, const FormulaDraw&);
void drawTradeSignals (FormulaPane&, const FormulaLine&, const CTrader&);
void drawSelectorMarks (FormulaPane&, const FormulaLine&);

using Points = std::vector<juce::Point<float>>;                  // for drawChartLine; one without a place breaks the line
void strokeDashed (juce::Graphics&, juce::Line<float>, int style, float thickness);     // LINEDASH, LINEDOT, LINEDASHDOT; else solid

enum LineStyle { stickStyle = 2, colourStickStyle, volumeStickStyle, lineStickStyle, crossDotStyle, circleDotStyle, pointDotStyle,
                 dashStyle, dotStyle, dashDotStyle };
