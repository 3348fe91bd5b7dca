// Keys, mouse and cross-hair of the K-line chart.

#include "data/kline/CChipCalc.h"
#include "data/quotes/GoodsInfo.h"
#include "frame/Messages.h"
#include "frame/PageServices.h"
#include "pages/kchart/QN_KChart.h"
#include "settings/Constants.h"

using juce::KeyPress;
using juce::ModifierKeys;

// 1 to 9 with Alt, on either part of the keyboard; 0: another key.
static int chartsOf (const KeyPress& key)
{
    if (key.getModifiers().isAltDown())
        for (int i = 1; i <= 9; ++i)
            if (key.isKeyCode ('0' + i) || key.isKeyCode (KeyPress::numberPad0 + i))
                return i;
    return 0;
}

// The tests run in order, and the first that takes the key returns true. False lets JUCE offer the
// key to the parent component. The mouse wheel comes through here too, as a page key.
bool QN_KChart::keyPressed (const KeyPress& key)
{
    const auto mods = key.getModifiers();
    const bool isLeft = key.isKeyCode (KeyPress::leftKey), isRight = key.isKeyCode (KeyPress::rightKey);
    const int direction = isLeft ? -1 : 1;
    // The modifiers must match exactly, so Ctrl+Shift+S does not count as Ctrl+S.
    const auto ctrl = [&key] (char letter) { return key == KeyPress (letter, ModifierKeys::ctrlModifier, 0); };
    auto& series = price.getSeries();

    if (isLeft || isRight)
    {
        // Ctrl has to be the only modifier for a step of 10; with Shift held the bars scroll by 1,
        // whether Ctrl is down or not.
        const int step = mods.withoutMouseButtons() == ModifierKeys (ModifierKeys::ctrlModifier) ? 10 : 1;
        // Shift moves the bars. Otherwise the first press only brings up the cross-hair on the
        // last visible bar, and later presses move it.
        if (mods.isShiftDown())
            scrollBars (direction * step);
        else if (! reticle.isVisible())
            showCrossHair (true);
        else
        {
            hideVerniers();
            moveCrossHair (direction * step);
            if (historyMinute.isShowing())
                showHistoryMinute (series.getMarkOffset());
        }
        return true;
    }
    if (key.isKeyCode (KeyPress::homeKey) || key.isKeyCode (KeyPress::endKey))
    {
        if (! reticle.isVisible())
            return false;
        // The mark is a slot in the visible window, not an index into the series, so it runs from
        // 0 to the visible count less one.
        series.setMarkOffset (key.isKeyCode (KeyPress::homeKey) ? 0 : series.getVisibleBarCount() - 1);
        followsMouse = false;
        placeOnMark();
        return true;
    }
    if (key.isKeyCode (KeyPress::upKey) || key.isKeyCode (KeyPress::downKey))
    {
        // The price pane gets the key first. The marked bar may stand elsewhere afterwards, so the
        // cross-hair is then put on its point again.
        price.keyPressed (key, reticle.isVisible());
        hideVerniers();
        if (reticle.isVisible())
        {
            followsMouse = false;
            placeOnMark();
        }
        return true;
    }
    if (key.isKeyCode (KeyPress::escapeKey))
    {
        // Escape works in steps: a visible toolbar lets go of its tool and disappears, and only
        // another press reaches the cross-hair.
        if (auto* toolbar = shownToolbar(); toolbar != nullptr && toolbar->isVisible())
        {
            toolbar->releaseTool (-1);
            toolbar->setVisible (false);
            return true;
        }
        // Read before hiding, as the answer is whether there was a cross-hair to take away.
        const bool shown = reticle.isVisible();
        hideCrossHair();
        return shown;
    }
    if (const int charts = chartsOf (key); charts > 0)
        return setChartCount (charts - 1), true;
    if (key.isKeyCode (KeyPress::F8Key) || (key.isKeyCode ('[') && ! mods.isAnyModifierKeyDown()))
        return stepPeriod (true), true;
    if (key.isKeyCode (']') && ! mods.isAnyModifierKeyDown())
        return stepPeriod (false), true;
    if (key.isKeyCode (KeyPress::deleteKey))
    {
        // The price pane has the first claim on Delete; only a press it does not use goes on to
        // the stock list.
        if (! price.keyPressed (key, false) && ! lite)
            changeMyStock (false, defaultGroupName());
        return true;
    }
    if (key.isKeyCode (KeyPress::tabKey))
        return price.keyPressed (key, false);
    if (key.isKeyCode (KeyPress::pageDownKey) || key.isKeyCode (KeyPress::pageUpKey))
        return stepInstrument (key.isKeyCode (KeyPress::pageDownKey) ? 1 : -1), true;
    for (const auto& [letter, mode] : { std::pair { 'n', CK_Data::unadjusted }, { 'v', CK_Data::forwardAdjusted }, { 'b', CK_Data::backwardAdjusted } })
        if (ctrl (letter))
        {
            // For an index the key is still taken, but the adjustment stays as it is.
            if (! series.getObjInfo().isIndex())
                setAdjustment (mode);
            return true;
        }
    if (ctrl ('s'))
        return saveCombination(), true;
    if (key.isKeyCode (KeyPress::spaceKey) && reticle.isVisible() && ! lite)
        return showHistoryMinute (series.getMarkOffset()), true;
    if (key.isKeyCode (KeyPress::returnKey) || key.isKeyCode (KeyPress::F5Key))
        return openMinutes(), true;
    if (key.isKeyCode (KeyPress::F10Key))
    {
        if (! getCurrentCode().isEmpty() && ! series.getObjInfo().isIndex())
            postOpenStockDetail (2);
        return true;
    }
    if (key.isKeyCode (KeyPress::insertKey) && ! lite)
        return changeMyStock (true, defaultGroupName()), true;
    return ctrl ('c');
}

