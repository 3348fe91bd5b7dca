#pragma once

// The cross-hair over the panes of a chart. It lets the mouse through: the chart moves it, and hears of each move here.
// Owned by the chart; message thread.

#include <juce_gui_basics/juce_gui_basics.h>

class CQN_Reticle : public juce::Component
{
public:
    enum Mode { verticalOnly = 1, cross = 2 };

    struct Listener
    {
        virtual ~Listener() = default;
        virtual void reticleMoved (const juce::Point<float>&, CQN_Reticle&) {}
    };

    explicit CQN_Reticle (int mode);

    void setListener (Listener* l)                              { listener = l; }
    void setPosition (juce::Point<float>, bool notify);         // in the cross-hair
    juce::Point<float> getPoint() const                         { return position; }
    void showAt (juce::Point<float>);
    void hide()                                                 { setVisible (false); }

    void resized() override;

private:
    struct Line : juce::Component
    {
        Line()                                                  { setInterceptsMouseClicks (false, false); }
        void paint (juce::Graphics&) override;
    };

    const int mode;
    Line horizontal, vertical;
    juce::Point<float> position { -1.0f, -1.0f };
    Listener* listener = nullptr;
};
