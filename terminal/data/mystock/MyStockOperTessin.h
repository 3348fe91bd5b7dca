#pragma once

// The stock groups on the broker channel "tessin": its service knows one flat list, which is the default group; all other
// groups live in the user's own file alone.

#include "data/mystock/MyStockInterFaceBase.h"

class MyStockOperTessin final : public MyStockInterFaceBase
{
private:
    void askForList (const mdlink::Reply&) override;
    bool readList (const juce::var& answer, MyStockGroups& list) const override;
    bool isKeptHere (const GroupChange&) const override;
    void send (const GroupChange&, const MyStockGroups& list, const mdlink::Reply&) override;
};
