/*
 * Registers with the frame's services the two side bar factories, under the names by which panels
 * are requested, and the function that opens the station dialog on the quote or the trade tab.
 */
#include "pages/settings/install.h"

#include "frame/PageServices.h"
#include "frame/bars/sidebar/SidebarComponent.h"
#include "pages/settings/StationSetting.h"

void installSettings()
{
    auto& services = pageServices();
    services.panels["SliderBar"] = [] (const PanelRequest& r) { return std::make_unique<SidebarComponent> (r.name, r.title, r.pageState); };
    services.panels["SliderBarH"] = [] (const PanelRequest& r) { return std::make_unique<CSideBarComponentHorizontal> (r.name, r.title, r.pageState); };
    services.showStationDialog = [] (bool quoteSites) { StationSetting::showDialog (quoteSites ? StationSetting::quoteTab : StationSetting::tradeTab); };
}
