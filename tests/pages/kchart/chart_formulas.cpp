// Formulas on the K-line chart: where they land, and how they follow the store.

#include "ChartWindow.h"
#include "frame/Commands.h"
#include "frame/FormulaDialogs.h"

TEST_F (ChartWindow, givesEachFormulaItsPlace)
{
    press ('2', ModifierKeys::altModifier);
    press ('3', ModifierKeys::altModifier);
    EXPECT_EQ (below(), "VOL MACD");
    chart->placeFormula ("KDJ", QN_KChart::Origin::strip);
    EXPECT_EQ (below(), "VOL KDJ") << "nothing is selected: the last one";
    chart->placeFormula ("BOLL", QN_KChart::Origin::strip);
    chart->placeFormula ("no such formula", QN_KChart::Origin::manager);
    EXPECT_EQ (chart->getShownFormulas().joinIntoString (" "), "BOLL VOL KDJ");

    test::show (*chart, 900, 700);
    test::click (*chart->getSubCharts()[0], { 200, 60 });
    chart->placeFormula ("RSI", QN_KChart::Origin::strip);
    EXPECT_EQ (below(), "RSI KDJ") << "the selected one";
    press ('1', ModifierKeys::altModifier);
    chart->placeFormula ("MACD", QN_KChart::Origin::strip);
    press ('3', ModifierKeys::altModifier);
    EXPECT_EQ (below(), "MACD DMA") << "not twice the same";

    chart->handleMessage (CallsMessage (R"({"FunctionNo": 200, "Code": "SZ000001", "extend": {"Period": 6, "Formula": ["MA", "KDJ", "gone", "RSI", "CCI"]}})"));
    EXPECT_EQ (chart->getCurrentCode(), "SZ000001");
    EXPECT_EQ (series().getPeriod(), 6);
    EXPECT_EQ (chart->getShownFormulas().joinIntoString (" "), "MA KDJ RSI CCI");
    for (const char* one : { "MACD", "KDJ", "BOLL" })
        chart->handleMessage (CallsMessage (messageText ({ { "FunctionNo", 200 }, { "Code", "SZ000001" }, { "extend", juce::JSON::parse ("{\"Formula\": \"" + juce::String (one) + "\"}") } })));
    EXPECT_EQ (chart->getShownFormulas().joinIntoString (" "), "BOLL KDJ RSI MACD") << "a single one takes the last pane, unless it is there";
}

TEST_F (ChartWindow, keepsThePaneOfAFormulaThatGetsAnotherName)
{
    auto& formulas = *CFormulaMgr::getInstance();
    const auto own = formulas.findFormula ("RSI")->clone();
    own->setName ("MINE");
    formulas.addFormula (own);
    formulas.onRenamed = [] (auto& from, auto& to) { CustomFormulaMgr::getInstance()->formulaRenamed (from, to); };

    chart->placeFormula ("MINE", QN_KChart::Origin::strip);
    ASSERT_TRUE (below().contains ("MINE"));
    ASSERT_TRUE (formulas.renameFormula ("MINE", "YOURS"));
    chart->postMessage (new CallsMessage (messageText ({ std::pair ("FunctionNo", juce::var (int (commands::formulasChanged))) })));
    test::runLoop (20);
    EXPECT_TRUE (below().contains ("YOURS"));

    chart->addSubChart ("YOURS");
    chart = nullptr;                                            // no chart is open when it is renamed again
    const auto others = sys::userFolder ("other") / "customArchive.json";
    sys::replaceFile (others, R"({"kline": {"Period": 5, "SubChart": ["YOURS"]}, "min": {"SubChart": ["YOURS"]}})");
    ASSERT_TRUE (formulas.renameFormula ("YOURS", "OURS"));
    chart = make (fullPage);
    EXPECT_EQ (below(), "VOL OURS OURS");
    const auto settings = juce::JSON::parse (sys::readFile (others).value_or (""));
    EXPECT_EQ (settings["kline"]["SubChart"][0], "OURS") << "all who use the computer have the same formulas";
    EXPECT_EQ (settings["min"]["SubChart"][0], "YOURS") << "the minute chart has others";
    formulas.onRenamed = nullptr;
    formulas.deleteFormula ("OURS");
}

