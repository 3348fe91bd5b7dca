#include "pages/login/CPremarketComponent.h"

#include "harness/Account.h"
#include "harness/Find.h"
#include "harness/Theme.h"
#include "harness/Window.h"

TEST (Premarket, OffersTheOldDataAfterThreeFailuresAndAlwaysComesToAnEnd)
{
    const test::Theme theme (0);
    const test::BuiltInMarket market;
    mdlink::services::record (true);
    {
        CPremarketComponent panel;
        int finished = 0;
        panel.onFinished = [&] { ++finished; };
        test::show (panel, 800, 500);
        mdlink::services::answerNext ("QNdata_initStex", "", mdlink::indicatorFailed, 4);
        panel.start();

        auto* preset = test::findButton (panel, L"使用预置盘前数据");
        auto* again = test::findButton (panel, L"重新加载");
        for (int failure = 1; failure <= 4; ++failure)
        {
            ASSERT_TRUE (test::waitFor ([&] { return again->isShowing() && mdlink::services::calls ("QNdata_initStex").size() == size_t (failure); })) << failure;
            EXPECT_EQ (preset->isShowing(), failure == 4);
            if (failure < 4)
                again->triggerClick();
        }
        test::keepPicture (test::picture (panel), "premarket-failed");
        EXPECT_EQ (finished, 0);
        preset->triggerClick();
        EXPECT_TRUE (test::waitFor ([&] { return finished == 1; }));
        EXPECT_FALSE (panel.isVisible());

        panel.setVisible (true);
        panel.start();
        EXPECT_TRUE (test::waitFor ([&] { return finished == 2; })) << "the data have come";
        panel.start();
        PreMarket_Data::releaseInstance();                      // the end of the program waits for no answer
        test::runLoop (100);
        EXPECT_EQ (finished, 2);
    }
    PreMarket_Data::releaseInstance();
    mdlink::services::record (false);
}
