#pragma once

// The columns of every quotation list: catalogue, default sets, the user's own order. One instance; message thread.

#include <map>
#include <string>
#include <unordered_map>
#include <vector>

#include <juce_core/juce_core.h>

#include "data/quotes/QuoteValue.h"
#include "settings/SingleInstance.h"

struct QuoteColumn                               // a column that lists know
{
    enum Group { basic = 1, quote = 2, financial = 4, fundFlow = 8, result = 16, northbound = 32, margin = 64, hotWheel = 128 };

    juce::String key;                            // "ZhangFu%"; the first record with a key counts
    int fieldId = 0;                             // -1 row number, -2 code, -3 name, 0 none
    juce::String caption;
    int group = basic;
    int width = 80;
    int justification = 34;                      // flags of juce::Justification
    int propertyFlags = 23;                      // flags of juce::TableHeaderComponent
    int minimumWidth = 30, maximumWidth = -1;
    bool marked = false;                         // the last price
    juce::String tooltip;                        // not empty: a question mark stands in the header
    bool headerButton = false;
    QuoteValue value;                            // what it shows
};

struct QuoteColumnView                           // a column as one list shows it
{
    juce::String key, caption;
    int width = 80, minimumWidth = 30, maximumWidth = -1;
    int justification = 34, propertyFlags = 23;
    bool marked = false;
};

class CQuotationTitleMgr final : public SingleInstance<CQuotationTitleMgr>
{
public:
    using Keys = std::vector<juce::String>;

    void init();                                                         // again after another user has signed in

    // columns of a list
    void getDisplayColumns (int tableType, std::vector<QuoteColumnView>& out);           // appends
    void buildDisplayColumns (int tableType, const Keys&, std::vector<QuoteColumnView>& out) const;
    Keys getUserKeys (int tableType);
    void setUserColumns (int tableType, const Keys&);                    // saved at once
    void resetUserColumns (int tableType);
    int indexAmongResultColumns (int tableType, const juce::String& key);

    // the catalogue
    const QuoteColumn* columnOf (const juce::String& key) const;         // null: no such key
    bool getColumn (const juce::String& key, QuoteColumn& out) const;    // the same as a copy; out may stay as it is
    int getColumnGroup (const juce::String& key) const;
    int getGroupOfField (int fieldId) const;
    void findColumnsOfField (int fieldId, std::vector<QuoteColumn>& out) const;          // these two append
    void findColumns (const juce::String& caption, std::vector<QuoteColumn>& out) const;
    std::vector<juce::String> getCaptionsOfField (int fieldId) const;
    const std::vector<QuoteColumn>& getCatalogue() const                 { return catalogue; }
    const std::map<int, Keys>& getDefaultSets() const                    { return defaultSets; }

private:
    friend class SingleInstance<CQuotationTitleMgr>;
    CQuotationTitleMgr();
    void buildDefaultTables();
    void loadLocalTitles();
    Keys completed (int tableType, const Keys& kept) const;
    void saveLocalTitles() const;

    std::map<int, Keys> defaultSets, userSets;
    std::vector<QuoteColumn> catalogue;
    std::unordered_map<juce::String, size_t> places;                     // in the catalogue
    std::map<int, std::vector<QuoteColumnView>> overrides;
};
