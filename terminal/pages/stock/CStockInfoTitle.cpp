#include "pages/stock/CStockInfoTitle.h"

#include <cmath>

#include "data/quotes/Numbers.h"
#include "frame/Messages.h"

using juce::Justification;

CStockInfoTitle::CStockInfoTitle (const juce::String& name) : StockPanel (name)
{
    data.setListener (this);
    addAndMakeVisible (tags);
}

int CStockInfoTitle::getSpacing()   { return data.getObjInfo().isIndex() ? 68 : 85; }

void CStockInfoTitle::showStock (const std::string& code)
{
    data.setStockCode (code, false);
    data.followIndustry();

    const auto& info = data.getObjInfo();
    juce::StringArray texts;
    const std::pair<bool, const wchar_t*> all[] { { info.isMTSS(), L"融" }, { info.checkLuGuTong (1), L"沪股通" }, { info.checkLuGuTong (2), L"深股通" },
                                                  { info.isGem(), L"创" }, { info.isSciTechInno(), L"科创" } };
    for (const auto& [has, text] : all)
        if (has && ! info.isIndex())
            texts.add (text);
    tags.setTags (texts);
    resized();
}

void CStockInfoTitle::resized()
{
    tags.setBounds (getWidth() - 130, isLow() ? 4 : 8, 120, 24);
}

juce::Rectangle<int> CStockInfoTitle::industryArea() const
{
    if (isLow() || data.getIndustry().blockCode.empty())
        return {};
    return { getWidth() / 2 + 10, 35, getWidth() / 2 - 20, 45 };
}

void CStockInfoTitle::mouseMove (const juce::MouseEvent& event)
{
    setMouseCursor (industryArea().contains (event.getPosition()) ? juce::MouseCursor::PointingHandCursor : juce::MouseCursor::NormalCursor);
}

void CStockInfoTitle::mouseDown (const juce::MouseEvent& event)
{
    StockPanel::mouseDown (event);
    if (! industryArea().contains (event.getPosition()))
        return;
    PageParams params;
    params.code = juce::String (data.getIndustry().blockCode);
    openStockDetailType1 ({}, params);
}

void CStockInfoTitle::paint (juce::Graphics& g)
{
    g.fillAll (findColour (colours::panel));
    g.setColour (findColour (colours::stockTitleBorder));
    g.drawRect (getLocalBounds());
    if (pageParams.code.isNotEmpty())
        isLow() ? paintTwoLines (g) : paintStock (g);
}

static juce::String percentText (double change, double preClose)
{
    return formatDecimals (std::abs (preClose) < 1e-9 ? 0 : change / preClose * 100, 2) + "%";
}

// Last price, change, and change in percent.
void CStockInfoTitle::paintFigures (juce::Graphics& g, const juce::Rectangle<int> (&places)[3], float height) const
{
    const auto& quote = data.getQuote();
    const bool clear = data.isTimeToClear();
    const int colour = riseColour (quote.change, 0);
    const juce::String texts[] { quote.lastPrice == 0 ? nothing : formatDecimals (quote.lastPrice, data.getDecimals()),
                                 clear ? nothing : signedText (quote.change, formatDecimals (quote.change, data.getDecimals())),
                                 clear ? nothing : signedText (quote.change, percentText (quote.change, quote.preClose)) };
    for (int i = 0; i < 3; ++i)
    {
        g.setFont (makeYaHeiFont (i == 0 ? height : juce::jmin (height, 17.0f)));
        drawText (g, texts[i], places[i], colour, Justification::centredLeft);
    }
}

void CStockInfoTitle::paintStock (juce::Graphics& g) const
{
    const auto& info = data.getObjInfo();
    const auto font = makeYaHeiFont (22.0f);
    const juce::String name (info.name);
    const int width = textWidth (font, name);
    g.setFont (font);
    drawText (g, name, { 12, 6, width + 5, 24 }, colours::stockTitleText, Justification::centredLeft);
    g.setFont (makeYaHeiFont (16.0f));
    drawText (g, juce::String (info.shortCode), { width + 17, 8, 58, 20 }, colours::stockTitleText, Justification::centredLeft);

    const int column = getWidth() / 5;
    paintFigures (g, { { 12, 33, getWidth() / 2 - 12, 22 }, { 12, 59, column, 18 }, { 12 + column, 59, getWidth() / 2 - column - 2, 18 } }, 20.0f);
    paintIndustry (g);
}

void CStockInfoTitle::paintTwoLines (juce::Graphics& g) const
{
    const auto& info = data.getObjInfo();
    const auto font = makeYaHeiFont (22.0f);
    const juce::String name (info.name);
    const int width = textWidth (font, name), line = getHeight() / 2;
    g.setFont (font);
    drawText (g, name, { 12, 3, width + 5, line - 2 }, colours::stockTitleText, Justification::centredLeft);
    g.setFont (makeYaHeiFont (16.0f));
    drawText (g, juce::String (info.shortCode), { width + 17, 3, 58, line - 2 }, colours::stockTitleText, Justification::centredLeft);

    const int column = (getWidth() - 13) / 3, height = line - 3;
    paintFigures (g, { { 13, line, column, height }, { 13 + column, line, column, height }, { 13 + 2 * column, line, column, height } }, 18.0f);
}

void CStockInfoTitle::paintIndustry (juce::Graphics& g) const
{
    auto area = industryArea();
    if (area.isEmpty())
        return;
    g.setColour (findColour (colours::tabBar));
    g.fillRect (area);
    area.reduce (5, 0);
    const auto& block = data.getBlockQuote();
    const bool clear = data.isTimeToClear() || block.code.empty();
    g.setFont (makeYaHeiFont (17.0f));
    drawText (g, juce::String (data.getIndustry().blockName), area.removeFromTop (23), colours::stockCaption, Justification::centredLeft);
    drawText (g, clear ? nothing : signedText (block.change, percentText (block.change, block.preClose)), area,
              clear ? colours::stockCaption : riseColour (block.change, 0), Justification::centredLeft);
}
