/*
 * Scrolls one tall panel inside a page. A message with the right function number names the trade
 * and reaches the panel through setStrategy(); when the panel's content changes height, it calls
 * back and the page lays it out again.
 */
#include "pages/strategy/CTradeStrategyDetail.h"

#include "frame/Commands.h"
#include "widgets/looks/ScrollBars.h"

CTradeStrategyDetail::CTradeStrategyDetail (const juce::String& name, const juce::String& second) : FormPage (name, second)
{
    panel.onLayoutChanged = [this] { resized(); };
    setUpDarkScrollBar (viewport, 10);
    viewport.setViewedComponent (&panel, false);
    viewport.setWantsKeyboardFocus (false);                     // what it shows has them
    addAndMakeVisible (viewport);
}

void CTradeStrategyDetail::handleMessage (const juce::Message& message)
{
    FormPage::handleMessage (message);

    // The base class has already handled the message here; the panel gets the trade's id from the
    // "Code" field.
    if (juce::var command; getMessageData (command) && int (command["FunctionNo"]) == commands::stockChosen)
        panel.setStrategy (command["Code"].toString(), pageParams.sourceLinkage);
}

void CTradeStrategyDetail::resized()
{
    viewport.setBounds (getLocalBounds());
    // The height follows from the width, so the panel is measured anew at each layout.
    panel.setSize (getWidth(), panel.getContentHeight (getWidth()));
}