TEST_F (ChartWindow, knowsTheNameOfTheFormulaThatIsEditedAlsoAfterAPreview)
{
    loaded();
    auto& pane = *chart->getSubCharts()[0];
    pageServices().showFormulaEditor = [&pane] (int, const FormulaPtr& formula, FormulaEditorListener* editor)
    {
        const auto copy = formula->clone();
        copy->setName ("RSI");
        editor->previewFormula (copy);
        EXPECT_EQ (pane.getFormulaName(), "VOL") << "else the chart is saved with a name that may never be stored";
        EXPECT_EQ (editor->getSelectedText(), "VOL") << "RSI is another's name";
        editor->previewFormula (test::formula ("TWICE", "X:\"VOL.VOLUME\"*2;"));
        EXPECT_EQ (pane.getData()->getRunError(), 0) << "a new one may refer to the one that it is made from";
        editor->editorClosedUnsaved();
    };
    test::show (*chart, 900, 700);
    test::click (pane, { 200, 60 });
    chart->onMenuResult (702, 0);
    EXPECT_EQ (pane.getFormulaName(), "VOL");
    pageServices().showFormulaEditor = {};
}

TEST_F (ChartWindow, showsEachFormulaAsItStandsInTheStore)
{
    auto& formulas = *CFormulaMgr::getInstance();
    const auto own = test::formula ("OWN", "X:C;");
    formulas.addFormula (own);
    formulas.addFormula (test::formula ("USES", "Y:\"OWN.X\"*2;"));
    formulas.onChanged = [this] { chart->postMessage (new CallsMessage (messageText ({ std::pair ("FunctionNo", juce::var (int (commands::formulasChanged))) }))); };
    loaded();
    chart->addSubChart ("OWN");
    chart->addSubChart ("USES");
    const auto shows = [this] (size_t pane, double value)
    {
        return test::waitFor ([&]
        {
            const auto& results = chart->getSubCharts()[pane]->getData()->getResults();
            return results.size() == 1 && std::abs (results[0].line->values->last() - value) < 1e-9;
        });
    };
    const double close = series().getBars()[series().getBarCount() - 1].close;
    EXPECT_TRUE (shows (2, close) && shows (3, close * 2));
    formulas.change (own, *test::formula ("OWN", "X:C+1;"));
    EXPECT_TRUE (shows (2, close + 1) && shows (3, (close + 1) * 2)) << "also where another refers to it";

    formulas.change (own, *test::formula ("OWN", "Z:C;"));
    EXPECT_TRUE (test::waitFor ([this] { return chart->getSubCharts()[3]->getData()->getRunError() != 0; }));
    EXPECT_EQ (chart->getSubCharts()[3]->getData()->getMissingFormula(), "OWN.X") << "the line has another name now";
    formulas.change (own, *test::formula ("OWN", "X:C+1;"));
    EXPECT_TRUE (shows (3, (close + 1) * 2));

    formulas.renameFormula ("OWN", "AWAY");
    EXPECT_TRUE (test::waitFor ([this] { return chart->getSubCharts()[3]->getData()->getRunError() != 0; }));
    EXPECT_EQ (chart->getSubCharts()[3]->getData()->getMissingFormula(), "OWN");
    formulas.renameFormula ("AWAY", "OWN");
    EXPECT_TRUE (shows (3, (close + 1) * 2)) << "it keeps no error that has gone";
    formulas.onChanged = nullptr;
    for (const char* name : { "OWN", "USES" })
        formulas.deleteFormula (name);
}

TEST_F (ChartWindow, namesMovingAveragesByTheirPeriodsButNotTheUsersOwnLines)
{
    auto& formulas = *CFormulaMgr::getInstance();
    loaded();
    chart->addSubChart ("MA");
    const auto names = [this]
    {
        std::vector<std::string> lines;
        chart->getSubCharts().back()->getData()->getLineNames (lines);
        return lines;
    };
    EXPECT_EQ (names(), (std::vector<std::string> { "MA5", "MA10", "MA20", "MA60" }));
    const auto own = formulas.findFormula ("MA")->clone();
    own->setSourceText ("MA1:MA(C,13); MA34:MA(C,34);");
    formulas.change (formulas.findFormula ("MA"), *own);
    chart->postMessage (new CallsMessage (messageText ({ std::pair ("FunctionNo", juce::var (int (commands::formulasChanged))) })));
    EXPECT_TRUE (test::waitFor ([&] { return names() == std::vector<std::string> { "MA1", "MA34" }; }));
    formulas.restoreShipped ("MA");
}

