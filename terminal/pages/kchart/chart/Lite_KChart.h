#pragma once

// The small K-line chart beside other panels of a page: it shows the stock that is chosen there. Made by the page engine,
// type "LiteKChart"; message thread.

#include <memory>
#include <vector>

#include "frame/page/BaseComponent.h"
#include "pages/kchart/chart/ChartCursor.h"
#include "pages/kchart/price/CK_MainBlock.h"

class Lite_KChart : public BaseComponent,
                    private CK_MainBlock::Listener,
                    public CFormulaBlock::CListener
{
public:
    Lite_KChart (const juce::String& componentName, const juce::String& secondName);
    ~Lite_KChart() override;

    void setCode (const juce::String&);
    void setPeriod (int);
    void takeText (const juce::String& code) override           { setCode (code); }
    juce::String getCurrentCode() override                      { return price.getSeries().getCode(); }
    juce::String getSecondaryText() override                    { return price.getSeries().getName(); }

    CK_MainBlock& getPriceBlock()                               { return price; }

    void setPageProperties (const juce::var&) override;         // "KCount", "MainChart", "SubChart"
    void handleMessage (const juce::Message&) override;
    bool keyPressed (const juce::KeyPress&) override;
    void mouseMove (const juce::MouseEvent&) override;
    void mouseExit (const juce::MouseEvent&) override           { cursor.mouseLeft(); }
    void mouseDoubleClick (const juce::MouseEvent&) override;
    void paint (juce::Graphics&) override;
    void resized() override;

private:
    void addSubChart (const juce::String& formula);
    void onSeriesChanged (int change);
    void formulaBlockChanged (CFormula_Data*) override;
    void formulaBlockRemoved (int kind) override                { legend.removeFormula (kind); }
    void priceRangeChanged() override                           { cursor.refresh(); }
    void overlaysChanged() override                             { legend.setOverlayEntries (price.getOverlayLegend()); }

    CK_MainBlock price;                                         // first: the others read its series
    CX_Coordinate timeAxis { price.getSeries() };
    Title_Legend legend;
    std::vector<std::unique_ptr<CFormulaBlock>> subCharts;
    ChartCursor cursor { *this, price, timeAxis, legend, subCharts };
    int seriesConnection = -1;
};
