#include <gtest/gtest.h>

#include <sys/stat.h>

#include <filesystem>

#include "harness/Find.h"
#include "harness/Theme.h"
#include "harness/Window.h"
#include "pages/formula/CFormulaEditorComponent.h"
#include "pages/formula/CInsertFunctionComponent.h"
#include "sys/Files.h"
#include "sys/Notice.h"

namespace {

struct Chart : FormulaEditorListener
{
    bool hasNodeNamed (const juce::String& name) override        { return name == "TAKEN"; }
    juce::String getSelectedText() override                      { return "MINE"; }
    void previewFormula (const FormulaPtr& copy) override        { shown = copy; heard << "preview "; }
    void formulaRenamed (const juce::String& name) override      { heard << "renamed:" << name << " "; }
    void formulaChangedByEditor() override                       { heard << "changed "; }
    void editorClosedUnsaved() override                          { heard << "unsaved "; }
    FormulaPtr shown;
    juce::String heard;
};

struct FormulaEditor : testing::Test
{
    FormulaEditor()
    {
        std::filesystem::remove_all (folder);
        std::filesystem::create_directories (folder);
        for (const char* name : { "MINE", "OTHER" })
            add (name, std::make_shared<CIndicator>());
    }

    FormulaPtr add (const char* name, const FormulaPtr& formula)
    {
        formula->setName (name);
        formula->setDescription ("first\nsecond");
        formula->setParams ({ { "N", 5, 1, 100, FormulaParam::unset, 1 } });
        formula->setSourceText ("X:MA(C,N);");
        store.addFormula (formula);
        return formula;
    }

    void open (const char* name, int kind = 0)
    {
        editor = std::make_unique<CFormulaEditorComponent> (kind, store.findFormula (name), &chart, store);
    }

    void click (const wchar_t* button)                           { test::findButton (*editor, button)->onClick(); }
    juce::String result()                                        { return test::find<CTestFormulaLabel> (*editor)->getMessage(); }
    juce::String nameFault()                                     { return test::find<CInputTipBox> (*editor)->getText(); }
    CCodeEditorCtrl& code()                                      { return *test::find<CCodeEditorCtrl> (*editor); }
    CParamComponent& params()                                    { return *test::find<CParamComponent> (*editor); }
    void setName (const juce::String& name)
    {
        test::find<CCustomTextEditor> (*editor)->setText (name);
        test::waitFor ([] { return true; });
        test::find<CCustomTextEditor> (*editor)->onTextChange();
    }

    const test::Theme theme { 1 };
    const std::string folder = sys::programFile ("editor").string();
    CFormulaMgr store { folder };
    Chart chart;
    std::unique_ptr<CFormulaEditorComponent> editor;
};

}

TEST_F (FormulaEditor, KeepsItsTextUnderARightClickThatIsHeld)
{
    open ("MINE");
    test::show (*editor, 900, 600);
    const auto before = code().getDocument().getAllContent();
    code().grabKeyboardFocus();
    code().selectAll();
    const auto place = code().localPointToGlobal (juce::Point<int> (60, 10));
    test::useDisplay ("mousemove " + juce::String (place.x) + " " + juce::String (place.y) + " sleep 0.1 mousedown 3 sleep 0.4 mousemove_relative 1 0 mouseup 3");
    test::runLoop (200);
    EXPECT_EQ (code().getDocument().getAllContent(), before);
    EXPECT_TRUE (juce::PopupMenu::dismissAllActiveMenus()) << "the menu waits for a choice";
}

TEST_F (FormulaEditor, NamesTheFaultAndItsLine)
{
    open ("MINE");
    const struct { const char* text; const wchar_t* message; const char* upToCaret; } cases[] = {
        { "A:=1;\nB:=2;\nD:=3\nX:C;", L"错误：行3, 语句缺少分号", "A:=1;\nB:=2;\nD:=3" },
        { "\n  \nA:=1;\nB:=2;\nD:=3\nX:C;", L"错误：行5, 语句缺少分号", "\n  \nA:=1;\nB:=2;\nD:=3" },
        { " \n ", L"错误：指标算法为空！", "" },
        { "X:MA(C,N);", L"正确：编译测试通过", "" } };
    for (const auto& one : cases)
    {
        code().loadContent (one.text);
        EXPECT_EQ (result(), "") << "it is another text now";
        click (L"测试公式");
        EXPECT_EQ (result(), juce::String (one.message));
        EXPECT_EQ (code().getTextInRange ({ 0, code().getCaretPosition() }), juce::String (one.upToCaret));
    }

    const struct { ParamRow row; const wchar_t* message; } rows[] = {
        { { "N", 5, 10, 100, 1 }, L"错误：参数1缺省值超出范围最小！" },
        { { "N", 200, 10, 100, 1 }, L"错误：参数1缺省值超出范围最大！" },
        { { "N", 5, 100, 10, 1 }, L"错误：参数1最小值超出范围最大！" } };
    for (const auto& one : rows)
    {
        params().setRow (0, one.row);
        click (L"测试公式");
        EXPECT_EQ (result(), juce::String (one.message));
    }
    params().clearAll();
    params().setRow (1, { "N", 5, 1, 10, 1 });                   // a gap above it
    click (L"测试公式");
    EXPECT_EQ (result(), juce::String (L"错误：请输入合理的参数！"));
}

