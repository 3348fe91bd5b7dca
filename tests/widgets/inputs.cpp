#include <gtest/gtest.h>

#include "harness/Find.h"
#include "harness/Theme.h"
#include "harness/Window.h"
#include "widgets/dialogs/CallOutHelper.h"
#include "widgets/inputs/CCustomTextEditor.h"
#include "widgets/inputs/MarkedField.h"
#include "widgets/inputs/NumberText.h"
#include "widgets/inputs/SoftKeyComponent.h"
#include "widgets/looks/LoginLooks.h"

namespace {

struct Inputs : testing::Test
{
    const test::Theme theme { 0 };
};

juce::String menuOf (CCustomTextEditor& field)
{
    juce::PopupMenu menu;
    field.addPopupMenuItems (menu, nullptr);
    juce::String entries;
    for (juce::PopupMenu::MenuItemIterator item (menu); item.next();)
        if (! item.getItem().isSeparator)
            entries << item.getItem().text << (item.getItem().isEnabled ? "+ " : "- ");
    return entries.trim();
}

}

TEST_F (Inputs, OfferWhatTheFieldCanDo)
{
    CCustomTextEditor field;
    field.setText ("600000");
    EXPECT_EQ (menuOf (field), juce::String (L"剪切+ 复制- 粘贴+ 删除+ 全选+"));
    field.selectAll();
    field.setReadOnly (true);
    EXPECT_EQ (menuOf (field), juce::String (L"剪切- 复制+ 粘贴- 删除- 全选+"));
    CCustomTextEditor password;
    password.setPasswordCharacter ('*');
    EXPECT_EQ (menuOf (password), juce::String (L"粘贴+ 删除+ 全选+"));
}

TEST_F (Inputs, ShowTheirHintUntilSomethingIsTyped)
{
    PasswordLookAndFeel white;
    for (auto* look : std::initializer_list<juce::LookAndFeel*> { nullptr, &white })
    {
        juce::Component window;
        juce::TextEditor field;
        field.setLookAndFeel (look);
        field.setTextToShowWhenEmpty (L"请输入密码6-20位英文字母、数字组合", juce::Colours::grey);
        window.addAndMakeVisible (field);
        field.setBounds (0, 0, 200, 30);
        test::show (window, 200, 100);
        const auto showsHint = [&]                                              // the first letters typed do not reach so far
        {
            const auto part = test::picture (field).getClippedImage ({ 100, 5, 80, 20 });
            const auto background = part.getPixelAt (0, 0);
            for (int i = 0; i < 80 * 20; ++i)
                if (part.getPixelAt (i % 80, i / 80) != background)
                    return true;
            return false;
        };
        field.grabKeyboardFocus();
        ASSERT_TRUE (field.hasKeyboardFocus (false));
        EXPECT_TRUE (showsHint());
        field.setText ("a1");
        EXPECT_FALSE (showsHint());
        field.setLookAndFeel (nullptr);
    }
}

TEST_F (Inputs, TellOfEachKeyBeforeTheyActOnIt)
{
    struct Owner : CSearchEditor::CListener
    {
        bool searchKeyPressed (const juce::KeyPress& key) override
        {
            heard << key.getTextCharacter() << "(" << field->getText() << ")";
            return key.getTextCharacter() == 'x';
        }
        void searchFocusLost() override                             { heard << "lost"; }
        CSearchEditor* field = nullptr;
        juce::String heard;
    } owner;

    juce::Component window;
    CSearchEditor field;
    owner.field = &field;
    field.setListener (&owner);
    window.addAndMakeVisible (field);
    window.setWantsKeyboardFocus (true);
    field.setBounds (0, 0, 100, 24);
    test::show (window, 200, 100);
    field.grabKeyboardFocus();
    for (const char letter : { 'm', 'x', 'a' })
        test::press (window, juce::KeyPress (letter, {}, letter));
    window.grabKeyboardFocus();
    EXPECT_EQ (owner.heard, "m()x(m)a(m)lost");
    EXPECT_EQ (field.getText(), "ma");
}

