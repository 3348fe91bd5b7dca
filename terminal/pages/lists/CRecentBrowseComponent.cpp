#include "pages/lists/CRecentBrowseComponent.h"

#include "data/quotes/CRecentBrowseDataMgr.h"
#include "frame/Messages.h"
#include "settings/Constants.h"
#include "sys/Clock.h"
#include "widgets/dialogs/CQNMessageBox.h"
#include "widgets/looks/CImageMgr.h"

namespace {

constexpr int daysShown = 5, tableTypeOfRecent = 3;
const juce::String panorama (L"全景图");

std::vector<TabItem> dayTabs()
{
    std::vector<TabItem> tabs;
    for (int back = 0; back < daysShown; ++back)
    {
        const auto time = sys::now() - back * 86400;
        const auto weekday = weekdayOf (time);
        tabs.push_back ({ juce::String (weekday),
                          juce::Time (time * 1000).formatted ("%Y-%m-%d ") + WEEKDAY_NAMES[size_t (weekday)] });
    }
    return tabs;
}

}

CRecentBrowseComponent::CRecentBrowseComponent (const juce::String& name, const juce::String& second,
                                                const juce::String& host, PageState state)
    : CQuotationViewWithResult (name, second, std::move (state)), hostName (host)
{
    std::vector<juce::Image> images;
    if (CImageMgr::getInstance()->getImages (pictures::clear, images))
        clearButton.setImages (false, true, true, images[0], 1, {}, images[1], 1, {}, images[2], 1, {});
    clearButton.onClick = [this] { askToClear(); };
    addAndMakeVisible (clearButton);

    storeListener = CRecentBrowseDataMgr::getInstance()->addListener ([this] { showDay (shownDay); });
    quotes->sortField = QuoteField::none;        // the latest first
    setTableType (tableTypeOfRecent);
    makeTabs();
    startTimer (1000);
}

CRecentBrowseComponent::~CRecentBrowseComponent()
{
    CRecentBrowseDataMgr::getInstance()->removeListener (storeListener);
}

void CRecentBrowseComponent::setPageProperties (const juce::var& entry)
{
    CQuotationViewBase::setPageProperties (entry);
    setQuotationViewType (tableTypeOfRecent);
    const auto field = quotes->sortField;
    const auto largestFirst = quotes->descending;
    quotes->sortField = QuoteField::none;
    if (! wasLeftBefore())
        return;

    makeTabs();                                  // another day may have begun since
    setSortColumn (field, largestFirst);
    sortBy (field, largestFirst);
    chooseLeftStocks();
    selection.code.clear();
    refresh (true);
}

// The chosen day stays so while it is among the last five.
void CRecentBrowseComponent::makeTabs()
{
    const auto chosen = getCurrentTabName();
    tabBar = std::make_unique<CTabBarComponent> (this, dayTabs());
    tabBar->setOwnerName (getComponentName());
    addAndMakeVisible (*tabBar);
    for (int i = 0; i < tabBar->getNumTabs(); ++i)
        if (tabBar->getTabAt (i)->getButtonText() == chosen)
            tabBar->setCurrentTab (i, false);
    resized();
    showDay (tabBar->getCurrentTabId().getIntValue());
}

void CRecentBrowseComponent::timerCallback()
{
    if (tabBar->getTabAt (0)->getButtonText() != dayTabs().front().text)
        makeTabs();
}

void CRecentBrowseComponent::showDay (int weekday)
{
    if (std::exchange (shownDay, weekday) != weekday)
        selection.code.clear();                  // else the chosen stock stays so
    std::vector<v1::ObjInfo> stocks;
    CRecentBrowseDataMgr::getInstance()->getDayList (weekday, stocks);
    Codes codes;
    for (auto& stock : stocks)
        codes.push_back (stock.code);

    quotes->sortField = QuoteField::none;
    setSortColumn (QuoteField::none, true);                    // as they were looked at, whatever the list before was sorted by
    setStockList (codes);
}

void CRecentBrowseComponent::tabChanged (CTabBarComponent*, const juce::String& id, int, const juce::String&)
{
    if (id.isNotEmpty())
        showDay (id.getIntValue());
}

void CRecentBrowseComponent::askToClear()
{
    const juce::Component::SafePointer<CRecentBrowseComponent> view (this);
    if (showMessageBox (L"提示", L"是否清空最近浏览股票？", CQNMessageBox::ok | CQNMessageBox::cancel, 300) != 1 || view == nullptr)
        return;
    CRecentBrowseDataMgr::getInstance()->clearAll();
    showDay (shownDay);
}

void CRecentBrowseComponent::tableSelectionChanged (int row, CTableView* view)
{
    if (hostName == panorama && selection.code.isNotEmpty())
    {
        trackElementClick (L"pc首页", panorama, L"功能点击", getSecondName());
        trackPageView (getSecondName());
    }
    CQuotationViewWithResult::tableSelectionChanged (row, view);
}

void CRecentBrowseComponent::openStock (const juce::String& code)
{
    PageParams params;
    params.code = code;
    openStockDetail (getComponentName(), params);
    if (hostName == panorama)
        trackPageView (getSecondName());
}

void CRecentBrowseComponent::resized()
{
    CQuotationViewWithResult::resized();
    const auto image = clearButton.getNormalImage();
    if (tabBar == nullptr || ! image.isValid())
        return;
    const auto square =
        getLocalBounds().removeFromTop (tabBar->getTabHeight()).removeFromRight (tabBar->getTabHeight());
    clearButton.setBounds (square.withSizeKeepingCentre (image.getWidth(), image.getHeight()));
    clearButton.toFront (false);
}
