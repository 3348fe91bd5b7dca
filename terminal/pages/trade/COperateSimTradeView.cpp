#include "pages/trade/COperateSimTradeView.h"

COperateSimTradeView::COperateSimTradeView (EOperateSimTradeType side) : content (side, "OperateSimTrade")
{
    content.onPositionDoubleClicked = [this] (const juce::String& code) { if (onRowDoubleClick) onRowDoubleClick (code); };
    content.onPositionClicked = [this] (const juce::String& code) { if (onRowClick) onRowClick (code); };
    viewport.setViewedComponent (&content, false);
    viewport.setScrollBarsShown (true, false);
    viewport.setScrollBarThickness (10);
    viewport.setWantsKeyboardFocus (false);
    viewport.getVerticalScrollBar().setColour (juce::ScrollBar::thumbColourId, juce::Colour (0xff3d464d));
    addAndMakeVisible (viewport);
}

void COperateSimTradeView::resized()
{
    viewport.setBounds (getLocalBounds());
    const bool scrolls = getHeight() < COperateSimTrade::neededHeight;
    content.setSize (getWidth() - (scrolls ? viewport.getScrollBarThickness() : 0), juce::jmax (getHeight(), COperateSimTrade::neededHeight));
}
