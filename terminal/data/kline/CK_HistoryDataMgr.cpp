#include "data/kline/CK_HistoryDataMgr.h"

#include <algorithm>

#include "data/kline/Formula_HistoryData.h"
#include "data/kline/K_HistoryData.h"
#include "data/quotes/GoodsInfo.h"

static constexpr size_t held = 24;                   // more stocks than anybody compares at a time
static constexpr int webBars = 460;
static constexpr int forwardAdjusted = 1;

CK_HistoryDataMgr::CK_HistoryDataMgr() = default;
CK_HistoryDataMgr::~CK_HistoryDataMgr() = default;

K_HistoryData* CK_HistoryDataMgr::find (const juce::String& key, const juce::String& code, int period, int exRight) const
{
    for (const auto& one : cache)
        if (one->is (key, code, period, exRight))
            return one.get();
    return nullptr;
}

bool CK_HistoryDataMgr::isLoading (const juce::String& key, const juce::String& code, int period, int exRight) const
{
    const auto* history = find (key, code, period, exRight);
    return history != nullptr && history->isLoading();
}

int CK_HistoryDataMgr::getHistory (const juce::String& key, const juce::String& code, int period, int exRight, int count, KBars& out)
{
    if (code.isEmpty())
        return 0;
    const auto place = std::find_if (cache.begin(), cache.end(), [&] (const auto& one) { return one->is (key, code, period, exRight); });
    if (place != cache.end())
        cache.splice (cache.begin(), cache, place);
    else
    {
        cache.push_front (std::make_unique<K_HistoryData> (key, code, period, exRight));
        cache.front()->onUpdated = [this] { listeners.call(); };
        if (cache.size() > held)
            cache.pop_back();
    }
    if (cache.front()->request (count))
        return 0;
    out = cache.front()->getBars();
    return out.size();
}

int CK_HistoryDataMgr::requestForWeb (const juce::String& code, int period, int exRight, KBars& out)
{
    return getHistory ("web_component", code, period, exRight, webBars, out);
}

const CResults& CK_HistoryDataMgr::runFormula (const std::string& name, const juce::String& code, int count)
{
    KBars bars;
    results.clear();
    if (getHistory (juce::String::fromUTF8 (name.c_str()), code, dayPeriod, forwardAdjusted, count, bars) > 0)
        results = Formula_HistoryData (bars, code.toStdString(), dayPeriod, forwardAdjusted).runFormula (name);
    return results;
}

static juce::var object (std::initializer_list<std::pair<const char*, juce::var>> members)
{
    auto* made = new juce::DynamicObject();
    for (const auto& [name, value] : members)
        made->setProperty (name, value);
    return made;
}

// What a web page gets to know of a stock, as text.
static juce::String answerAbout (const juce::String& code, const juce::Array<juce::var>& data, bool hasFormula)
{
    const auto name = juce::String::fromUTF8 (goodsInfoOf (code.toStdString()).name.c_str());
    return juce::JSON::toString (object ({ { "stock", code }, { "name", name }, { "hasFormula", hasFormula }, { "data", data } }), false, 20);
}

juce::String CK_HistoryDataMgr::buildKDataJson (const juce::String& code, const KBars& bars)
{
    if (bars.isEmpty())
        return {};
    juce::Array<juce::var> rows;
    for (int i = 0; i < bars.size(); ++i)
    {
        const auto bar = bars[i];
        rows.add (object ({ { "time", juce::int64 (bar.time) }, { "open", bar.open }, { "high", bar.high }, { "low", bar.low },
                            { "close", bar.close }, { "vol", juce::int64 (bar.volume) }, { "amount", bar.amount } }));
    }
    return answerAbout (code, rows, false);
}

juce::String CK_HistoryDataMgr::buildFormulaJson (const juce::String& code, const CResults& results)
{
    juce::Array<juce::var> lines;
    for (const auto& result : results)
    {
        if (result.kind != FormulaResult::isLine || result.line == nullptr)
            continue;
        const auto& values = *result.line->values;
        juce::Array<juce::var> numbers;
        for (int i = 0; i < values.count; ++i)
            numbers.add (values.values[size_t (i)]);
        lines.add (object ({ { "lineName", juce::String::fromUTF8 (result.line->name.c_str()) }, { "validpos", values.firstValid },
                             { "lineData", numbers } }));
    }
    return lines.isEmpty() ? juce::String() : answerAbout (code, lines, true);
}