TEST_F (FormulaEditor, ShowsTheFormulaFromItsFirstLetter)
{
    open ("MINE");
    EXPECT_EQ (code().getCaretRectangleForCharIndex (0).getX(), 35) << "right of the line numbers";
}

TEST_F (FormulaEditor, TakesAParameterInPlaceOfTheOneBefore)
{
    open ("MINE");
    test::show (*editor, 800, 650);
    auto& number = *test::find<juce::TextEditor> (params(), [] (auto& field) { return field.getText() == "5"; });
    for (const char* typed : { "7", "8" })
    {
        test::click (number, { *typed == '7' ? 20.0f : 5.0f, 10 });         // not twice in one place
        test::press (number, juce::KeyPress (*typed, {}, juce::juce_wchar (*typed)));
        EXPECT_EQ (number.getText(), typed);
    }
    juce::Component::unfocusAllComponents();                    // as the dialog around it does
}

TEST_F (FormulaEditor, LeadsByTabToTheNextParameterAndOn)
{
    open ("MINE");
    test::show (*editor, 800, 650);
    auto& lowest = *test::find<juce::TextEditor> (params(), [] (auto& field) { return field.getText() == "1"; });
    ASSERT_TRUE (test::waitFor ([&] { lowest.grabKeyboardFocus(); return lowest.hasKeyboardFocus (false); }));
    const auto tab = [&] { test::press (*editor, juce::KeyPress (juce::KeyPress::tabKey)); };
    tab();
    auto* next = juce::Component::getCurrentlyFocusedComponent();
    EXPECT_TRUE (params().isEditing());
    const auto ground = [] (juce::Component& field) { return field.findColour (juce::TextEditor::backgroundColourId); };
    EXPECT_TRUE (test::waitFor ([&] { return ground (lowest) == juce::Colours::white && ground (*next) != juce::Colours::white; })) << "grey is the row with the keys";
    tab();
    EXPECT_FALSE (params().isEditing()) << "through all the empty ones";
    next->grabKeyboardFocus();
    test::press (*editor, juce::KeyPress ('M', {}, 'M'));
    tab();
    EXPECT_TRUE (params().isEditing()) << "a parameter has four cells";
    juce::Component::unfocusAllComponents();
}

TEST_F (FormulaEditor, GivesTheKeysBackWithTheFunctionThatWasChosen)
{
    open ("MINE");
    test::show (*editor, 800, 650);
    code().loadContent ("X:C\nY:O;");
    click (L"测试公式");
    juce::Timer::callAfterDelay (50, []
    {
        auto* dialog = juce::Component::getCurrentlyModalComponent();
        test::find<CInsertFunctionComponent> (*dialog)->functionSelected ("MA");
        dialog->exitModalState (0);
    });
    auto& button = *test::findButton (*editor, L"插入函数");
    test::click (button, button.getLocalBounds().getCentre().toFloat());
    test::runLoop (200);
    EXPECT_TRUE (test::waitFor ([this] { return code().hasKeyboardFocus (false); }));
    test::press (*editor, juce::KeyPress ('(', {}, '('));
    EXPECT_TRUE (code().getDocument().getAllContent().startsWith ("X:CMA(")) << "not in the place of the marked line";
}

TEST_F (FormulaEditor, GivesAParameterItsNewDefault)
{
    store.loadAll();                                    // no files: what is there may be written
    const auto formula = store.findFormula ("MINE");
    for (const char* text : { "INPUT:N(5,1,100);X:MA(C,N);", "INPUT:N(10,1,100);X:MA(C,N);" })
    {
        open ("MINE");
        code().loadContent (text);
        editor->confirm();
        EXPECT_EQ (formula->getParams()[0].getValue(), formula->getParams()[0].defaultValue);
        formula->setParamValue (0, 7);
    }
    EXPECT_EQ (formula->getParams()[0].defaultValue, 10);
}

TEST_F (FormulaEditor, AsksForNothingThatWasNotTyped)
{
    add ("TRADER", std::make_shared<CTrader>());
    add ("PICK", std::make_shared<CSelector>());
    for (const auto& [name, kind] : { std::pair ("MINE", 0), std::pair ("TRADER", 2), std::pair ("PICK", 1) })
    {
        open (name, kind);
        EXPECT_FALSE (editor->hasInput()) << name;
        code().insertTextAtCaret (" ");
        EXPECT_TRUE (editor->hasInput()) << name;
        click (L"恢复默认");
        EXPECT_FALSE (editor->hasInput()) << name;
        code().undo();
        EXPECT_TRUE (editor->hasInput()) << "what was typed comes back";
        code().undo();
        code().undo();
        EXPECT_FALSE (editor->hasInput()) << "the formula itself was not typed";
    }
}

