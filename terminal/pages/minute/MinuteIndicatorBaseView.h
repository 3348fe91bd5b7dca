#pragma once

// The area of a pane between its value axes: shaded call auction, grid, then what the pane is about. Its left edge is the time
// axis's margin. Message thread.

#include <juce_gui_basics/juce_gui_basics.h>

#include "pages/minute/BasicYCoodinate.h"
#include "pages/minute/XCoordinate.h"

class MinuteIndicatorBaseView : public juce::Component
{
public:
    MinuteIndicatorBaseView (const XCoordinate&, const BasicYCoodinate&);

    void repaintSince (std::int64_t moment);                     // a minute has changed, and nothing before it; 0: everything

    void paint (juce::Graphics&) override;
    void lookAndFeelChanged() override                           { dashes = {}; }

protected:
    virtual void paintContent (juce::Graphics&) = 0;

    const XCoordinate& timeAxis;
    const BasicYCoodinate& valueAxis;

private:
    void paintGrid (juce::Graphics&);

    juce::Image dashes, verticalDashes;                          // one line of each, as long as the view
};

// Of a stick that stands at x: the last minute's would lie under the frame.
inline int columnOf (const juce::Component& view, float x)       { return juce::jmin (int (x), view.getWidth() - 2); }

// For everything drawn by time in a view: the part of `times` that the clip shows, with one on either side, and its x.
template <class Times, class Visit>
void forVisibleMinutes (const juce::Graphics& g, const BasicXCoordinate& axis, const Times& times, Visit visit)
{
    const auto clip = g.getClipBounds();
    const auto momentAt = [&axis] (int x) { return axis.xToTime (x, axis.isInAuctionArea (x, false)); };
    const auto left = momentAt (clip.getX() + BasicXCoordinate::margin - 3);
    auto i = size_t (std::lower_bound (times.begin(), times.end(), left) - times.begin());
    for (i = i > 0 ? i - 1 : 0; i < times.size(); ++i)
    {
        const double x = axis.timeToX (times[i]);
        if (x < 0)
            continue;
        visit (i, float (x) - BasicXCoordinate::margin);
        if (x - BasicXCoordinate::margin > clip.getRight() + 3)
            break;
    }
}
