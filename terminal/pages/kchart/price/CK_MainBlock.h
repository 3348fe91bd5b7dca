#pragma once

// The price pane of a K-line chart: the series with its candles and price axis, and over them the formulas of the main chart,
// other instruments and the lines that the user draws. Owned by the chart, which gives it the stock, keys and mouse moves, and
// must end whatever reads its series first. Message thread.

#include <memory>
#include <vector>

#include "pages/kchart/axes/CY_Coordinate.h"
#include "pages/kchart/indicator/CFormulaBlock.h"
#include "pages/kchart/price/CK_AddBlock.h"
#include "pages/kchart/price/CK_View.h"
#include "pages/kchart/price/InfoLandMine.h"

class CK_MainBlock : public juce::Component, private CCalc_MaxMinValue::Listener
{
public:
    struct Listener
    {
        virtual ~Listener() = default;
        virtual void formulaBlockRemoved (int /*kind*/)         {}      // CFormula::Kind
        virtual void formulaBlockChanged (CFormula_Data*)       {}      // a formula is shown, or another one in its place
        virtual void indicatorsShown (bool)                     {}
        virtual void overlaysChanged()                          {}      // see getOverlayLegend
        virtual void priceRangeChanged()                        {}      // by what is drawn over the price, or another scale
    };
    struct OverlayEntry { juce::String name; int colourId; juce::String code; };
    static constexpr size_t mostOverlays = 3;

    CK_MainBlock();
    ~CK_MainBlock() override;

    void setListener (Listener* l)                              { listener = l; }
    void createLineLayer();                                     // for charts on which the user draws
    void createNewsStrip();                                     // for those that mark the news of their stock
    InfoLandMine* getNewsStrip() const                          { return news.get(); }

    // What everything else on the chart reads. `changed` of the series comes here first.
    CK_Data& getSeries()                                        { return series; }
    CK_View& getView()                                          { return candles; }
    CY_Coordinate& getAxis()                                    { return axis; }

    void setCode (const juce::String& code, int period);
    void setPeriod (int period);
    void setExRight (int mode);                                 // CK_Data::ExRight
    void setScaleMode (int mode);                               // ChartScale::Mode
    int getScaleMode() const                                    { return axis.getScaleMode(); }
    static constexpr int usualBars = 100;
    void setDefaultBarCount (int count)                         { series.setMaxVisibleCount (count); }
    void setWholeNumberLabels (bool should)                     { axis.setWholeNumberLabels (should); }
    void setCandleStyles (CK_View::Styles);
    void setSelected (bool);
    bool isSelected() const                                     { return selected; }

    // Places, in this block
    int getAxisWidth() const                                    { return CY_Coordinate::getPreferredWidth(); }
    juce::Rectangle<int> getPlotArea() const                    { return viewport.getBounds(); }
    float getBarStep() const                                    { return candles.getScale().getStep(); }
    int barOffsetAt (juce::Point<float>, bool clamp) const;     // from the first visible bar; -1: none
    juce::Point<float> getBarPoint (int offset) const;          // (-1, -1): none
    double getValueAt (float y) const                           { return candles.getScale().valueAt (y); }

    // What the user does
    void scrollBars (int n, bool stepByBars);                   // below 0: to older ones; without steps by a whole page
    bool keyPressed (const juce::KeyPress&, bool centred);      // centred: around the cross-hair
    void mouseMove (const juce::MouseEvent&) override;
    void mouseExit (const juce::MouseEvent&) override;
    void mouseDown (const juce::MouseEvent&) override;

    // Formulas of the main chart, one of each kind
    void setMainFormula (const juce::String& name);
    CFormulaBlock* createFormulaBlock (const juce::String& name);
    CFormulaBlock* findFormulaBlockOfKind (const juce::String& nameOfFormula) const;
    void removeFormulaBlock (CFormulaBlock*);
    void removeFormulaBlockOfKind (int kind);
    void reloadFormulaBlocks();                                 // formulas were changed
    const std::vector<std::unique_ptr<CFormulaBlock>>& getFormulaBlocks() const   { return formulas; }
    bool checkStrategyIndicator (const juce::String& name, bool quietForHourly);  // true: not for this stock or period; the user was told
    bool strategyCheckEnabled = true;

    // Other instruments over this one
    void addOverlay (juce::String code);                        // an empty code asks the user
    void removeOverlay (int n);                                 // from 1; below 1: all
    const std::vector<OverlayEntry>& getOverlayLegend() const   { return overlayLegend; }

    // Drawn lines
    bool lineHitAt() const                                      { return lines != nullptr && lines->isAnyLineUnderMouse(); }
    bool noLineSelected() const                                 { return lines == nullptr || ! lines->hasSelectedLine(); }

    void paint (juce::Graphics&) override;
    void paintOverChildren (juce::Graphics&) override;
    void resized() override;
    void lookAndFeelChanged() override                          { repaint(); }

private:
    // Grid and candles, below all that lies over them.
    struct ViewContext : juce::Component
    {
        explicit ViewContext (CK_MainBlock& b) : block (b)      { setInterceptsMouseClicks (false, false); }
        void paint (juce::Graphics&) override;
        CK_MainBlock& block;
    };

    void onSeriesChanged (int change);
    void rangeChanged (CCalc_MaxMinValue&) override;
    void layoutViews();                                         // by the range that is shared now
    void fitViews();
    std::unique_ptr<CFormulaBlock> makeFormulaBlock();
    CFormulaBlock* showFormulaBlock (std::unique_ptr<CFormulaBlock>);
    void showIndicator (CFormulaBlock&, bool should);
    void recheckStrategies();
    void dropOverlay (size_t index);
    void overlaysHaveChanged();

    CCalc_MaxMinValue range { this };
    CK_Data series { &range };
    CK_View candles { series };
    CY_Coordinate axis { series };
    ViewContext viewport { *this };
    std::vector<std::unique_ptr<CFormulaBlock>> formulas;
    std::vector<std::unique_ptr<CK_AddBlock>> overlays;
    std::vector<OverlayEntry> overlayLegend;                    // one for each of them
    juce::StringArray suspendedOverlays;                        // stocks that were overlays until the chart itself showed them
    std::unique_ptr<LineLayer> lines;
    std::unique_ptr<InfoLandMine> news;
    Listener* listener = nullptr;
    bool selected = false;

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (CK_MainBlock)
};
