// The user's drawn lines and line styles in their files, and what goes to the cloud.

#include <gtest/gtest.h>

#include "data/account/CUserMgr.h"
#include "data/drawing/DrawLineFile.h"
#include "data/drawing/LineOptionMgr.h"
#include "harness/BuiltInMarket.h"
#include "harness/Saved.h"
#include "mdlink/services.h"
#include "settings/CustomMgr.h"
#include "sys/Writer.h"

namespace {

// Each test starts with alice signed in and service calls recorded. Members are built before the
// constructor's body, so file exists before she is signed in; whose lines it handles is settled in
// load().
struct Drawings : testing::Test
{
    Drawings()
    {
        mdlink::services::record (true);
        signIn ("alice", CUserMgr::accountUser);
    }

    ~Drawings() override
    {
        // The managers go while calls are still recorded, and the saved files are forgotten last,
        // so that whatever a manager writes on its release is not left for the next test.
        LineOptionMgr::releaseInstance();
        CustomMgr::releaseInstance();
        CUserMgr::releaseInstance();
        mdlink::services::record (false);
        test::forgetSaved();
    }

    static void signIn (const char* name, int type)
    {
        UserInfo user;
        user.name = name;
        user.loginType = type;
        CUserMgr::getInstance()->setCurrentUser (user);
    }

    // The line that oneSegment shows in its written form; the two have to change together.
    static Line_Data segment()
    {
        Line_Data line;
        line.name = juce::String (L"线段");
        line.Id = 1;
        line.Color = 0xffff0000;
        line.timePeriod = 5;
        line.recoveryRight = 1;
        for (int i : { 0, 1 })
        {
            KeyPoint point;
            point.Time = 1704700800 + i;
            point.Price = 3.3;
            point.Offset = i * 2;
            line.keyPoints.push_back (point);
        }
        return line;
    }

    // A missing file reads as an empty text, just like an empty one.
    static std::string read (const char* file)                  { return sys::readFile (sys::programFile (file)).value_or (std::string()); }
    static size_t uploads()                                     { return mdlink::services::calls ("hxfx::upload").size(); }

    test::BuiltInMarket market;
    // Tells how many points a tool needs: 2 for Id 1, and 0 for an Id that no tool has. load()
    // leaves out lines with an unknown Id or too few points.
    DrawLineFile file { [] (int id) { return id == 1 ? 2 : 0; } };
};

// Compared byte for byte, so the order of keys and the indentation count too. Values are written
// as texts: the colour 0xffff0000 is 4294901760, and 3.3 gets 17 digits so that the same double is
// read back.
const char* const oneSegment = R"({
    "version": "1",
    "qn_lines": [
        {
            "name": "线段",
            "Id": "1",
            "Color": "4294901760",
            "backgroundColor": "0",
            "Text": "",
            "Thick": "1",
            "LineMode": "1",
            "nameFont": "宋体",
            "SizeFont": "15",
            "BoldFont": "false",
            "ItalicFont": "false",
            "timePeriod": "5",
            "recoveryRight": "1",
            "IsHide": "false",
            "KeyPoints": [
                {
                    "Time": "1704700800",
                    "Price": "3.2999999999999998",
                    "Offset": "0"
                },
                {
                    "Time": "1704700801",
                    "Price": "3.2999999999999998",
                    "Offset": "2"
                }
            ]
        }
    ]
}
)";

TEST_F (Drawings, AreWrittenToTheByteAndOnlyWhenTheyChanged)
{
    const auto line = segment();
    // save() takes no name: it writes to the file of the last load(), so load() has to come first.
    file.load ("SH600000");
    file.save ({ &line });
    EXPECT_EQ (read ("UserCustom/alice/DrawLine/SH600000.json"), oneSegment);

    auto loaded = file.load ("SH600000");
    ASSERT_EQ (loaded.size(), 1u);
    loaded[0].name = line.name;                                 // the tool gives it
    // The content is the same as before, so nothing is sent: the count below stays at 1.
    file.save ({ &loaded[0] });
    EXPECT_EQ (read ("UserCustom/alice/DrawLine/SH600000.json"), oneSegment);

    const auto calls = mdlink::services::calls ("hxfx::upload");
    ASSERT_EQ (calls.size(), 1u);
    EXPECT_EQ (calls[0].arguments[1], "SH600000");
    EXPECT_EQ (calls[0].arguments[3], oneSegment);

    // Without lines the file is deleted and an empty text goes to the cloud. Looking at the disk
    // has to wait until the writer is done.
    file.save ({});
    EXPECT_TRUE (sys::finishWriting());
    EXPECT_FALSE (sys::fs::exists ("UserCustom/alice/DrawLine/SH600000.json"));
    EXPECT_EQ (mdlink::services::calls ("hxfx::upload").back().arguments[3], "");
    file.save ({});                                             // nothing was there to delete
    EXPECT_EQ (uploads(), 2u);
}

