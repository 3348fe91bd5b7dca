/*
 * Paints the outputs of one formula on the pane's scale and finds the line under a point. paint
 * draws the reference levels first, then takes the results in their order: a line goes to the
 * painter that suits the kind of formula, a drawing to drawDrawing, except for icons of the symbol
 * formula, which go to CUniverseSymbol. Both painting and hit testing read positions from scale,
 * so invalidate or useRange must have set it before. selectAt stores its answer in selected, which
 * the next paint passes on.
 */
#include "pages/kchart/indicator/CFormula_View.h"

#include <cmath>
#include <map>

#include "pages/kchart/indicator/CUniverseSymbol.h"
#include "pages/kchart/indicator/FormulaPainting.h"
#include "widgets/curve/PixelFill.h"

void CFormula_View::invalidate()
{
    fitTo (data);
}

void CFormula_View::useRange (double max, double min)
{
    scale.setRange (max, min);
}

void CFormula_View::paint (juce::Graphics& g)
{
    const auto& results = data.getResults();
    const int first = data.getFirstIndex(), last = data.getLastIndex();
    if (results.empty() || last < 0 || scale.getStep() <= 0)
        return;

    drawReferenceLines (g);
    const std::function<juce::Colour (int)> theme = [] (int id) { return colour (id); };
    const auto clip = g.getClipBounds();
    // Bars just outside the clip still count, as their lines and marks stick into it. At a step of
    // 0.5 pixels this gives 2 + 4 = 6 bars, at 8 pixels just 2. The division relies on the check
    // of the step above.
    const int reach = 2 + int (2 / scale.getStep());             // neighbours whose lines and marks reach into the part
    FormulaPane pane { g, scale, data, theme, first, last, first, last, candleStyles, {}, selected };
    const auto& formula = *data.getFormula();
    for (size_t i = 0; i < results.size(); ++i)
    {
        pane.colour = juce::Colour (data.getColour (int (i)));
        if (const auto& line = results[i].line; results[i].kind == FormulaResult::isLine && line != nullptr && line->values->firstValid >= 0)
        {
            // A stick can be drawn from a single value, while a joined line needs two. With 100
            // values and the first valid one at 99, a stick is drawn and a plain line is not.
            const bool standsAlone = line->style == stickStyle || line->style == colourStickStyle || line->style == volumeStickStyle;
            if (formula.getKind() == CFormula::indicator && (standsAlone || line->values->firstValid < line->values->count - 1))
            {
                // The narrowed range goes to this line alone. Signals, marks and drawings keep the
                // whole visible range, since a run or a joined line may depend on bars outside the
                // clip.
                auto part = pane;
                part.from = juce::jmax (first, first + scale.slotAt (float (clip.getX())) - reach);
                part.to = juce::jmin (last, first + scale.slotAt (float (clip.getRight())) + reach);
                drawLine (part, *line);
            }
            else if (const auto* trader = dynamic_cast<const CTrader*> (&formula))
                drawTradeSignals (pane, *line, *trader);
            else if (formula.getKind() == CFormula::selector)
                drawSelectorMarks (pane, *line);
        }
        else if (const auto& drawing = results[i].drawing; results[i].kind == FormulaResult::isDrawing && drawing != nullptr)
        {
            if (drawing->kind == FormulaDraw::icon && formula.getName() == symbolFormula)
                handOverSymbols (*drawing);
            else
                drawDrawing (pane, *drawing);
        }
    }
}

// The levels that an indicator names itself, behind its lines.
void CFormula_View::drawReferenceLines (juce::Graphics& g) const
{
    const auto* indicator = dynamic_cast<const CIndicator*> (data.getFormula().get());
    if (indicator == nullptr)
        return;
    const auto plot = scale.getPlot();
    PixelFill pixels (g);
    for (const float value : indicator->getReferenceLines())
        if (const float y = scale.yOf (value); y >= float (plot.getY()) && y < float (plot.getBottom()))
            pixels.dashes (plot.getX(), plot.getRight(), int (y), 8, 4, colour (colours::chartAxisText).withMultipliedAlpha (0.45f));
}

// The bits of the third operand say which signs stand at a bar; one number holds wherever the condition does.
void CFormula_View::handOverSymbols (const FormulaDraw& drawing) const
{
    if (symbols == nullptr)
        return;
    std::map<float, int> bits;
    const auto& values = drawing.series[2];
    const auto& condition = drawing.series[0];
    for (int bar = data.getFirstIndex(); bar <= data.getLastIndex(); ++bar)
    {
        const bool holds = condition.firstValid >= 0 && condition.at (bar) > 0;
        // If the third operand has values, they count bar by bar and the condition is not asked.
        // Otherwise the fixed number stands where the condition holds, and 0 means no sign.
        const double value = values.firstValid >= 0 ? values.at (bar) : holds ? drawing.numbers[0] : 0;
        if (CGraphBasicData::isValue (value) && value > 0)
            bits[scale.xOf (bar - data.getFirstIndex())] = int (std::ceil (value));
    }
    // An empty map is handed over too, which removes the signs of an earlier paint.
    symbols->setSymbols (int (scale.getStep()), bits);
}

//======================================================================================================================
bool CFormula_View::selectAt (juce::Point<int> p)
{
    selected = lineAt (p.toFloat()) >= 0;
    return selected;
}

int CFormula_View::lineAt (juce::Point<float> p) const
{
    constexpr float reach = 3;
    const auto& results = data.getResults();
    const int first = data.getFirstIndex(), last = data.getLastIndex(), bar = first + scale.slotAt (p.x);
    // The slot under the point may lie outside the visible bars, and the first result that is hit
    // wins, even if a later one is painted over it.
    if (bar < first || bar > last || data.getFormula() == nullptr || data.getFormula()->getKind() != CFormula::indicator)
        return -1;

    for (size_t i = 0; i < results.size(); ++i)
    {
        if (results[i].kind != FormulaResult::isLine || results[i].line == nullptr || results[i].line->values->firstValid < 0)
            continue;
        const auto& line = *results[i].line;
        const auto at = [&] (int b) { return juce::Point<float> (scale.xOf (b - first), scale.yOf (line.values->at (b))); };
        const auto near = [&] (juce::Point<float> a, juce::Point<float> b)
        {
            juce::Point<float> foot;
            return hasPlace (a.y) && hasPlace (b.y) && juce::Line<float> (a, b).getDistanceFromPoint (p, foot) <= reach;
        };
        const auto here = at (bar);
        const auto bottom = float (scale.getPlot().getBottom()), half = scale.getBarWidth() * 0.5f;
        // The test follows the shape on screen: a stick down to the bottom, a coloured stick to
        // zero, the full column for volume, otherwise the pieces to the neighbouring bars in view.
        const bool hit = line.style == stickStyle         ? near (here, here.withY (bottom))
                       : line.style == colourStickStyle   ? near (here, here.withY (scale.yOf (0)))
                       : line.style == volumeStickStyle   ? hasPlace (here.y) && std::abs (p.x - here.x) <= half && p.y >= here.y && p.y <= bottom
                                                          : (bar < last && near (here, at (bar + 1))) || (bar > first && near (at (bar - 1), here));
        if (hit)
            return int (i);
    }
    return -1;
}
