/*
 * Passes a panel's changes to the shared store of stock groups under the panel's own listener
 * number. The store's answers come back through that listener, which shows a tip for the panel's
 * own changes and hands all changes to onChange.
 */
#include "quotelist/StockGroups.h"

#include "data/account/CUserMgr.h"
#include "data/mystock/my_stock_interface_mgr.h"
#include "data/quotes/GoodsInfo.h"
#include "frame/Messages.h"
#include "widgets/dialogs/CQNMessageBox.h"
#include "widgets/dialogs/QNBubble.h"

StockGroups::StockGroups (juce::Component& panel, OnChange onChange)
{
    listener = my_stock_interface_mgr::getInstance()->addListener (
        [this, &panel, onChange] (int change, const juce::String& text, const juce::String& changedGroup, int source)
        {
            // The number is read from the member when a change arrives, since it isn't known until
            // addListener has returned.
            if (source == listener && change == MyStockInterFaceBase::accepted)
                QNBubble::showTipOver (&panel, L"操作成功");
            if (onChange)
                onChange (change, text, changedGroup);
        });
}

StockGroups::~StockGroups()
{
    // The listener holds this object and the panel by reference, so it must not outlive them.
    my_stock_interface_mgr::getInstance()->removeListener (listener);
}

void StockGroups::add (const juce::String& source, const juce::StringArray& codes, const juce::String& group) const
{
    if (group.isEmpty())
        return;
    // A visitor gets the login dialog, and nothing is added.
    if (CUserMgr::getInstance()->isVisitor())
        return postOpenLoginDialog (L"自选股");
    if (my_stock_interface_mgr::getInstance()->addStocks (source, codes, group, listener)
        == MyStockInterFaceBase::limitReached)
        showMessageBox (L"提示", L"自选股组合最多可添加200只股票！", CQNMessageBox::ok, 300);
}

void StockGroups::remove (const juce::StringArray& codes, const juce::String& group) const
{
    if (group.isNotEmpty())
        my_stock_interface_mgr::getInstance()->removeStocks ({ codes.begin(), codes.end() }, group, listener);
}

void removeStockByKey (const juce::String& code, const juce::String& group, int listener)
{
    if (! my_stock_interface_mgr::getInstance()->isInGroup (group, code))
        return;
    const juce::String name (goodsInfoOf (code.toStdString()).name);
    // Without a name the code stands in its place. The brackets leave out the first two
    // characters: XX123456 reads 123456.
    const auto question = L"确定要将" + (name.isEmpty() ? code : name) + L"（" + code.substring (2) + L"）移出自选股吗？";
    if (showMessageBox (L"提示", question, CQNMessageBox::ok | CQNMessageBox::cancel, 340) == 1)
        my_stock_interface_mgr::getInstance()->removeStock (code, group, listener);
}