//======================================================================================================================
// Cross-hair

void QN_KChart::showCrossHair (bool atLatest)
{
    auto& series = price.getSeries();
    if ((lite && ! hasMainIndex) || series.getVisibleBarCount() < 1)
        return;
    // This point is in chart coordinates, while the price pane counts from its own corner. That is
    // why the pane's position is added to a bar's point here and subtracted again before
    // barOffsetAt.
    auto p = getMouseXYRelative().toFloat();
    if (atLatest)
        p = price.getBarPoint (series.getVisibleBarCount() - 1) + price.getPosition().toFloat();
    followsMouse = ! atLatest;
    series.setMarkOffset (price.barOffsetAt (p - price.getPosition().toFloat(), true));
    reticle.showAt (inReticle (p));
    values.update();
    values.setTopLeftPosition (price.getPosition().translated (1, 1));
    values.setVisible (true);
    values.toFront (false);
    crossHairMoved();
}

// The value box goes in any case, but the rest runs only if a cross-hair was shown, so a needless
// call sends no message. The reticle must be hidden before crossHairMoved, which reads its
// visibility to tell moving from leaving.
void QN_KChart::hideCrossHair()
{
    values.setVisible (false);
    if (! reticle.isVisible())
        return;
    reticle.hide();
    price.getSeries().setMarkOffset (-1);
    hideVerniers();
    crossHairMoved();
}

void QN_KChart::placeOnMark()
{
    const auto p = price.getBarPoint (price.getSeries().getMarkOffset());
    // A negative x means there is no point to go to, and the cross-hair stays where it is.
    if (p.x >= 0)
        reticle.setPosition (inReticle (p + price.getPosition().toFloat()), true);
}

// Past either end of the window the bars move instead.
void QN_KChart::moveCrossHair (int bars)
{
    followsMouse = false;
    auto& series = price.getSeries();
    const int last = series.getVisibleBarCount() - 1, target = series.getMarkOffset() + bars;
    if (last < 0)
        return;
    // With 100 visible bars, the mark at 95 and a step of 10, the target is 105: the bars scroll
    // by 10 and the mark stops at 99.
    if (target < 0 || target > last)
        price.scrollBars (bars, true);
    // The count is read again because scrolling may have changed it; jmax keeps the upper limit
    // from falling below 0.
    series.setMarkOffset (juce::jlimit (0, juce::jmax (0, series.getVisibleBarCount() - 1), target));
    placeOnMark();
}

void QN_KChart::scrollBars (int bars)
{
    // The cross-hair goes first, while its mark still belongs to the bars on screen.
    hideCrossHair();
    price.scrollBars (bars, true);
}

void QN_KChart::hideVerniers()
{
    for (auto& chart : subCharts)
        chart->setAxisControlVisible (false);
    price.getAxis().setCursorVisible (false);
    timeAxis.hideCursor();
}

