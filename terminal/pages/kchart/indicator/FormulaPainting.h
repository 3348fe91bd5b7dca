#pragma once

// How the outputs of a formula are drawn into a pane: what all of them need, and one function for each kind of output.

#include <functional>
#include <utility>
#include <vector>

#include "data/kline/CFormula_Data.h"
#include "pages/kchart/axes/ChartScale.h"
#include "widgets/curve/ChartLine.h"

inline bool hasPlace (float y)                                  { return y > ChartScale::noPlace && std::isfinite (y); }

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

    // For what stands on a foot: of the bars that share a place the one that reaches furthest from it.
    template <typename F> void eachStick (const CDataArray& values, float foot, F&& draw) const          // (x, y, bar)
    {
        const int group = barsPerPlace();
        eachBar ([&] (int place)
        {
            int furthest = -1;
            float end = foot;
            for (int bar = place; bar <= last && (bar == place || bar % group != 0); ++bar)
                if (const float at = y (values.at (bar)); hasPlace (at) && (furthest < 0 || std::abs (at - foot) > std::abs (end - foot)))
                {
                    furthest = bar;
                    end = at;
                }
            if (furthest >= 0)
                draw (x (place), end, furthest);
        });
    }
};

void drawLine (FormulaPane&, const FormulaLine&);               // in its style
void drawDrawing (FormulaPane&, const FormulaDraw&);
void drawTradeSignals (FormulaPane&, const FormulaLine&, const CTrader&);
void drawSelectorMarks (FormulaPane&, const FormulaLine&);

using Points = std::vector<juce::Point<float>>;                  // for drawChartLine; one without a place breaks the line
void strokeDashed (juce::Graphics&, juce::Line<float>, int style, float thickness);     // LINEDASH, LINEDOT, LINEDASHDOT; else solid

enum { stickStyle = 2, colourStickStyle, volumeStickStyle, lineStickStyle, crossDotStyle, circleDotStyle, pointDotStyle,
       dashStyle, dotStyle, dashDotStyle };
