#pragma once

// The lines drawn on one K-line chart, laid over its plot: places, selects, moves, restyles and deletes them, and keeps them
// in the stock's file. Where no line is near, the mouse belongs to the chart. Message thread.

#include <array>

#include "data/drawing/DrawLineFile.h"
#include "frame/ChartLines.h"
#include "pages/drawing/layer/CLine.h"
#include "pages/drawing/layer/LinePicture.h"

class CLine_Manager final : public LineLayer
{
public:
    explicit CLine_Manager (LineChart&);
    ~CLine_Manager() override;

    // What the chart shows
    void setPeriodAndAdjustment (int newPeriod, int newAdjustment) override;
    void setPeriod (int p) override                             { setPeriodAndAdjustment (p, adjustment); }
    void setAdjustment (int a) override                         { setPeriodAndAdjustment (period, a); }
    void setStockCode (const juce::String&) override;
    void updatePositions() override;

    bool hasSelectedLine() override                             { return getSelectedLine() != nullptr; }
    bool isAnyLineUnderMouse() override;

    const std::vector<std::shared_ptr<CLine>>& getLines() const { return lines; }

    bool hitTest (int x, int y) override;
    void mouseMove (const juce::MouseEvent&) override;
    void mouseDown (const juce::MouseEvent&) override;
    void mouseDrag (const juce::MouseEvent&) override;
    void mouseUp (const juce::MouseEvent&) override;
    void mouseDoubleClick (const juce::MouseEvent&) override;
    bool keyPressed (const juce::KeyPress&) override;
    void paint (juce::Graphics&) override;
    void resized() override                                     { placeLines(); }
    void lookAndFeelChanged() override;

private:
    using LinePtr = std::shared_ptr<CLine>;
    struct Grip { LinePtr line; int point = -1; };              // -1: the line itself

    // Where prices and times lie at the moment. While it stays the same, so do the lines.
    struct Scale
    {
        std::array<double, 3> prices {};                        // at the top, in the middle, at the bottom
        std::int64_t time = -1;                                 // at the left edge
        float barStep = 0;
        bool operator== (const Scale&) const = default;
    };
    Scale getScale() const;
    void placeLines();
    void linesChanged();                                        // the picture of them is painted anew
    void paintResting (juce::Graphics&);

    juce::Rectangle<float> area() const                         { return getLocalBounds().toFloat(); }
    bool isCurrent (const CLine&) const;                        // drawn on this period and adjustment
    bool isShown (const CLine& line) const                      { return isCurrent (line) && ! line.data.IsHide; }
    bool isInSight (const CLine& line) const                    { return isShown (line) && line.isPlaced(); }
    LinePtr getSelectedLine() const;
    Grip gripAt (Point);

    // Drawing a new one
    void toolChosen (int type);                                 // -1, a command or a tool
    void giveStyle (CLine&) const;
    void previewAt (Point);
    void placeAt (Point, Place);
    void finishDrawing();

    // Changing those that are there
    bool convert (KeyPoint&, Place) const;                      // false: no point may lie there
    void settle (CLine&, int moved) const;
    void dragPoint (Point);
    void dragLine (Point);
    void takeOver (CLine&) const;                               // times and prices from where the points were left
    void select (const LinePtr&);                               // null: none
    void remove (const LinePtr&);
    void showMenu();
    void menuChosen (int item);
    void commandChosen (int command);
    void updateToolbar();
    void showLineSettings();
    void applyStyleToType (int type, const Line_Data&);

    void loadLines (const juce::String& code);
    void saveLines();                                           // after each finished change
    void forgetGesture();
    void updateCursor (const Grip&);
    bool isToolbarHere() const;                                 // one for all charts: only the one that shows it listens
    bool isDeleting() const;                                    // the next press on a line

    // A press beside the lines goes to the chart, and still lets the selected one and "删除线" go.
    struct PressElsewhere : juce::MouseListener
    {
        explicit PressElsewhere (CLine_Manager& m) : manager (m)    { juce::Desktop::getInstance().addGlobalMouseListener (this); }
        ~PressElsewhere() override                                  { juce::Desktop::getInstance().removeGlobalMouseListener (this); }
        void mouseDown (const juce::MouseEvent&) override;
        CLine_Manager& manager;
    };

    LineChart& chart;
    DrawLineFile file;
    std::vector<LinePtr> lines;                                 // of all periods, oldest first
    juce::String stockCode;
    int period = -1, adjustment = -1;
    Scale scale;
    LinePicture resting;                                        // all but the selected line

    LinePtr drawing;                                            // not among the others before it is finished
    bool isPlacing = false, wasDragged = false;
    Grip held;
    Point lastPosition;
    bool isPressTaken = false;

    juce::MouseCursor pen;
    PressElsewhere pressElsewhere { *this };
    int userMonitor = -1, toolListener = -1, commandListener = -1, shownListener = -1;

    JUCE_DECLARE_WEAK_REFERENCEABLE (CLine_Manager)
    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (CLine_Manager)
};

juce::MouseCursor makePenCursor();                              // its tip at the lower left
