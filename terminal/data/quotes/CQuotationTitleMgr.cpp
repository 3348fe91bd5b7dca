/*
 * Works out which columns a quotation list shows and in what order, and looks up catalogue records
 * by key, field or caption. A list's keys come from the user's set, or from the default set when
 * that one is empty, and become views by way of the catalogue and the overrides. A newly set order
 * is saved at once as its difference from the defaults; loading merges it with the shipped set
 * again.
 */
#include "data/quotes/CQuotationTitleMgr.h"

#include <algorithm>

#include "settings/CustomMgr.h"
#include "sys/Log.h"

CQuotationTitleMgr::CQuotationTitleMgr()         { init(); }

// The defaults must be there first: completed() fits the stored order to them.
void CQuotationTitleMgr::init()
{
    buildDefaultTables();
    loadLocalTitles();
}

void CQuotationTitleMgr::getDisplayColumns (int tableType, std::vector<QuoteColumnView>& out)
{
    buildDisplayColumns (tableType, getUserKeys (tableType), out);
}

void CQuotationTitleMgr::buildDisplayColumns (int tableType, const Keys& keys, std::vector<QuoteColumnView>& out) const
{
    // An override replaces the whole view, not single values; of two with the same key the later
    // one wins.
    const auto replaced = overrides.find (tableType);
    for (auto& key : keys)
    {
        auto* c = columnOf (key);
        // A key without a catalogue record is passed over, so there may be fewer views than keys.
        if (c == nullptr)
            continue;

        out.push_back ({ c->key, c->caption, c->width, c->minimumWidth, c->maximumWidth, c->justification,
                         c->propertyFlags, c->marked });
        if (replaced != overrides.end())
            for (auto& view : replaced->second)
                if (view.key == key)
                    out.back() = view;
    }
}

CQuotationTitleMgr::Keys CQuotationTitleMgr::getUserKeys (int tableType)
{
    const auto found = userSets.find (tableType);
    if (found == userSets.end())
        return {};

    // The default is copied into the user's set in memory only, so the message is logged once, not
    // at each call. A table type with no entry at all gives no keys and takes no default.
    if (found->second.empty())
    {
        sys::logInfo ("quote table type:" + std::to_string (tableType) + " title empty, using default");
        found->second = defaultSets[tableType];
    }
    return found->second;
}

void CQuotationTitleMgr::setUserColumns (int tableType, const Keys& keys)
{
    userSets[tableType] = keys;
    saveLocalTitles();
}

void CQuotationTitleMgr::resetUserColumns (int tableType)
{
    // A set equal to its default is left out when saving, so this also drops the stored order.
    setUserColumns (tableType, defaultSets[tableType]);
}

int CQuotationTitleMgr::indexAmongResultColumns (int tableType, const juce::String& key)
{
    // Counts from 0 among the result columns only: with a basic column, then result columns R and
    // S, S gives 1. It stays -1 if the list shows no result column.
    int index = -1;
    std::vector<QuoteColumnView> shown;
    getDisplayColumns (tableType, shown);
    for (auto& column : shown)
        if (getColumnGroup (column.key) == QuoteColumn::result)
        {
            ++index;
            if (column.key == key)
                break;
        }
    return index;
}

const QuoteColumn* CQuotationTitleMgr::columnOf (const juce::String& key) const
{
    // The pointer leads into the catalogue vector, so it must not be kept across a rebuild by
    // init().
    const auto place = places.find (key);
    return place == places.end() ? nullptr : &catalogue[place->second];
}

bool CQuotationTitleMgr::getColumn (const juce::String& key, QuoteColumn& out) const
{
    auto* column = columnOf (key);
    if (column != nullptr)
        out = *column;
    return column != nullptr;
}

int CQuotationTitleMgr::getColumnGroup (const juce::String& key) const
{
    auto* column = columnOf (key);
    return column == nullptr ? int (QuoteColumn::basic) : column->group;
}

