#pragma once

// The stock groups on the broker channel "tessin": the server knows one flat list, which is the default group; all other
// groups live in the local copy alone.

#include "data/mystock/MyStockInterFaceBase.h"

class MyStockOperTessin final : public MyStockInterFaceBase
{
public:
    MyStockOperTessin();

    void requestAll() override;
    int createGroup (MyStockGroup& wanted, bool add, int tag) override;
    int addStocks (const juce::String& source, const CodeList&, const juce::String& groupName, int tag) override;
    int removeStocks (const CodeList&, const juce::String& groupName, int tag) override;

private:
    void handleMessage (const juce::Message&) override;
    bool notifyListeners (int change, const juce::String& name, const MyStockGroup&, int flags, int tag) override;
    void sendCodes (int change, const CodeList&, int tag);
    int setDefaultGroupCodes (const CodeList&, int flags);
};
