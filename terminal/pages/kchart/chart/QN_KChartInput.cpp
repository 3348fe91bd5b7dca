// Keys, mouse and cross-hair of the K-line chart.

#include "data/kline/CChipCalc.h"
#include "data/quotes/GoodsInfo.h"
#include "frame/Commands.h"
#include "frame/Messages.h"
#include "frame/PageServices.h"
#include "pages/kchart/chart/QN_KChart.h"
#include "quotelist/StockGroups.h"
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

bool QN_KChart::keyPressed (const KeyPress& key)
{
    const auto mods = key.getModifiers();
    const bool isLeft = key.isKeyCode (KeyPress::leftKey), isRight = key.isKeyCode (KeyPress::rightKey);
    const int direction = isLeft ? -1 : 1;
    const auto ctrl = [&key] (char letter) { return key == KeyPress (letter, ModifierKeys::ctrlModifier, 0); };
    auto& series = price.getSeries();

    if (isLeft || isRight)
    {
        const int step = mods.withoutMouseButtons() == ModifierKeys (ModifierKeys::ctrlModifier) ? 10 : 1;
        if (mods.isShiftDown())
        {
            hideCrossHair();
            price.scrollBars (direction * step, true);
        }
        else if (! cursor.isShown())
            showCrossHair();
        else
        {
            cursor.moveBy (direction * step);
            if (historyMinute.isShowing())
                showHistoryMinute (series.getMarkOffset());
        }
        return true;
    }
    if (key.isKeyCode (KeyPress::homeKey) || key.isKeyCode (KeyPress::endKey))
    {
        if (! cursor.isShown())
            return false;
        cursor.moveTo (key.isKeyCode (KeyPress::homeKey) ? 0 : series.getVisibleBarCount() - 1);
        return true;
    }
    if (key.isKeyCode (KeyPress::upKey) || key.isKeyCode (KeyPress::downKey))
    {
        if (cursor.isShown())
            cursor.moveTo (series.getMarkOffset());             // and stay on that bar
        price.keyPressed (key, cursor.isShown());
        return true;
    }
    if (key.isKeyCode (KeyPress::escapeKey))
    {
        if (auto* toolbar = shownToolbar(); toolbar != nullptr && toolbar->isVisible())
        {
            toolbar->releaseTool (-1);
            toolbar->setVisible (false);
            return true;
        }
        const bool shown = cursor.isShown();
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
        if (! price.keyPressed (key, false) && ! lite)
            removeStockByKey (getCurrentCode(), defaultGroupName(), myStockListener);
        return true;
    }
    if (key.isKeyCode (KeyPress::tabKey))
        return price.keyPressed (key, false);
    if (key.isKeyCode (KeyPress::pageDownKey) || key.isKeyCode (KeyPress::pageUpKey))
        return stepInstrument (key.isKeyCode (KeyPress::pageDownKey) ? 1 : -1), true;
    for (const auto& [letter, mode] : { std::pair { 'n', CK_Data::unadjusted }, { 'v', CK_Data::forwardAdjusted }, { 'b', CK_Data::backwardAdjusted } })
        if (ctrl (letter))
        {
            if (! series.getObjInfo().isIndex())
                setAdjustment (mode);
            return true;
        }
    if (ctrl ('s'))
        return saveCombination(), true;
    if (key.isKeyCode (KeyPress::spaceKey) && cursor.isShown() && ! lite)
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

void QN_KChart::showCrossHair (std::optional<juce::Point<float>> at)
{
    if ((lite && ! hasMainIndex) || price.getSeries().getVisibleBarCount() < 1)
        return;
    if (at)
        cursor.showAt (*at);
    else
        cursor.showAtLatest();
    values.setVisible (true);
    values.toFront (false);
    placeValues();
}

// Beside the bar that it tells of and the drawing tools, unless the user has put it elsewhere.
void QN_KChart::placeValues()
{
    if (values.isPlacedByUser())
        return;
    const auto plot = price.getPlotArea() + price.getPosition();
    const auto* toolbar = shownToolbar();
    const auto tools = toolbar != nullptr && toolbar->isVisible() ? toolbar->getBounds() : juce::Rectangle<int>();
    const auto placeAt = [&] (bool right)
    {
        auto place = values.getBounds().withPosition (right ? juce::jmax (plot.getX(), plot.getRight() - values.getWidth()) : plot.getX(), plot.getY() + 1);
        if (place.intersects (tools) && tools.getWidth() > tools.getHeight())
            place.setY (tools.getBottom());
        else if (place.intersects (tools))
            place.setX (right ? tools.getX() - place.getWidth() : tools.getRight());
        return place.constrainedWithin (getLocalBounds());
    };
    const bool isRight = values.getBounds().getCentreX() > plot.getCentreX();
    const auto place = placeAt (isRight);
    const int bar = int (cursor.getPosition().x);
    values.setBounds (place.getX() <= bar && bar < place.getRight() ? placeAt (! isRight) : place);
}

void QN_KChart::hideCrossHair()
{
    values.setVisible (false);
    cursor.hide();
}

// Panel, chips and the panels of other pages follow.
void QN_KChart::crossHairMoved()
{
    const bool shown = cursor.isShown();
    const auto inPrice = cursor.getPosition() - price.getPosition().toFloat();
    const auto& series = price.getSeries();
    KBar marked;
    const bool isOnBar = cursor.isOnBar() && series.getBar (series.getFirstIndex() + series.getMarkOffset(), marked);
    values.update();
    if (shown)
        placeValues();
    if (! lite)
        CChipCalc::getInstance()->update();
    if (! shown || price.getLocalBounds().contains (inPrice.toInt()))
        ComponentRouter::getInstance()->sendMessage (messageText ({
            { "FunctionNo", commands::chartCursor }, { "BY_COMPONENT_NAME", componentName }, { "TO_COMPONENT_NAME", "MAINCOMPONENT" },
            { "Value1", shown ? double (inPrice.y) : -1.0 },
            { "Value2", isOnBar ? marked.close : shown ? price.getValueAt (inPrice.y - float (price.getPlotArea().getY())) : 0.0 } }));
}

void QN_KChart::showHistoryMinute (int slot)
{
    const auto& series = price.getSeries();
    if (slot >= 0)
        historyMinute.show (series.getTime (series.getFirstIndex() + slot));
}

//======================================================================================================================
// Mouse. Everything comes in this chart's own coordinates, whichever child has it.

int QN_KChart::borderAt (juce::Point<int> p) const
{
    for (size_t i = 0; i < subCharts.size(); ++i)
        if (subCharts[i]->getBounds().expanded (0, 2).withHeight (3).contains (p))
            return int (i);
    return -1;
}

LineToolbar* QN_KChart::shownToolbar() const
{
    const auto& get = pageServices().chartLines.getLineToolbar;
    auto* toolbar = get && ! lite ? get() : nullptr;
    return toolbar != nullptr && toolbar->getParentComponent() == this ? toolbar : nullptr;
}

void QN_KChart::mouseMove (const juce::MouseEvent& received)
{
    const auto event = received.getEventRelativeTo (this);
    const auto p = event.getPosition();
    setMouseCursor (borderAt (p) >= 0 ? juce::MouseCursor::UpDownResizeCursor : juce::MouseCursor::NormalCursor);
    cursor.mouseMoved (event);
}

void QN_KChart::mouseExit (const juce::MouseEvent& received)
{
    if (! isMouseOver (true) || ! getPaneArea().contains (received.getEventRelativeTo (this).getPosition()))
        cursor.mouseLeft();
}

void QN_KChart::mouseDown (const juce::MouseEvent& received)
{
    BaseComponent::mouseDown (received);
    const auto event = received.getEventRelativeTo (this);
    const auto p = event.getPosition();
    auto* toolbar = shownToolbar();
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

    if (const int pane = borderAt (p); pane >= 0 && event.mods.isLeftButtonDown())
        border.setPanes (pane == 0 ? static_cast<juce::Component*> (&price) : subCharts[size_t (pane) - 1].get(), subCharts[size_t (pane)].get());
    else if (event.mods.isLeftButtonDown() && ! lite && ! price.lineHitAt() && price.getBounds().contains (p))
        area.startSelection (event.position);
}

void QN_KChart::mouseDrag (const juce::MouseEvent& received)
{
    const auto event = received.getEventRelativeTo (this);
    if (border.isDragging())
    {
        border.dragTo (event.y);
        return cursor.refresh();
    }
    auto* toolbar = shownToolbar();
    if (event.mods.isLeftButtonDown() && event.mouseWasDraggedSinceMouseDown() && ! price.lineHitAt() && (toolbar == nullptr || toolbar->getSelectedToolType() < 0))
        area.dragSelection (event.position);
    cursor.mouseMoved (event);
}

void QN_KChart::mouseUp (const juce::MouseEvent& received)
{
    const auto event = received.getEventRelativeTo (this);
    border.setPanes (nullptr, nullptr);
    if (event.mods.isPopupMenu())
    {
        const bool inPrice = price.getBounds().contains (event.getPosition());
        const int pane = inPrice || lite ? -1 : subChartIndexAt (event.getPosition());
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
    if (lite && ! hasMainIndex)
        return openMinutes();
    if (! lite && ! price.getBounds().contains (p))
        return toggleSubChart (subChartIndexAt (p));
    if (! lite)
    {
        if (price.lineHitAt())
            return;
        const auto inPlot = p - price.getPosition() - price.getPlotArea().getPosition();
        if (const int slot = price.getView().hitTest (inPlot.x, inPlot.y, false); slot >= 0)
            return showHistoryMinute (slot);
    }
    if (cursor.isShown())
        hideCrossHair();
    else
        showCrossHair (event.position);
}

// A turn downwards is the next stock. A wheel that turns sideways means something else. What lies over the price tells its
// turn twice: to its parents and to whoever listens.
void QN_KChart::mouseWheelMove (const juce::MouseEvent& event, const juce::MouseWheelDetails& wheel)
{
    if (event.eventComponent == this && std::abs (wheel.deltaY) > std::abs (wheel.deltaX))
        keyPressed (KeyPress (wheel.deltaY < 0 ? KeyPress::pageDownKey : KeyPress::pageUpKey));
}
