#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <set>

#include "settings/AppConfig.h"
#include "settings/Constants.h"
#include "settings/CustomMgr.h"
#include "settings/DailyLog.h"
#include "settings/JsonFile.h"
#include "sys/Log.h"
#include "sys/Processes.h"

namespace {

struct Stores : testing::Test
{
    Stores()            { sys::fs::current_path (folder); }
    ~Stores() override
    {
        CustomMgr::releaseInstance();
        AppConfig::releaseInstance();
        CustomMgr::useUserName ({});
        sys::finishWriting();
        sys::fs::current_path ("/");
        sys::fs::remove_all (folder);
    }

    juce::var custom (const char* key)
    {
        juce::var value;
        CustomMgr::getInstance()->getValue (key, value);
        return value;
    }

    const sys::fs::path folder = sys::privateFolder();
};

TEST_F (Stores, SettingsAreThereAfterARestart)
{
    AppConfig::getInstance()->setValue ("net_type_name", "1");
    AppConfig::getInstance()->setValue ("", "nothing");
    AppConfig::releaseInstance();
    EXPECT_EQ (AppConfig::getInstance()->getValue ("net_type_name").toString(), "1");
    EXPECT_TRUE (AppConfig::getInstance()->getValue ("other").isVoid());
}

TEST_F (Stores, ABrokenFileIsKeptAsideAndSettingsWorkOn)
{
    for (const auto& broken : { std::string ("{\"log_level\": \"in"), std::string ("no json"), std::string ("[]"), std::string ("\0{}", 3) })
    {
        sys::replaceFile ("UserCustom/config", broken);
        AppConfig::getInstance()->setValue ("a", 5);
        AppConfig::releaseInstance();
        EXPECT_EQ (int (AppConfig::getInstance()->getValue ("a")), 5) << broken;
        AppConfig::releaseInstance();
        sys::finishWriting();
        EXPECT_EQ (sys::readFile ("UserCustom/config.damaged"), broken);
        sys::fs::remove ("UserCustom/config.damaged");
    }
}

TEST_F (Stores, EachUserHasHisOwnArrangement)
{
    juce::String user;
    CustomMgr::useUserName ([&] { return user; });
    CustomMgr::getInstance()->setValue ("Period", 5);           // before anything was read
    user = "anna";
    EXPECT_TRUE (custom ("Period").isVoid());
    CustomMgr::getInstance()->setValue ("Period", 7);
    user = "../ben";
    CustomMgr::getInstance()->setValue ("Period", 8);
    user = "anna";
    EXPECT_EQ (int (custom ("Period")), 7);
    user = {};
    EXPECT_EQ (int (custom ("Period")), 5);
    sys::finishWriting();
    EXPECT_TRUE (sys::fs::exists ("UserCustom/..%2Fben/customArchive.json"));
    EXPECT_FALSE (sys::fs::exists ("ben"));
}

TEST_F (Stores, AValueChangesOnlyWhenItIsSet)
{
    CustomMgr::getInstance()->setValue ("KChart", juce::JSON::parse ("{\"Period\": 5}"));
    custom ("KChart").getDynamicObject()->setProperty ("Period", 9);
    EXPECT_EQ (int (custom ("KChart")["Period"]), 5);
    EXPECT_EQ (int (CustomMgr::getInstance()->getObject ("KChart")["Period"]), 5);
    for (const char* other : { "[]", "[{}]", "5", "null" })
    {
        CustomMgr::getInstance()->setValue ("KChart", juce::JSON::parse (other));
        EXPECT_NE (CustomMgr::getInstance()->getObject ("KChart").getDynamicObject(), nullptr) << other;
    }
}

TEST_F (Stores, TheLogHasTheLevelOfTheSetting)
{
    const auto logged = [&] (const char* level)
    {
        AppConfig::getInstance()->setValue ("log_level", level);
        sys::fs::remove_all ("logs");
        setUpDailyLog();
        sys::logInfo ("an {info} line");
        sys::logError ("an error line");
        std::string text;
        for (const auto& file : sys::fs::directory_iterator ("logs"))
            text += sys::readFile (file.path()).value_or ("");
        return text;
    };
    EXPECT_EQ (logged (""), "");
    EXPECT_EQ (AppConfig::getInstance()->getValue ("log_level").toString(), "off");
    EXPECT_EQ (logged ("Info"), "");
    const auto errors = logged ("err"), all = logged ("info");
    EXPECT_EQ (errors.find ("info"), errors.npos);
    EXPECT_NE (errors.find ("[error] an error line\t\t\t\t\t<StoresTest.cpp:"), errors.npos);
    EXPECT_NE (all.find ("[info] an {info} line"), all.npos);
}

TEST_F (Stores, OldLogsGoWhenTheLogIsOpened)
{
    const auto names = []
    {
        std::set<std::string> found;
        for (const auto& file : sys::fs::directory_iterator ("old")) found.insert (file.path().filename());
        return found;
    };
    sys::fs::create_directory ("old");
    for (auto* name : { "daily_2020-01-01.txt", "qntd_2020-01-01.log", "2020-01-01.txt", "qntd_2999-01-01.log", "notes.txt" }) std::ofstream { sys::fs::path ("old") / name };
    openDailyLog ("old", "old/daily.txt", 6);
    auto left = names();
    EXPECT_EQ (left.erase ("qntd_2999-01-01.log") + left.erase ("notes.txt"), 2u);
    EXPECT_EQ (left.size(), 1u) << *left.begin();               // today's
}

// Whatever a manager keeps would be lost then: the line says which one it was.
TEST_F (Stores, OneThatIsMadeAgainWhileTheProgramEndsIsNamedInTheLog)
{
    openDailyLog ("late", "late.txt", 0);
    const auto logged = []
    {
        std::string text;
        for (const auto& file : sys::fs::directory_iterator ("."))
            if (file.is_regular_file()) text += sys::readFile (file.path()).value_or ("");
        return text;
    };
    const auto makeAgain = [] { CustomMgr::getInstance(); CustomMgr::releaseInstance(); CustomMgr::getInstance(); };
    makeAgain();
    EXPECT_EQ (logged().find ("CustomMgr"), std::string::npos);
    isProgramEnding = true;
    makeAgain();
    isProgramEnding = false;
    EXPECT_NE (logged().find ("made anew after its release: CustomMgr"), std::string::npos);
}

TEST (Constants, MasksHaveTheirBits)
{
    EXPECT_EQ (titleMask (4).to_ullong(), 8u);
    EXPECT_TRUE (titleMask (207).test (206));
    EXPECT_EQ (QuoteRequestMask.count(), 66u);
    EXPECT_TRUE (QuoteRequestMask.test (94) && ! QuoteRequestMask.test (93));
    EXPECT_EQ (TitleMaskGroup2.count(), 14u);
    EXPECT_TRUE (TitleMaskGroup2.test (206));
    EXPECT_EQ (COLUMN_KEYS.size(), 255u);
    EXPECT_EQ (COLUMN_KEYS_37.size(), 37u);
}

}
