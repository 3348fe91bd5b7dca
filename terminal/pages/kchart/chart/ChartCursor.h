#pragma once

// The cross-hair of a K-line chart and what follows it: the marked bar of the series, the labels on the axes, the values in the
// legends. It is where the mouse is, or on the bar that keys have chosen; labels follow the mouse without it, too. Owned by the
// chart, whose panes it reads; message thread.

#include <functional>
#include <memory>
#include <vector>

#include "pages/kchart/axes/CX_Coordinate.h"
#include "pages/kchart/bars/Title_Legend.h"
#include "pages/kchart/chart/CQN_Reticle.h"
#include "pages/kchart/price/CK_MainBlock.h"
#include "widgets/curve/RestingMouse.h"

class ChartCursor : private CQN_Reticle::Listener
{
public:
    using SubCharts = std::vector<std::unique_ptr<CFormulaBlock>>;

    ChartCursor (juce::Component& chart, CK_MainBlock&, CX_Coordinate&, Title_Legend&, const SubCharts&);

    std::function<void()> onMoved;                              // also when it has gone

    bool isShown() const                                        { return reticle.isVisible(); }
    bool isOnBar() const                                        { return isShown() && ! followsMouse; }
    void showAt (juce::Point<float>);                           // in the chart, as everywhere here
    void showAtLatest();                                        // bar of the window
    void hide();
    void moveTo (int slot);
    void moveBy (int bars);                                     // past either end of the window the bars move instead

    // What the chart passes on
    void setBounds (juce::Rectangle<int> panes);
    void mouseMoved (const juce::MouseEvent& inChart);
    void mouseLeft();
    void refresh();                                             // after the panes have taken other bars, values or places

    void toFront()                                              { reticle.toFront (false); }
    void hideLabels();
    juce::Point<float> getPosition() const                      { return reticle.getPoint() + reticle.getBounds().getPosition().toFloat(); }

private:
    void reticleMoved (const juce::Point<float>&, CQN_Reticle&) override   { tell(); }
    void placeOnMark();
    void showLabels (juce::Point<float>, int slot);
    void tell();

    CK_MainBlock& price;
    CX_Coordinate& timeAxis;
    Title_Legend& legend;
    const SubCharts& subCharts;
    CQN_Reticle reticle { CQN_Reticle::cross };
    bool followsMouse = true;                                   // else it stays on its bar
    juce::Point<float> lastMouse;
    RestingMouse mouse;
    bool hasLabels = false;                                     // without a cross-hair
};
