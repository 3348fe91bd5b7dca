#include <gtest/gtest.h>

#include "data/quotes/CQuotationTitleMgr.h"
#include "settings/CustomMgr.h"

namespace {

struct Columns : testing::Test
{
    ~Columns() override
    {
        CustomMgr::getInstance()->setValue ("quote_title", {});
        CQuotationTitleMgr::releaseInstance();
        CustomMgr::releaseInstance();
    }

    CQuotationTitleMgr& columns = *CQuotationTitleMgr::getInstance();
};

using Keys = CQuotationTitleMgr::Keys;

}

TEST_F (Columns, OfEveryListAreInTheCatalogue)
{
    EXPECT_FALSE (columns.getDefaultSets().empty());
    for (auto& [type, set] : columns.getDefaultSets())
        for (auto& key : set)
            EXPECT_NE (columns.columnOf (key), nullptr) << key << " of list " << type;
}

TEST_F (Columns, AreFoundByKeyFieldAndCaption)
{
    QuoteColumn column;
    ASSERT_TRUE (columns.getColumn ("ZhangSu%", column));
    EXPECT_EQ (column.fieldId, 200);                             // the first of two
    EXPECT_FALSE (columns.getColumn ("nothing", column));
    EXPECT_EQ (columns.getColumnGroup ("nothing"), 1);
    EXPECT_EQ (columns.getGroupOfField (1035), 8);
    EXPECT_EQ (columns.getGroupOfField (9999), 2);
    EXPECT_EQ (columns.getCaptionsOfField (33), (std::vector<juce::String> { L"最新", L"现价" }));

    std::vector<QuoteColumn> found;
    columns.findColumns (L"PK市场", found);
    ASSERT_EQ (found.size(), 1u);
    EXPECT_TRUE (found[0].headerButton && found[0].tooltip.startsWith (juce::String (L"PK市场：")));

    EXPECT_EQ (columns.indexAmongResultColumns (44, "TiaoRuJiaGe"), 2);
    // not a result: the last one's place
    EXPECT_EQ (columns.indexAmongResultColumns (44, "HangYe"), 5);
    EXPECT_EQ (columns.indexAmongResultColumns (6, "MingCheng"), -1);

    for (auto [type, width] : { std::pair (1, 110), { 16, 110 }, { 0, 80 } })
    {
        std::vector<QuoteColumnView> shown;
        columns.getDisplayColumns (type, shown);
        EXPECT_EQ (std::find_if (shown.begin(), shown.end(), [] (auto& c) { return c.key == "MingCheng"; })->width,
                   width);
    }
}

TEST_F (Columns, KeepTheUsersOrder)
{
    auto order = columns.getUserKeys (7);
    std::swap (order[3], order[5]);
    columns.setUserColumns (7, order);
    columns.init();
    EXPECT_EQ (columns.getUserKeys (7), order);

    juce::var stored;
    CustomMgr::getInstance()->getValue ("quote_title", stored);
    // lists as they were shipped are not stored
    EXPECT_EQ (stored.getDynamicObject()->getProperties().size(), 1);

    columns.resetUserColumns (7);
    columns.init();
    EXPECT_EQ (columns.getUserKeys (7), columns.getDefaultSets().at (7));
}

// The columns that another version did not have come behind their neighbours, those that are no more are left out.
TEST_F (Columns, OfANewVersionJoinTheUsersOrder)
{
    const auto keep = [this] (int type, const Keys& keys)
    {
        juce::var lists (new juce::DynamicObject());
        juce::Array<juce::var> texts;
        for (auto& key : keys)
            texts.add (key);
        lists.getDynamicObject()->setProperty (juce::String (type), texts);
        CustomMgr::getInstance()->setValue ("quote_title", lists);
        columns.init();
        return columns.getUserKeys (type);
    };
    for (const auto shipped = columns.getDefaultSets(); auto& [type, set] : shipped)
    {
        const Keys own (set.rbegin(), set.rend());
        EXPECT_EQ (keep (type, own), own) << type;
    }
    EXPECT_EQ (keep (8, { "ZhangFu%", "gone", "MingCheng" }), (Keys { "ZhangFu%", "MingCheng", "ZuiXin" }));
    EXPECT_EQ (keep (8, { "ZhangFu%", "ZuiXin" }), (Keys { "MingCheng", "ZhangFu%", "ZuiXin" }));
}

TEST_F (Columns, ADamagedOrderGivesTheDefault)
{
    for (auto* damaged : { R"({"8":["MingCheng","ZuiXin"]})", R"({"8":["MingCheng","ZuiXin","ZuiXin"]})",
                           R"({"8":["MingCheng","ZuiXin","ZhangFu%","DaiMa"]})", R"({"8":5})" })
    {
        CustomMgr::getInstance()->setValue ("quote_title", juce::JSON::parse (damaged));
        columns.init();
        EXPECT_EQ (columns.getUserKeys (8), (Keys { "MingCheng", "ZuiXin", "ZhangFu%" })) << damaged;
    }
}
