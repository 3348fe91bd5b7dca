#pragma once

// What all windows of the program share: typeface, colours, and how buttons, menus, boxes, title bars and table headers
// are drawn. Base of both themes and of the looks of single dialogs. Message thread.

#include <juce_gui_basics/juce_gui_basics.h>

#include "widgets/looks/Colours.h"

class LookAndFeelBase : public juce::LookAndFeel_V3
{
public:
    LookAndFeelBase();

    const juce::String& getImagePath() const                     { return imageFolder; }

    juce::Typeface::Ptr getTypefaceForFont (const juce::Font&) override;

    bool areScrollbarButtonsVisible() override                   { return true; }
    void drawScrollbarButton (juce::Graphics&, juce::ScrollBar&, int width, int height, int direction,
                              bool vertical, bool over, bool down) override;
    void drawScrollbar (juce::Graphics&, juce::ScrollBar&, int x, int y, int width, int height, bool vertical,
                        int thumbStart, int thumbSize, bool over, bool down) override;

    void drawButtonBackground (juce::Graphics&, juce::Button&, const juce::Colour&, bool over, bool down) override;
    void drawToggleButton (juce::Graphics&, juce::ToggleButton&, bool over, bool down) override;
    void drawDrawableButton (juce::Graphics&, juce::DrawableButton&, bool over, bool down) override;
    virtual void drawCheckBox (juce::Graphics&, juce::Component&, float x, float y, float w, float h,
                               bool ticked, bool enabled, bool over, bool down);

    void drawTextEditorOutline (juce::Graphics&, int width, int height, juce::TextEditor&) override;
    static void drawHintWhileTyping (juce::Graphics&, const juce::TextEditor&);     // for outlines of other looks

    void drawPopupMenuBackground (juce::Graphics&, int width, int height) override;
    void drawPopupMenuItem (juce::Graphics&, const juce::Rectangle<int>& area, bool separator, bool active,
                            bool highlighted, bool ticked, bool hasSubMenu, const juce::String& text,
                            const juce::String& shortcut, const juce::Drawable* icon, const juce::Colour*) override;
    juce::Font getPopupMenuFont() override;
    void preparePopupMenuWindow (juce::Component& menu) override;
    int getMenuWindowFlags() override                            { return 0; }

    void drawComboBox (juce::Graphics&, int width, int height, bool down, int buttonX, int buttonY,
                       int buttonW, int buttonH, juce::ComboBox&) override;
    juce::Font getComboBoxFont (juce::ComboBox&) override;

    void drawResizableWindowBorder (juce::Graphics&, int w, int h, const juce::BorderSize<int>&, juce::ResizableWindow&) override;
    void drawDocumentWindowTitleBar (juce::DocumentWindow&, juce::Graphics&, int w, int h, int titleX, int titleW,
                                     const juce::Image* icon, bool textOnLeft) override;
    juce::Button* createDocumentWindowButton (int type) override;
    void positionDocumentWindowButtons (juce::DocumentWindow&, int barX, int barY, int barW, int barH,
                                        juce::Button* minimise, juce::Button* maximise, juce::Button* close, bool onLeft) override;

    juce::Rectangle<int> getTooltipBounds (const juce::String& text, juce::Point<int> at, juce::Rectangle<int> parent) override;
    int getTabButtonBestWidth (juce::TabBarButton&, int depth) override;

    void drawTableHeaderBackground (juce::Graphics&, juce::TableHeaderComponent&) override;
    void drawTableHeaderColumn (juce::Graphics&, juce::TableHeaderComponent&, const juce::String& name, int columnId,
                                int width, int height, bool over, bool down, int flags) override;

    void drawProgressBar (juce::Graphics&, juce::ProgressBar&, int width, int height, double progress, const juce::String& text) override;

protected:
    juce::String imageFolder;                                    // of the title-bar buttons; no separator at its end

private:
    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (LookAndFeelBase)
};
