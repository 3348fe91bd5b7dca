#include "frame/page/CPageMgr.h"

#include <algorithm>

#include "frame/page/ReadJson.h"
#include "widgets/looks/CImageMgr.h"

static const std::pair<const char*, const char*> pageTitles[] = {
    { "home.json", "全景图" },
    { "web_blank.json", "内容详情" },
    { "web_blank2.json", "新页详情" },
    { "stock_detail.json", "个股详情" },
    { "min.json", "分时走势图" },
    { "kline.json", "K线图" },
    { "timedetail.json", "成交明細" },
    { "pricedetail.json", "分价表" },
    { "f10.json", "个股资料" },
    { "mult_period.json", "周期共振" },
    { "mystock.json", "自选股" },
    { "ranklist.json", "沪深排名" },
    { "increase_ranks.json", "涨幅排名" },
    { "rank_9.json", "综合排名" },
    { "mystock_news.json", "自选股新闻" },
    { "mystock_announcemt.json", "自选股公告" },
    { "mystock_report.json", "自选股研报" },
    { "newest_news.json", "快讯" },
    { "fina_news.json", "财经报道" },
    { "company_news.json", "上市公司新闻" },
    { "company_research.json", "公司研究" },
    { "profession_research.json", "行业研究" },
    { "news.json", "新闻资讯" },
    { "min4.json", "多股同列" },
    { "min9.json", "多股同列" },
    { "min16.json", "十六股同列" },
    { "mystock4.json", "自选股同列" },
    { "mystock9.json", "自选股同列" },
    { "blocklist.json", "板块" },
    { "hushen_list.json", "沪深指数" },
    { "mine_setting.json", "个人中心" },
    { "mine_service.json", "个人中心" },
    { "my_account.json", "我的账户" },
    { "test.json", "测试页面" },
};

CPageMgr::CPageMgr()
{
    std::vector<juce::Image> icons;
    CImageMgr::getInstance()->getImages (pictures::home, icons);

    PageParams params;
    params.code = "SH000001";
    openPage ("mystock.json", params, 0, icons.empty() ? juce::Image() : icons.front());
}

int CPageMgr::getPageKind (const juce::String& fileName)
{
    return fileName == "stock_detail.json" ? 3 : fileName == "web_blank.json" ? 1 : fileName == "web_blank2.json" ? 2 : 0;
}

juce::String CPageMgr::getPageTitle (const juce::String& page)
{
    const auto fileName = page.contains (".json") ? page : page + ".json";

    for (auto& [file, title] : pageTitles)
        if (fileName == file)
            return juce::String::fromUTF8 (title);

    return {};
}

OpenPageInfo* CPageMgr::find (const juce::String& fileName)
{
    const auto found = std::find_if (pages.begin(), pages.end(), [&] (auto& page) { return page.fileName == fileName; });
    return found != pages.end() ? &*found : nullptr;
}

bool CPageMgr::hasPage (const juce::String& fileName) const
{
    return fileName.isNotEmpty() && const_cast<CPageMgr*> (this)->find (fileName) != nullptr;
}

OpenPageInfo CPageMgr::getPage (const juce::String& fileName) const
{
    if (auto* page = const_cast<CPageMgr*> (this)->find (fileName))
        return *page;

    OpenPageInfo fresh;
    fresh.fileName = fileName;
    fresh.title = getPageTitle (fileName);
    fresh.kind = getPageKind (fileName);
    return fresh;
}

bool CPageMgr::openPage (const juce::String& fileName, const PageParams& params, int browserId, const juce::Image& icon)
{
    if (fileName.isEmpty())
        return false;

    auto* page = find (fileName);

    if (page == nullptr)
    {
        pages.push_back (getPage (fileName));
        page = &pages.back();
    }

    page->params.code = params.code;
    page->params.sourceLinkage = params.sourceLinkage;
    page->params.typeLinkage = params.typeLinkage;
    page->params.stockList = params.stockList;
    page->icon = icon;
    page->browserId = browserId;
    return true;
}

void CPageMgr::setStockDetailCode (const juce::String& fileName, const juce::String& code)
{
    if (isStockDetailPage (fileName))
        if (auto* page = find (fileName))
            page->params.code = code;
}

bool CPageMgr::hasUnsavedWork (const juce::String& fileName) const
{
    return bool (getPage (fileName).params.extend["unsaved"]);
}

void CPageMgr::savePageState (const juce::String& fileName, const juce::var& state)
{
    if (auto* page = find (fileName))
    {
        page->browserId = readInt (state["browserId"], 0, std::numeric_limits<int>::max());
        page->params.extend = state;
    }
}
