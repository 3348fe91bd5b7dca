#pragma once

// K-lines of another instrument over the price block, in one colour. Owned by the price block; message thread.

#include "data/kline/CShapeOverlay_Data.h"
#include "pages/kchart/price/CK_View.h"

class CK_AddBlock final : public juce::Component
{
public:
    CK_AddBlock (CK_Data& main, CCalc_MaxMinValue& sharedRange, const juce::String& code, int colourId);

    juce::String getCode() const                                { return series.getCode(); }
    CK_View& getView()                                          { return view; }
    void applyPeriod (int period);                              // and loads anew
    void applyExRight (int mode);
    void updateView()                                           { view.invalidate(); }      // the range has changed

    void paint (juce::Graphics& g) override                     { view.paint (g); }
    void resized() override                                     { view.setBounds (getLocalBounds()); }

private:
    CShapeOverlay_Data series;
    CK_View view { series };
};
