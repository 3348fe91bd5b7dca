#include "pages/stock/CStockInfoDetail.h"

#include "frame/page/ReadJson.h"
#include "pages/stock/StockFigures.h"
#include "sys/Files.h"

static const juce::String divider (L"分隔");

CStockInfoDetail::CStockInfoDetail (const juce::String& name) : StockPanel (name)
{
    if (const auto text = sys::readFile (sys::programFile ("CommodityProperty/StockInfoDetailLayout.json")))
        readJson (juce::String::fromUTF8 (text->data(), int (text->size())), layout);
    data.setListener (this);
    Global_QuoteDataMgr::getInstance()->addListener (this);
}

CStockInfoDetail::~CStockInfoDetail()
{
    Global_QuoteDataMgr::getInstance()->removeListener (this);
}

void CStockInfoDetail::onIndexQuote (const std::string&)
{
    if (data.getObjInfo().isIndex())                // only then do turnovers of the markets stand here
        repaint();
}

void CStockInfoDetail::paint (juce::Graphics& g)
{
    g.fillAll (findColour (colours::panel));
    const auto& info = data.getObjInfo();
    const auto* captions = layout[info.isIndex() ? "0" : info.isSciTechInno() ? "2" : "1"].getArray();
    const int rows = captions != nullptr ? captions->size() / 2 : 0;
    if (rows == 0)
        return;

    const auto area = getLocalBounds().withTrimmedLeft (14);
    const auto normal = makeYaHeiFont (18.0f), small = makeYaHeiFont (17.0f);
    const float rowHeight = float (area.getHeight() - 4) / float (rows);
    const int columnWidth = area.getWidth() / 2;
    float y = 4;
    for (int i = 0; i < captions->size(); ++i)
    {
        const auto caption = (*captions)[i].toString();
        if (caption == divider)
        {
            g.setColour (findColour (colours::stockTitleBorder));
            g.fillRect (0, int (y) + 5, getWidth(), 1);
            y += 11 - rowHeight;
            continue;
        }
        juce::Rectangle<int> cell (area.getX() + i % 2 * columnWidth, int (y), columnWidth, int (rowHeight));
        const int width = textWidth (normal, caption);
        g.setFont (width < 68 ? normal : small);
        drawText (g, caption, cell.removeFromLeft (width < 68 ? width : textWidth (small, caption)), colours::stockCaption, juce::Justification::centredLeft);
        const auto figure = stockFigure (caption, data);
        drawText (g, figure.text, cell.withTrimmedRight (i % 2 == 0 ? 14 : 6), figure.colour, juce::Justification::centredRight);
        if (i % 2 == 1)
            y += rowHeight;
    }
}
