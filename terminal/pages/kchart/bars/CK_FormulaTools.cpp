#include "pages/kchart/bars/CK_FormulaTools.h"

#include <algorithm>

#include "data/formula/CFormulaMgr.h"
#include "data/kline/CustomFormulaMgr.h"
#include "widgets/looks/Colours.h"

const wchar_t* const CK_FormulaTools::moreIndicators = L"更多指标";

static constexpr int overlap = 6;
static constexpr const char* commonIndicators[] { "MA", "VOL", "MACD", "KDJ", "RSI", "SAR", "BOLL", "DMI", "BIAS", "BBI", "OBV", "CCI", "VR", "W&R" };

CK_FormulaTools::CK_FormulaTools()
{
    const wchar_t* const titles[] { L"全部", L"常用", L"特色", L"组合" };
    for (int i = 0; i < tabCount; ++i)
    {
        auto* tab = tabs.add (new TrapezoidBtn (titles[i]));
        tab->onClick = [this, i] { setCurrentTab (i); };
        addAndMakeVisible (tab);
    }
    content.setListener (this);
    content.onCustom = [this]
    {
        if (onCustom)
            onCustom();
    };
    addAndMakeVisible (content);
    setCurrentTab (common);
}

static bool isCommon (const std::string& name)
{
    return std::find (std::begin (commonIndicators), std::end (commonIndicators), name) != std::end (commonIndicators);
}

// The usual ones come first, then those that the user has marked.
std::vector<TabItem> CK_FormulaTools::entriesOf (int tab) const
{
    std::vector<TabItem> entries;
    const auto add = [&entries] (const std::string& name)
    {
        const auto text = juce::String::fromUTF8 (name.c_str());
        entries.push_back ({ text, text == "W&R" ? juce::String ("WR") : text });
    };
    auto& store = *CFormulaMgr::getInstance();
    CFormulaMgr::Formulas formulas;
    switch (tab)
    {
        case common:
            for (const auto* name : commonIndicators)
                if (store.findFormula (name) != nullptr)
                    add (name);
            store.getFormulaList (formulas);
            for (const auto& formula : formulas)
                if (! isCommon (formula->getName()))
                    add (formula->getName());
            break;
        case makers:
            store.getCommonList (formulas);
            for (const auto& formula : formulas)
                add (formula->getName());
            break;
        case combinations:
            for (const auto& one : CustomFormulaMgr::getInstance()->getCombinations())
                entries.push_back ({ one.name, one.name });
            return entries;
        default:
            store.getAllFormulas (formulas);
            for (const auto& formula : formulas)
                if (formula->getKind() == CFormula::indicator)
                    add (formula->getName());
    }
    if (tab != makers)
        entries.push_back ({ moreIndicators, moreIndicators });
    return entries;
}

void CK_FormulaTools::setCurrentTab (int tab)
{
    current = juce::jlimit (0, tabCount - 1, tab);
    CFormulaMgr::Formulas ofMaker;
    CFormulaMgr::getInstance()->getCommonList (ofMaker);
    tabs[makers]->setVisible (! ofMaker.empty());
    if (ofMaker.empty() && current == makers)
        current = common;
    for (int i = 0; i < tabs.size(); ++i)
        tabs[i]->setToggleState (i == current, juce::dontSendNotification);
    tabs[current]->toFront (false);
    content.setButtons (entriesOf (current), true);
    resized();
    refreshSelection();
}

void CK_FormulaTools::showTabOf (const juce::String& formula)
{
    const auto has = [&] (int tab)
    {
        const auto entries = entriesOf (tab);
        return std::any_of (entries.begin(), entries.end(), [&] (const auto& entry) { return entry.id == formula; });
    };
    setCurrentTab (has (makers) ? makers : has (common) ? common : all);
}

void CK_FormulaTools::refreshSelection()
{
    if (listener == nullptr)
        return;
    juce::StringArray shown;
    listener->getShownIndicators (shown);
    if (current != combinations)
        return content.select (shown);

    // The first combination whose formulas are just those on the chart.
    for (const auto& one : CustomFormulaMgr::getInstance()->getCombinations())
    {
        auto members = one.mainFormulas;
        members.addArray (one.subFormulas);
        members.removeDuplicates (false);
        if (members.size() == shown.size() && std::all_of (members.begin(), members.end(), [&] (const auto& name) { return shown.contains (name); }))
            return content.select ({ one.name });
    }
    content.select ({});
}

void CK_FormulaTools::buttonClicked (const juce::String& name)
{
    if (listener == nullptr)
        return;
    if (current == combinations)
        listener->combinationClicked (name);
    else
        listener->indicatorClicked (name);
}

void CK_FormulaTools::paint (juce::Graphics& g)      { g.fillAll (findColour (colours::panel)); }

void CK_FormulaTools::resized()
{
    int x = 0;
    for (auto* tab : tabs)
        if (tab->isVisible())
        {
            tab->setBounds (x, 0, tab->getIdealWidth(), getHeight());
            x = tab->getRight() - overlap;
        }
    content.setBounds (getLocalBounds().withLeft (x + overlap));
}