// Everything that follows the cross-hair; also when it has gone.
void QN_KChart::crossHairMoved()
{
    const bool shown = reticle.isVisible();
    // The reticle gives its position within itself. Adding its corner makes p a chart point, and
    // taking off the price pane's corner makes inPrice a point in that pane.
    const auto p = reticle.getPosition() + reticle.getBounds().getPosition().toFloat();
    const auto inPrice = p - price.getPosition().toFloat();
    double value = 0;
    if (shown)
    {
        // The mark moves before the values and legends are refreshed, so that they can go by the
        // new bar.
        price.getSeries().setMarkOffset (price.barOffsetAt (inPrice, true));
        values.update();
        timeAxis.showCursorAt (p - timeAxis.getPosition().toFloat());
        // Each axis shows its cursor only while the point lies in its pane, so crossing into
        // another pane clears the one left behind.
        const auto showIn = [&p] (juce::Component& pane, CY_Coordinate& axis)
        {
            const bool inside = pane.getBounds().contains (p.toInt());
            if (inside)
                axis.showCursorAt (p - pane.getPosition().toFloat() - axis.getPosition().toFloat());
            axis.setCursorVisible (inside);
        };
        showIn (price, price.getAxis());
        for (auto& chart : subCharts)
            if (auto* axis = chart->getAxis())
                showIn (*chart, *axis);
        value = price.getValueAt (inPrice.y - float (price.getPlotArea().getY()));
    }
    legend.refreshValues();
    for (auto& chart : subCharts)
        chart->refreshLegend();
    if (! lite)
        CChipCalc::getInstance()->update();
    // Sent for a point in the price pane, with its height and value, and once the cross-hair has
    // gone, with -1 and 0. While it stands over a sub-chart nothing is sent.
    if (! shown || price.getLocalBounds().contains (inPrice.toInt()))
        ComponentRouter::getInstance()->sendMessage (messageText ({
            { "FunctionNo", 232 }, { "BY_COMPONENT_NAME", componentName }, { "TO_COMPONENT_NAME", "MAINCOMPONENT" },
            { "Value1", shown ? double (inPrice.y) : -1.0 }, { "Value2", value } }));
}

void QN_KChart::showHistoryMinute (int slot)
{
    const auto& series = price.getSeries();
    // Slots count from the first visible bar: with first index 200, slot 5 is bar 205. A negative
    // slot means no bar and is ignored.
    if (slot >= 0)
        historyMinute.show (series.getTime (series.getFirstIndex() + slot));
}

//======================================================================================================================
// Mouse. Everything comes in this chart's own coordinates, whichever child has it.

int QN_KChart::borderAt (juce::Point<int> p) const
{
    // The strip to grab is three pixels high and starts two above the sub-chart: with its top at
    // 300 it covers 298, 299 and 300.
    for (size_t i = 0; i < subCharts.size(); ++i)
        if (subCharts[i]->getBounds().expanded (0, 2).withHeight (3).contains (p))
            return int (i);
    return -1;
}

LineToolbar* QN_KChart::shownToolbar() const
{
    const auto& get = pageServices().chartLines.getLineToolbar;
    auto* toolbar = get && ! lite ? get() : nullptr;
    // The toolbar comes from a shared service and may sit in another chart, so it counts only
    // while this chart is its parent.
    return toolbar != nullptr && toolbar->getParentComponent() == this ? toolbar : nullptr;
}

void QN_KChart::mouseMove (const juce::MouseEvent& received)
{
    const auto event = received.getEventRelativeTo (this);
    const auto p = event.getPosition();
    // The same position again is dropped here, before any pane is asked to do work.
    if (std::exchange (lastMouse, p) == p)
        return;
    setMouseCursor (borderAt (p) >= 0 ? juce::MouseCursor::UpDownResizeCursor : juce::MouseCursor::NormalCursor);
    if (reticle.isVisible())
    {
        // Outside the reticle's area the cross-hair stays at its last point.
        if (! reticle.getBounds().contains (p))
            return;
        followsMouse = true;
        reticle.setPosition (inReticle (event.position), true);
        return;
    }
    // Panes without the mouse get mouseExit on each move, so the one just left can clear what it
    // showed.
    const auto route = [&] (juce::Component& pane)
    {
        const auto inside = event.getEventRelativeTo (&pane);
        pane.getBounds().contains (p) ? pane.mouseMove (inside) : pane.mouseExit (inside);
    };
    route (price);
    for (auto& chart : subCharts)
        route (*chart);
    timeAxis.mouseMove (event);
}

void QN_KChart::mouseExit (const juce::MouseEvent&)
{
    // Passing true counts the children as well, so going from the chart onto a pane is not taken
    // for leaving.
    if (! reticle.isVisible() && ! isMouseOver (true))
        hideVerniers();
}

