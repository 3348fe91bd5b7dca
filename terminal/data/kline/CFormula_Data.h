#pragma once

// What one formula gives over the bars of a chart: runs it, keeps its lines and drawings, follows the chart's window and tells
// the range of values there. Owned by the formula block over a K-line series that outlives it; message thread.

#include <cstdint>
#include <functional>
#include <string>
#include <tuple>
#include <vector>

#include "data/formula/CFormulaExecuter.h"
#include "data/formula/CFormulaMgr.h"
#include "data/kline/CK_Data.h"

class CFormula_Data : public CGraphBasicData,
                      public CFormulaExecuter
{
public:
    // With a shared range (formulas over the price) the range is that of the whole pane.
    explicit CFormula_Data (CK_Data& owner, CCalc_MaxMinValue* sharedRange = nullptr);
    ~CFormula_Data() override;

    void setFormula (FormulaPtr);
    bool setFormulaByName (const std::string& name);            // false: unknown, and nothing has changed
    const FormulaPtr& getFormula() const                        { return formula; }
    const std::string& getFormulaName() const                   { return formula != nullptr ? formula->getName() : rangeName; }

    bool calculate();                                           // the whole formula; false: there was nothing to run
    void onWindowChanged();                                     // other bars are shown: runs nothing

    // Bars of another stock or period that the formula asks for are still on their way. It runs again once they are here, and
    // onLateResults is called.
    bool isWaiting() const                                      { return waiting; }
    std::function<void()> onLateResults;

    // Outputs. A line of which no value is valid is not shown.
    const CResults& getResults() const                          { return results; }
    void getLineNames (std::vector<std::string>& out) const;    // of the shown ones, for the legend

    // Keys: "FormulaData" and "Color" count all outputs, "LFormulaData" and "LColor" the shown ones, "ShiJian" is the bar's
    // time. Colours are ARGB. Lowest double: no value.
    double getOutputValue (int output, int bar, const juce::String& key) const;
    std::uint32_t getColour (int output) const;

    enum VolumeKind { noVolume, inShares, inYuan };
    int getVolumeKind() const;

    // The bars below
    CK_Data& getOwner() const                                   { return owner; }
    int getLimitState (int bar) const                           { return owner.getLimitState (bar); }
    double getOwnerValue (int bar, const juce::String& key) const { return owner.getValue (bar, key); }

    int getMarkOffset() const override                          { return owner.getMarkOffset(); }
    bool isAtLatest() const override                            { return owner.isAtLatest(); }
    bool isAtOldest() const override                            { return owner.isAtOldest(); }
    int getVisibleCount() const override                        { return owner.getVisibleCount(); }
    int getBarCount() const override                            { return owner.getBarCount(); }
    void getValueRange (double& max, double& min) const override;
    int getDecimals() const override;
    bool countsVolume() const override                          { return getVolumeKind() != noVolume || (formula != nullptr && (formula->getFlags() & CFormula::usesVolume) != 0); }
    int getUnit() const override                                { return getVolumeKind() == inShares ? 100 : 1; }
    double getValue (int bar, const juce::String& key) const override { return owner.getValue (bar, key); }

    // Colours of the theme, which this layer does not know: by colour id, and of a formula's own colour (0xRRGGBB).
    struct Theme
    {
        std::uint32_t (*colour) (std::uint32_t id) = nullptr;
        std::uint32_t (*formulaColour) (int rgb) = nullptr;
    };
    static Theme theme;

private:
    int getKLines (const std::string& code, int period, int mode, std::vector<v1::HisQuote>&, std::vector<v1::FundFlow>&) override;
    std::shared_ptr<const FormulaBars> getBars (const std::string& code, int period, int mode) override;
    std::string getOverlay (int) override;
    void getFinance (const std::string& code, stFinance_t&) override;
    void getSecurityInfo (const std::string& code, FormulaSecurityInfo&) override;
    double getSystemParameter (int) override;
    bool onResults (const CFormula&, const std::string& code, const CResults&) override;

    void updateRange();
    int indexOfShown (int line) const;
    void waitForBars (bool);

    CK_Data& owner;
    CCalc_MaxMinValue* const sharedRange;
    std::string rangeName;                                      // that of the formula when it was set; it may have another by now
    FormulaPtr formula;
    CResults results;
    std::tuple<std::uint64_t, juce::String, int> lastRun;       // revision of the formula, code, period
    bool waiting = false;
    int listenerId = -1;                                        // at the history manager, while waiting
};
