#include "pages/kchart/indicator/FormulaPainting.h"

// Marks of trading systems and stock selections at the bars where they fire.

namespace {

constexpr const char* open = "KaiPanJia";
constexpr const char* high = "ZuiGaoJia";
constexpr const char* low = "ZuiDiJia";
constexpr const char* close = "ShouPanJia";

enum Shape { arrowDown, arrowUp, triangleUp, triangleDown, triangleRight, flag };

void drawShape (juce::Graphics& g, Shape shape, float x, float y)
{
    juce::Path path;
    switch (shape)
    {
        case arrowDown:
        case arrowUp:
            return g.drawArrow ({ x, shape == arrowUp ? y + 14 : y - 14, x, y }, 5, 10, 10);
        case triangleUp:       path.addTriangle (x, y, x - 5, y + 5, x + 5, y + 5); break;
        case triangleDown:     path.addTriangle (x, y, x - 5, y - 5, x + 5, y - 5); break;
        case triangleRight:    path.addTriangle (x, y, x - 5, y - 5, x - 5, y + 5); break;
        case flag:
            g.drawLine (x, y, x, y + 20);
            g.fillEllipse (x - 1, y, 2, 2);
            path.addTriangle (x, y + 2, x, y + 12, x + 10, y + 12);
            break;
    }
    g.fillPath (path);
}

// At which price the system trades: of the signal's own bar in modes 0 to 4, of the next one in modes 5 to 9.
double tradePrice (const CFormula_Data& data, int bar, int mode)
{
    const auto value = [&] (const char* key) { return data.getOwnerValue (bar, key); };
    switch (mode % 5)
    {
        case 1:  return value (open);
        case 2:  return value (high);
        case 3:  return value (low);
        case 4:  return value (close);
        default: return (value (high) + value (low) + value (close)) / 3;
    }
}

}

void drawTradeSignals (FormulaPane& pane, const FormulaLine& line, const CTrader& trader)
{
    const auto& name = line.name;
    const auto shape = name == "ENTERLONG" ? arrowUp : name == "EXITLONG" ? arrowDown : name == "ENTERSHORT" ? triangleDown : triangleUp;
    const char* key = name == "ENTERLONG" || name == "EXITSHORT" ? low : high;
    const auto bgr = trader.getSignalColour (name);
    const int mode = trader.getSignalStyle (name);
    pane.g.setColour (juce::Colour (std::uint8_t (bgr), std::uint8_t (bgr >> 8), std::uint8_t (bgr >> 16)));

    for (int bar = pane.first; bar <= pane.last; ++bar)
    {
        if (! (line.values->at (bar) >= 1))
            continue;
        if (const float y = pane.y (pane.data.getOwnerValue (bar, key)); hasPlace (y))
            drawShape (pane.g, shape, pane.x (bar), y);
        const bool next = mode > 4;
        const double price = mode > 9 ? 0 : tradePrice (pane.data, next ? juce::jmin (bar + 1, pane.last) : bar, mode);
        if (const float y = pane.y (price); hasPlace (y))
            drawShape (pane.g, triangleRight, pane.x (next ? bar + 1 : bar), y);
    }
}

void drawSelectorMarks (FormulaPane& pane, const FormulaLine& line)
{
    pane.g.setColour (pane.colour);
    for (int bar = pane.first; bar <= pane.last; ++bar)
        if (line.values->at (bar) >= 1)
            if (const float y = pane.y (pane.data.getOwnerValue (bar, low)); hasPlace (y))
                drawShape (pane.g, flag, pane.x (bar), y);
}
