// The code editor and what it knows of the language.

#include <gtest/gtest.h>

#include "harness/Find.h"
#include "harness/Theme.h"
#include "harness/Window.h"
#include "pages/formula/CCodeEditorCtrl.h"

namespace {

struct Code : testing::Test
{
    Code()
    {
        window.addAndMakeVisible (editor);
        editor.setBounds (50, 50, 488, 308);
        editor.attachSuggestionList();
        test::show (window, 800, 650);
    }

    void type (const juce::String& text)
    {
        for (auto c = text.getCharPointer(); ! c.isEmpty(); ++c)
            test::press (window, juce::KeyPress (int (*c), {}, *c));
    }

    juce::String types (const juce::String& text)
    {
        document.replaceAllContent (text);
        juce::CodeDocument::Iterator source (document);
        juce::StringArray read;
        while (! source.isEOF())
            read.add (juce::String (tokeniser.readNextToken (source)));
        return read.joinIntoString (" ");
    }

    CompletionList& list()                           { return *test::find<CompletionList> (window); }
    CKeyWordTip* tip()                               { return test::find<CKeyWordTip> (window); }

    const test::Theme theme { 0 };
    juce::Component window;
    juce::CodeDocument document;
    CCodeEditorTokeniser tokeniser { document };
    CCodeEditorCtrl editor { document, tokeniser };
};

}

TEST_F (Code, IsColouredAsTheCompilerReadsIt)
{
    const struct { const wchar_t* text; const char* types; } cases[] = {
        { L"MA5:MA(C,5);", "11 9 2 8 2 9 5 8 9" },       { L"均线:C;", "11 9 2 9" },
        { L"A :=close*1.5;", "11 9 2 3 6 9" },           { L"{均线\n二}收盘价", "1 1 2" },
        { L"X:C,LINETHICK3,COLORFF8000;", "11 9 2 9 2 9 2 9" }, { L"LINETHICKX", "4" },
        { L"a // b\n'b{c' \"MACD.DIF\"", "4 1 7 7" },   { L"A[1]；B", "4 2 5 2 0 4" },
        { L"'open\nC;", "0 2 9" },                       { L"THEN DATA10 #", "2 2 0" } };
    for (const auto& one : cases)
        EXPECT_EQ (types (one.text), juce::String (one.types)) << juce::String (one.text);
}

TEST_F (Code, CompletesKeywords)
{
    editor.grabKeyboardFocus();
    type ("ma");
    ASSERT_TRUE (list().isVisible());
    juce::StringArray names;
    for (int i = 0; i < list().contents.getNumRows(); ++i)
        names.add (list().contents.getItem (i).upToFirstOccurrenceOf (" ", false, false));
    EXPECT_EQ (names.joinIntoString (" "), "MA MAX MARKETLABEL MARKETNAME");
    EXPECT_EQ (list().getHeight(), 4 * 16 + 2);
    EXPECT_EQ (list().getX(), editor.getX() + 35);

    test::press (window, juce::KeyPress (juce::KeyPress::upKey));
    test::press (window, juce::KeyPress (juce::KeyPress::returnKey));
    EXPECT_EQ (document.getAllContent(), "MARKETNAME");
    EXPECT_FALSE (list().isVisible());
    editor.undo();
    EXPECT_EQ (document.getAllContent(), "ma");

    type (" d");
    EXPECT_EQ (list().getHeight(), 7 * 16 + 2);
    type (";");
    EXPECT_FALSE (list().isVisible());

    // Return begins a new line where nothing is to be completed.
    editor.isParameter = [] (const juce::String& name) { return name.equalsIgnoreCase ("LO"); };
    const struct { const char* before; const char* typed; bool isOpen; } cases[] = {
        { "P:=C;\nX:", "p", false },     { "X:", "p", true },        { "VARIABLE:P=1;X:", "p", false },  { "X:", "lo", false },
        { "{ a\nb ", "ma", false },      { "// ", "ma", false },     { "X:'", "ma", false },             { "MY_", "ma", false },
        { "MA1:C; Y:", "ma", true } };
    for (const auto& one : cases)
    {
        document.replaceAllContent (one.before);
        editor.moveCaretToEnd (false);
        type (one.typed);
        EXPECT_EQ (list().isVisible(), one.isOpen) << one.before << one.typed;
    }
    document.replaceAllContent ("");
    for (const char* typed : { "BEGIN", "then", "be" })
    {
        type (typed);
        test::press (window, juce::KeyPress (juce::KeyPress::returnKey));
    }
    EXPECT_EQ (document.getAllContent().removeCharacters ("\r"), "BEGIN\nthen\nBETA");
}

// Chinese characters are twice as wide as the others.
TEST_F (Code, PlacesCaretAndMouseBetweenChineseCharacters)
{
    document.replaceAllContent (juce::String (L"均线一:MA(C,5);"));
    const float letter = editor.getCharWidth();
    test::click (editor, { 35.0f + 4 * letter, 5.0f });
    EXPECT_EQ (editor.getCaretPosition(), 2);
    test::click (editor, { 35.0f + 10.2f * letter, 5.0f });
    EXPECT_EQ (editor.getCaretPosition(), 7);
    EXPECT_EQ (editor.getCaretRectangleForCharIndex (7).getX(), juce::roundToInt (35.0f + 10 * letter));

    test::moveMouse (editor, { 35.0f + 10.5f * letter, 5.0f });
    ASSERT_NE (tip(), nullptr);                                  // over the C
    EXPECT_GT (tip()->getY(), editor.getY() + 10);
    test::moveMouse (editor, { 35.0f + 1.0f * letter, 5.0f });
    EXPECT_EQ (tip(), nullptr);
}

TEST_F (Code, MarksTheLineOfAFault)
{
    document.replaceAllContent ("A:=1;\r\nB:=2\r\nX:C;");
    const auto ground = [this] (int line)
    {
        return editor.createComponentSnapshot (editor.getLocalBounds()).getPixelAt (400, line * editor.getLineHeight() + 2);
    };
    editor.grabKeyboardFocus();
    editor.markErrorLine (1);
    EXPECT_NE (ground (1), ground (0));
    type (";");
    EXPECT_EQ (document.getAllContent(), "A:=1;\r\nB:=2;\r\nX:C;") << "what is missing comes to the line, not in its place";
    EXPECT_EQ (ground (1), ground (0)) << "it is another text now";
}
