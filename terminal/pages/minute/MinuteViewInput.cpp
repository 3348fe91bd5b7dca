// Mouse, keys and the way from stock to stock.

#include "frame/Messages.h"
#include "frame/PageServices.h"
#include "frame/page/NeighbourStock.h"
#include "pages/minute/MinuteView.h"
#include "settings/Constants.h"

void MinuteView::setCrossMode (bool on)
{
    if (on == cross.isVisible())
        return;
    cross.setVisible (on);
    if (tips != nullptr)
    {
        tips->setVisible (on);
        tips->showMinute (timeAxis.getCursorMoment());
    }
    price.setCrossMode (on);
    for (auto& block : indicators)
        block->setCrossMode (on);
    if (! on)
        hideCursorValues();
}

void MinuteView::hideCursorValues()
{
    hasCursorValues = false;
    price.hideCursorValue();
    timeAxis.hideCursor();
    for (auto& block : indicators)
        block->hideCursorValue();
}

void MinuteView::moveCross (bool left)
{
    const auto stop = cross.isVisible() ? price.stepCross (left) : price.jumpCross (left);
    if (stop.moment < 0)
        return;
    mouse.look();
    placeCross (stop);
    setCrossMode (true);
}

void MinuteView::placeCross (const MinuteIndicatorMainView::Stop& stop)
{
    hasCursorValues = isOnMinute = true;
    for (auto& block : indicators)
        block->hideCursorValue();
    timeAxis.showCursorAt (stop.moment);
    price.showCursorValue (stop.y);
    cross.setPosition ({ stop.x, juce::roundToInt (stop.y) });
    triggerAsyncUpdate();
}

// It tells what is at its place now: under the mouse, or at the minute that keys have chosen.
void MinuteView::refreshCursor()
{
    if (! hasCursorValues)
        return;
    if (! isOnMinute)
        followMouse (cursorPlace);
    else if (const auto stop = price.findCross(); stop.moment >= 0)
        placeCross (stop);
    else
        setCrossMode (false);
}

void MinuteView::handleAsyncUpdate()
{
    if (! cross.isVisible())
        return;
    price.updateLegend();
    for (auto& block : indicators)
        block->updateTitle();
    if (tips != nullptr)
    {
        if (! tips->isPlacedByUser())
            placeTips();
        tips->showMinute (timeAxis.getCursorMoment());
    }
}

//======================================================================================================================
void MinuteView::mouseMove (const juce::MouseEvent& event)
{
    if (mouse.hasMoved (event))
        followMouse (event.getPosition());
}

void MinuteView::followMouse (juce::Point<int> at)
{
    const auto inside = cross.getBounds();
    if (cross.isVisible() && ! inside.isEmpty())                 // it stays in the chart
        at = inside.withTrimmedRight (1).withTrimmedBottom (1).getConstrainedPoint (at);
    if (! inside.contains (at))
        return hideCursorValues();

    hasCursorValues = true;
    isOnMinute = false;
    cursorPlace = at;
    timeAxis.showCursorTime (at.x);
    const auto route = [at] (auto& pane)
    {
        if (pane.getBounds().contains (at))
            pane.showCursorValue (at.y - pane.getY());
        else
            pane.hideCursorValue();
    };
    route (price);
    for (auto& block : indicators)
        route (*block);
    cross.setPosition (at - inside.getPosition());
    if (cross.isVisible())
        triggerAsyncUpdate();
}

void MinuteView::mouseExit (const juce::MouseEvent&)
{
    if (! cross.isVisible())
        hideCursorValues();
}

void MinuteView::mouseUp (const juce::MouseEvent& event)
{
    keysFrom = nullptr;                                          // a click takes them for good
    if (event.mods.isRightButtonDown() && ! isLite && ! minutes.getCode().empty())
        showContextMenu();
}

void MinuteView::mouseDoubleClick (const juce::MouseEvent& event)
{
    if (! event.mods.isLeftButtonDown())
        return;
    if (minutes.isCallAuctionShown() && event.x < auctionTitle.getRight())
        auctionTitle.onSwitch();
    setCrossMode (! cross.isVisible());
    followMouse (event.getPosition());
}

void MinuteView::mouseWheelMove (const juce::MouseEvent&, const juce::MouseWheelDetails& wheel)
{
    if (wheel.deltaY != 0)
        stepStock (wheel.deltaY < 0 ? 1 : -1);
}

//======================================================================================================================
bool MinuteView::keyPressed (const juce::KeyPress& key)
{
    using K = juce::KeyPress;
    const int code = key.getKeyCode();
    const auto mods = key.getModifiers();
    if (code == K::leftKey || code == K::rightKey)
    {
        if (! hasKeyboardFocus (true))
            keysFrom = getCurrentlyFocusedComponent();
        if (isShowing())
            grabKeyboardFocus();                                 // Escape is for the cross-hair now
        moveCross (code == K::leftKey);
        return true;
    }
    if (code == K::escapeKey && cross.isVisible())
    {
        setCrossMode (false);
        if (keysFrom != nullptr && hasKeyboardFocus (true))
            keysFrom->grabKeyboardFocus();
        return true;
    }
    if (code == K::returnKey || code == K::F5Key)
    {
        openDetail (1);
        return true;
    }
    if (mods.isAltDown() && code >= '1' && code < '1' + Min_Data::mostDays)
    {
        setDays (code - '0');
        return true;
    }
    if (isLite)
        return false;

    if (code == K::pageUpKey || code == K::pageDownKey)
        stepStock (code == K::pageUpKey ? -1 : 1);
    else if (code == K::upKey || code == K::downKey)
        setDays (minutes.getDayCount() + (code == K::downKey ? 1 : -1));
    else if (code == K::F10Key)
    {
        if (! minutes.getInfo().isIndex())
            openDetail (2);
    }
    else if (code == K::insertKey)
        groups->add (getSecondName(), { getCurrentCode() }, defaultGroupName());
    else if (code == K::deleteKey)
        groups->removeByKey (getCurrentCode(), defaultGroupName());
    else
        return false;
    return true;
}

// The K-lines (1) or the company (2) of the stock: it may stand beside others, or on a page of another kind.
void MinuteView::openDetail (int part)
{
    if (getCurrentCode().isEmpty())
        return;
    pageParams.code = getCurrentCode();
    if (isLite)
    {
        PageParams params;
        params.code = pageParams.code;
        openStockDetail (getComponentName(), params);
    }
    else if (findParentComponentOfClass<StockDetailView>() != nullptr)
        postOpenStockDetail (part, pageParams.code);
    else if (part == 1)
        openStockDetailType1 (getComponentName(), pageParams);
    else
        openStockDetailType2 (getComponentName(), pageParams);
}

void MinuteView::stepStock (int step)
{
    if (isLite)
        return;
    pageParams.code = getCurrentCode();
    if (const auto code = neighbourStock (pageParams, step); code.isNotEmpty())
        setCode (code);
}
