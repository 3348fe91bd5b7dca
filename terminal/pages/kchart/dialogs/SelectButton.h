#pragma once

// The box that says whether a line of the moving averages is drawn. Owned by its row; message thread.

#include <functional>

#include <juce_gui_basics/juce_gui_basics.h>

class SelectButton : public juce::Component
{
public:
    explicit SelectButton (bool isSelected);

    std::function<void()> selectionChanged;
    bool isSelected() const                                     { return selected; }
    void setSelected (bool is)                                  { selected = is; repaint(); }

    void mouseDown (const juce::MouseEvent&) override;
    void mouseEnter (const juce::MouseEvent&) override          { hover = true; repaint(); }
    void mouseExit (const juce::MouseEvent&) override           { hover = false; repaint(); }
    void paint (juce::Graphics&) override;

private:
    const juce::Image normalImage, hoverImage, selectedImage;
    bool selected, hover = false;
};