TEST_F (Drawings, FollowTheirCandlesWhenAnExRightEventMovesThem)
{
    test::ExRightEve evening;
    Line_Data forward = segment(), traded = segment();
    traded.recoveryRight = 0;
    // One day (86400 seconds) before the event, so its change of price applies to these points.
    for (auto* line : { &forward, &traded })
        for (auto& point : line->keyPoints)
            point.Time = evening.event.time - 86400;
    file.load ("SH600000");
    file.save ({ &forward, &traded });
    EXPECT_TRUE (file.takeExRights().empty());

    evening.beginDay();
    EXPECT_EQ (file.takeExRights().size(), 1u) << "the chart was left open";
    EXPECT_TRUE (file.takeExRights().empty());
    for (int i : { 0, 1 })                                      // looking at them changes nothing in the file
    {
        const auto lines = file.load ("SH600000");
        ASSERT_EQ (lines.size(), 2u);
        // Only the line with recoveryRight 1 follows the event; the other keeps 3.3. The second
        // round gives the same price, so the change does not add up from one load to the next.
        EXPECT_NEAR (lines[0].keyPoints[1].Price, evening.after (3.3), 1e-9) << i;
        EXPECT_EQ (lines[1].keyPoints[1].Price, 3.3);
    }
    const auto lines = file.load ("SH600000");
    // Now the moved price is in the file, and the next load must not move it again.
    file.save ({ &lines[0] });
    EXPECT_EQ (file.load ("SH600000")[0].keyPoints[1].Price, lines[0].keyPoints[1].Price);
}

TEST_F (Drawings, LeaveADamagedFileBesideTheNewOne)
{
    const auto path = sys::programFile ("UserCustom/alice/DrawLine/SZ000001.json");
    const auto line = segment();
    file.load ("SZ000001");

    // Broken text, an object without lines, 60000 open brackets, an array in place of the object,
    // and one zero byte, whose length must be given or the text would be empty.
    for (const auto& content : { std::string ("{ broken"), std::string ("{}"), std::string (60000, '['), std::string ("[1]"), std::string ("\0", 1) })
    {
        sys::replaceFile (path, content);
        EXPECT_TRUE (file.load ("SZ000001").empty());
        EXPECT_EQ (sys::readFile (path.string() + ".damaged"), content);
        // Removed so that the next round cannot pass with the copy of this one.
        sys::fs::remove (path.string() + ".damaged");
    }
    // A file that cannot be read must not replace what the cloud holds.
    EXPECT_EQ (uploads(), 0u);
    file.save ({ &line });
    EXPECT_EQ (file.load ("SZ000001").size(), 1u);
    sys::finishWriting();
}

TEST_F (Drawings, OfOneUserNeverReachAnother)
{
    const auto line = segment();
    signIn ("guest", CUserMgr::visitor);
    file.load ("SH600000");
    signIn ("bob", CUserMgr::accountUser);
    // The lines were loaded for the guest, so once bob is signed in, saving writes and uploads
    // nothing.
    file.save ({ &line });
    EXPECT_FALSE (sys::fs::exists ("UserCustom/bob/DrawLine/SH600000.json"));
    EXPECT_EQ (uploads(), 0u);

    // Taken literally, this name and the code below would lead out of UserCustom.
    signIn ("../../drawn outside", CUserMgr::accountUser);
    file.load ("../SH600000");
    file.save ({ &line });
    sys::finishWriting();
    for (const auto& entry : sys::fs::recursive_directory_iterator (".", sys::fs::directory_options::follow_directory_symlink))
        if (entry.path().extension() == ".json" && entry.path().string().find ("SH600000") != std::string::npos)
        {
            EXPECT_TRUE (entry.path().string().starts_with ("./UserCustom/")) << entry.path();
        }
    // The walk starts in the working directory and does not see what lies above it, so that place
    // is checked separately.
    EXPECT_FALSE (sys::fs::exists ("../drawn outside"));
}

