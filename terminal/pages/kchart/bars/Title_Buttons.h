#pragma once

// Buttons in the title row of a K-line chart: own stocks, number of charts, overlays, adjustment; or, on a page about the
// market, a choice of its indices. It holds no state of the chart. Owned by the chart, its listener; message thread.

#include <memory>

#include "widgets/buttons/titleButton.h"
#include "widgets/looks/LookAndFeel_S1.h"

class Title_Buttons : public juce::Component
{
public:
    struct Listener
    {
        virtual ~Listener() = default;
        virtual void onOverlayRequested() = 0;                  // of a stock that is still to be chosen
        virtual void onOverlayItemChosen (int n) = 0;           // an item with the id overlayItems + n
        virtual void fillOverlayMenu (juce::PopupMenu&) = 0;
        virtual bool toggleMyStock (bool add) = 0;              // true: done
        virtual void onChartCountChosen (int index) = 0;        // 0 to 8: indicators under the price
        virtual int getChartCountIndex() = 0;
        virtual void onExRightChosen (int mode) = 0;            // CK_Data::ExRight
        virtual int getExRightMode() = 0;
        virtual void onIndexChosen (const juce::String& /*code*/) {}
        virtual void onDrawingRequested()                       {}
        virtual void onParametersRequested()                    {}
    };
    static constexpr int overlayItems = 1600;                   // to 1699

    explicit Title_Buttons (bool indexVariant);
    ~Title_Buttons() override;

    void setListener (Listener* l)                              { listener = l; }
    int getPreferredWidth() const;
    void setExRightCaption (int mode);
    void setExRightVisible (bool);                              // an index is never adjusted
    void setMyStockState (bool isMyStock);

    void onMenuResult (int id);
    juce::PopupMenu makeChartCountMenu() const;
    juce::PopupMenu makeExRightMenu() const;

    void paint (juce::Graphics&) override;
    void resized() override;

private:
    struct IndexLook;

    void makeButton (titleButton&, const wchar_t* caption, void (Title_Buttons::*onClick)());
    void showMenu (juce::PopupMenu, const juce::Component& button);
    void myStockClicked();
    void chartCountClicked();
    void overlayClicked();
    void exRightClicked();
    void drawingClicked();
    void parametersClicked();

    Listener* listener = nullptr;
    titleButton myStock { "zixuan" }, charts { "chuangkou" }, overlay { "die" }, exRight { "chufuquan" },
                drawing { "huaxian" }, parameters { "canshu" };
    std::unique_ptr<IndexLook> indexLook;                       // before the box that uses it
    std::unique_ptr<juce::ComboBox> indices;
};
