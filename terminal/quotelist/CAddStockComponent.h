#pragma once

// What an empty list of the user's own stocks shows: a picture to click, and a line of text.

#include <juce_gui_basics/juce_gui_basics.h>

namespace ns_common_component {

class CAddStockComponent final : public juce::Component
{
public:
    struct Listener
    {
        virtual ~Listener() = default;
        virtual void addStockClicked (CAddStockComponent*) = 0;
    };

    CAddStockComponent();

    void setListener (Listener* l)               { listener = l; }
    void paint (juce::Graphics&) override;
    void resized() override;

private:
    juce::ImageButton button;
    Listener* listener = nullptr;
};

}