TEST_F (ChartWindow, runsASlowFormulaNotAtEveryPrice)
{
    CFormulaMgr::getInstance()->addFormula (test::formula ("SLOW", "S:=0; FOR I=1 TO 600000 DO S:=S+1; X:C+S*0;"));
    loaded();
    chart->addSubChart ("SLOW");
    const auto& data = *chart->getSubCharts().back()->getData();
    const auto line = [&data] { return data.getResults().at (0).line; };
    int runs = 0;
    constexpr int prices = 10;
    for (int i = 0; i < prices; ++i)
    {
        const auto before = line();
        takePrice ([i] (KBar& bar) { bar.close = bar.high + i; });
        runs += line() != before ? 1 : 0;
    }
    EXPECT_LT (runs, prices);
    EXPECT_TRUE (test::waitFor ([&] { return line()->values->last() == series().getBars()[series().getBarCount() - 1].close; })) << "the newest comes in the end";
    chart = nullptr;
    CFormulaMgr::getInstance()->deleteFormula ("SLOW");
}

TEST_F (ChartWindow, keepsCombinations)
{
    auto& store = *CustomFormulaMgr::getInstance();
    const auto names = [&store]
    {
        juce::StringArray all;
        for (const auto& one : store.getCombinations())
            all.add (one.name);
        return all.joinIntoString (" ");
    };
    press ('s', ModifierKeys::ctrlModifier);
    press ('s', ModifierKeys::ctrlModifier);
    EXPECT_EQ (names(), juce::String (L"组合1")) << "the same formulas once";
    for (char charts = '4'; charts <= '6'; ++charts)
    {
        press (charts, ModifierKeys::altModifier);
        press ('s', ModifierKeys::ctrlModifier);
    }
    auto all = store.getCombinations();
    all.erase (all.begin() + 1);
    all[0].shortcut = "9";
    store.saveCombinations (all);
    press ('1', ModifierKeys::altModifier);
    press ('s', ModifierKeys::ctrlModifier);
    EXPECT_EQ (names(), juce::String (L"组合1 组合3 组合4 组合2")) << "the first free number";
    press ('9', ModifierKeys::altModifier);
    EXPECT_EQ (chart->getShownFormulas().joinIntoString (" "), "MA VOL MACD") << "its digit comes before the number of charts";

    for (int i = 0; i < 8; ++i)
    {
        all = store.getCombinations();
        all.push_back ({ "x" + juce::String (i), { "MA" }, { "KDJ" }, false, {}, {} });
        if (all.size() <= 9)
            store.saveCombinations (all);
    }
    press ('7', ModifierKeys::altModifier);
    press ('s', ModifierKeys::ctrlModifier);
    EXPECT_EQ (store.getCombinations().size(), 9u);
}

TEST_F (ChartWindow, showsAnIndicatorThatIsChosenWhileAllAreHidden)
{
    press (KeyPress::tabKey);
    const auto& main = chart->getPriceBlock().getFormulaBlocks();
    EXPECT_FALSE (main[0]->isVisible());
    chart->placeFormula ("BOLL", QN_KChart::Origin::strip);
    EXPECT_TRUE (main[0]->isVisible());
    EXPECT_TRUE (test::find<Title_Legend> (*chart)->getTexts().joinIntoString (" ").contains ("BOLL"));
}

TEST_F (ChartWindow, keepsTwoPanesOfTheSameIndicator)
{
    chart->addSubChart ("VOL");
    CustomMgr::getInstance()->setValue ("kline", juce::Array<juce::var>());     // a list, where an object belongs
    chart = nullptr;
    chart = make (fullPage);
    EXPECT_EQ (below(), "VOL MACD VOL");
}

TEST_F (ChartWindow, marksInItsStripWhatWasChosenElsewhere)
{
    auto& strip = *test::find<CK_FormulaTools> (*chart);
    const auto isMarked = [&strip] (const juce::String& name) { auto* button = test::findButton (strip, name); return button != nullptr && button->getToggleState(); };
    for (const char* name : { "DMA", "KDJ" })                   // only the second one is common
    {
        chart->handleMessage (CallsMessage (messageText ({ { "FunctionNo", int (commands::showIndicator) }, { "FormulaKey", name } })));
        EXPECT_TRUE (isMarked (name)) << name;
    }
    chart->addSubChart ("VOL");
    press ('s', ModifierKeys::ctrlModifier);
    strip.setCurrentTab (CK_FormulaTools::combinations);
    EXPECT_TRUE (isMarked (juce::String (L"组合1"))) << "with one indicator twice";
}
