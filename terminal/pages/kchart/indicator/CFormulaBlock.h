#pragma once

// One indicator of a K-line chart: as a pane of its own with legend, value axis and buttons, or, in simple mode, drawn over the
// price. Owned by the chart window or the price block, which tell it of every change of the K-line series; the series and the
// shared range outlive it. Message thread.
//
//     block.setListener (this);  block.setSimpleMode (overThePrice);
//     if (block.setFormula (series, "MACD", range))  { block.recalculate();  addAndMakeVisible (block); }

#include <functional>
#include <memory>
#include <utility>

#include <juce_gui_basics/juce_gui_basics.h>

#include "data/kline/CFormula_Data.h"

class CFormula_View;
class CLegend;
class CUniverseSymbol;
class CY_SelfCoordinate;
class FormulaViewContext;
class LearnFormulaButton;

class CFormulaBlock : public juce::Component,
                      private juce::Timer
{
public:
    class CListener
    {
    public:
        virtual ~CListener() = default;
        virtual void onFormulaChanged (const juce::String& /*name*/, int /*leaves*/) {}  // 1: it leaves the block; 0: it shows now
        virtual void changeFormulaRequested (CFormulaBlock&) {}                     // "换指标": choose another one for this pane
    };

    CFormulaBlock();
    ~CFormulaBlock() override;

    // Before the formula is set. The listener also hears of the block's end: one that goes first lets go with null.
    void setListener (CListener* l)                             { listener = l; }
    void setSimpleMode (bool should)                            { simpleMode = should; }     // over the price
    void setCompact (bool should)                               { compact = should; }        // no buttons, tells its listener nothing

    // What it shows. By name: false when the formula is unknown; the block then stays as it is.
    bool setFormula (CK_Data*, const juce::String& name, CCalc_MaxMinValue* sharedRange);
    void setSource (CK_Data*, FormulaPtr, CCalc_MaxMinValue* sharedRange);
    bool notifyFormulaChanged (const juce::String& name);       // another formula, by name
    void onCodeChanged (FormulaPtr);                            // a preview: the block keeps its name, the listener is not told
    bool reloadFormula();                                       // the formula store has changed; false: it is gone
    juce::String getFormulaName() const;
    int getFormulaKind() const;                                 // CFormula::Kind; -1: no formula
    CFormula_Data* getData() const                              { return data.get(); }
    int getServiceRestriction (const juce::String& name) const; // 0: this instrument and period can show it

    // Changes of the K-line series
    void updateData (int change);                               // CGraphBasicData::Change
    void recalculate();                                         // runs the formula
    void refreshView();                                         // the range of values has changed, not the bars
    void refreshLegend();                                       // the cross-hair has moved

    // Looks
    bool getViewState() const;                                  // one of its lines is selected
    void setDisplayFlag (bool selected);
    bool isSelected() const                                     { return selected; }
    void setButtonsVisible (bool);
    void setCoordinateType (int mode);                          // 1 linear, 2 percent, 3 logarithmic
    CY_SelfCoordinate* getAxis() const                          { return axis.get(); }      // null in simple mode
    void setRiseFallStyles (std::pair<int, int>);               // of K-lines that the formula draws: falling, rising
    int getAxisWidth() const;                                   // 0 in simple mode
    juce::Rectangle<int> getPlotArea() const;                   // where the formula is drawn, in the block

    std::function<void (CFormulaBlock*)> onClose;               // posted: the owner may delete the block in it

    void mouseMove (const juce::MouseEvent&) override;
    void mouseExit (const juce::MouseEvent&) override;
    void mouseDown (const juce::MouseEvent&) override;
    void lookAndFeelChanged() override;
    void paintOverChildren (juce::Graphics&) override;
    void resized() override;

private:
    void buildPane();
    void updateAll();
    void fitView();
    void takeNewBars();
    void run();
    bool mustRest();
    void timerCallback() override;                              // it has rested
    void showLateResults();
    std::vector<double> shownValues() const;
    void updateSymbols();
    void updateButtons();
    void tellListener (const juce::String& name, int leaves);

    std::unique_ptr<CFormula_Data> data;
    std::unique_ptr<CFormula_View> view;
    std::unique_ptr<CY_SelfCoordinate> axis;                    // these five not in simple mode
    std::unique_ptr<CLegend> legend;
    std::unique_ptr<juce::ImageButton> closeButton;
    std::unique_ptr<LearnFormulaButton> learnButton, changeButton;
    std::unique_ptr<FormulaViewContext> context;                // draws with view and axis
    std::unique_ptr<CUniverseSymbol> symbols;                   // "vado" only
    FormulaPtr stored;                                          // a preview shows another one
    CListener* listener = nullptr;
    bool selected = false, simpleMode = false, compact = false, buttonsVisible = false;
    double restsUntil = 0;                                      // milliseconds

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (CFormulaBlock)
};
