/*
 * Creates one card for each item and arranges the cards in rows within the width that the owner
 * last gave. That width comes from layoutForWidth, not from the component's own bounds, so cards
 * get no place until it has been called. New items or another card width lead to a new layout,
 * which reports a changed height through onHeightChanged.
 */
#include "widgets/cards/NameValueCards.h"

NameValueCards::NameValueCards() : NameValueCards (Measures { 50, 50, 20, 20, 20 }) {}

NameValueCards::NameValueCards (const Measures& m) : measures (m)
{
    setColour (backgroundColourId, juce::Colours::black);
    setColour (cardColourId, juce::Colours::black);
}

void NameValueCards::setItems (const std::vector<NameValueItem>& items)
{
    // Set on each call, so another width has to be given after the items. The H form keeps its
    // width instead.
    cardWidth = 150;
    replaceCards (items);
}

NameValueCardsH::NameValueCardsH() : NameValueCards (Measures { 20, 52, 16, 12, 12 })
{
    setColour (cardColourId, juce::Colour (0xff363636));        // of the lines
}

void NameValueCardsH::setItems (const std::vector<NameValueItem>& items)
{
    replaceCards (items);
}

void NameValueCards::replaceCards (const std::vector<NameValueItem>& items)
{
    // Dropping the last pointer deletes a card, which also removes it from this component.
    cards.clear();
    for (const auto& item : items)
    {
        cards.push_back (makeCard());
        cards.back()->setItem (item);
        addAndMakeVisible (*cards.back());
    }
    resized();
    repaint();
}

std::shared_ptr<NameValueComponent> NameValueCards::makeCard()
{
    auto card = std::make_shared<NameValueComponent>();
    card->setBackgroundColour (findColour (cardColourId));
    return card;
}

void NameValueCards::setCardWidth (int width)
{
    cardWidth = width;
    resized();
}

int NameValueCards::layoutForWidth (int width)
{
    availableWidth = width;
    // The result is ignored: the caller gets the height as the return value and needs no callback.
    layOut();
    return contentHeight;
}

void NameValueCards::paint (juce::Graphics& g)
{
    g.fillAll (findColour (backgroundColourId));
}

void NameValueCards::resized()
{
    // Setting the bounds to the reported height comes here again, but the layout then needs the
    // same height, so the callback doesn't repeat.
    if (layOut() && onHeightChanged)
        onHeightChanged();
}

bool NameValueCards::layOut()
{
    if (cards.empty() || availableWidth <= 0)
        return false;

    const auto& m = measures;
    const auto count = (int) cards.size(), width = juce::jmax (0, availableWidth - 2 * m.marginX);
    // The gap added on both sides stands for the missing one after the last card. For 800 inside
    // the margins, cards of 150 and gaps of 50, three cards fit (600 < 850) and grow to 233 each;
    // five don't.
    const auto isOneRow = count * (cardWidth + m.cardGap) < width + m.cardGap;
    const auto shown = isOneRow ? (width - (count - 1) * m.cardGap) / count : cardWidth;
    juce::Rectangle<int> row (m.marginX, m.marginTop, width, m.cardHeight);

    for (auto& card : cards)
    {
        // The first card never wraps, however narrow the row. In the example the fifth card finds
        // nothing left and moves to y 94, which makes the height 164.
        if (card != cards.front() && row.getWidth() < shown)
            row = { m.marginX, row.getY() + m.cardHeight + m.rowGap, width, m.cardHeight };
        card->setBounds (row.removeFromLeft (shown));
        row.removeFromLeft (m.cardGap);
    }

    const auto needed = row.getY() + m.cardHeight + m.marginBottom;
    return std::exchange (contentHeight, needed) != needed;
}

void NameValueCardsH::paint (juce::Graphics& g)
{
    NameValueCards::paint (g);
    g.setColour (findColour (cardColourId));
    // The line stands inside the gap of 52 to the right of a card; the last card has none.
    for (auto& card : cards)
        if (card != cards.back())
            g.fillRect (card->getRight() + 22, card->getY(), 1, card->getHeight());
}
