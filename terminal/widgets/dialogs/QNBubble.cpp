/*
 * Shows a short notice in a small window of its own and hides it when its timer ends. Both static
 * functions work on the single instance: showTip() replaces it with a fresh one, while
 * showTipOver() reuses it. Either way showMessage() stores the text, places the window, starts the
 * timer and only then shows it. timerCallback() hides it and calls the function the caller left.
 */
#include "widgets/dialogs/QNBubble.h"

#include "sys/gui/Display.h"
#include "sys/gui/WindowOrder.h"
#include "widgets/looks/CImageMgr.h"
#include "widgets/looks/Colours.h"
#include "widgets/looks/Fonts.h"

static constexpr int bubbleHeight = 40;

QNBubble::QNBubble() : font (makeYaHeiFont (18.0f))
{
    std::vector<juce::Image> images;
    for (auto [type, id] : { std::pair (good, pictures::bubbleGood), std::pair (bad, pictures::bubbleBad) })
        if (CImageMgr::getInstance()->getImages (id, images))
            icons[type] = images.front();
    setAlwaysOnTop (true);
}

int QNBubble::getTextWidth (const juce::String& t) const
{
    return textWidth (font, t) + 100;
}

void QNBubble::showTip (const juce::String& message, int kind, int milliseconds)
{
    // The old bubble goes with its timer, and its onHidden is never called.
    deleteInstance();
    auto* bubble = getInstance();
    bubble->addToDesktop (juce::ComponentPeer::windowIsTemporary);
    bubble->showMessage (message, kind, milliseconds, {});
}

void QNBubble::showTipOver (juce::Component* parent, const juce::String& message, int kind, int milliseconds, std::function<void()> hidden)
{
    auto* bubble = getInstance();
    bubble->addToDesktop (juce::ComponentPeer::windowIsTemporary);
    bubble->showMessage (message, kind, milliseconds, std::move (hidden), parent);
    // Raised without taking the keyboard focus.
    bubble->toFront (false);
}

void QNBubble::showMessage (const juce::String& message, int kind, int milliseconds, std::function<void()> hidden,
                            const juce::Component* over)
{
    text = message;
    type = kind;
    // Replaces the function of a tip still showing, which is then not called.
    onHidden = std::move (hidden);
    if (over != nullptr)
    {
        const auto centre = over->getScreenBounds().getCentre();
        // Reads the member text, so it must follow the assignment above. A text 100 wide gives
        // 200; over a centre at 500, 300 the bubble starts at 400, 288.
        const int width = getPreferredWidth();
        setBounds (centre.x - width / 2, centre.y - 12, width, bubbleHeight);
    }
    else
    {
        setBounds (sys::gui::displayArea (sys::gui::ownerOf (*this)).withSizeKeepingCentre (textWidth (font, text) + 32, bubbleHeight));
    }
    // Restarts a timer already running, so a reused bubble stays for the full new time.
    startTimer (milliseconds);
    setVisible (true);
    repaint();
}

void QNBubble::timerCallback()
{
    stopTimer();
    setVisible (false);
    if (const auto hidden = onHidden)           // a copy, called last: it may show the next tip and so delete this one
        hidden();
}

void QNBubble::paint (juce::Graphics& g)
{
    // One pixel in, so that the outline is not cut off at the window's edge.
    auto r = getLocalBounds().reduced (1);
    juce::Path frame;
    frame.addRoundedRectangle (r, 4.0f);
    g.setColour (findColour (colours::bubble));
    g.fillPath (frame);
    g.setColour (findColour (colours::bubbleOutline));
    g.strokePath (frame, juce::PathStrokeType (1.0f));

    // icons has no entry for plain. Other types than good take the bad icon.
    if (type != plain)
    {
        constexpr int gap = 6;
        const auto& icon = icons[type == good ? good : bad];
        // Icon, gap and text are centred as one: 200 wide with an icon of 20 and a text of 100, x
        // is 37 and the text starts at 63.
        const int textW = textWidth (font, text), x = (getWidth() - icon.getWidth() - gap - textW) / 2;
        g.drawImageAt (icon, x, (getHeight() - icon.getHeight()) / 2);
        r = r.withX (x + icon.getWidth() + gap).withWidth (textW);
    }
    g.setColour (findColour (colours::bubbleText));
    g.setFont (font);
    g.drawText (text, r, juce::Justification::centred, true);
}