TEST_F (Drawings, KeepWhatThisVersionDoesNotKnowAndReadOddValuesWithTheirDefaults)
{
    sys::replaceFile (getDrawLineDir ("alice") / "SH600001.json", R"({"version":1,"qn_lines":[
        {"Id":"99","Shape":"new"}, {"Id":"1","KeyPoints":[{"Time":"5"}]},
        {"Id":1,"Thick":"2.5","LineMode":"x","Color":"4294901760","KeyPoints":[{"Time":5,"Price":"1.5"},{"Time":6}]},
        {"Id":1,"Thick":"4294967295","SizeFont":"4294967295","KeyPoints":[{"Time":5,"Price":"inf","Offset":"-2147483648"},{"Time":6,"Offset":"2147483647"}]}]})");
    const auto lines = file.load ("SH600001");
    // Two of four entries are left: Id 99 is unknown, and the second has one point where two are
    // needed. So lines[0] is the third entry and lines[1] the fourth.
    ASSERT_EQ (lines.size(), 2u);
    for (const auto& point : lines[1].keyPoints)
        EXPECT_TRUE (point.Price == 0 && point.Offset == 0);
    // A number out of range counts as unreadable and gives the default. An infinite price and the
    // extreme offsets became 0 above.
    EXPECT_EQ (lines[1].Thick, 1.0f);
    EXPECT_EQ (lines[1].font.height, 15.0f);
    EXPECT_EQ (lines[0].Thick, 1.0f);
    EXPECT_EQ (lines[0].LineMode, 1);
    EXPECT_EQ (lines[0].Color, 0xffff0000u);
    // A missing key does not give what a new line has: oneSegment was written with IsHide false
    // and another font.
    EXPECT_TRUE (lines[0].IsHide);
    EXPECT_EQ (lines[0].font.name, "Microsoft YaHei");
    EXPECT_EQ (lines[0].keyPoints[0].Price, 1.5);
    EXPECT_FALSE (lines[0].keyPoints[0].isPlaced());
    // Entries left out on loading must still be in the file after a save.
    file.save ({ &lines[0] });
    EXPECT_NE (read ("UserCustom/alice/DrawLine/SH600001.json").find ("\"Shape\": \"new\""), std::string::npos);
}

TEST_F (Drawings, StylesOfToolsAreKeptForEachUser)
{
    const auto path = getDrawLineDir ("alice") / "LineOption.json";
    LineStyle style;
    style.Color = 0xffff0000;
    style.Thick = 2.7f;
    LineOptionMgr::getInstance()->setOption ({ 7, style });
    LineOptionMgr::releaseInstance();
    const auto stored = juce::JSON::parse (juce::String::fromUTF8 (sys::readFile (path).value_or ("").c_str()));
    // The colour is stored as a signed 32-bit number: 4294901760 - 4294967296 = -65536.
    EXPECT_EQ (int (stored[0]["COLOUR"]), -65536);
    EXPECT_TRUE (stored[0]["FONTITALIC"].isBool());
    EXPECT_EQ (uploads(), 1u);

    LineOption option;
    ASSERT_TRUE (LineOptionMgr::getInstance()->getOption (7, option));
    // Stored as a whole number, cut off and not rounded: 2.7 becomes 2.
    EXPECT_EQ (option.Thick, 2.0f);
    EXPECT_EQ (option.Color, 0xffff0000u);
    signIn ("bob", CUserMgr::accountUser);
    // The options follow the user who is signed in, without a release in between.
    EXPECT_FALSE (LineOptionMgr::getInstance()->getOption (7, option));

    sys::replaceFile (getDrawLineDir ("carol") / "LineOption.json", R"([{"LINEID": 7, "LINETHICK": 2147483647}])");
    signIn ("carol", CUserMgr::accountUser);
    ASSERT_TRUE (LineOptionMgr::getInstance()->getOption (7, option));
    // A thickness read from the file is capped at 100.
    EXPECT_EQ (option.Thick, 100.0f);
}

}
