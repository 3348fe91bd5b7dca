/*
 * Lays out stocks as text buttons in columns that fill from top to bottom, in a viewport that
 * scrolls sideways. StockList owns the buttons and the selection, StockListCom the viewport around
 * it. The height decides how many rows a column has, and so how wide the content gets; a new width
 * goes back through onLayout, and StockListCom then resizes the list to it.
 */
#include "pages/mystock/StockListCom.h"

#include "data/quotes/GoodsInfo.h"
#include "widgets/looks/Fonts.h"
#include "widgets/looks/Palette.h"

static constexpr int rowHeight = 36, moveButtonHeight = 26, gap = 10, narrowest = 100;

void StockList::setStocks (const std::vector<juce::String>& codes, bool resetSelection)
{
    buttons.clear();
    // The selection is kept by code, not by place: a stock chosen at index 3 that now comes at 1
    // is selected at 1. If it is no longer among the codes, nothing is selected.
    const auto wanted = resetSelection ? juce::String() : selected.code;
    selected = {};
    for (int i = 0; i < int (codes.size()); ++i)
    {
        const auto& code = codes[size_t (i)];
        const auto& info = goodsInfoOf (code.toStdString());
        auto* button = buttons.add (new CHvButton (juce::String::fromUTF8 ((info.shortCode + " " + info.name).c_str())));
        button->setFont (makeYaHeiFont (20.0f));
        button->setJustification (juce::Justification::centredLeft);
        button->setMouseCursor (juce::MouseCursor::PointingHandCursor);
        button->setWantsKeyboardFocus (false);
        for (auto id : { colours::buttonBackground, colours::buttonBackgroundOver, colours::buttonBackgroundOn })
            button->setColour (id, juce::Colours::white);
        button->setColour (colours::buttonText, juce::Colour (0xff333333));
        button->setColour (colours::buttonTextOver, juce::Colour (palette::blue));
        button->setColour (colours::buttonTextOn, juce::Colour (palette::blue));
        button->onClick = [this, code, i] { choose (code, i); };
        addAndMakeVisible (button);
        // Should a code come twice, only its first place is selected.
        if (code == wanted && selected.index < 0)
        {
            selected = { code, i };
            button->setToggleState (true, juce::dontSendNotification);
        }
    }
    resized();
}

void StockList::choose (const juce::String& code, int index)
{
    selected = { code, index };
    for (int i = 0; i < buttons.size(); ++i)
        buttons[i]->setToggleState (i == index, juce::dontSendNotification);
    if (onChosen)
        onChosen (ChosenStock (selected));
}

juce::Rectangle<int> StockList::getSelectedBounds() const
{
    // OwnedArray gives nullptr for an index out of range, so no selection ends in an empty
    // rectangle.
    auto* button = buttons[selected.index];
    return button == nullptr ? juce::Rectangle<int>() : button->getBounds();
}

bool StockList::chooseByKey (const juce::KeyPress& key)
{
    using juce::KeyPress;
    // With 5 rows to a column, left and right lead from index 7 to 2 and 12. Without a selection
    // any of the four keys chooses the first stock; a step past either end finds no button and
    // leaves the key unused.
    for (const auto& [code, step] : { std::pair (KeyPress::upKey, -1), std::pair (KeyPress::downKey, 1),
                                      std::pair (KeyPress::leftKey, -perColumn), std::pair (KeyPress::rightKey, perColumn) })
        if (auto* button = buttons[selected.index < 0 ? 0 : selected.index + step]; key == KeyPress (code) && button != nullptr)
            return button->onClick(), true;
    return false;
}

void StockList::resized()
{
    // At least one row, since the divisions below need it even when the height is still 0.
    perColumn = juce::jmax (1, getHeight() / rowHeight);
    columnWidth = narrowest;
    for (auto* button : buttons)
        columnWidth = juce::jmax (columnWidth, textWidth (button->getFont(), button->getButtonText()) + 20);
    // Rounded up: 23 stocks at 11 to a column give (23 + 10) / 11 = 3 columns.
    columns = (buttons.size() + perColumn - 1) / perColumn;
    // With 11 rows and a width of 100, index 12 is in column 1, row 1: x = 10 + 110 = 120, y = 5 +
    // 36 = 41.
    for (int i = 0; i < buttons.size(); ++i)
        buttons[i]->setBounds (gap + i / perColumn * (columnWidth + gap), 5 + i % perColumn * rowHeight, columnWidth, moveButtonHeight);

    // onLayout leads back into this method through the new bounds. contentWidth is stored before
    // the call, so the inner run finds it unchanged and the round ends.
    if (const auto width = gap + columns * (columnWidth + gap) + gap; std::exchange (contentWidth, width) != width && onLayout)
        onLayout();
    repaint();
}

void StockList::paint (juce::Graphics& g)
{
    g.setColour (juce::Colour (0xffdddddd));
    for (int i = 1; i < columns; ++i)
    {
        // The middle of the gap: with a width of 100, column 0 ends at 110, column 1 starts at 120
        // and the line is at 115.
        const auto x = float (i * (columnWidth + gap) + 5);
        g.drawLine (x, 2.0f, x, float (getHeight()), 0.8f);
    }
}

//==============================================================================
StockListCom::StockListCom()
{
    list.onChosen = [this] (const ChosenStock& stock)
    {
        if (onChosen)
            onChosen (stock);
    };
    list.onLayout = [this] { resized(); };
    setWantsKeyboardFocus (true);
    viewport.setWantsKeyboardFocus (false);
    // The list is a member, so the viewport must not delete it.
    viewport.setViewedComponent (&list, false);
    viewport.setScrollBarsShown (false, true);
    viewport.setScrollBarThickness (12);
    viewport.getHorizontalScrollBar().setColour (juce::ScrollBar::thumbColourId, juce::Colour (0xffd8dfe6));
    viewport.getHorizontalScrollBar().setColour (juce::ScrollBar::trackColourId, juce::Colours::white);
    addAndMakeVisible (viewport);
}

StockListCom::~StockListCom()
{
    viewport.setViewedComponent (nullptr, false);
}

void StockListCom::setStocks (const std::vector<juce::String>& codes, bool resetSelection)
{
    const auto x = viewport.getViewPositionX();
    list.setStocks (codes, resetSelection);
    resized();
    // Restored only after the layout, when the list has its new width; then moved again if the
    // chosen stock is not wholly in view.
    viewport.setViewPosition (x, 0);
    showChosen();
}

void StockListCom::showChosen()
{
    const auto chosen = list.getSelectedBounds();
    // Brings the column of the chosen stock to the left edge, with its gap before it.
    if (! chosen.isEmpty() && ! viewport.getViewArea().contains (chosen))
        viewport.setViewPosition (chosen.getX() - gap, 0);
}

bool StockListCom::keyPressed (const juce::KeyPress& key)
{
    const bool isChosen = list.chooseByKey (key);
    showChosen();
    return isChosen;
}

void StockListCom::resized()
{
    viewport.setBounds (getLocalBounds().reduced (1));
    // The x of the list is its scroll position and has to be kept. The height of the scroll bar is
    // taken off even when none is shown, so that its coming and going does not change the number
    // of rows.
    list.setBounds (list.getX(), 0, juce::jmax (list.getContentWidth(), viewport.getWidth()), viewport.getHeight() - viewport.getScrollBarThickness());
}

void StockListCom::paint (juce::Graphics& g)
{
    g.setColour (juce::Colour (0xffdddddd));
    g.drawRoundedRectangle (getLocalBounds().toFloat().reduced (0.5f), 2.0f, 1.0f);
}
