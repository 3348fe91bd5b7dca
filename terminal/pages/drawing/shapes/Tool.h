#pragma once

// The drawing tools, a row each: how their points are placed, and the figure that they make. One engine (CLine_Manager)
// reads the row; a tool has no mouse code of its own.

#include "pages/drawing/shapes/Sketch.h"

// How a place under the mouse becomes a point on the chart.
enum class Place
{
    none,
    raw,        // as it is; for a preview
    bar,        // onto its bar, also to the right of the newest one
    price,      // the same, attracted by a price of the bar
    inside,     // onto an existing bar, or not at all
    newest      // the same, but onto the newest one from beside it
};

struct Tool
{
    enum Move { freely, mouseInside, leftInside, allInside, onlyLast };     // what holds a whole line back while it is dragged

    int id;
    const char* name;
    int picks, points;                                          // what the user places, and what is stored
    Place press, drag, hover, release, reshape, end;            // `hover` is the third point's way, without a button; `end` follows each gesture
    Move move;
    void (*draw) (Sketch&, Figure&);
    // Arranges the points after `moved` was placed or dragged (-1: all of them); some depend on each other or on the bars.
    void (*settle) (Sketch&, int moved) = nullptr;
    // Adds the points that follow from the user's.
    void (*complete) (Sketch&) = nullptr;
    juce::uint32 colour = 0;                                    // of the first one ever; 0: any of the theme's
    bool hasText = false;                                       // labels in the program's font

    bool isNote() const                                         { return id == 34; }
    bool readsBars() const                                      { return id == 31 || (id >= 53 && id <= 57); }      // each time it is drawn
    int leastPoints() const                                     { return id == 21 ? picks : points; }   // flat ones have no levels between
};

const Tool* findTool (int id);                                  // null: no drawing tool
const std::vector<Tool>& getTools();

// Figures and arrangements, by family
namespace draw {
void segment (Sketch&, Figure&);    void straight (Sketch&, Figure&);   void arrow (Sketch&, Figure&);      void ray (Sketch&, Figure&);
void parallel (Sketch&, Figure&);   void priceChannel (Sketch&, Figure&);
void horizontal (Sketch&, Figure&); void vertical (Sketch&, Figure&);
void rising (Sketch&, Figure&);     void falling (Sketch&, Figure&);
void regression (Sketch&, Figure&); void band (Sketch&, Figure&);       void regressionChannel (Sketch&, Figure&); void deviation (Sketch&, Figure&);
void gannFan (Sketch&, Figure&);    void gannBox (Sketch&, Figure&);    void speedLines (Sketch&, Figure&);
void fork (Sketch&, Figure&);       void quarters (Sketch&, Figure&);   void fence (Sketch&, Figure&);      void gannGrid (Sketch&, Figure&);
void goldenSection (Sketch&, Figure&); void goldenA (Sketch&, Figure&); void goldenB (Sketch&, Figure&);
void percent (Sketch&, Figure&);    void range (Sketch&, Figure&);      void target (Sketch&, Figure&);
void resolutionPoint (Sketch&, Figure&); void waveRuler (Sketch&, Figure&);
void polyline (Sketch&, Figure&);
void equalPeriods (Sketch&, Figure&); void fibonacciPeriods (Sketch&, Figure&); void freeFibonacci (Sketch&, Figure&);
void fibonacciTime (Sketch&, Figure&); void freePeriod (Sketch&, Figure&); void timeRuler (Sketch&, Figure&);
void periodRuler (Sketch&, Figure&); void symmetric (Sketch&, Figure&); void symmetricAngle (Sketch&, Figure&);
void rectangle (Sketch&, Figure&);  void timeSpace (Sketch&, Figure&);  void box (Sketch&, Figure&);
void triangle (Sketch&, Figure&);   void parallelogram (Sketch&, Figure&);
void ellipse (Sketch&, Figure&);    void arc (Sketch&, Figure&);        void fibonacciCircles (Sketch&, Figure&); void arcs (Sketch&, Figure&);
void parabola (Sketch&, Figure&);   void threePoints (Sketch&, Figure&); void sine (Sketch&, Figure&);      void spiral (Sketch&, Figure&);
void riseMark (Sketch&, Figure&);   void fallMark (Sketch&, Figure&);
}

namespace arrange {
void fitToBars (Sketch&, int);      // the ends of the line that fits the closes best
void fitHeight (Sketch&, int);      // from the lowest low to the highest high
void sameTime (Sketch&, int moved);
void samePrice (Sketch&, int moved);
void addPercents (Sketch&);
void addThreeWaves (Sketch&);       void addFiveWaves (Sketch&);        void addEightWaves (Sketch&);
void addHeadAndShoulders (Sketch&); void addDoubleTop (Sketch&);
}

// The speech bubble of a text note, whose size is that of its text.
struct NoteText
{
    NoteText (const juce::Font&, const juce::String&);
    std::vector<juce::String> lines;
    float width = 80.0f, height = 30.0f;
};
void drawNote (Sketch&, Figure&, const Line_Data&);
