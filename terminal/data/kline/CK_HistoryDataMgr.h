#pragma once

// Bars for those that are no charts: web pages, and formulas that look at another stock or period. Kept for each asker and
// request, loaded on the first question; whoever listens asks again when told. One for the program; message thread.

#include <functional>
#include <list>
#include <memory>
#include <string>

#include <juce_core/juce_core.h>

#include "data/CallbackList.h"
#include "data/formula/CResults.h"
#include "data/kline/KBars.h"
#include "settings/SingleInstance.h"

class K_HistoryData;

class CK_HistoryDataMgr final : public SingleInstance<CK_HistoryDataMgr>
{
public:
    CK_HistoryDataMgr();
    ~CK_HistoryDataMgr();

    CallbackList<> listeners;                                   // bars have come

    // The number of bars, sharing their columns; 0 while they are still coming.
    int getHistory (const juce::String& key, const juce::String& code, int period, int exRight, int count, KBars& out);
    int requestForWeb (const juce::String& code, int period, int exRight, KBars& out);
    bool isLoading (const juce::String& key, const juce::String& code, int period, int exRight) const;

    // Over the stock's day bars, forward adjusted; empty while they are still coming. The results live until the next run.
    const CResults& runFormula (const std::string& formulaName, const juce::String& code, int count);

    static juce::String buildKDataJson (const juce::String& code, const KBars&);
    static juce::String buildFormulaJson (const juce::String& code, const CResults&);

private:
    K_HistoryData* find (const juce::String& key, const juce::String& code, int period, int exRight) const;

    std::list<std::unique_ptr<K_HistoryData>> cache;            // the one asked for last comes first
    CResults results;
};
