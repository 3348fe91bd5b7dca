#pragma once

// The gallery paints widgets in all their states, on a few sheets, for a person to look at. A sheet is a function that
// fills one; its place is the list in gallery.cpp.

#include <juce_gui_extra/juce_gui_extra.h>

class Sheet : public juce::Component
{
public:
    explicit Sheet (int width)                                      { setSize (width, margin); }

    void heading (const juce::String&);                             // starts a new row
    void background (juce::Colour c)                                { colour = c; }     // of what is added from here on

    // Places a widget beside the one before, with its state written below. The sheet owns it.
    template <class Widget> Widget& add (const juce::String& state, int width, int height, std::unique_ptr<Widget> widget)
    {
        auto& added = *widget;
        added.setSize (width, height);
        place (state, std::move (widget));
        return added;
    }

    void paint (juce::Graphics&) override;

private:
    static constexpr int margin = 16, captionHeight = 18;
    struct Text { juce::String text; juce::Rectangle<int> area; bool isHeading; };
    struct Patch { juce::Rectangle<int> area; juce::Colour colour; };

    void place (const juce::String& state, std::unique_ptr<juce::Component>);

    std::vector<std::unique_ptr<juce::Component>> widgets;
    std::vector<Text> texts;
    std::vector<Patch> patches;
    juce::Colour colour;
    int x = margin, y = margin, rowHeight = 0;
};

void fillButtons (Sheet&);
void fillTabBars (Sheet&);
void fillDialogs (Sheet&);
void fillMenus (Sheet&);
void fillPictures (Sheet&);
void fillColours (Sheet&);
void fillTables (Sheet&);
void fillDates (Sheet&);
void fillCurves (Sheet&);