TEST_F (Inputs, CorrectNumbersWhileTheyAreTyped)
{
    const struct { const wchar_t* typed; int decimals; const char *shown, *counts; } cases[] = {
        { L"0012.345", 2, "12.34", "12.34" }, { L".5", 2, "0.5", "0.5" },   { L"12.", 2, "12.", "12" },        { L"1.2.3", 2, "1.23", "1.23" },
        { L"000", 2, "0", "0" },              { L"0.0", 2, "0.0", "0.0" },  { L"a1b.2.3", 2, "1.23", "1.23" }, { L"1.50", 2, "1.50", "1.50" },
        { L"abc", 2, "", "" },                { L".", 2, ".", "" },         { L"007", 0, "7", "7" },           { L"1..2", 2, "1.2", "1.2" },
        { L"7.5", 0, "7.", "7" },             { L"12.5", 0, "12.", "12" },  { L"1,500.00", 0, "1500.", "1500" }, { L"1,500.00", 2, "1500.00", "1500.00" },
        { L"150。75", 2, "150.75", "150.75" }, { L"150。75", 0, "150.", "150" }, { L"１２．５", 2, "12.5", "12.5" }, { L"-3", 2, "3", "3" },
    };
    for (auto& c : cases)
        for (const bool isPasted : { true, false })
        {
            juce::TextEditor field;
            takeNumbers (field, 0);
            const juce::String typed (c.typed);
            for (int i = 0; i < typed.length(); i += isPasted ? typed.length() : 1)
            {
                field.insertTextAtCaret (isPasted ? typed : typed.substring (i, i + 1));
                replaceTyped (field, cleanNumber (field.getText(), c.decimals));
            }
            EXPECT_EQ (field.getText(), c.shown) << typed << isPasted;
            EXPECT_EQ (numberIn (field), c.counts) << typed;
        }

    // typed | caret -> corrected, the caret between the same digits
    const struct { const char* typed; int caret; const char* corrected; int expected; } carets[] = {
        { "0123", 1, "123", 0 }, { "12.345", 6, "12.34", 5 }, { "129.34", 3, "129.34", 3 }, { "1x23", 2, "123", 1 }, { "12.934", 4, "12.93", 4 },
    };
    juce::TextEditor field;
    for (auto& c : carets)
    {
        field.setText (c.typed, false);
        field.setCaretPosition (c.caret);
        replaceTyped (field, c.corrected);
        EXPECT_EQ (field.getText(), c.corrected);
        EXPECT_EQ (field.getCaretPosition(), c.expected) << c.typed;
    }
}

TEST_F (Inputs, TheKeypadTakesNoKeysFromThePassword)
{
    juce::Component window;
    juce::TextEditor account, password, code;
    for (int y = 0; auto* field : { &account, &password, &code })
    {
        window.addAndMakeVisible (field);
        field->setBounds (0, std::exchange (y, y + 50), 200, 30);
    }
    test::show (window, 300, 200);
    account.grabKeyboardFocus();
    openKeypad (password);
    const auto keypad = [] { return juce::Component::getCurrentlyModalComponent(); };
    ASSERT_TRUE (test::waitFor ([&] { return keypad() != nullptr && keypad()->getPeer()->isFocused(); }));
    for (const auto& key : { juce::KeyPress ('a', {}, 'a'), juce::KeyPress ('B', juce::ModifierKeys::shiftModifier, 'B'), juce::KeyPress ('c', {}, 'c'),
                             juce::KeyPress (juce::KeyPress::backspaceKey) })
        test::press (*keypad(), key);
    EXPECT_EQ (password.getText(), "aB");
    CallOutHelper::getInstance()->dismiss();
    EXPECT_TRUE (test::waitFor ([&] { return password.hasKeyboardFocus (false); }));

    // The keys that end a field end the keypad, too: what follows is for the next one.
    const struct { const char* typed; const char* password; const char* code; } cases[] = { { "1 Return 2", "12", "" }, { "1 Tab 3 4", "1", "34" } };
    for (auto& c : cases)
    {
        password.clear();
        code.clear();
        openKeypad (password);
        ASSERT_TRUE (test::waitFor ([&] { return keypad() != nullptr && keypad()->getPeer()->isFocused(); }));
        ASSERT_EQ (std::system (("xdotool key --delay 60 " + std::string (c.typed) + " &").c_str()), 0);
        EXPECT_TRUE (test::waitFor ([&] { return password.getText() == c.password && code.getText() == c.code && keypad() == nullptr; }))
            << c.typed << ": " << password.getText() << " " << code.getText();
    }
}

