#pragma once

// The whole K-line chart of a page, over the built-in market.

#include <gtest/gtest.h>

#include "data/account/CUserMgr.h"
#include "data/kline/CustomFormulaMgr.h"
#include "frame/PageServices.h"
#include "harness/BuiltInMarket.h"
#include "harness/ChartBars.h"
#include "harness/Find.h"
#include "harness/Theme.h"
#include "harness/Window.h"
#include "pages/kchart/chart/QN_KChart.h"
#include "settings/CustomMgr.h"
#include "sys/Writer.h"

using juce::KeyPress;
using juce::ModifierKeys;

inline const char* const fullPage = R"({"mainModule": true, "ArchiveName": "test", "Period": 5, "MainChart": ["MA"], "SubChart": ["VOL", "MACD"],
    "TabBarWithBorderLine": {"id": ["m", "0", "1"], "text": ["分时", "1分钟", "5分钟"]}})";

struct FakeToolbar : LineToolbar
{
    int getSelectedToolType() override  { return -1; }
    void releaseTool (int) override     {}
};

struct ChartWindow : testing::Test
{
    ChartWindow()
    {
        sys::finishWriting();
        sys::fs::remove_all (CustomFormulaMgr::getUserFolder());
        CustomMgr::releaseInstance();
        CFormulaMgr::getInstance()->loadAll();
        pageServices().chartLines.getLineToolbar = [this] { return &toolbar; };
        chart = make (fullPage);
    }
    ~ChartWindow() override
    {
        chart.reset();
        pageServices().chartLines.getLineToolbar = {};
        CustomMgr::releaseInstance();
        CUserMgr::releaseInstance();
    }

    std::unique_ptr<QN_KChart> make (const char* entry)
    {
        auto made = std::make_unique<QN_KChart> ("KChart", "page");
        made->setPageProperties (juce::JSON::parse (juce::String::fromUTF8 (entry)));
        made->setSize (900, 700);
        made->setCode ("SH600000");
        return made;
    }

    void loaded()                       { ASSERT_TRUE (test::waitFor ([this] { return series().getVisibleBarCount() == 100; })); }
    CK_Data& series()                   { return chart->getPriceBlock().getSeries(); }
    bool press (int key, int mods = 0, juce::juce_wchar text = 0)  { return chart->keyPressed (KeyPress (key, ModifierKeys (mods), text)); }
    juce::String below()
    {
        juce::StringArray names;
        for (const auto& one : chart->getSubCharts())
            names.add (one->getFormulaName());
        return names.joinIntoString (" ");
    }
    void takePrice (const std::function<void (KBar&)>& change)
    {
        const auto newest = [this] { return series().getBars()[series().getBarCount() - 1]; };
        auto bar = newest();
        change (bar);
        test::pushBar (series(), bar);
        ASSERT_TRUE (test::waitFor ([&] { return newest().close == bar.close; }));
    }
    juce::String settings (const char* key)
    {
        juce::var all;
        CustomMgr::getInstance()->getValue ("test", all);
        return all[key].toString();
    }

    test::Theme theme { 0 };
    test::BuiltInMarket market;
    FakeToolbar toolbar;
    std::unique_ptr<QN_KChart> chart;
};
