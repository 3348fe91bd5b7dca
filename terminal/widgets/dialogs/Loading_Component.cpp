/*
 * Shows a turning picture with a text, driven by one timer that serves both the delay before
 * showing and the animation. startLoading() arms it, timerCallback() turns the picture and counts
 * the time, and stopLoading() ends both. With a timeout, the last tick reports through onTimeout
 * and hides the component.
 */
#include "widgets/dialogs/Loading_Component.h"

#include "widgets/dialogs/QNBubble.h"
#include "widgets/looks/CImageMgr.h"
#include "widgets/looks/Fonts.h"

static constexpr int tickInterval = 100;

Loading_Component::Loading_Component (int style, int limit)
    : onTimeout ([this] { QNBubble::showTipOver (this, juce::String (L"网络异常")); }), colourStyle (style), timeout (limit)
{
    std::vector<juce::Image> images;
    if (CImageMgr::getInstance()->getImages (colourStyle != 0 ? pictures::loadingBlack : pictures::loading, images))
        spinner = images.front();
}

void Loading_Component::startLoading (int delay)
{
    // A repeated call does not restart the count. Only a call without delay, made while an earlier
    // delay still runs, goes on and shows the picture at once.
    if (isTimerRunning() && (isVisible() || delay > 0))
        return;
    elapsed = 0;
    setVisible (delay <= 0);
    startTimer (delay > 0 ? delay : tickInterval);
}

void Loading_Component::stopLoading()
{
    stopTimer();
    setVisible (false);
}

void Loading_Component::timerCallback()
{
    // Still hidden means that the delay has just run out: show, and change to the short interval.
    if (! isVisible())
    {
        setVisible (true);
        startTimer (tickInterval);
    }
    angle += 0.2f;
    if (angle > 1.99f)                          // ten steps make a turn; their sum falls just short of 2
        angle = 0.0f;
    repaint();

    if (timeout < 1)
        return;
    elapsed += tickInterval;
    // Time is counted in whole ticks, so a limit of 250 ends at the third, with 300.
    if (elapsed >= timeout)
    {
        // onTimeout must hold a function and must not delete this component, which is still used
        // by the next line.
        onTimeout();
        stopLoading();
    }
}

void Loading_Component::paint (juce::Graphics& g)
{
    const auto centre = getLocalBounds().getCentre();
    const auto font = makeYaHeiFont (18.0f);
    const bool stacked = layout == 16;
    const auto at = centre + (stacked ? juce::Point<int> (-20, -30) : juce::Point<int> (-50, 0));

    // Moved into place first, then turned about the picture's own centre there.
    g.drawImageTransformed (spinner, juce::AffineTransform::translation (at)
                                         .rotated (juce::MathConstants<float>::pi * angle, float (at.x + spinner.getWidth() / 2),
                                                   float (at.y + spinner.getHeight() / 2)));
    g.setFont (font);
    g.setColour (colourStyle == 1 ? juce::Colours::black : juce::Colours::white);
    if (stacked)
        g.drawSingleLineText (text, centre.x - textWidth (font, text) / 2, centre.y + 40);
    else
        g.drawSingleLineText (text, centre.x + spinner.getWidth() - 35, centre.y + 30);
}
