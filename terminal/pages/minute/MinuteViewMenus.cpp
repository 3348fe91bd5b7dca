// Menus, the row of tabs, and what their items do.

#include <map>

#include "data/formula/BarTimes.h"
#include "frame/Messages.h"
#include "frame/PageServices.h"
#include "pages/minute/MinuteView.h"
#include "widgets/buttons/MenuItem.h"
#include "widgets/dialogs/CQNCommonDialog.h"
#include "widgets/dialogs/MessageComponents.h"

enum Command
{
    oneDay = 1, fiveDays = 5, chooseOverlay = 6, auctionOnItem = 17, auctionAutoItem = 19,
    removeOverlays = 700, addToGroup = 1300, removeFromGroup = 1400, hundred = 100
};

juce::PopupMenu MinuteView::makeDaysMenu() const
{
    static const wchar_t* const names[] { L"当日分时图", L"最近二日", L"最近三日", L"最近四日", L"最近五日" };
    juce::PopupMenu menu;
    for (int i = oneDay; i <= fiveDays; ++i)
        addMenuItem (menu, i, names[i - oneDay], "Alt+" + juce::String (i), i == minutes.getDayCount());
    return menu;
}

juce::PopupMenu MinuteView::makeAuctionMenu() const
{
    static const wchar_t* const names[] { L"保持开启", L"保持关闭", L"智能开启" };
    juce::PopupMenu menu;
    for (int mode = Min_Data::auctionOn; mode <= Min_Data::auctionAuto; ++mode)
        menu.addItem (auctionOnItem + mode, juce::String (names[mode]), true, mode == minutes.getAuctionMode());
    return menu;
}

juce::PopupMenu MinuteView::makeOverlayMenu() const
{
    juce::PopupMenu menu;
    menu.addItem (chooseOverlay, juce::String (L"叠加指定品种"));
    price.fillOverlayMenu (menu);
    return menu;
}

void MinuteView::showContextMenu()
{
    juce::PopupMenu menu;
    groupMenu.clear();
    groupMenu.addTo (menu, L"加入自选", {}, addToGroup, { getCurrentCode() }, false);
    groupMenu.addTo (menu, L"删除自选", {}, removeFromGroup, { getCurrentCode() }, true);
    menu.addSubMenu (juce::String (L"多日分时图"), makeDaysMenu());
    menu.addSubMenu (juce::String (L"叠加品种"), makeOverlayMenu());
    if (! minutes.getInfo().isIndex())
        menu.addSubMenu (juce::String (L"集合竞价"), makeAuctionMenu());
    showMenu (std::move (menu), juce::Rectangle<int> (1, 1).withPosition (juce::Desktop::getMousePosition()));
}

void MinuteView::showMenu (juce::PopupMenu menu, juce::Rectangle<int> area, std::function<void()> onClosed)
{
    menu.showMenuAsync (juce::PopupMenu::Options().withTargetScreenArea (area).withStandardItemHeight (24),
                        [owner = SafePointer<MinuteView> (this), onClosed] (int id)
                        {
                            if (owner == nullptr)
                                return;
                            owner->runCommand (id);
                            if (owner != nullptr && onClosed)
                                onClosed();
                        });
}

void MinuteView::runCommand (int id)
{
    if (id >= oneDay && id <= fiveDays)
        setDays (id);
    else if (id == chooseOverlay)
        addOverlay();
    else if (id >= auctionOnItem && id <= auctionAutoItem)
        setAuctionMode (id - auctionOnItem);
    else if (id / hundred == removeOverlays / hundred)
    {
        price.removeOverlay (id % hundred);
        titleButtons->setHasOverlays (price.getOverlayCount() > 0);
    }
    else if (id / hundred == addToGroup / hundred)
        groups->add (getSecondName(), { getCurrentCode() }, groupMenu.groupOf (id));
    else if (id / hundred == removeFromGroup / hundred)
        groups->remove ({ getCurrentCode() }, groupMenu.groupOf (id));
}

void MinuteView::addOverlay()
{
    const auto refuse = [] (const juce::String& text)
    {
        PromptComp content (text);
        content.setSize (420, 230);
        showComponentDialog (content, L"提示");
    };
    if (price.getOverlayCount() >= MainBlock::mostOverlays)
        return refuse (L"为不影响浏览效果，最多叠加三种产品");

    const SafePointer<MinuteView> alive (this);                  // the user may leave the page with the picker open
    const auto code = callService ("stock picker", pageServices().chooseStock, juce::String (L"叠加品种"));
    if (alive == nullptr || code.isEmpty() || code == getCurrentCode())
        return;
    if (price.hasOverlay (code))
        return refuse (code + L"已经叠加,请重新选择叠加产品");
    price.addOverlay (code);
    titleButtons->setHasOverlays (true);
}

//======================================================================================================================
// The row of tabs: this chart, the periods of the K-line chart, and last the choice of days.
void MinuteView::showDaysInTabs()
{
    if (periodTabs != nullptr)
        periodTabs->setCurrentTab (minutes.getDayCount() > 1 ? periodTabs->getNumTabs() - 1 : 0, false);
}

void MinuteView::showDaysMenu (CTabBarComponent& bar)
{
    const auto* tab = bar.getTabAt (bar.getNumTabs() - 1);
    showMenu (makeDaysMenu(), tab->getScreenBounds(), [this] { showDaysInTabs(); });
}

void MinuteView::tabChanged (CTabBarComponent* bar, const juce::String& id, int index, const juce::String& text)
{
    static const std::map<juce::String, juce::String> indices {
        { "000001", "SH000001" }, { "000300", "SH000300" }, { "000016", "SH000016" }, { "399001", "SZ399001" },
        { "399005", "SZ399005" }, { "399006", "SZ399006" }, { "399106", "SZ399106" } };
    if (bar == nullptr || (id.isEmpty() && text.isEmpty()))
        return;
    for (const auto& name : { id, text })
        if (const auto found = indices.find (name); found != indices.end())
            return setCode (found->second);
    if (bar != periodTabs.get())
        return;

    if (index == 0)
        setDays (1);
    else if (index == bar->getNumTabs() - 1)
        showDaysMenu (*bar);
    else
    {
        static constexpr int yearTab = 10;   // half years have no tab
        auto* extend = new juce::DynamicObject();
        extend->setProperty ("Period", index == yearTab ? yearPeriod : index - 1);
        postOpenStockDetail (1, {}, juce::var (extend));
        showDaysInTabs();                                        // what this chart shows, when the user comes back to it
    }
}
