#include "pages/lists/install.h"

#include "data/quotes/CRecentBrowseDataMgr.h"
#include "frame/PageServices.h"
#include "pages/lists/CBlockListComponent.h"
#include "pages/lists/CLiteQuotationComponent.h"
#include "pages/lists/CRecentBrowseComponent.h"
#include "pages/lists/CRelationBlockComponent.h"
#include "pages/lists/StockListComponent.h"

void installLists()
{
    auto& services = pageServices();
    auto& panels = services.panels;
    panels["ReportList"] = [] (auto& r) { return std::make_unique<StockListComponent> (r.name, r.title, r.pageState); };
    panels["BlockList"] = [] (auto& r) { return std::make_unique<CBlockListComponent> (r.name, r.title, r.pageState); };
    panels["RecentBrowseList"] = [] (auto& r)
    { return std::make_unique<CRecentBrowseComponent> (r.name, r.title, juce::String(), r.pageState); };
    panels["RelationBlock"] = [] (auto& r) { return std::make_unique<CRelationBlockComponent> (r.name, r.title); };

    const auto compact = [] (int source) -> PanelMaker
    {
        return [source] (const PanelRequest& request)
        {
            auto list = std::make_unique<CLiteQuotationComponent> (
                request.name, source == SourceItem::myStocks ? juce::String (L"自选股") : juce::String());
            list->setSource (source);
            return list;
        };
    };
    panels["LiteQuotationComponent-mystock"] = compact (SourceItem::myStocks);
    panels["LiteQuotationComponent-recent"] = compact (SourceItem::recentBrowse);

    services.releases["CRecentBrowseDataMgr"] = CRecentBrowseDataMgr::releaseInstance;
}
