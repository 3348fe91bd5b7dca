#pragma once

// The editors of the line settings: of a tool's lines, and of a text note. They change their copy of the line and tell it.

#include <juce_gui_extra/juce_gui_extra.h>

#include "data/drawing/Line_Data.h"
#include "widgets/buttons/ColorButton.h"
#include "widgets/buttons/Ticked.h"

class CLinePropty_Component : public juce::Component
{
public:
    CLinePropty_Component (Line_Data& line, std::function<void()> changed);
    void resized() override;

private:
    Line_Data& line;
    const std::function<void()> changed;
    std::vector<std::unique_ptr<juce::Label>> labels;
    std::vector<std::unique_ptr<TickBox>> widths;
    juce::ComboBox mode { "Combo" };
    ColorButton colour;
    TickBox hide { juce::String (L"隐藏线") };

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (CLinePropty_Component)
};

class Set_TextDialog final : public juce::Component
{
public:
    Set_TextDialog (Line_Data& line, std::function<void()> changed);
    void resized() override;

private:
    void showStyle();                                           // the text in its own font and colours
    void tell()                                                 { showStyle(); changed(); }

    Line_Data& line;
    const std::function<void()> changed;
    std::vector<std::unique_ptr<juce::Label>> labels;
    juce::ComboBox fontName { "fonttype" }, fontSize { "fontsize" };
    ColorButton textColour, background;
    TickBox bold { juce::String (L"加粗") }, hide { juce::String (L"隐藏") };
    juce::TextEditor editor;

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (Set_TextDialog)
};