TEST_F (FormulaEditor, IsHeardOfByWhoeverEndsTheProgram)
{
    open ("MINE");
    CModifiableTipDlg dialog ("title", "title", editor.get(), *editor);
    juce::Timer::callAfterDelay (50, [&]
    {
        EXPECT_FALSE (isFormulaUnsaved());
        code().insertTextAtCaret (" ");
        EXPECT_TRUE (isFormulaUnsaved());
        dialog.exitModalState (0);
    });
    dialog.runModal();
    EXPECT_FALSE (isFormulaUnsaved());
}

TEST_F (FormulaEditor, KeepsNamesUnique)
{
    open ("MINE");
    const struct { const wchar_t* name; const wchar_t* fault; } cases[] = {
        { L"", L"请输入指标名称！" }, { L"一二三四五六七八九十一二三四五六七", L"已超出字数限制，请调整！" }, { L"OTHER", L"存在同名指标，请修改！" },
        { L"TAKEN", L"存在同名指标，请修改！" }, { L"MINE", L"" } };
    for (const auto& one : cases)
    {
        setName (one.name);
        EXPECT_EQ (nameFault(), juce::String (one.fault));
    }
    setName ("OTHER");
    editor->confirm();
    EXPECT_EQ (chart.heard, "");
    CFormulaMgr::Formulas all;
    store.getAllFormulas (all);
    EXPECT_EQ (all.size(), 2u);
}

TEST_F (FormulaEditor, StoresUnderANewName)
{
    open ("MINE");
    setName (L"我的均线");
    code().loadContent ("X:MA(C,N)*2;");
    click (L"预览图效");
    EXPECT_EQ (chart.shown->getSourceText(), "X:MA(C,N)*2;");
    EXPECT_EQ (store.findFormula ("MINE")->getSourceText(), "X:MA(C,N);");
    std::string renamed;
    store.onRenamed = [&renamed] (auto& from, auto& to) { renamed = from + " " + to; };
    editor->confirm();
    EXPECT_EQ (renamed, "MINE 我的均线");
    EXPECT_EQ (chart.heard, juce::String (L"preview renamed:我的均线 changed "));

    CFormulaMgr later (folder);
    later.loadAll();
    ASSERT_NE (later.findFormula ("我的均线"), nullptr);
    EXPECT_EQ (later.findFormula ("我的均线")->getSourceText(), "X:MA(C,N)*2;");
    EXPECT_EQ (later.findFormula ("我的均线")->getNameInitials(), "WDJX");
    EXPECT_EQ (later.findFormula ("MINE"), nullptr);

    chart.heard.clear();
    open ("OTHER");
    editor->confirm();                                           // nothing was changed: a preview is void
    EXPECT_EQ (chart.heard, "unsaved ");
}

// It comes back with every start, so it does not vanish until then.
TEST_F (FormulaEditor, LeavesTheSystemsFormulaUnderItsName)
{
    store.findFormula ("MINE")->setSystem (true);
    open ("MINE");
    setName ("COPY");
    editor->confirm();
    EXPECT_TRUE (store.findFormula ("MINE")->isSystem());
    EXPECT_FALSE (store.findFormula ("COPY")->isSystem());
}

TEST_F (FormulaEditor, TellsAFailedWriteAndTriesAgain)
{
    std::string told;
    sys::onTellUser ([&told] (const std::string& text) { told += text; });
    std::filesystem::remove_all (folder);
    sys::replaceFile (folder, "a file in the folder's place");
    open ("MINE");
    code().loadContent ("X:C;");
    editor->confirm();
    EXPECT_FALSE (sys::finishWriting());
    EXPECT_NE (told.find ("没有保存"), told.npos);
    sys::onTellUser ({});

    std::filesystem::remove (folder);
    EXPECT_TRUE (sys::finishWriting());
    CFormulaMgr later (folder);
    later.loadAll();
    ASSERT_NE (later.findFormula ("MINE"), nullptr);
    EXPECT_EQ (later.findFormula ("MINE")->getSourceText(), "X:C;");
}

// Whoever has spoiled an indicator that came with the program gets it back as it came, and it counts as such again.
TEST_F (FormulaEditor, BringsBackWhatTheProgramShips)
{
    store.loadAll();                                    // no files: what is there may be written
    const std::string shipped = store.findFormula ("MINE")->getSourceText();
    store.findFormula ("MINE")->setSystem (true);
    open ("MINE");
    code().loadContent ("X:C*0;");
    editor->confirm();
    EXPECT_FALSE (store.findFormula ("MINE")->isSystem());

    open ("MINE");
    test::findButton (*editor, L"恢复默认")->onClick();
    editor->confirm();
    EXPECT_EQ (store.findFormula ("MINE")->getSourceText(), shipped);
    EXPECT_TRUE (store.findFormula ("MINE")->isSystem());
    CFormulaMgr later (folder);
    later.loadAll();
    EXPECT_EQ (later.findFormula ("MINE"), nullptr) << "the user's file no longer has it";
}