int CQuotationTitleMgr::getGroupOfField (int fieldId) const
{
    const auto column = std::find_if (catalogue.begin(), catalogue.end(),
                                      [&] (auto& c) { return c.fieldId == fieldId; });
    // The first record with the field decides. An unknown field counts as quote, whereas an
    // unknown key counts as basic in getColumnGroup().
    return column == catalogue.end() ? int (QuoteColumn::quote) : column->group;
}

void CQuotationTitleMgr::findColumnsOfField (int fieldId, std::vector<QuoteColumn>& out) const
{
    std::copy_if (catalogue.begin(), catalogue.end(), std::back_inserter (out),
                  [&] (auto& c) { return c.fieldId == fieldId; });
}

void CQuotationTitleMgr::findColumns (const juce::String& caption, std::vector<QuoteColumn>& out) const
{
    std::copy_if (catalogue.begin(), catalogue.end(), std::back_inserter (out),
                  [&] (auto& c) { return c.caption == caption; });
}

std::vector<juce::String> CQuotationTitleMgr::getCaptionsOfField (int fieldId) const
{
    std::vector<juce::String> captions;
    for (auto& c : catalogue)
        if (c.fieldId == fieldId)
            captions.push_back (c.caption);
    return captions;
}

//==============================================================================
// the user's own order: {"12": ["XuHao", "DaiMa", ...]}, lists that differ from their default only

namespace { const juce::String archiveKey ("quote_title"); }

void CQuotationTitleMgr::loadLocalTitles()
{
    juce::var archive;
    CustomMgr::getInstance()->getValue (archiveKey, archive);
    // Nothing stored, or something other than an object, leaves the user's sets as they are.
    auto* stored = archive.getDynamicObject();
    if (stored == nullptr)
        return;

    for (auto& list : stored->getProperties())
    {
        const auto tableType = list.name.toString().getIntValue();
        Keys keys;
        // A value that is no array leaves the keys empty, and completed() then gives the shipped
        // order.
        if (auto* texts = list.value.getArray())
            for (auto& text : *texts)
                keys.push_back (text.toString());

        userSets[tableType] = completed (tableType, keys);
    }
}

// The order was kept by another version, perhaps: a column that it did not know comes behind its neighbour in the shipped order.
CQuotationTitleMgr::Keys CQuotationTitleMgr::completed (int tableType, const Keys& kept) const
{
    const auto set = defaultSets.find (tableType);
    const auto shipped = set == defaultSets.end() ? Keys() : set->second;       // some lists have a column several times
    // Removes one occurrence only, so a column shipped twice can be placed twice but no more.
    const auto take = [] (Keys& from, const juce::String& key)
    {
        const auto found = std::find (from.begin(), from.end(), key);
        const auto isThere = found != from.end();
        if (isThere)
            from.erase (found);
        return isThere;
    };
    // Kept keys that are no longer shipped fall out here; left holds the shipped ones still to be
    // placed.
    Keys keys, left = shipped;
    for (auto& key : kept)
        if (take (left, key))
            keys.push_back (key);
    // Place is where the next missing column goes, just behind the last shipped one seen. Shipped
    // A B C D with kept C A: A stands at 1, so B goes to 2 (C A B); C stands at 0, so D goes to 1
    // (C D A B).
    size_t place = 0;
    for (auto& key : shipped)
    {
        if (take (left, key))
            keys.insert (keys.begin() + std::ptrdiff_t (place), key);
        else
            place = size_t (std::find (keys.begin(), keys.end(), key) - keys.begin());
        ++place;
    }
    return keys;
}

void CQuotationTitleMgr::saveLocalTitles() const
{
    auto* changed = new juce::DynamicObject();
    // The var holds the reference that keeps the new object alive, so nothing here deletes it.
    const juce::var archive (changed);
    for (auto& [tableType, keys] : userSets)
        if (const auto set = defaultSets.find (tableType);
            set == defaultSets.end() ? ! keys.empty() : set->second != keys)
        {
            juce::Array<juce::var> texts;
            for (auto& key : keys)
                texts.add (key);
            changed->setProperty (juce::String (tableType), texts);
        }
    // Written even when no list differs, so that an earlier order does not outlive a reset.
    CustomMgr::getInstance()->setValue (archiveKey, archive);
}
