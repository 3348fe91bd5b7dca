#include <gtest/gtest.h>

#include "data/quotes/SpiritRecordMgr.h"
#include "frame/bars/search/KeyboardspiritVariants.h"
#include "harness/BuiltInMarket.h"
#include "harness/Saved.h"
#include "harness/Theme.h"
#include "harness/Window.h"

using juce::KeyPress;

namespace {

struct Search : testing::Test, keyboardspirit::Listener
{
    Search()             { SpiritRecordMgr::useUserName ([] { return juce::String ("anna"); }); }
    ~Search() override
    {
        SpiritRecordMgr::releaseInstance();
        SpiritRecordMgr::useUserName ({});
        test::forgetSaved();
    }

    void spiritItemPicked (v1::ObjInfo item, const juce::String& text, int position, int rows) override
    {
        picked = item.code + " " + text.toStdString() + " " + std::to_string (position) + " of " + std::to_string (rows);
    }
    void spiritNothingPicked (const juce::String& text) override { picked = "nothing " + text.toStdString(); }

    template <class Popup> void open (Popup& popup, int width, int height)
    {
        popup.setListener (this);
        host.addChildComponent (popup);
        test::show (host, width + 20, height + 20);
        popup.setBounds (10, 10, width, height);
        test::runLoop (50);
    }

    static void type (keyboardspirit& popup, const juce::String& text)
    {
        for (int i = 1; i <= text.length(); ++i)
            popup.handleEditorKey (KeyPress (int (text[i - 1]), {}, text[i - 1]), text.substring (0, i));
    }

    const test::Theme dark { 0 };
    const test::BuiltInMarket market;
    juce::Component host;
    std::string picked;
};

}

TEST_F (Search, FindsWhileTheUserTypes)
{
    keyboardspirit popup (1, true, 63, {}, {}, false, -1);
    open (popup, 300, 270);

    type (popup, "6000");
    EXPECT_TRUE (popup.isVisible());
    // What was typed stands at the right end of the title row.
    const auto inkOfTitle = [&]
    {
        const auto picture = test::picture (popup);
        int ink = 0;
        for (int x = 200; x < 290; ++x)
            for (int y = 5; y < 25; ++y)
                ink += picture.getPixelAt (x, y) != picture.getPixelAt (200, 5);
        return ink;
    };
    const auto ink = inkOfTitle();
    EXPECT_GT (ink, 0);
    type (popup, "600");
    EXPECT_LT (inkOfTitle(), ink);
    type (popup, "6000");
    test::keepPicture (test::picture (popup), "search");
    EXPECT_TRUE (popup.handleEditorKey (KeyPress (KeyPress::upKey), "6000"));                    // stays on the first
    popup.handleEditorKey (KeyPress (KeyPress::downKey), "6000");
    popup.handleEditorKey (KeyPress (KeyPress::returnKey), "6000");
    EXPECT_EQ (picked, "SH600001 6000 2 of 10");
    EXPECT_FALSE (popup.isVisible());

    type (popup, "lcyh");                                                                       // 岚川银行
    popup.handleEditorKey (KeyPress (KeyPress::returnKey), "lcyh");
    EXPECT_EQ (picked.substr (0, 8), "SH600000");

    type (popup, "60x");
    test::keepPicture (test::picture (popup), "search-nothing");
    popup.handleEditorKey (KeyPress (KeyPress::returnKey), "60x");
    EXPECT_EQ (picked, "nothing 60x");

    type (popup, "6");
    popup.handleEditorKey (KeyPress (KeyPress::backspaceKey), "");
    EXPECT_FALSE (popup.isVisible());

    popup.showHistory (15);
    popup.setVisible (true);
    test::keepPicture (test::picture (popup), "search-history");
    popup.pickSelected ({});
    EXPECT_EQ (picked.substr (0, 8), "SH600000");                                               // the latest pick comes first
}

TEST_F (Search, ADoubleClickPicksARow)
{
    keyboardspirit popup (1, true, 63, {}, {}, false, 5);
    open (popup, 300, 270);
    type (popup, "6000");
    test::click (popup, { 100, 30 + 2 * 24 + 12 });
    EXPECT_EQ (picked, "");
    EXPECT_FALSE (popup.hasKeyboardFocus (true));                                               // the box keeps it
    test::click (popup, { 100, 30 + 2 * 24 + 12 });
    EXPECT_EQ (picked, "SH600002 6000 3 of 5");
}

TEST_F (Search, TheTradeInputKeepsItsKeys)
{
    HistoryKeyboardspirit popup (1, false, 1, {}, {}, false, -1);
    popup.setTitleVisible (false);
    open (popup, 216, 168);
    popup.setVisible (true);
    test::keepPicture (test::picture (popup), "search-trade-help");
    popup.setVisible (false);

    EXPECT_TRUE (popup.handleEditorKey (KeyPress (KeyPress::returnKey), ""));
    EXPECT_EQ (picked, "nothing ");
    EXPECT_FALSE (popup.handleEditorKey (KeyPress (KeyPress::returnKey), "600000"));
    EXPECT_TRUE (popup.isVisible());
    EXPECT_TRUE (popup.handleEditorKey (KeyPress (KeyPress::leftKey), "600000"));
}
