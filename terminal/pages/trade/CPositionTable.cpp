#include "pages/trade/CPositionTable.h"

#include "pages/trade/TradeStyle.h"

CPositionTable::CPositionTable (int rowHeight, int headerHeight) : CCommonTable (L"交易", {}, rowHeight, headerHeight)
{
    markMyStocks = false;
    setFonts (makeYaHeiFont (16.0f), makeYaHeiFont (17.0f));
    setRowColours (juce::Colours::black, trade::tableLine);
    auto& list = getListBox();
    list.setOutlineThickness (1);
    list.setColour (juce::ListBox::outlineColourId, trade::tableLine);
}

void CPositionTable::setColumns (const std::vector<Column>& columns)
{
    CCommonTable::setColumns (columns);
    for (auto* bar : { &getListBox().getVerticalScrollBar(), &getListBox().getHorizontalScrollBar() })
        bar->setColour (juce::ScrollBar::thumbColourId, juce::Colour (0xff3d464d));
}
