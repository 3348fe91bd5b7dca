#pragma once

// The line above a K-line chart: stock, period, names of the formulas over the price, values of their lines at the cross-hair,
// overlaid instruments. A formula's name has a cross that removes it. Owned by the chart; it must take a formula away with
// removeFormula before that ends. Message thread.

#include <functional>
#include <vector>

#include <juce_gui_basics/juce_gui_basics.h>

#include "data/kline/CFormula_Data.h"
#include "pages/kchart/price/CK_MainBlock.h"

class Title_Legend : public juce::Component
{
public:
    struct Listener
    {
        virtual ~Listener() = default;
        virtual void onFormulaLabelClosed (int kind) = 0;       // CFormula::Kind
    };

    Title_Legend();

    void setListener (Listener* l)                              { listener = l; }
    void setSideButtonCallback (std::function<void()> f)        { sideCallback = std::move (f); }
    void setSideOpen (bool should)                              { sideOpen = should; setSideImages(); }
    void setLiteMode (bool);                                    // formulas stay, and there is no side button

    void setInstrumentName (const juce::String& name)           { instrument = name; refresh(); }
    void setPeriodText (const juce::String& text)               { period = text; refresh(); }
    void setFormula (CFormula_Data*);
    void removeFormula (int kind);
    void setMainValuesVisible (bool should)                     { valuesVisible = should; refresh(); }
    void refreshValues()                                        { refresh(); }          // cross-hair, window or bars have changed
    void setOverlayEntries (std::vector<CK_MainBlock::OverlayEntry>);

    juce::StringArray getTexts() const;                         // as shown, from the left

    void paint (juce::Graphics&) override;
    void resized() override;
    void lookAndFeelChanged() override;
    void mouseMove (const juce::MouseEvent&) override;
    void mouseExit (const juce::MouseEvent&) override;
    void mouseDown (const juce::MouseEvent&) override;

private:
    struct Item { juce::String text; juce::Colour colour; int kind = -1, gap = 10, x = 0, width = 0; };

    void refresh();
    void addValues();
    void setSideImages();
    const Item* closableAt (int x) const;
    juce::Rectangle<int> crossOf (const Item&) const;

    std::vector<Item> items;
    juce::String instrument, period, traderName, selectorName;
    CFormula_Data* main = nullptr;
    std::vector<CK_MainBlock::OverlayEntry> overlays;
    juce::ImageButton sideButton;
    juce::Image cross;
    std::function<void()> sideCallback;
    Listener* listener = nullptr;
    int hoveredKind = -1;
    bool valuesVisible = true, lite = false, sideOpen = true;
};
