#include "pages/kchart/chart/CQN_Reticle.h"

#include "widgets/looks/Colours.h"

void CQN_Reticle::Line::paint (juce::Graphics& g)               { g.fillAll (findColour (colours::chartCross)); }

CQN_Reticle::CQN_Reticle (int m) : mode (m)
{
    setInterceptsMouseClicks (false, false);
    if (mode == cross)
        addAndMakeVisible (horizontal);
    addAndMakeVisible (vertical);
}

// Only the lines are components of some size: a move repaints two strips of a pixel's width.
void CQN_Reticle::resized()
{
    horizontal.setBounds (0, int (position.y), getWidth(), 1);
    vertical.setBounds (int (position.x), 0, 1, getHeight());
}

void CQN_Reticle::setPosition (juce::Point<float> p, bool notify)
{
    position = p;
    resized();
    if (notify && listener != nullptr)
        listener->reticleMoved (position, *this);
}

void CQN_Reticle::showAt (juce::Point<float> p)
{
    setPosition (p, false);
    setVisible (true);
    toFront (false);
}