void QN_KChart::mouseDown (const juce::MouseEvent& received)
{
    BaseComponent::mouseDown (received);
    const auto event = received.getEventRelativeTo (this);
    const auto p = event.getPosition();
    auto* toolbar = shownToolbar();
    // With a drawing tool chosen, the press must neither select a pane nor start a border or area
    // drag.
    if (toolbar != nullptr && toolbar->getSelectedToolType() >= 0)
        return;

    for (auto& chart : subCharts)
        chart->mouseDown (event.getEventRelativeTo (chart.get()));
    if (price.getBounds().contains (p))
    {
        price.mouseDown (event.getEventRelativeTo (&price));
        select (nullptr);
    }
    else if (const int pane = subChartIndexAt (p); pane >= 0)
        select (subCharts[size_t (pane)].get());

    // Border i lies above sub-chart i: for 0 the upper neighbour is the price pane, for 2 it is
    // sub-chart 1. It is tested before the area selection, so a press on a border does not start
    // both.
    if (const int pane = borderAt (p); pane >= 0 && event.mods.isLeftButtonDown())
        border.setPanes (pane == 0 ? static_cast<juce::Component*> (&price) : subCharts[size_t (pane) - 1].get(), subCharts[size_t (pane)].get());
    else if (event.mods.isLeftButtonDown() && ! lite && ! price.lineHitAt() && price.getBounds().contains (p))
        area.startSelection (event.position);
}

void QN_KChart::mouseDrag (const juce::MouseEvent& received)
{
    const auto event = received.getEventRelativeTo (this);
    if (border.isDragging())
        return border.dragTo (event.y);
    auto* toolbar = shownToolbar();
    if (event.mods.isLeftButtonDown() && ! price.lineHitAt() && (toolbar == nullptr || toolbar->getSelectedToolType() < 0))
        area.dragSelection (event.position);
    if (reticle.isVisible() && reticle.getBounds().contains (event.getPosition()))
    {
        followsMouse = true;
        reticle.setPosition (inReticle (event.position), true);
    }
}

void QN_KChart::mouseUp (const juce::MouseEvent& received)
{
    const auto event = received.getEventRelativeTo (this);
    // Any release ends a border drag, so this comes before the menu branch can return.
    border.setPanes (nullptr, nullptr);
    if (event.mods.isPopupMenu())
    {
        const bool inPrice = price.getBounds().contains (event.getPosition());
        const int pane = inPrice || lite ? -1 : subChartIndexAt (event.getPosition());
        // In the price pane a selected line suppresses this menu. Elsewhere a sub-chart must be
        // under the mouse, except in a lite chart, where the menu opens with -1.
        if (inPrice ? price.noLineSelected() : pane >= 0 || lite)
            showMenu (makeMenu (pane), pane);
        return;
    }
    if (! area.endSelection (event.position))
        return;
    juce::PopupMenu menu;
    menu.addItem (AreaOperator::zoom, juce::String (L"放大"));
    menu.addItem (AreaOperator::statistics, juce::String (L"区间统计"));
    showMenu (std::move (menu), -1);
}

void QN_KChart::mouseDoubleClick (const juce::MouseEvent& received)
{
    const auto event = received.getEventRelativeTo (this);
    const auto p = event.getPosition();
    if (! event.mods.isLeftButtonDown())
        return;
    // showCrossHair would refuse in this state, so the double click opens the minutes instead.
    if (lite && ! hasMainIndex)
        return openMinutes();
    if (! lite && ! price.getBounds().contains (p))
        return toggleSubChart (subChartIndexAt (p));
    if (! lite)
    {
        if (price.lineHitAt())
            return;
        // The view counts from the corner of the plot, so both the pane's and the plot's offsets
        // come off. A hit on a bar opens its minutes; a miss goes on to switch the cross-hair.
        const auto inPlot = p - price.getPosition() - price.getPlotArea().getPosition();
        if (const int slot = price.getView().hitTest (inPlot.x, inPlot.y, false); slot >= 0)
            return showHistoryMinute (slot);
    }
    if (reticle.isVisible())
        hideCrossHair();
    else
        showCrossHair (false);
}

// A turn downwards is the next stock. A wheel that turns sideways means something else.
void QN_KChart::mouseWheelMove (const juce::MouseEvent&, const juce::MouseWheelDetails& wheel)
{
    // Going through keyPressed gives the wheel the same path as the page keys. Equal turns,
    // including none at all, do nothing.
    if (std::abs (wheel.deltaY) > std::abs (wheel.deltaX))
        keyPressed (KeyPress (wheel.deltaY < 0 ? KeyPress::pageDownKey : KeyPress::pageUpKey));
}
