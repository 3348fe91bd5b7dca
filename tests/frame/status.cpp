#include <gtest/gtest.h>

#include "data/account/SiteData.h"
#include "data/quotes/Global_QuoteDataMgr.h"
#include "frame/bars/search/MyEditor.h"
#include "frame/bars/search/ReportEditor.h"
#include "frame/bars/status/StatusComponent.h"
#include "harness/BuiltInMarket.h"
#include "harness/Theme.h"
#include "harness/Window.h"
#include "settings/AppConfig.h"

using juce::KeyPress;

namespace {

struct Status : testing::Test
{
    const test::Theme dark { 0 };
};

struct Keys : MyEditor::Listener
{
    bool keyTyped (const KeyPress&, const juce::String& t) override   { text = t; return true; }
    juce::String text;
};

KeyPress letter (juce::juce_wchar c)            { return KeyPress (int (c), {}, c); }

}

TEST_F (Status, TheBoxTakesKeysWithoutTheFocus)
{
    Keys keys;
    MyEditor box (true);
    box.setListener (&keys);
    const struct { KeyPress key; const wchar_t* text; const wchar_t* told; } cases[] = {
        { letter ('6'), L"6", L"6" }, { letter (L'平'), L"6平", L"6平" }, { KeyPress (KeyPress::backspaceKey), L"6", L"6" },
        { KeyPress (KeyPress::spaceKey), L"6", L"6" }, { KeyPress (KeyPress::downKey), L"6", L"6" }, { letter ('0'), L"60", L"60" },
        { KeyPress (KeyPress::deleteKey), L"60", L"60" }, { KeyPress (KeyPress::returnKey), L"", L"60" },
        { KeyPress (KeyPress::backspaceKey), L"", L"" }, { letter ('a'), L"a", L"a" },
        { KeyPress ('P', juce::ModifierKeys::shiftModifier, 'P'), L"aP", L"aP" }, { KeyPress (KeyPress::escapeKey), L"", L"aP" } };

    for (auto& c : cases)
    {
        box.keyPressed (c.key);
        EXPECT_EQ (box.getText(), juce::String (c.text)) << c.key.getTextDescription();
        EXPECT_EQ (keys.text, juce::String (c.told)) << c.key.getTextDescription();
    }

    ReportEditor field;

    for (int i = 0; i < 120; ++i)
        EXPECT_TRUE (field.keyPressed (letter ('x')));

    EXPECT_EQ (field.getText().length(), 99);
}

TEST_F (Status, TheBoxTellsOfEachKeyOnce)
{
    struct Window : juce::Component, MyEditor::Listener
    {
        bool keyPressed (const KeyPress& key) override          { return box.keyPressed (key); }
        bool keyTyped (const KeyPress& key, const juce::String& text) override
        {
            told.add (text);
            return key.isKeyCode (KeyPress::returnKey);
        }

        MyEditor box { true };
        juce::StringArray told;
    };

    Window window;
    window.addAndMakeVisible (window.box);
    window.box.setListener (&window);
    test::show (window, 200, 40);

    for (auto& key : { letter ('6'), letter (L'平'), letter (L'安'), KeyPress (KeyPress::returnKey) })
        test::press (window, key);

    // The framework's own notices of the text come late: what they say must not count any more.
    bool later = false;
    juce::MessageManager::callAsync ([&] { later = true; });
    EXPECT_TRUE (test::waitFor ([&] { return later; }));
    EXPECT_EQ (window.told.joinIntoString (" "), juce::String (L"6 6平 6平安 6平安"));
    EXPECT_EQ (window.box.getText(), "");

    juce::SystemClipboard::copyTextToClipboard (L"平安银行");
    window.box.paste();
    EXPECT_TRUE (test::waitFor ([&] { return window.told.size() == 5; }));
    EXPECT_EQ (window.told[4], juce::String (L"平安银行"));
}

TEST_F (Status, ShowsFiguresAsTheUserReadsThem)
{
    const test::BuiltInMarket market;
    Quote_Label label ("SH000001");
    EXPECT_EQ (label.getColumnText (Quote_Label::price), "-");
    label.setQuote ({ "SZ399001", "", 1, 1, 1, 1, 1 });
    EXPECT_EQ (label.getColumnText (Quote_Label::price), "-") << "another index";

    const std::pair<double, const wchar_t*> amounts[] = { { 123456789, L"1.23亿" }, { 56789, L"6万" }, { 999, L"999.00" } };

    for (auto& [amount, text] : amounts)
    {
        label.setQuote ({ "SH000001", "", 3010.5, 3000, 10.5, 0.35, amount });
        EXPECT_EQ (label.getColumnText (Quote_Label::amount), juce::String (text));
    }

    EXPECT_EQ (label.getColumnText (Quote_Label::name), juce::String (L"沪"));
    EXPECT_EQ (label.getColumnText (Quote_Label::changePercent), "0.35%");

    const std::pair<const char*, int> latencies[] = { { "29", 0 }, { "45", 1 }, { "60", 1 }, { "61", 2 }, { "", 3 }, { "-1", 3 }, { "0", 3 }, { "x", 3 } };

    for (auto& [text, level] : latencies)
        EXPECT_EQ (DelayTimeComponent::levelOf (text), level) << text;
}

TEST_F (Status, NothingIsCutOff)
{
    const test::BuiltInMarket market;
    {
        StatusComponent bar;
        test::show (bar, 1280, 20);
        EXPECT_TRUE (test::waitFor ([] { return ! SiteData::getInstance()->getCurrentSite (SiteData::tradeSites).delay.empty(); }));
        Global_QuoteDataMgr::getInstance()->subscribeIndexQuotes();
        test::runLoop (300);
        int right = 0;

        for (auto* child : bar.getChildren())
            if (auto* ticker = dynamic_cast<Quote_Label*> (child))
            {
                EXPECT_GE (ticker->getWidth(), ticker->getIdealWidth());
                right = juce::jmax (right, ticker->getRight());
            }

        for (auto* child : bar.getChildren())
            if (auto* site = dynamic_cast<OperStationComponent*> (child))
            {
                EXPECT_GE (site->getX(), right);
            }

        test::keepPicture (test::picture (bar), "status");
    }

    Global_QuoteDataMgr::releaseInstance();
    SiteData::releaseInstance();
    AppConfig::releaseInstance();
    ComponentRouter::releaseInstance();
}
