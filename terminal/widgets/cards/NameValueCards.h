#pragma once

// Figures with their names in rows of equally wide cards that wrap. The owner gives the width that they may use, and gets back
// the height that they need. The H form has both texts on one line, and thin lines between the cards. Message thread.

#include <functional>
#include <memory>
#include <vector>

#include "widgets/cards/NameValueComponent.h"
#include "widgets/looks/Colours.h"

class NameValueCards : public juce::Component
{
public:
    enum { backgroundColourId = colours::cards, cardColourId = colours::card };     // set on the component itself

    NameValueCards();

    virtual void setItems (const std::vector<NameValueItem>&);
    void setCardWidth (int width);                              // the least; cards that fill one row grow with it
    int layoutForWidth (int width);

    std::function<void()> onHeightChanged;                      // by itself, not by layoutForWidth

    void paint (juce::Graphics&) override;
    void resized() override;

protected:
    struct Measures
    {
        int cardHeight, cardGap, marginX, marginTop, marginBottom, rowGap = 24;
    };
    explicit NameValueCards (const Measures&);

    virtual std::shared_ptr<NameValueComponent> makeCard();
    void replaceCards (const std::vector<NameValueItem>&);

    std::vector<std::shared_ptr<NameValueComponent>> cards;

private:
    bool layOut();                                              // true: it needs another height than before

    const Measures measures;
    int cardWidth = 160, availableWidth = 0, contentHeight = 0;

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (NameValueCards)
};

class NameValueCardsH final : public NameValueCards
{
public:
    NameValueCardsH();

    void setItems (const std::vector<NameValueItem>&) override;
    void paint (juce::Graphics&) override;

private:
    std::shared_ptr<NameValueComponent> makeCard() override     { return std::make_shared<NameValueComponentH>(); }
};
