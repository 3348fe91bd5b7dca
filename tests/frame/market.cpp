#include <gtest/gtest.h>

#include "data/quotes/CQuotationTitleMgr.h"
#include "frame/window/MarketAnswers.h"
#include "settings/CustomMgr.h"
#include "widgets/MarketFacts.h"

TEST (MarketAnswers, TablesKnowTheColumnsOfTheLists)
{
    answerMarketFacts();
    const auto price = marketFacts.headerColumns (L"现价");
    ASSERT_FALSE (price.empty());
    EXPECT_EQ (price[0].key, "XianJia");
    EXPECT_EQ (price[0].justification, juce::Justification::centredRight);
    EXPECT_TRUE (marketFacts.headerColumns (L"没有这一列").empty());
    marketFacts = {};
    CQuotationTitleMgr::releaseInstance();
    CustomMgr::releaseInstance();
}
