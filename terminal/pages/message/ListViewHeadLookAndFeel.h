#pragma once

// The white tables of the message center and its settings: their header, their colours, their lines. Message thread.

#include "widgets/looks/LookAndFeel_S2.h"

class ListViewHeadLookAndFeel : public LookAndFeel_S2
{
public:
    void drawTableHeaderBackground (juce::Graphics&, juce::TableHeaderComponent&) override;
    void drawTableHeaderColumn (juce::Graphics&, juce::TableHeaderComponent&, const juce::String& name, int columnId,
                                int width, int height, bool over, bool down, int flags) override;
};

void setUpMessageTable (juce::TableListBox&, int scrollBarThickness);
void drawMessageRow (juce::Graphics&, const juce::TableHeaderComponent&, int width, int height);       // its lines
