#include <gtest/gtest.h>

#include "harness/Theme.h"
#include "harness/Window.h"
#include "widgets/inputs/CCustomTextEditor.h"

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

TEST_F (Inputs, TellOfEachKeyBeforeTheyActOnIt)
{
    struct Owner : CSearchEditor::CListener
    {
        void searchKeyPressed (const juce::KeyPress& key) override  { heard << key.getTextCharacter() << "(" << field->getText() << ")"; }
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
    for (const char letter : { 'm', 'a' })
        test::press (window, juce::KeyPress (letter, {}, letter));
    window.grabKeyboardFocus();
    EXPECT_EQ (owner.heard, "m()a(m)lost");
    EXPECT_EQ (field.getText(), "ma");
}
