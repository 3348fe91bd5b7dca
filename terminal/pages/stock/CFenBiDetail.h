#pragma once

// "TimeDetail": the day's trades of one stock over the whole page, in up to six columns. Page Up and Page Down go on to another
// stock. Message thread.

#include "pages/stock/CFenBi.h"

class CFenBiDetail final : public CFenBi
{
public:
    explicit CFenBiDetail (const juce::String& componentName) : CFenBi (componentName) {}

    void paint (juce::Graphics&) override;
    void resized() override;
    bool keyPressed (const juce::KeyPress&) override;
    void mouseDoubleClick (const juce::MouseEvent&) override     {}

private:
    struct Cells { juce::Rectangle<int> time, price, volume, count; };
    Cells split (juce::Rectangle<int> row) const;
    int columns() const                             { return juce::jlimit (1, 6, getWidth() / 300); }
    int rowsOfAColumn() const;
    void paintHeader (juce::Graphics&, juce::Rectangle<int>) const;
    void paintRow (juce::Graphics&, juce::Rectangle<int>, const v1::Tick&) const;
    void paintSeparators (juce::Graphics&, const Cells&, int colour) const;
};
