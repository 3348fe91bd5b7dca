#pragma once

// A page around a list under test: the built-in market, a theme, and whoever receives the list's commands.

#include <gtest/gtest.h>

#include "data/account/CUserMgr.h"
#include "harness/BuiltInMarket.h"
#include "harness/Saved.h"
#include "harness/Theme.h"
#include "harness/Window.h"
#include "quotelist/CQuotationViewBase.h"
#include "settings/CustomMgr.h"
#include "widgets/MarketFacts.h"

inline const char* const allShares = R"({"defaultBlock":"HS_A","QuotationViewType":0,"sortTitleId":199})";

inline std::string codeAt (CQuotationViewBase& list, int row)    { return list.getQuotationData()->getCodeAt (row); }

inline bool isFilled (CQuotationViewBase& list, int row)
{
    return test::waitFor ([&] { return list.getQuotationData()->dynaOf (codeAt (list, row)) != nullptr; });
}

struct MainPanel final : BaseComponent
{
    MainPanel() : BaseComponent ("MAINCOMPONENT", {}) {}

    void handleMessage (const juce::Message& message) override
    {
        BaseComponent::handleMessage (message);
        juce::var command;
        if (getMessageData (command))
            commands.add (command);
    }

    juce::String lastCode() const
    {
        return commands.isEmpty() ? juce::String() : commands.getLast()["Code"].toString();
    }

    juce::Array<juce::var> commands;
};

struct Page : testing::Test
{
    explicit Page (int style = 0, int stocks = 200) : theme (style), market ("2024-01-05 10:30:00", stocks)
    {
        marketFacts.headerColumns = [] (const juce::String& caption)         // captions stand over their columns
        {
            std::vector<QuoteColumn> found;
            CQuotationTitleMgr::getInstance()->findColumns (caption, found);
            return found.empty() ? std::vector<MarketFacts::HeaderColumn>()
                                 : std::vector<MarketFacts::HeaderColumn>{
                                       { found[0].key, caption, {}, found[0].justification, false }
                                   };
        };
        main = std::make_unique<MainPanel>();
    }
    ~Page() override
    {
        main = nullptr;
        CustomMgr::releaseInstance();
        CUserMgr::releaseInstance();
        test::forgetSaved();
    }

    static juce::var entry (const char* json)    { return juce::JSON::parse (juce::String::fromUTF8 (json)); }

    static CTableView& tableOf (juce::Component& list)
    {
        for (auto* child : list.getChildren())
            if (auto* table = dynamic_cast<CTableController*> (child))
                return *table->view;
        throw std::logic_error ("no table");
    }

    const test::Theme theme;
    const test::BuiltInMarket market;
    std::unique_ptr<MainPanel> main;
};
