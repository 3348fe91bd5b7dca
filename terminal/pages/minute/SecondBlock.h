#pragma once

// A pane with a built-in indicator below the price pane. Owned by the chart; message thread.

#include "pages/minute/MinuteIndicatorSecondView.h"
#include "pages/minute/ViewTitle.h"

class SecondBlock final : public juce::Component
{
public:
    SecondBlock (const Min_Data&, const XCoordinate&, const juce::String& formulaName);

    void setFormula (const juce::String& name);
    const juce::String& getFormulaName() const                   { return formula.getName(); }

    void dataChanged (std::int64_t since);                       // as Min_Data tells it

    void setCrossMode (bool);
    void updateTitle();                                          // at the cross-hair, or the latest values
    void showCursorValue (int y)                                 { valueAxis.showCursorValue (y); }
    void hideCursorValue()                                       { valueAxis.hideCursorValue(); }

    void paint (juce::Graphics&) override;
    void paintOverChildren (juce::Graphics&) override;
    void resized() override;
    void lookAndFeelChanged() override                           { updateTitle(); }

private:
    void placeTitle();

    const XCoordinate& timeAxis;
    MinFormulaData formula;
    FormulaNumberY valueAxis { formula };
    MinuteIndicatorSecondView view;
    ViewTitle title;
    bool crossMode = false;
};
