#include "pages/network/install.h"

#include "data/usage/QNBuriedMgr.h"
#include "frame/PageServices.h"
#include "pages/network/CUpgrade.h"

void installNetworkPages()
{
    auto& services = pageServices();
    const auto usage = [] { return QNBuriedMgr::getInstance(); };
    services.enterPage = [usage] (const juce::String& page) { usage()->enterPage (page); };
    services.leavePage = [usage] { usage()->leavePage (true); };
    services.updatePageEvent = [usage] (const juce::String& page, const juce::String& json) { usage()->updatePageEvent (page, json); };
    services.endPageEvent = [usage] (const juce::String& page, const juce::String& json) { usage()->endPageEvent (page, json); };
    services.endPage = [usage] (const juce::String& page) { usage()->endPage (page); };
    services.recordStockEvent = [usage] (const juce::String& page, const juce::String& code, const juce::String& name) { usage()->recordClick (page, code, name); };

    services.requestUpgrade = [] (bool manual) { CUpgrade::getInstance()->requestUpgrade (manual, false, {}); };
    services.releases["CUpgrade"] = &CUpgrade::releaseInstance;
}
