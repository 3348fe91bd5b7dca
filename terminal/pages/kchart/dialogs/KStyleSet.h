#pragma once

// "风格设置": how candles are filled, and the colours of limit-up and limit-down bars, with sample candles beside. The chart runs
// it in a dialog; the result is falling style x 65536 + rising style, 0 when nothing is to change. Message thread.

#include "pages/kchart/price/CK_View.h"
#include "widgets/buttons/CHvButton.h"
#include "widgets/buttons/ColorButton.h"
#include "widgets/looks/LookAndFeel_S1.h"

class KStyleSet : public juce::Component,
                  private juce::ChangeListener
{
public:
    KStyleSet();
    ~KStyleSet() override;

    void setStyles (CK_View::Styles);
    juce::Colour getLimitUpColour() const                       { return up.getColour(); }
    juce::Colour getLimitDownColour() const                     { return down.getColour(); }
    bool hasChosenColours() const                               { return coloursChosen; }

    void paint (juce::Graphics& g) override                     { g.fillAll (juce::Colour (0xfffafafa)); }
    void resized() override;

    class Preview : public juce::Component
    {
    public:
        Preview();
        void setStyles (CK_View::Styles s)                      { styles = s; repaint(); }
        void setColours (juce::Colour limitUp, juce::Colour limitDown);
        void paint (juce::Graphics&) override;

    private:
        CK_View::Styles styles { CK_View::solid, CK_View::hollow };
        juce::Colour up, down;
        std::vector<std::pair<float, float>> candles;           // open and close of each, as parts of the height
    };

private:
    void choose (ColorButton&, const juce::String& name);
    void changeListenerCallback (juce::ChangeBroadcaster*) override;
    CK_View::Styles getStyles() const                           { return { falling.getSelectedId(), rising.getSelectedId() }; }

    LookAndFeel_S1 boxLook;
    juce::Label captions[4], previewTitle;
    juce::ComboBox falling, rising;
    ColorButton up, down;
    CHvButton okButton { juce::String (L"确 定") }, cancelButton { juce::String (L"取 消") };
    Preview preview;
    bool coloursChosen = false;
};
