#include "pages/kchart/chart/Lite_KChart.h"

#include "data/quotes/GoodsInfo.h"
#include "frame/Commands.h"
#include "frame/Messages.h"
#include "frame/page/NeighbourStock.h"
#include "frame/page/ReadJson.h"
#include "pages/kchart/chart/PaneLayout.h"
#include "settings/Constants.h"
#include "widgets/curve/PixelFill.h"

static constexpr int titleHeight = 24;

Lite_KChart::Lite_KChart (const juce::String& name, const juce::String& second) : BaseComponent (name, second)
{
    setWantsKeyboardFocus (true);
    price.setListener (this);
    price.setDefaultBarCount (CK_MainBlock::usualBars);
    legend.setLiteMode (true);
    legend.setInterceptsMouseClicks (false, false);
    addAndMakeVisible (price);
    addAndMakeVisible (timeAxis);
    addAndMakeVisible (legend);
    seriesConnection = price.getSeries().changed.add ([this] (int change) { onSeriesChanged (change); });
}

Lite_KChart::~Lite_KChart()
{
    price.getSeries().changed.remove (seriesConnection);
    price.setListener (nullptr);
}

void Lite_KChart::setPageProperties (const juce::var& entry)
{
    BaseComponent::setPageProperties (entry);
    price.setDefaultBarCount (readInt (entry["KCount"], 10, 40000, CK_MainBlock::usualBars));
    if (const auto* names = entry["MainChart"].getArray())
        for (const auto& name : *names)
            price.setMainFormula (name.toString());
    if (const auto* names = entry["SubChart"].getArray())
        for (const auto& name : *names)
            addSubChart (name.toString());
    resized();
}

void Lite_KChart::addSubChart (const juce::String& formula)
{
    auto block = std::make_unique<CFormulaBlock>();
    block->setCompact (true);
    if (! block->setFormula (&price.getSeries(), formula, nullptr))
        return;
    addAndMakeVisible (*block);
    block->recalculate();
    subCharts.push_back (std::move (block));
}

//======================================================================================================================
void Lite_KChart::setCode (const juce::String& code)
{
    if (code.isEmpty())
        return;
    const auto& info = goodsInfoOf (code.toStdString());
    if (code != getCurrentCode())
        cursor.hide();
    pageParams.code = code;
    price.setWholeNumberLabels (info.isIndex());
    legend.setInstrumentName (juce::String::fromUTF8 (info.name.c_str()));
    price.setCode (code, price.getSeries().getPeriod());
    legend.setPeriodText (PERIOD_NAMES[size_t (price.getSeries().getPeriod())]);
}

void Lite_KChart::setPeriod (int period)
{
    if (! juce::isPositiveAndBelow (period, int (PERIOD_NAMES.size())))
        return;
    price.setPeriod (period);
    legend.setPeriodText (PERIOD_NAMES[size_t (period)]);
}

void Lite_KChart::handleMessage (const juce::Message& message)
{
    BaseComponent::handleMessage (message);
    juce::var data;
    if (! getMessageData (data))
        return;
    if (const int key = data["KEYCODE"]; key > 0)
    {
        keyPressed ({ key, juce::ModifierKeys (int (data["KEYMODIFIERS"])), 0 });
        return;
    }
    const int command = data["FunctionNo"];
    if (command == commands::resetCursors && ! cursor.isShown())
        cursor.showAtLatest();
    if (command == commands::formulasChanged)
    {
        price.reloadFormulaBlocks();
        for (auto& chart : subCharts)
            chart->reloadFormula();
    }
    if (command != commands::stockChosen)
        return;

    readOrigin (pageParams, data);
    pageParams.stamp = data["Time"];
    if (const auto period = data["extend"]["Period"]; ! period.isVoid())
        setPeriod (period);
    setCode (data["Code"].toString());
}

bool Lite_KChart::keyPressed (const juce::KeyPress& key)
{
    if (key.isKeyCode (juce::KeyPress::tabKey))
        return price.keyPressed (key, cursor.isShown());
    const bool isLeft = key.isKeyCode (juce::KeyPress::leftKey);
    if (isLeft || key.isKeyCode (juce::KeyPress::rightKey))
    {
        const int step = isLeft ? -1 : 1;
        if (key.getModifiers().isShiftDown())
        {
            cursor.hide();
            price.scrollBars (step, true);
        }
        else if (cursor.isShown())
            cursor.moveBy (step);
        else
            cursor.showAtLatest();
        return true;
    }
    if (cursor.isShown() && (key.isKeyCode (juce::KeyPress::homeKey) || key.isKeyCode (juce::KeyPress::endKey)))
        return cursor.moveTo (key.isKeyCode (juce::KeyPress::homeKey) ? 0 : price.getSeries().getVisibleBarCount() - 1), true;
    if (cursor.isShown() && key.isKeyCode (juce::KeyPress::escapeKey))
        return cursor.hide(), true;
    if (! key.isKeyCode (juce::KeyPress::returnKey) && ! key.isKeyCode (juce::KeyPress::F5Key))
        return false;
    if (getCurrentCode().isEmpty())
        return true;

    PageParams params;
    params.code = getCurrentCode();
    auto* extend = new juce::DynamicObject();
    extend->setProperty ("Period", price.getSeries().getPeriod());
    openStockDetailType1 (getComponentName(), params, extend);
    return true;
}

//======================================================================================================================
void Lite_KChart::onSeriesChanged (int change)
{
    for (auto& chart : subCharts)
        chart->updateData (change);
    legend.refreshValues();
    timeAxis.repaint();
    cursor.refresh();
}

void Lite_KChart::formulaBlockChanged (CFormula_Data* data)     { legend.setFormula (data); }

void Lite_KChart::mouseMove (const juce::MouseEvent& event)     { cursor.mouseMoved (event); }

void Lite_KChart::mouseDoubleClick (const juce::MouseEvent& event)
{
    if (cursor.isShown())
        cursor.hide();
    else
        cursor.showAt (event.position);
}

void Lite_KChart::paint (juce::Graphics& g)                     { PixelFill (g).all (findColour (colours::panel)); }

void Lite_KChart::resized()
{
    BaseComponent::resized();
    auto area = getLocalBounds();
    if (tabBar != nullptr)
        tabBar->setBounds (tabBar->getPosition() == 1 ? area.removeFromTop (tabBar->getTabHeight()) : area.removeFromBottom (tabBar->getTabHeight()));
    timeAxis.rightReserve = price.getAxisWidth();
    timeAxis.setBounds (area.removeFromBottom (CX_Coordinate::preferredHeight));
    legend.setBounds (area.removeFromTop (titleHeight));
    const auto panes = splitPanes (area, int (subCharts.size()));
    price.setBounds (panes[0]);
    for (size_t i = 0; i < subCharts.size(); ++i)
        subCharts[i]->setBounds (panes[i + 1]);
    cursor.setBounds (area);
}