TEST_F (Inputs, APasswordIsTypedHalfByTheKeypad)
{
    juce::Component window;
    MarkedField password;
    juce::TextButton opens;
    opens.setWantsKeyboardFocus (false);
    opens.onClick = [&] { openKeypad (password); };
    window.addAndMakeVisible (password);
    window.addAndMakeVisible (opens);
    password.setBounds (0, 0, 200, 30);
    opens.setBounds (0, 50, 200, 30);
    test::show (window, 300, 200);
    const auto click = [] (juce::Component& target)
    {
        const auto at = target.getScreenBounds().getCentre();
        test::useDisplay ("mousemove " + juce::String (at.x) + " " + juce::String (at.y) + " mousedown 1 sleep 0.1 mouseup 1");
    };
    const auto type = [] (const char* keys) { test::useDisplay ("key --delay 60 " + juce::String (keys)); };
    const auto keypad = [] { return juce::Component::getCurrentlyModalComponent(); };
    const auto holds = [&] (const char* text) { return test::waitFor ([&] { return password.getText() == text; }); };
    for (const auto& close : std::initializer_list<std::function<void()>> { [&] { click (password); }, [&] { click (window); },
                                                                              [&] { click (*test::findButton (*keypad(), L"关闭")); }, [&] { type ("Escape"); } })
    {
        password.clear();
        password.grabKeyboardFocus();
        type ("1");
        ASSERT_TRUE (holds ("1"));
        click (opens);
        ASSERT_TRUE (test::waitFor ([&] { return keypad() != nullptr && keypad()->getPeer()->isFocused(); }));
        click (*test::findButton (*keypad(), "2"));
        EXPECT_TRUE (holds ("12"));
        close();
        ASSERT_TRUE (test::waitFor ([&] { return keypad() == nullptr && password.hasKeyboardFocus (false); }));
        type ("3");
        EXPECT_TRUE (holds ("123")) << password.getText();
        click (password);
        type ("4");
        EXPECT_TRUE (holds ("4")) << password.getText();
    }
}

TEST_F (Inputs, EachKeyCountsBesideAWebPage)
{
    struct Field final : juce::Component
    {
        int pressed = 0;
        bool keyPressed (const juce::KeyPress&) override        { return ++pressed > 0; }
    } field;
    juce::Component window;
    juce::XEmbedComponent page;                                 // the keys of its window come another way
    window.addAndMakeVisible (field);
    window.addAndMakeVisible (page);
    page.setBounds (0, 50, 100, 100);
    field.setWantsKeyboardFocus (true);
    test::show (window, 300, 200);
    field.grabKeyboardFocus();
    test::useDisplay ("key --repeat 2 --delay 100 Return");
    EXPECT_TRUE (test::waitFor ([&] { return field.pressed == 2; })) << field.pressed;
}

TEST_F (Inputs, WhatIsTypedNextTakesThePlaceOfAFinishedNumber)
{
    using juce::KeyPress;
    const struct { const char* first; int key; const char* next; bool hasSteps; const char* shown; } cases[] = {
        { "20", KeyPress::returnKey, "15", false, "15" }, { "200", KeyPress::returnKey, "15", false, "15" }, { "3", KeyPress::upKey, "5", false, "35" },
        { "3", KeyPress::pageUpKey, "5", false, "35" },   { "3", KeyPress::upKey, "", true, "4" },           { "3", KeyPress::downKey, "5", true, "5" } };
    juce::Component window;
    MarkedField field;
    field.onTextChange = [&] { replaceTyped (field, juce::String (juce::jmin (100, field.getText().getIntValue()))); };
    window.addAndMakeVisible (field);
    field.setBounds (0, 0, 200, 30);
    test::show (window, 300, 200);
    field.grabKeyboardFocus();
    const auto type = [&] (const juce::String& keys)
    {
        for (const auto key : keys) test::press (window, KeyPress (int (key), {}, key));
    };
    for (auto& c : cases)
    {
        field.onStep = nullptr;
        if (c.hasSteps) field.onStep = [&] (int up) { replaceTyped (field, juce::String (field.getText().getIntValue() + up)); };
        field.selectAll();
        type (c.first);
        test::press (window, KeyPress (c.key));
        test::runLoop (20);                                         // the framework tells of the text only now
        type (c.next);
        EXPECT_EQ (field.getText(), c.shown) << c.first;
    }

    // He has looked at another window, and closed it by a click: that one says nothing about the number.
    juce::Component letter;
    letter.setSize (200, 100);
    CQNCommonDialog notice (L"系统通知", &letter);
    notice.showNonModal (false);
    field.clear();
    type ("1");
    ASSERT_EQ (std::system ("xdotool search --sync --onlyvisible --name 系统通知 windowfocus &"), 0);
    ASSERT_TRUE (test::waitFor ([&] { return notice.hasKeyboardFocus (true); }));
    test::click (*notice.getCloseButton(), { 5, 5 });
    ASSERT_TRUE (test::waitFor ([&] { return ! notice.isVisible() && field.hasKeyboardFocus (false); }));
    test::runLoop (100);
    type ("2");
    EXPECT_EQ (field.getText(), "12");
    test::click (field, { 60, 10 });
    type ("3");
    EXPECT_EQ (field.getText(), "3");
}
