#include "widgets/cards/NameValueCards.h"

#include <gtest/gtest.h>

static std::vector<NameValueItem> figures (int count)
{
    return std::vector<NameValueItem> ((size_t) count, { juce::Colours::red, "12.34%", juce::String (L"今日收益率") });
}

static std::vector<juce::Rectangle<int>> placesOf (const juce::Component& cards)
{
    std::vector<juce::Rectangle<int>> places;
    for (auto* card : cards.getChildren())
        places.push_back (card->getBounds());
    return places;
}

TEST (Cards, FillOneRowOrWrap)
{
    using Places = std::vector<juce::Rectangle<int>>;
    NameValueCards cards;
    cards.setItems (figures (3));
    EXPECT_EQ (cards.layoutForWidth (800), 90);
    EXPECT_EQ (placesOf (cards), (Places { { 20, 20, 220, 50 }, { 290, 20, 220, 50 }, { 560, 20, 220, 50 } }));
    EXPECT_EQ (cards.layoutForWidth (700), 90);                 // what had grown shrinks again
    EXPECT_EQ (placesOf (cards), (Places { { 20, 20, 186, 50 }, { 256, 20, 186, 50 }, { 492, 20, 186, 50 } }));

    int changes = 0;
    cards.onHeightChanged = [&] { ++changes; };
    cards.setItems (figures (6));
    EXPECT_EQ (changes, 1);
    EXPECT_EQ (cards.layoutForWidth (800), 164);
    const auto places = placesOf (cards);
    EXPECT_EQ (places[3], juce::Rectangle<int> (620, 20, 150, 50));
    EXPECT_EQ (places[4], juce::Rectangle<int> (20, 94, 150, 50));
}

TEST (Cards, OnOneLineLieInPlaceFromTheFirstListOn)
{
    NameValueCardsH cards;
    cards.setCardWidth (200);
    EXPECT_EQ (cards.layoutForWidth (1000), 0);
    cards.setItems (figures (4));
    const auto places = placesOf (cards);
    EXPECT_EQ (places[0], juce::Rectangle<int> (16, 12, 203, 20));
    EXPECT_EQ (places[3], juce::Rectangle<int> (16 + 3 * 255, 12, 203, 20));
}
