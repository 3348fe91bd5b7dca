#pragma once

// The toolbar "画线": picks the tool that the next gesture on the chart draws with, and commands for the lines that are there.
// One for the program; the chart that shows it is its parent. Message thread.

#include "data/CallbackList.h"
#include "frame/ChartLines.h"
#include "pages/drawing/toolbar/CDrawItem.h"
#include "settings/SingleInstance.h"

class Brush;
class CSetBrush;

class CDrawLineTools final : public SingleInstance<CDrawLineTools>, public LineToolbar
{
public:
    enum Command { hideLines = 46, deleteLine = 47, deleteAll = 48, settings = 50, switchLayout = 51, freePen = 70 };

    CallbackList<int> onToolChosen;                             // whatever is chosen now: a tool, deleteLine or -1
    CallbackList<int> onCommand;                                // hideLines, deleteAll, settings

    CallbackList<> onShown;                                     // on a chart whose lines it may not know yet

    int getSelectedToolType() override;
    void releaseTool (int type) override;                       // -1: all
    void pressTool (int type);
    bool isDown (int type);
    void closePen();
    void setLines (bool inSight, bool hidden);                  // whether its chart has such

    CDrawItem* findItem (int type);                             // by what it shows now; null: none

    void paint (juce::Graphics&) override;
    void resized() override;
    void parentSizeChanged() override;
    void moved() override                                       { placePenPanel(); }
    void mouseDown (const juce::MouseEvent&) override;
    void mouseDrag (const juce::MouseEvent&) override;
    void mouseUp (const juce::MouseEvent&) override;
    void visibilityChanged() override;
    void parentHierarchyChanged() override;
    void lookAndFeelChanged() override;

private:
    friend class SingleInstance<CDrawLineTools>;
    CDrawLineTools();
    ~CDrawLineTools() override;

    void itemClicked (CDrawItem&);
    void dispatch (CDrawItem&);
    void loadImages();
    void fitSize();
    void openPen();
    void updateBin();
    void placePenPanel();
    void tellTool()                                             { onToolChosen.call (getSelectedToolType()); }

    std::vector<std::unique_ptr<CDrawItem>> items;
    juce::ImageButton closeButton;
    bool hasLines = false;
    bool isRow = true;                                          // else two columns
    std::unique_ptr<Brush> brush;
    std::unique_ptr<CSetBrush> penPanel;
    juce::ComponentBoundsConstrainer limits;
    juce::ComponentDragger dragger;
    bool isDragged = false;                                     // perhaps by an item, which is not clicked then

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (CDrawLineTools)
};
