#include "pages/kchart/indicator/FormulaPainting.h"

#include "mdlink/records.h"
#include "widgets/curve/PixelFill.h"
#include "widgets/looks/Colours.h"

// The line styles of the formula language.

void strokeDashed (juce::Graphics& g, juce::Line<float> line, int style, float thickness)
{
    static constexpr float dash[] = { 8, 4 }, dot[] = { 3, 5 }, dashDot[] = { 2, 4, 8, 4 };
    switch (style)
    {
        case dashStyle:    return g.drawDashedLine (line, dash, 2, thickness);
        case dotStyle:     return g.drawDashedLine (line, dot, 2, thickness);
        case dashDotStyle: return g.drawDashedLine (line, dashDot, 4, thickness);
        default:           return g.drawLine (line, thickness);
    }
}

namespace {

float signSize (const FormulaPane& pane)             // of crosses and circles
{
    const float half = pane.scale.getBarWidth() / 2;
    return half > 8 ? 8.0f : half <= 2 ? 2.0f : half;
}

void drawPlain (FormulaPane& pane, const FormulaLine& line, float thickness)
{
    Points points;
    points.reserve (size_t (pane.last - pane.first + 1));
    pane.eachBar ([&] (int bar) { points.emplace_back (pane.x (bar), pane.y (line.values->at (bar))); });
    drawChartLine (pane.g, points, pane.colour, thickness);
}

// Dashes go over missing values and take up no room of their own; dots join neighbours only.
void drawBroken (FormulaPane& pane, const FormulaLine& line, float thickness)
{
    static constexpr float wideDash[] = { 8, 4 }, tightDash[] = { 2, 2 }, dot[] = { 2, 4 }, dashDot[] = { 2, 4, 8, 4 };
    juce::Point<float> start (0, ChartScale::noPlace);
    pane.eachBar ([&] (int bar)
    {
        const juce::Point<float> end (pane.x (bar), pane.y (line.values->at (bar)));
        const bool usable = hasPlace (end.y);
        if (line.style == dashStyle)
        {
            if (! usable)
                return;
            if (hasPlace (start.y))
            {
                if (end.x - start.x < 4 && std::abs (end.y - start.y) < 1)
                    return;
                pane.g.drawDashedLine ({ start, end }, end.x - start.x >= 12 ? wideDash : tightDash, 2, thickness);
            }
        }
        else if (usable && hasPlace (start.y))
            pane.g.drawDashedLine ({ start, end }, line.style == dotStyle ? dot : dashDot, line.style == dotStyle ? 2 : 4, thickness);
        start = end;
    });
}

// Bars of a volume, in the same pixels as the candle above. What is traded after hours stands on top.
void drawVolume (FormulaPane& pane, const FormulaLine& line)
{
    const auto& data = pane.data;
    const int half = juce::jmax (0, int ((pane.scale.getBarWidth() - 0.5f) / 2)), bottom = pane.plot().getBottom();
    const auto* laterKey = ! data.getObjInfo().isSciTechInno() || data.getVolumeKind() == CFormula_Data::noVolume ? nullptr
                         : data.getVolumeKind() == CFormula_Data::inShares ? "PanHouLiang" : "PanHouJinE";
    const auto rise = pane.theme (colours::candleRise), fall = pane.theme (colours::candleFall);
    const auto laterRise = pane.theme (colours::candleMarkUp), laterFall = pane.theme (colours::candleMarkDown);
    PixelFill pixels (pane.g);
    const auto bar = [&] (int x, int top, int end, juce::Colour colour, bool filled)
    {
        const juce::Rectangle<int> area (x - half, top, half * 2 + 1, juce::jmax (1, end - top));
        if (filled || half == 0 || area.getHeight() <= 1)
            pixels.fill (area, colour);
        else
            pixels.frame (area, colour);
    };
    pane.eachStick (*line.values, float (bottom), [&] (float middle, float y, int i)
    {
        const bool falls = data.getLimitState (i) < 0;
        const int x = int (std::floor (middle)), top = juce::roundToInt (y);
        const double later = laterKey != nullptr ? data.getOwnerValue (i, laterKey) : 0;
        if (later > 0)
            bar (x, top - (bottom - juce::roundToInt (pane.y (later))), top, falls ? laterFall : laterRise, falls);
        bar (x, top, bottom, falls ? fall : rise, falls);
    });
}

void drawMarks (FormulaPane& pane, const FormulaLine& line, float thickness)
{
    const float r = signSize (pane);
    auto& g = pane.g;
    pane.eachBar ([&] (int bar)
    {
        const float x = pane.x (bar), y = pane.y (line.values->at (bar));
        if (! hasPlace (y))
            return;
        if (line.style == pointDotStyle)
            g.fillEllipse (x - 1, y - 1, 2, 2);
        else if (line.style == circleDotStyle)
            g.drawEllipse (x - r, y - r, r * 2, r * 2, thickness);
        else
        {
            g.drawLine (x - r, y - r, x + r, y + r, thickness);
            g.drawLine (x - r, y + r, x + r, y - r, thickness);
        }
    });
}

void drawSticks (FormulaPane& pane, const FormulaLine& line)
{
    const bool bySign = line.style == colourStickStyle;
    const auto rise = pane.theme (colours::chartRise), fall = pane.theme (colours::chartFall);
    const float zero = bySign ? pane.y (0) : float (pane.plot().getBottom());
    if (! hasPlace (zero))
        return;
    PixelFill pixels (pane.g);
    pane.eachStick (*line.values, zero, [&] (float x, float y, int)
    {
        const int top = juce::roundToInt (juce::jmin (y, zero)), bottom = juce::roundToInt (juce::jmax (y, zero));
        if (! bySign || y != zero)
            pixels.fill ({ int (x), top, 1, juce::jmax (1, bottom - top) }, ! bySign ? pane.colour : y > zero ? fall : rise);
    });
}

void drawSelection (FormulaPane& pane, const FormulaLine& line)
{
    const int apart = pane.scale.barsPerMark();
    pane.g.setColour (pane.theme (colours::chartSelection));
    for (int bar = (pane.from + apart - 1) / apart * apart; bar <= pane.to; bar += apart)
    {
        const float x = pane.x (bar), y = pane.y (line.values->at (bar));
        if (hasPlace (y) && x >= 2.5f)
            pane.g.fillRect (juce::Rectangle<float> (x - 2.5f, y - 2.5f, 5, 5));
    }
}

}

void drawLine (FormulaPane& pane, const FormulaLine& line)
{
    const bool hidden = line.thickness < 0;
    const float thickness = juce::jmax (1.0f, line.thickness);
    pane.g.setColour (pane.colour);
    switch (line.style)
    {
        case stickStyle:
        case colourStickStyle: drawSticks (pane, line); break;
        case volumeStickStyle: drawVolume (pane, line); break;
        case lineStickStyle:
            if (! hidden)
                drawPlain (pane, line, thickness);
            drawSticks (pane, line);
            break;
        case pointDotStyle:    drawMarks (pane, line, thickness); break;
        case crossDotStyle:
        case circleDotStyle:
            if (! hidden)
                drawMarks (pane, line, thickness);
            break;
        case dashStyle:
        case dotStyle:
        case dashDotStyle:
            if (! hidden)
                drawBroken (pane, line, thickness);
            break;
        default:
            if (! hidden)
                drawPlain (pane, line, thickness);
    }
    if (pane.selected)
        drawSelection (pane, line);
}
