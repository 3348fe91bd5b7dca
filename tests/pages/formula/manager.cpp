#include <gtest/gtest.h>

#include <filesystem>

#include "harness/Find.h"
#include "harness/Theme.h"
#include "harness/Window.h"
#include "pages/formula/CFormulaMainComponent.h"
#include "pages/formula/CInsertFunctionComponent.h"
#include "sys/Files.h"
#include "widgets/dialogs/CQNCommonDialog.h"

namespace {

struct Opener : FormulaMainComponentListener
{
    void managerClosing() override                                       { heard << "closing "; }
    void commonChanged (const FormulaPtr& f, bool isCommon) override     { heard << f->getName() << (isCommon ? "+ " : "- "); }
    void formulaChosen (const juce::String& name) override               { heard << "chosen:" << name << " "; }
    juce::String heard;
};

struct FormulaManager : testing::Test
{
    FormulaManager()
    {
        std::filesystem::remove_all (folder);
        std::filesystem::create_directories (folder);
        for (const auto& [name, group] : { std::pair ("MACD", "趋势"), std::pair ("MA", "均线"), std::pair ("EMA", "均线") })
        {
            const auto formula = std::make_shared<CIndicator>();
            formula->setName (name);
            formula->setAlias (group);
            formula->setDescription (std::string ("note of ") + name);
            store.addFormula (formula);
        }
        manager = std::make_unique<CFormulaMainComponent> (&opener, store);
        test::show (*manager, 800, 650);
    }

    void click (const wchar_t* button)                           { test::findButton (*manager, button)->onClick(); }

    // Told once it is written.
    struct Tip final : juce::Timer
    {
        Tip()  { startTimer (5); }
        void timerCallback() override
        {
            if (auto* tip = juce::Component::getCurrentlyModalComponent())
            {
                stopTimer();
                tip->exitModalState (1);
            }
        }
    };
    void mark (const wchar_t* button)
    {
        Tip tip;
        click (button);
        EXPECT_TRUE (test::waitFor ([&] { return ! tip.isTimerRunning(); }));
    }
    bool canClick (const wchar_t* button)                        { return test::findButton (*manager, button)->isEnabled(); }

    const test::Theme theme { 0 };
    const std::string folder = sys::programFile ("manager").string();
    CFormulaMgr store { folder };
    Opener opener;
    std::unique_ptr<CFormulaMainComponent> manager;
};

}

TEST_F (FormulaManager, FindsMarksAndPicks)
{
    EXPECT_FALSE (canClick (L"确 定"));
    auto& field = *test::find<CSearchEditor> (*manager);
    field.grabKeyboardFocus();
    for (const char letter : { 'm', 'a' })
        test::press (*manager, juce::KeyPress (letter, {}, letter));
    auto& list = *test::find<juce::ListBox> (*manager);
    ASSERT_TRUE (test::waitFor ([&] { return list.isVisible() && list.getModel()->getNumRows() == 3; }));
    for (const int key : { juce::KeyPress::downKey, juce::KeyPress::upKey, juce::KeyPress::returnKey })
        test::press (*manager, juce::KeyPress (key));
    EXPECT_FALSE (list.isVisible());
    EXPECT_TRUE (canClick (L"确 定"));

    mark (L"设为常用");
    EXPECT_EQ (opener.heard, "MA+ ");
    EXPECT_NE (test::findButton (*manager, L"取消常用"), nullptr);
    EXPECT_TRUE (std::filesystem::exists (folder + "/commonFormula.dat"));

    test::click (*test::find<CHeadLabel> (*manager), { 150.0f, 10.0f });         // the common ones
    EXPECT_FALSE (canClick (L"确 定"));
    manager->selectFormula ("MACD");
    EXPECT_FALSE (canClick (L"确 定"));
    manager->selectFormula ("MA");
    mark (L"取消常用");
    EXPECT_FALSE (store.findFormula ("MA")->isCommon());
    EXPECT_FALSE (canClick (L"确 定"));

    test::click (*test::find<CHeadLabel> (*manager), { 50.0f, 10.0f });
    manager->selectFormula ("MACD");
    click (L"确 定");
    manager.reset();
    EXPECT_EQ (opener.heard, "MA+ MA- chosen:MACD ");
}

TEST (InsertFunction, ASearchShowsWhatTheNextReturnInserts)
{
    const test::Theme theme { 0 };
    juce::String chosen;
    juce::Timer::callAfterDelay (50, [&]
    {
        auto& dialog = *juce::Component::getCurrentlyModalComponent();
        auto& field = *test::find<CSearchEditor> (dialog);
        EXPECT_TRUE (test::waitFor ([&] { return dialog.getPeer()->isFocused() && field.hasKeyboardFocus (false); }));
        for (const char letter : std::string ("linethick"))
            test::press (dialog, juce::KeyPress (letter, {}, letter));
        test::runLoop (50);
        for (const bool isInserted : { false, true })
        {
            test::press (dialog, juce::KeyPress (juce::KeyPress::returnKey));
            test::runLoop (300);
            EXPECT_EQ (chosen, isInserted ? "LINETHICK" : "");
        }
    });
    showInsertFunctionDialog ([&] (const juce::String& name) { chosen = name; });
}

TEST (InsertFunction, ShowsTheFunctionsOfTheLanguage)
{
    const test::Theme theme { 0 };
    CInsertFunctionComponent dialog;
    juce::String chosen;
    dialog.functionSelected = [&] (const juce::String& name) { chosen = name; };
    test::show (dialog, 800, 650);
    auto& table = *test::find<juce::TableListBox> (dialog);
    auto& functions = dynamic_cast<CTableListBoxDataModel&> (*table.getModel());
    EXPECT_EQ (functions.getName (0), "ADVANCE");

    test::click (table.getHeader(), { 50.0f, 5.0f });
    EXPECT_EQ (functions.getName (0), "VOL");
    test::click (table.getHeader(), { 250.0f, 5.0f });
    EXPECT_EQ (functions.getName (0), "OPENINT");                // 持仓量, "CCL"

    // The categories, in order.
    const auto groups = loadFunctionTable();
    EXPECT_EQ (groups.size(), 20u);
    EXPECT_EQ (groups[8].name, juce::String (L"协方差函数"));

    auto& field = *test::find<CSearchEditor> (dialog);
    field.grabKeyboardFocus();
    field.setText ("super");
    test::press (dialog, juce::KeyPress (juce::KeyPress::returnKey));
    EXPECT_TRUE (table.isVisible());
    field.setText ("linethick");
    test::press (dialog, juce::KeyPress (juce::KeyPress::returnKey));
    EXPECT_EQ (functions.getName (table.getSelectedRow()), "LINETHICK");
    auto* ok = test::findButton (dialog, L"确 认");
    ok->onClick();
    EXPECT_EQ (chosen, "LINETHICK");

    test::find<juce::TextEditor> (dialog, [] (auto& text) { return text.isReadOnly(); })->grabKeyboardFocus();
    test::press (dialog, juce::KeyPress (juce::KeyPress::tabKey));
    EXPECT_TRUE (ok->hasKeyboardFocus (false)) << "before the button on its left";
}
