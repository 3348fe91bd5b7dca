#pragma once

// "chip": the distribution of a stock's chips beside its K-line chart. The panel takes the chart's messages itself: 230 with the
// height of the price block ("Size"), 232 with the cross-hair ("Value1" its y or -1, "Value2" the price there). Message thread.

#include <functional>
#include <memory>

#include "frame/page/BaseComponent.h"
#include "pages/kchart/chips/CChip.h"
#include "pages/kchart/chips/ChipDataView.h"
#include "pages/kchart/chips/ChipProfitTip.h"
#include "widgets/tips/ImageWithTipComponent.h"

class CK_MainBlock;

class CChipGraph : public BaseComponent
{
public:
    static constexpr int readChips = 10001;                     // command: look again; done by itself when the panel shows

    CChipGraph (const juce::String& name, const juce::String& secondName);
    ~CChipGraph() override;

    // The price block that the chips belong to. Where one shows on the same page, the rows stand beside its prices; else only the
    // height that the messages tell counts.
    static void followPrice (CK_MainBlock*);
    void onCursor (double y, double price)                      { chip.onCursor (y, price); }

    void handleMessage (const juce::Message&) override;
    void handleCommandMessage (int) override;
    void visibilityChanged() override;
    void parentHierarchyChanged() override                      { visibilityChanged(); }
    void paint (juce::Graphics& g) override                     { g.fillAll (findColour (colours::panel)); }
    void resized() override;

private:
    void onChipStatus (ChipStatus);
    CK_MainBlock* getPriceBlock() const;                        // null: none beside this panel
    juce::Rectangle<int> getPricePlace() const;

    CChip chip;
    ChipDataView figures;
    juce::Viewport viewport;
    ChipProfitTip tip;
    QuestionComponent question;
    int priceHeight = 0;
    bool attached = false;
};
