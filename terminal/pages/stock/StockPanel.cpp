#include "pages/stock/StockPanel.h"

#include "data/quotes/GoodsInfo.h"
#include "frame/Commands.h"
#include "frame/Messages.h"
#include "frame/page/NeighbourStock.h"

void StockPanel::handleMessage (const juce::Message& message)
{
    BaseComponent::handleMessage (message);
    juce::var command;
    if (! getMessageData (command) || int (command["FunctionNo"]) != commands::stockChosen)
        return;
    readOrigin (pageParams, command);
    switchTo (command["Code"].toString());
}

void StockPanel::switchTo (const juce::String& code)
{
    if (code.isEmpty() || code == pageParams.code)
        return;
    takeText (code);
    if (isMainModule())
        postLinkageMessage (getComponentName(), code, {}, pageParams.sourceLinkage, pageParams.typeLinkage);
}

bool StockPanel::stepsStock (const juce::KeyPress& key)
{
    const int step = key == juce::KeyPress::pageDownKey ? 1 : key == juce::KeyPress::pageUpKey ? -1 : 0;
    if (step != 0)
        switchTo (neighbourStock (pageParams, step));
    return step != 0;
}

void StockPanel::takeText (const juce::String& code)
{
    if (code.isEmpty() || code == pageParams.code)
        return;
    pageParams.code = code;
    refreshData();
}

void StockPanel::refreshData()
{
    if (pageParams.code.isEmpty())
        return;
    showStock (pageParams.code.toStdString());
    repaint();
}

juce::String StockPanel::getSecondaryText()
{
    return juce::String (goodsInfoOf (pageParams.code.toStdString()).name);
}

void StockPanel::drawPageTitle (juce::Graphics& g, juce::Rectangle<int> area) const
{
    const auto& info = goodsInfoOf (pageParams.code.toStdString());
    g.setColour (findColour (colours::ticksTitle));
    g.fillRect (area);
    g.setFont (makeYaHeiFont (18.0f));
    drawText (g, juce::String (info.name) + "  " + juce::String (info.shortCode), area, colours::ticksTitleText, juce::Justification::centred);
}

void StockPanel::drawNoTrades (juce::Graphics& g, juce::Rectangle<int> area) const
{
    g.setFont (makeYaHeiFont (16.0f));
    drawText (g, L"今日暂无成交", area, colours::unchanged, juce::Justification::centred);
}

void StockPanel::drawText (juce::Graphics& g, const juce::String& text, juce::Rectangle<int> area, int colour, juce::Justification justification) const
{
    g.setColour (findColour (colour));
    g.drawText (text, area, justification, true);
}

int riseColour (double value, double reference)
{
    return value > reference ? colours::rise : value < reference ? colours::fall : colours::unchanged;
}

juce::String signedText (double value, const juce::String& text)
{
    return value > 0 ? "+" + text : text;
}
