#pragma once

// Draws what a formula gave: lines in their styles, drawings, signals. Positions come from the pane's scale while it paints, so
// there is nothing to keep up to date. Owned by the formula block; message thread.

#include <utility>

#include "data/kline/CFormula_Data.h"
#include "pages/kchart/axes/CBasic_View.h"

class CUniverseSymbol;

constexpr const char* symbolFormula = "vado";                   // draws icons that can be clicked

class CFormula_View final : public CBasic_View
{
public:
    explicit CFormula_View (const CFormula_Data& series) : data (series) {}

    void paint (juce::Graphics&) override;
    void invalidate() override;                                 // window, range or results have changed
    bool selectAt (juce::Point<int>) override;                  // a line there: all lines show their points
    int lineAt (juce::Point<float>) const;                      // output under the point; -1: none

    void useRange (double max, double min);                     // of the pane's own axis, which rounds it; until invalidate
    void setCandleStyles (std::pair<int, int> s)                { candleStyles = s; }     // CK_View::Body: falling, rising
    void setSymbols (CUniverseSymbol* s)                        { symbols = s; }          // takes the icons of "vado"

private:
    void drawReferenceLines (juce::Graphics&) const;
    void handOverSymbols (const FormulaDraw&) const;

    const CFormula_Data& data;
    std::pair<int, int> candleStyles { 2, 1 };
    CUniverseSymbol* symbols = nullptr;
};
