#pragma once

// The value of one table cell: its text and colours, and how they are painted. Shared by the owner's rows and the
// model.

#include <memory>
#include <string>
#include <vector>

#include <juce_gui_basics/juce_gui_basics.h>

class CCellBase
{
public:
    enum MarkKind { noMark, dot, roundedBackground, tick };

    virtual ~CCellBase() = default;

    // Into (x, y, width, height); the flash frame and the marks always start at the cell's own corner.
    virtual void paint (juce::Graphics&, int x, int y, int width, int height, int justification,
                        juce::Colour textColour);

    virtual bool looksLike (const CCellBase&) const;                // painted the same, flash aside

    int tag = 0;                                                    // for the table's owner
    juce::String text;
    juce::Colour textColour;
    juce::Colour flashOutline, flashFill;                           // set while a changed value is shown
    int markKind = noMark;
    juce::Colour markColour;
    bool changed = false;
    int iconFlags = 0;                                              // 1, 2, 4: the icons of a "HotWheel" cell

private:
    void drawText (juce::Graphics&, juce::Rectangle<int> area, int justification) const;
};

// Several small labelled items side by side, such as tags.
class CCellMultiText : public CCellBase
{
public:
    void paint (juce::Graphics&, int x, int y, int width, int height, int justification,
                juce::Colour textColour) override;
    bool looksLike (const CCellBase&) const override;

    std::vector<std::shared_ptr<CCellBase>> items;
};

// One row as its owner hands it over: one cell per column, in the order of the columns.
struct stRowCellInfo
{
    int index = -1;
    std::string key;                                                // never empty in a valid row
    std::vector<std::shared_ptr<CCellBase>> cells;
    bool isNews = true;                                             // false: old values brought up to date, which flash nowhere
};
