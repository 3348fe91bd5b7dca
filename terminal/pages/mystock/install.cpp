#include "pages/mystock/install.h"

#include "data/account/CUserMgr.h"
#include "data/mystock/my_stock_interface_mgr.h"
#include "frame/Messages.h"
#include "frame/PageServices.h"
#include "pages/mystock/BatchOperationPanel.h"
#include "pages/mystock/CMyStockTabBarComponent.h"
#include "pages/mystock/CStockSelect.h"
#include "pages/mystock/ChooseBlockPanel.h"
#include "pages/mystock/CodeListComponent.h"
#include "pages/mystock/CustomizeBlockComponent.h"
#include "pages/mystock/MyStockComponent.h"
#include "pages/mystock/selfStockIncome.h"
#include "widgets/dialogs/QNBubble.h"

// A visitor has no groups to change: he is asked to sign in.
static bool isSignedIn()
{
    if (CUserMgr::getInstance()->isVisitor())
        postOpenLoginDialog (L"自选股");
    return ! CUserMgr::getInstance()->isVisitor();
}

// The service answers when the page or dialog that changed a group may have gone.
static void tellRefusals()
{
    constexpr int timeToRead = 5000;
    my_stock_interface_mgr::getInstance()->addListener ([] (int change, const juce::String& text, const juce::String&, int)
    {
        if (change == MyStockInterFaceBase::refused)
            QNBubble::showTip (text, QNBubble::plain, timeToRead);
    });
}

void installMyStocks()
{
    tellRefusals();
    auto& services = pageServices();
    services.panels["MyStockList"] = [] (auto& r) -> std::unique_ptr<BaseComponent>
    {
        if (r.wholeMyStockList)
            return std::make_unique<MyStockComponent> (r.name, r.title, r.pageState);
        return std::make_unique<MyStockComponentEx> (r.name, r.title, r.pageState);
    };
    services.makeMyStockTabBar = [] (TabBarListener* page) { return std::make_unique<CMyStockTabBarComponent> (page); };
    services.showCustomizeBlockDialog = [] (bool startNewGroup)
    {
        if (isSignedIn())
            showCustomizeBlockDialog (startNewGroup);
    };
    services.runGroupDialog = []
    {
        if (isSignedIn())
            ChooseBlockPanel::runModal ({});
    };
    services.runAddStockDialog = [] (const juce::String& group)
    {
        if (isSignedIn())
            showAddStockDialog (group);
    };
    services.runBatchDialog = [] (const juce::StringArray& codes, const juce::Array<int>& selected, const juce::String& group)
    {
        const auto ofGroup = std::all_of (codes.begin(), codes.end(),
                                          [&] (auto& code) { return my_stock_interface_mgr::getInstance()->isInGroup (group, code); });
        const auto chosen = BatchOperationPanel::runModal (codes, selected, group, ofGroup);
        if (! chosen.isEmpty() && isSignedIn())
            ChooseBlockPanel::runModal (chosen);
    };
    services.showStockIncome = showSelfStockIncomeDialog;
    services.chooseStock = [] (const juce::String& title)
    {
        CStockSelect::Choice choice;
        std::vector<std::string> codes;
        CStockSelect::runModal (title, choice, codes);
        return choice.code;
    };
}
